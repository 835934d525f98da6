/*
 * Finds assets by path, reads their files at the first request and keeps them until they are
 * ended. Index fills `files` from the content folder once; Assets::Find goes through the files and
 * parts that a path may mean, and FindIn calls Read on one not yet read. A reference can lead from
 * Read back into Find, so Read nests, and what it made waits in `enabling` until the outermost
 * call is done. Beside this, the assets form a linked list from `last` backwards, which DeleteAll
 * follows to end and free them. An ended asset keeps its memory until FreeEnded or DeleteAll.
 */
#include "engine/data/Asset.h"
#include "engine/core/Copy.h"
#include "engine/data/FieldReader.h"
#include "engine/data/ProjectSettings.h"
#include "engine/data/SceneFile.h"
#include "engine/data/StandIn.h"
#include "engine/data/TreeReader.h"
#include "engine/system/App.h"
#include "engine/system/Files.h"
#include "engine/system/Reset.h"
#include "engine/system/Trace.h"
#include <filesystem>

namespace engine {

namespace {

constexpr std::string_view resources = "resources/";

// What is known of one indexed file. The entry stays at its address until DeleteAll, so pointers
// to it hold while nested reads look up other files.
struct AssetFile
{
    std::string path; ///< From the content folder, with extension.
    // Set as the reading starts, not when it is done, so a file that is referred back to isn't
    // read a second time.
    bool isRead = false;
    bool isBeingRead = false;
    Assets::Parts parts;
    // IsDamaged looks at these, also while the file is still being read, to keep quiet about what
    // follows from them.
    std::vector<std::string> errors;
    std::vector<std::string> missing; ///< What was looked for in it in vain while it was being read.
};

std::string contentFolder;
std::multimap<std::string, AssetFile, std::less<>> files; ///< By path without extension.
bool isIndexed = false;
std::vector<Ref<Asset>> enabling; ///< Complete, but for what they refer to.
// How many calls of Read are under way, one inside the other.
int readingDepth = 0;
// The newest asset; the older ones hang on it through `before`.
Asset* last = nullptr;
std::vector<Asset*> ended; ///< Their memory lasts to the end of the frame.

// A static inside the function, as an AssetReader in another source file may be constructed before
// the variables of this one.
std::map<std::string, AssetReader::Read, std::less<>>& Readers()
{
    static std::map<std::string, AssetReader::Read, std::less<>> readers;
    return readers;
}

ResetAtStart reset{[] { Assets::DeleteAll(); }};

// Gives the extension with its point, or nothing if the last point belongs to a folder:
// `ui/star.png` gives `.png`, `v1.2/star` gives nothing. The result points into `path`.
std::string_view ExtensionOf(std::string_view path)
{
    const size_t point = path.rfind('.');
    return point == std::string_view::npos || path.find('/', point) != std::string_view::npos
        ? ""
        : path.substr(point);
}

// In the working folder, or else beside the program or one of the folders above it.
std::string FindContentFolder()
{
    // Searched once per run, from the program's folder upwards; the root has no relative path,
    // which ends the loop. If the link can't be read, the path is empty and so is the result.
    static const std::string nearProgram = [] {
        std::error_code ignored;
        auto folder = std::filesystem::read_symlink("/proc/self/exe", ignored).parent_path();
        for (; folder.has_relative_path(); folder = folder.parent_path())
            if (Files::Exists(folder.string() + "/content/project.yaml"))
                return (folder / "content").string();
        return std::string();
    }();
    const std::string here = Files::InWorkingFolder("content");
    // The working folder wins if it holds a project, and is also the answer when neither place
    // does.
    return nearProgram.empty() || Files::Exists(Files::Join(here, "project.yaml")) ? here : nearProgram;
}

void Index()
{
    // DeleteAll clears this, so the next request lists the folder anew.
    if (std::exchange(isIndexed, true))
        return;
    for (std::string& path : Files::List(Assets::ContentFolder())) {
        const std::string_view extension = ExtensionOf(path);
        // A file whose extension has no reader is left out. `.yaml` needs none, as Read handles it
        // itself.
        if (path.starts_with("scenes/") || path == "project.yaml" ||
            (extension != ".yaml" && !Readers().contains(extension)))
            continue;
        // `extension` points into `path`, so the name is cut before `path` is moved away.
        // `resources/ui/star.png` is filed under `ui/star` and keeps its full path for opening.
        std::string name = path.substr(0, path.size() - extension.size());
        if (name.starts_with(resources))
            name.erase(0, resources.size());
        files.emplace(std::move(name), AssetFile())->second.path = std::move(path);
    }
}

std::string_view LastPart(std::string_view path) { return path.substr(path.rfind('/') + 1); }

// The fields of an authored asset: what the file says, what the asset fills in itself, and the file once
// more.
void Fill(Asset& asset, const YamlNode& node, FileErrors& errors)
{
    const TypeInfo& type = asset.Type();
    FieldReader reader(errors);
    reader.ReadFields(type, &asset, node);
    App::IsPlaying(false);
    asset.OnAuthored();
    App::IsPlaying(true);
    reader.ReadFields(type, &asset, node);
    asset.Check(node, errors);
    // ReadFields calls the hooks of the records inside, but not those of the object it is given,
    // so they are called here, once the second reading has settled the fields.
    if (type.afterDeserialize)
        type.afterDeserialize(&asset);
    if (type.beforeSerialize)
        type.beforeSerialize(&asset);
}

// Gives the class named by `$type`, or null after adding an error. It has to be a kind of Asset
// and have `create`, as an object is to be made of it.
const TypeInfo* TypeIn(const YamlNode& document, FileErrors& errors)
{
    const YamlNode* named = document.Find("$type");
    const TypeInfo* type = named ? Types::Find(named->text) : nullptr;
    if (!type || !type->Is(TypeOf<Asset>()) || !type->create) {
        errors.Add(named ? *named : document,
            named ? "there is no kind of asset " + named->text
                  : "an asset begins with its kind, as in \"$type: Hashtag\"");
        return nullptr;
    }
    return type;
}

// All assets of the file exist before any field is read, as they may refer to each other. A file has an asset
// of its own unless it holds nothing but `$assets`; those are of the file's kind unless they name another.
void ReadAuthored(AssetFile& file, FileErrors& errors, std::string_view text)
{
    const YamlNode document = ReadYaml(text, errors);
    const TypeInfo* type = errors.IsEmpty() ? TypeIn(document, errors) : nullptr;
    if (!type)
        return;
    // Points into `document`, which has to stay as it is until the last loop is done.
    std::vector<std::pair<Asset*, const YamlNode*>> made;
    auto make = [&](const TypeInfo& kind, std::string_view part, std::string_view name,
                    const YamlNode& node) {
        auto* asset = static_cast<Asset*>(ObjectMaker::Make(kind));
        asset->Name(std::string(name));
        file.parts.push_back({std::string(part), asset});
        made.emplace_back(asset, &node);
    };
    const YamlNode* many = document.Find("$assets");
    const auto isField = [](const YamlNode& entry) { return !entry.key.starts_with('$'); };
    const std::string stem = file.path.substr(0, file.path.size() - ExtensionOf(file.path).size());
    const YamlNode* name = document.Find("$name");
    // With `$type` and `$assets` alone there is no asset of the file's own; one more key without a
    // dollar sign makes one, under the empty part name. Without `$name` it is named after the
    // file: `data/tags.yaml` gives `tags`.
    if (!many || std::ranges::any_of(document.children, isField))
        make(*type, "", name ? std::string_view(name->text) : LastPart(stem), document);
    // The whole key is the name of the part, while the asset is named by what follows the last
    // slash. One with an unknown `$type` is left out and the others are still made.
    if (many)
        for (const YamlNode& node : many->children)
            if (const TypeInfo* kind = node.Find("$type") ? TypeIn(node, errors) : type)
                make(*kind, node.key, LastPart(node.key), node);
    file.errors = errors.Messages(); // What refers to a part that couldn't be made isn't wrong itself.
    for (auto [asset, node] : made) {
        if (auto* tree = asset->As<Template>())
            tree->Read(*node, errors);
        else
            Fill(*asset, *node, errors);
        enabling.push_back(asset);
    }
}

// Reads one file and leaves its parts and errors in the entry. A file that fails counts as read
// too and isn't tried again.
void Read(AssetFile& file)
{
    const Trace::Span span(file.path.c_str());
    file.isRead = file.isBeingRead = true;
    ++readingDepth;
    const std::string path = Files::Join(Assets::ContentFolder(), file.path);
    FileErrors errors(path);
    if (const std::string_view extension = ExtensionOf(file.path); extension != ".yaml") {
        // Index admits no other extension without a reader, so `find` gives one here.
        if (std::string error = Readers().find(extension)->second(path, file.parts); !error.empty()) {
            // After a failure just the parts named standInPart stay, for FindIn to give out; the
            // others that the reader made are ended.
            errors.Add(1, error);
            for (const Assets::Part& part : std::exchange(file.parts, {}))
                if (part.name == standInPart)
                    file.parts.push_back(part);
                else if (part.asset)
                    Assets::End(*part.asset);
        }
        for (const Assets::Part& part : file.parts)
            enabling.push_back(part.asset);
    } else if (auto content = Files::ReadText(path)) {
        ReadAuthored(file, errors, content.content);
    } else {
        errors.Add(1, content.message);
    }
    file.isBeingRead = false;
    // AddMissing filled `missing` while this file was being read. It counts only if the file has
    // no errors of its own, as those may be why the things weren't found.
    file.errors = errors.IsEmpty() ? file.missing : errors.Messages();
    for (const std::string& error : file.errors)
        Log::Error(error);
    // The outermost read alone enables, when the files it led to have been read too. The list is
    // taken out first, because an OnEnable may load further assets and fill `enabling` again.
    if (--readingDepth == 0)
        for (const Ref<Asset>& asset : std::exchange(enabling, {}))
            if (asset)
                Assets::Enable(*asset);
}

/// The first file that fits, of those that an asset's path may mean: the path itself, or a part of a file.
template<class Fits>
AssetFile* FindFile(std::string_view path, const Fits& fits)
{
    // `ui/icons/star#gold` is tried as `ui/icons/star`, then `ui/icons`, then `ui`. This looks at
    // the index alone and reads no file.
    for (path = path.substr(0, path.find('#'));; path = path.substr(0, path.rfind('/'))) {
        const auto [begin, end] = files.equal_range(path);
        for (auto file = begin; file != end; ++file)
            if (fits(file->second))
                return &file->second;
        if (path.find('/') == std::string_view::npos)
            return nullptr;
    }
}

// Goes by where the file lies, since Index has dropped the folder from the key.
bool IsResource(std::string_view path)
{
    const AssetFile* file = FindFile(path, [](const AssetFile&) { return true; });
    return file && file->path.starts_with(resources);
}

EngineObject* FindIn(std::string_view path, std::string_view part, const TypeInfo& type)
{
    auto [begin, end] = files.equal_range(path);
    for (auto file = begin; file != end; ++file) {
        // A file that is being read counts as read, so a circular reference gets the parts made so
        // far.
        if (!file->second.isRead)
            Read(file->second);
        // A part named standInPart answers for whatever part was asked for, as long as its class
        // fits.
        for (const Assets::Part& candidate : file->second.parts)
            if ((candidate.name == part || candidate.name == standInPart) && candidate.asset && type.cast &&
                type.cast(candidate.asset))
                return candidate.asset;
    }
    return nullptr;
}

}

// Tells whether a file that the path may mean has errors. A file not yet read has none.
bool IsDamaged(std::string_view path)
{
    return FindFile(path, [](const AssetFile& file) { return !file.errors.empty(); }) != nullptr;
}

// Adds an error about something not found, unless the file it should be in is damaged. If that
// file is still being read, as when two files refer to each other, the message is kept there and
// Read decides on it at its end.
void AddMissing(FileErrors& errors, const YamlNode& where, std::string_view path, const std::string& message)
{
    if (IsDamaged(path))
        return;
    AssetFile* file = FindFile(path, [](const AssetFile& each) { return each.isBeingRead; });
    if (!file)
        return errors.Add(where, message);
    // A FileErrors of its own gives the message the place of the reference. Fill reads the fields
    // twice, so the same message can come twice and is kept once.
    FileErrors told(errors.path);
    told.Add(where, message);
    if (std::ranges::find(file->missing, told.Messages().front()) == file->missing.end())
        file->missing.push_back(told.Messages().front());
}

// `emplace` keeps the first reader if an extension is registered again.
AssetReader::AssetReader(std::string_view extension, Read read) { Readers().emplace(extension, read); }

// Hangs itself on the end of the list. The destructor takes it out from wherever it stands, and
// moves `last` back if it was the newest.
Asset::Asset() : before(last)
{
    if (last)
        last->after = this;
    last = this;
}

Asset::~Asset()
{
    if (before)
        before->after = after;
    (after ? after->before : last) = before;
}

std::string Assets::ContentFolder() { return contentFolder.empty() ? FindContentFolder() : contentFolder; }

// What was read belongs to the old folder, so it is deleted before the path changes. An empty path
// brings back the search.
void Assets::ContentFolder(std::string path)
{
    DeleteAll();
    ProjectSettings::Invalidate();
    contentFolder = std::move(path);
}

std::vector<std::string> Assets::Paths()
{
    Index();
    std::vector<std::string> paths;
    // Files that share a path are neighbours in the multimap, so comparing with the last entry is
    // enough.
    for (const auto& [path, file] : files)
        if (paths.empty() || paths.back() != path)
            paths.push_back(path);
    return paths;
}

std::string Assets::FileOf(std::string_view path)
{
    Index();
    auto file = files.find(path);
    return file == files.end() ? std::string() : Files::Join(ContentFolder(), file->second.path);
}

// A path names a file, or one of many assets in the file of the path before its last parts.
EngineObject* Assets::Find(std::string_view path, const TypeInfo& type)
{
    Index();
    // Scene things are reached through the template that holds them.
    if (type.Is(TypeOf<SceneObject>()) || type.Is(TypeOf<Component>())) {
        auto* tree = static_cast<Template*>(Find(path, TypeOf<Template>()));
        if (!tree || !tree->Root())
            return nullptr;
        if (type.Is(TypeOf<SceneObject>()))
            return tree->Root();
        // Components are looked for on the root alone, and the first of the class is taken.
        for (Component* component : tree->Root()->Components())
            if (component->Type().Is(type))
                return component;
        return nullptr;
    }
    const size_t hash = path.find('#');
    if (hash != std::string_view::npos)
        return FindIn(path.substr(0, hash), path.substr(hash + 1), type);
    if (EngineObject* found = FindIn(path, "", type))
        return found;
    // For `a/b/c` this asks the file `a/b` for the part `c`, then the file `a` for `b/c`. Stopping
    // at 0 keeps `slash - 1` from wrapping around.
    for (size_t slash = path.rfind('/'); slash != std::string_view::npos && slash > 0;
         slash = path.rfind('/', slash - 1))
        if (EngineObject* found = FindIn(path.substr(0, slash), path.substr(slash + 1), type))
            return found;
    return nullptr;
}

void Assets::Enable(Asset& asset)
{
    // Marked before the hook runs, so a call from within it, or after it threw, does nothing.
    if (std::exchange(asset.isEnabled, true))
        return;
    try {
        asset.OnEnable();
    } catch (...) {
        Log::CaughtException(&asset);
    }
}

// Ends an asset's life but not its memory, which stays until FreeEnded or DeleteAll. OnDisable
// runs only for an asset that was enabled.
void Assets::End(Asset& asset)
{
    if (std::exchange(asset.isEnabled, false)) {
        try {
            asset.OnDisable();
        } catch (...) {
            Log::CaughtException(&asset);
        }
    }
    if (!asset.IsAlive())
        return; // That hook has ended it already.
    ObjectMaker::EndLife(asset);
    ended.push_back(&asset);
}

void Assets::FreeEnded()
{
    // By index, because a destructor that ends another asset makes the vector grow; that one is
    // then freed in the same pass.
    for (size_t i = 0; i < ended.size(); ++i)
        delete ended[i];
    ended.clear();
}

void Assets::DeleteAll()
{
    // Newest first. End frees nothing, so `before` can still be read after it.
    for (Asset* asset = last; asset; asset = asset->before)
        if (asset->IsAlive())
            End(*asset);
    files.clear();
    isIndexed = false;
    // These are still in the linked list and are freed by the loop below; freeing them here as
    // well would delete them twice.
    ended.clear();
    while (last)
        delete last;
}

std::vector<std::string> Assets::Check()
{
    Index();
    std::vector<std::string> errors;
    std::vector<AssetFile*> all;
    for (auto& [path, file] : files) {
        // `lower_bound` gives the first file of this path, and the others are told against it.
        if (const AssetFile& first = files.lower_bound(path)->second; &first != &file)
            errors.push_back(first.path + " and " + file.path + " are both the asset " + path);
        all.push_back(&file);
    }
    for (AssetFile* file : all) {
        if (!file->isRead)
            Read(*file);
        // Files read earlier have kept their errors, so they are told here too.
        errors.insert(errors.end(), file->errors.begin(), file->errors.end());
    }
    // Index leaves out the scenes, so they are checked on their own.
    for (const std::string& name : SceneFile::Names()) {
        const std::vector<std::string> found = SceneFile::Check(name);
        errors.insert(errors.end(), found.begin(), found.end());
    }
    return errors;
}

// Something found outside the resources folder counts as not there.
EngineObject* Resources::Find(std::string_view path, const TypeInfo& type)
{
    EngineObject* found = Assets::Find(path, type);
    return found && IsResource(path) ? found : nullptr;
}

std::vector<Asset*> Resources::FindAll(std::string_view folder, const TypeInfo& type)
{
    Index();
    std::vector<std::pair<std::string, Asset*>> found;
    for (auto& [path, file] : files) {
        // The folder `ui` takes in `ui` and `ui/star`, but not `uikit/star`.
        const bool isInside = folder.empty() ||
            (path.starts_with(folder) && (path.size() == folder.size() || path[folder.size()] == '/'));
        if (!isInside || !file.path.starts_with(resources))
            continue;
        if (!file.isRead)
            Read(file);
        for (const Assets::Part& part : file.parts)
            if (part.asset && type.cast(part.asset))
                found.emplace_back(part.name.empty() ? path : path + "/" + part.name, part.asset);
    }
    // The order of the map isn't enough once parts are named: `ui/a/x`, a part of the file `ui/a`,
    // belongs after the file `ui/a-b`.
    std::stable_sort(
        found.begin(), found.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    std::vector<Asset*> assets;
    for (const auto& [path, asset] : found)
        assets.push_back(asset);
    return assets;
}

Asset* CopyAsset(const Asset* source, std::optional<std::string> name)
{
    if (!source)
        return nullptr;
    auto* copy = static_cast<Asset*>(ObjectMaker::Make(source->Type()));
    copy->Name(name.value_or(source->Name()));
    CopyFields(source->Type(), copy, source);
    // Comes last, so that OnEnable sees the copied fields.
    Assets::Enable(*copy);
    return copy;
}

}
