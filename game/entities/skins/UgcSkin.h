#pragma once
#include "game/entities/skins/UgcParts.h"

namespace game {

/// The parts of one kind in a skin.
template<class T>
class UgcFileContentGroup
{
public:
    std::vector<std::shared_ptr<T>> contents;

    /// The first of that id, or none.
    T* Find(std::string_view identifier) const
    {
        for (const std::shared_ptr<T>& part : contents)
            if (part && part->Identifier() == identifier)
                return part.get();
        return nullptr;
    }
    /// Adds a part at its default for each id that only the other has.
    void CreateNewIdsByOtherGroup(const UgcFileContentGroup* other)
    {
        for (size_t i = 0; other && i < other->contents.size(); ++i)
            if (const T* part = other->contents[i].get(); part && !Find(part->Identifier()))
                contents.emplace_back(std::make_shared<T>())->Identifier(part->Identifier());
    }

    void Load(std::string_view directoryPath)
    {
        Each([&](T& part) { part.ReadFromFile(directoryPath); });
    }
    /// Only what has changed.
    void Save(std::string_view directoryPath)
    {
        Each([&](T& part) {
            if (part.Dirty())
                part.WriteToFile(directoryPath);
        });
    }
    void Delete(std::string_view directoryPath)
    {
        Each([&](T& part) { part.DeleteFile(directoryPath); });
    }
    void DeleteContent(std::string_view identifier, std::string_view directoryPath)
    {
        if (T* part = Find(identifier))
            part->DeleteFile(directoryPath);
    }

    DESCRIBE(UgcFileContentGroup, void, (contents))

private:
    template<class Visit>
    void Each(const Visit& visit)
    {
        for (const std::shared_ptr<T>& part : std::vector(contents))
            if (part)
                visit(*part);
    }
};

struct UgcColorGroup : UgcFileContentGroup<UgcColor>
{
    DESCRIBE(UgcColorGroup, UgcFileContentGroup, ())
};
struct UgcTextureGroup : UgcFileContentGroup<UgcTexture>
{
    DESCRIBE(UgcTextureGroup, UgcFileContentGroup, ())
};
struct UgcFloatGroup : UgcFileContentGroup<UgcFloat>
{
    DESCRIBE(UgcFloatGroup, UgcFileContentGroup, ())
};
struct UgcTextGroup : UgcFileContentGroup<UgcText>
{
    DESCRIBE(UgcTextGroup, UgcFileContentGroup, ())
};
struct UgcAudioClipGroup : UgcFileContentGroup<UgcAudioClip>
{
    DESCRIBE(UgcAudioClipGroup, UgcFileContentGroup, ())
};

enum class UgcSkinStorageType
{
    Internal = 0, ///< In memory, or in the asset that holds it.
    External = 1  ///< In the player's files.
};
DESCRIBE_ENUM(UgcSkinStorageType, Internal, External)

/// What the player may change about the look and sound of a thing: colours, pictures, numbers, texts and
/// sounds, each by its id.
class UgcSkin : public DataAsset
{
public:
    UgcSkinStorageType storageType = UgcSkinStorageType::Internal;
    std::string directoryPath; ///< Below the folder of all skins, with backslashes between the names.
    std::shared_ptr<UgcColorGroup> colors = std::make_shared<UgcColorGroup>();
    std::shared_ptr<UgcTextureGroup> textures = std::make_shared<UgcTextureGroup>();
    std::shared_ptr<UgcFloatGroup> floats = std::make_shared<UgcFloatGroup>();
    std::shared_ptr<UgcTextGroup> texts = std::make_shared<UgcTextGroup>();
    std::shared_ptr<UgcAudioClipGroup> audioClips = std::make_shared<UgcAudioClipGroup>();

    static UgcSkin* Create(std::string name, UgcSkinStorageType storageType);
    /// With parts of its own, which share pictures and sounds with these.
    UgcSkin* Duplicate(std::string skinName) const;

    const std::string& Identifier() const { return Name(); }
    UgcColor* FindUgcColorByIdentifier(std::string_view id) const { return colors->Find(id); }
    UgcTexture* FindUgcTextureByIdentifier(std::string_view id) const { return textures->Find(id); }
    UgcFloat* FindUgcFloatByIdentifier(std::string_view id) const { return floats->Find(id); }
    UgcText* FindUgcTextByIdentifier(std::string_view id) const { return texts->Find(id); }
    UgcAudioClip* FindUgcAudioClipByIdentifier(std::string_view id) const { return audioClips->Find(id); }

    /// Its folder. Empty where skins have no folder, or where its names would lead out of that.
    std::string SystemSkinPath() const;
    bool CanBeLoadedFromFile() const { return storageType == UgcSkinStorageType::External; }
    bool HasLoaded() const { return !CanBeLoadedFromFile() || hasLoaded; }
    void HasLoaded(bool value) { hasLoaded = value; }
    void Load();
    void Save();
    // The files, and the values with them.
    void Delete();
    void DeleteUgcTexture(std::string_view id) { textures->DeleteContent(id, SystemSkinPath()); }
    void DeleteUgcAudioClip(std::string_view id) { audioClips->DeleteContent(id, SystemSkinPath()); }
    void DeleteUgcColor(std::string_view id) { colors->DeleteContent(id, SystemSkinPath()); }
    void DeleteUgcText(std::string_view id) { texts->DeleteContent(id, SystemSkinPath()); }
    void DeleteUgcFloat(std::string_view id) { floats->DeleteContent(id, SystemSkinPath()); }

private:
    template<class Visit>
    void EachGroup(const Visit& visit);

    bool hasLoaded = false;

    DESCRIBE(UgcSkin, DataAsset, (storageType, directoryPath, colors, textures, floats, texts, audioClips),
        (Load, Save, Delete, DeleteUgcTexture, DeleteUgcAudioClip, DeleteUgcColor, DeleteUgcText,
            DeleteUgcFloat, Identifier, SystemSkinPath, CanBeLoadedFromFile, (bool() const)HasLoaded))
};

using UgcSkinEvent = BoundEvent<UgcSkin*>;

/// A skin that is written inside other data, such as a merchandise.
class UgcSkinEmbedded
{
public:
    std::shared_ptr<UgcTextureGroup> textures = std::make_shared<UgcTextureGroup>();
    std::shared_ptr<UgcAudioClipGroup> audioClips = std::make_shared<UgcAudioClipGroup>();
    std::shared_ptr<UgcColorGroup> colors = std::make_shared<UgcColorGroup>();
    std::shared_ptr<UgcTextGroup> texts = std::make_shared<UgcTextGroup>();
    std::shared_ptr<UgcFloatGroup> floats = std::make_shared<UgcFloatGroup>();

    /// Made at the first question, of these very groups.
    UgcSkin* Skin() const;
    void CreateNewIdsByOtherSkin(const UgcSkin* other);

    DESCRIBE(UgcSkinEmbedded, void, (textures, audioClips, colors, texts, floats), (Skin))

private:
    mutable Ref<UgcSkin> skin;
};

}
