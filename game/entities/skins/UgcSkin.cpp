/*
 * Creates, copies, loads, saves and deletes skins by passing one folder path to the groups of
 * parts, which handle their own files. Load and Save do nothing for Internal skins. An empty path
 * is handed on as well, and the parts take it to mean that there are no files. An embedded skin
 * lends its groups to a UgcSkin, so both work on the same parts.
 */
#include "game/entities/skins/UgcSkin.h"
#include "engine/system/Files.h"
#include "game/stories/photos/LocalStorageSettings.h"

namespace game {

// Pairs the parts by index, so it must run straight after copying, while both lists have the same
// order and the same gaps.
template<class Group>
static void ShareMadeAssets(Group& copy, const Group& source)
{
    for (size_t i = 0; i < source.contents.size(); ++i)
        if (source.contents[i])
            copy.contents[i]->ShareMadeAsset(*source.contents[i]);
}

template<class Visit>
void UgcSkin::EachGroup(const Visit& visit)
{
    visit(*textures);
    visit(*audioClips);
    visit(*colors);
    visit(*texts);
    visit(*floats);
}

UgcSkin* UgcSkin::Create(std::string name, UgcSkinStorageType storageType)
{
    return engine::Create<UgcSkin>(std::move(name), [=](UgcSkin& skin) { skin.storageType = storageType; });
}

UgcSkin* UgcSkin::Duplicate(std::string skinName) const
{
    UgcSkin* copy = Copy(this, std::move(skinName));
    // Without this the source would still count as sole owner and could destroy or overwrite an
    // asset that the copy shows. The other groups hold no assets.
    ShareMadeAssets(*copy->textures, *textures);
    ShareMadeAssets(*copy->audioClips, *audioClips);
    return copy;
}

std::string UgcSkin::SystemSkinPath() const
{
    std::string path = LocalStorageSettings::UgcPath();
    if (path.empty())
        return {};
    std::vector<std::string> names = Strings::Split(directoryPath, "\\");
    // Drops what leading, trailing or doubled backslashes leave behind: "a\\b\" becomes a, b and
    // then the skin's name. The name is added afterwards, so an empty one is still checked below.
    std::erase(names, "");
    names.push_back(Name());
    for (const std::string& name : names) {
        if (!Files::IsPlainName(name)) {
            Log::Warning(this, "\"{0}\" cannot be the name of a skin's folder.", name);
            // One bad name empties the whole path, so nothing is read or written in a folder
            // further up.
            return {};
        }
        path = Files::Join(path, name);
    }
    return path;
}

void UgcSkin::Load()
{
    if (!CanBeLoadedFromFile())
        return;
    EachGroup([path = SystemSkinPath()](auto& group) { group.Load(path); });
    // Says that loading was tried, even where the path was empty.
    hasLoaded = true;
}

void UgcSkin::Save()
{
    if (!CanBeLoadedFromFile())
        return;
    const std::string path = SystemSkinPath();
    // The folder must exist before the parts write into it.
    if (!path.empty() && UgcFileContent::AllowFileReadWrite())
        Files::CreateFolder(path);
    EachGroup([&path](auto& group) { group.Save(path); });
}

void UgcSkin::Delete()
{
    // Has no test of the storage type, unlike Load and Save.
    EachGroup([path = SystemSkinPath()](auto& group) { group.Delete(path); });
}

UgcSkin* UgcSkinEmbedded::Skin() const
{
    if (!skin) {
        skin = UgcSkin::Create("embedded_skin", UgcSkinStorageType::Internal);
        // The groups are shared and not copied, so edits through the skin land in this data. A
        // group pointer replaced after the first call is not picked up.
        skin->textures = textures;
        skin->audioClips = audioClips;
        skin->colors = colors;
        skin->texts = texts;
        skin->floats = floats;
    }
    return skin;
}

void UgcSkinEmbedded::CreateNewIdsByOtherSkin(const UgcSkin* other)
{
    if (!other)
        return;
    // Only ids are taken over; the added parts start at their defaults and existing ones stay as
    // they are.
    textures->CreateNewIdsByOtherGroup(other->textures.get());
    audioClips->CreateNewIdsByOtherGroup(other->audioClips.get());
    colors->CreateNewIdsByOtherGroup(other->colors.get());
    texts->CreateNewIdsByOtherGroup(other->texts.get());
    floats->CreateNewIdsByOtherGroup(other->floats.get());
}

}
