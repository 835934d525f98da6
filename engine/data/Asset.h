#pragma once
#include "engine/data/Yaml.h"
#include "engine/types/EngineObject.h"

namespace engine {

/// Something that scenes share rather than contain: a texture, a mesh, a sound, a data asset. Compared by
/// identity, read at the first reference, and kept to the end of the program unless `DestroyNow` ends it.
class Asset : public EngineObject
{
public:
    const std::string& Name() const override { return name; }
    void Name(std::string value) override { name = std::move(value); }

    /// Once it is complete: read with all it refers to, or created and set up.
    virtual void OnEnable() {}
    /// When it is destroyed, and at the end of the program.
    virtual void OnDisable() {}
    /// Fills values after its file was read; what the file says then wins.
    virtual void OnAuthored() {}
    /// Adds what is wrong in its file beyond the kinds of its fields.
    virtual void Check(const YamlNode&, FileErrors&) const {}

protected:
    Asset();
    ~Asset() override;

private:
    friend class Assets;
    std::string name;
    Asset *before, *after = nullptr; ///< Among all assets there are.
    bool isEnabled = false;

    DESCRIBE(Asset, EngineObject, ())
};

/// An asset made of described fields, written by designers. Its name is its id and its key in saved games.
class DataAsset : public Asset
{
    DESCRIBE(DataAsset, Asset, ())
};

/// A text file as it stands.
class TextFile : public Asset
{
public:
    std::string text;

    DESCRIBE(TextFile, Asset, (text))
};

/// Finds and keeps the assets of the content folder.
class Assets
{
public:
    /// By path below the content or the resources folder, without extension; `path#part` for a part of a
    /// file. None if there is nothing of that class.
    static EngineObject* Find(std::string_view path, const TypeInfo& type);
    /// The paths of all files that hold assets, sorted; those below the resources folder also go without it.
    static std::vector<std::string> Paths();
    /// The file behind a path, for messages and readers; empty if there is none.
    static std::string FileOf(std::string_view path);
    static std::string ContentFolder();
    static void ContentFolder(std::string path);

    /// Reads every authored file, scenes included, and gives all that is wrong in them.
    static std::vector<std::string> Check();

    // For the engine itself.
    static void Enable(Asset& asset);
    static void End(Asset& asset);
    static void FreeEnded();
    static void DeleteAll();

    /// What one file brought: assets by their part of the file, the main one under the empty name.
    struct Part
    {
        std::string name;
        Ref<Asset> asset;
    };
    using Parts = std::vector<Part>;
};

/// Reads the files of one extension:
///     static const AssetReader pictures{".png", [](const std::string& file, Assets::Parts& parts) { ... }};
/// It gives an error text, or an empty one.
struct AssetReader
{
    using Read = std::string (*)(const std::string& file, Assets::Parts& parts);
    AssetReader(std::string_view extension, Read read);
};

/// The assets that code asks for by name.
class Resources
{
public:
    /// By path below the resources folder, in exact case; none, silently, if there is nothing of that class.
    template<class T>
    static Ref<T> Load(std::string_view path);
    /// All of a class in a folder and below it, sorted by path.
    template<class T>
    static std::vector<Ref<T>> LoadAll(std::string_view folder);

private:
    static EngineObject* Find(std::string_view path, const TypeInfo& type);
    static std::vector<Asset*> FindAll(std::string_view folder, const TypeInfo& type);
};

template<class T>
Ref<T> Resources::Load(std::string_view path)
{
    EngineObject* found = Find(path, TypeOf<T>());
    return found ? found->As<T>() : nullptr;
}

template<class T>
std::vector<Ref<T>> Resources::LoadAll(std::string_view folder)
{
    std::vector<Ref<T>> all;
    for (Asset* found : FindAll(folder, TypeOf<T>()))
        all.push_back(found->As<T>());
    return all;
}

/// Makes an asset in memory: it has its name from the start, is set up, and then told that it is complete.
template<class T, class SetUp>
T* Create(std::string name, const SetUp& setUp)
{
    T* asset = ObjectMaker::Make<T>();
    asset->Name(std::move(name));
    setUp(*asset);
    Assets::Enable(*asset);
    return asset;
}
template<class T>
T* Create(std::string name = {})
{
    return Create<T>(std::move(name), [](T&) {});
}

/// A copy of an asset with its stored fields and records, under the same name or another.
Asset* CopyAsset(const Asset* source, std::optional<std::string> name = {});
template<class T>
requires std::is_base_of_v<Asset, T> T* Copy(const T* source, std::optional<std::string> name = {})
{
    return static_cast<T*>(CopyAsset(source, std::move(name)));
}

}
