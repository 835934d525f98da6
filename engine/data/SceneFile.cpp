/*
 * Finds a scene by name or path, parses it and lets TreeReader build its objects, which belong to
 * the SceneFile until Take hands them over. The static Read returns a file only if no error was
 * gathered, while Check does the same work just for the messages.
 */
#include "engine/data/SceneFile.h"
#include "engine/core/SceneData.h"
#include "engine/data/Asset.h"
#include "engine/data/TreeReader.h"
#include "engine/system/Files.h"
#include "engine/text/Strings.h"

namespace engine {

std::string SceneFile::PathOf(std::string_view name)
{
    // Such a path is returned without a look at the disk, so its reading can still fail. A bare
    // name gives a path only if the file exists, with "scenes" tried before "scenes/demos".
    if (name.ends_with(".yaml"))
        return Files::InWorkingFolder(name);
    for (const char* folder : {"scenes", "scenes/demos"})
        if (std::string path = Files::Join(Assets::ContentFolder(), folder, std::string(name) + ".yaml");
            Files::Exists(path))
            return path;
    return {};
}

bool SceneFile::Exists(std::string_view name)
{
    const std::string path = PathOf(name);
    return !path.empty() && Files::Exists(path);
}

std::vector<std::string> SceneFile::Names()
{
    std::vector<std::string> names = Files::List(Files::Join(Assets::ContentFolder(), "scenes"), ".yaml");
    // Cuts the five characters of ".yaml", so "menu.yaml" becomes "menu".
    for (std::string& name : names)
        name.resize(name.size() - 5);
    return names;
}

SceneFile::~SceneFile()
{
    // After Take the list is empty and nothing is deleted here.
    for (SceneObject* root : roots)
        SceneObject::DeleteTree(root);
}

void SceneFile::Read(FileErrors& errors)
{
    auto content = Files::ReadText(errors.path);
    if (!content) {
        errors.Add(1, content.message);
        return;
    }
    const YamlNode document = ReadYaml(content.content, errors);
    const YamlNode* type = document.Find("$type");
    // Asked only if the text was parsed without error, so that a slip in the syntax doesn't bring
    // a second message about the type.
    if (errors.IsEmpty() && (!type || type->text != "Scene"))
        errors.Add(document, "a scene begins with \"$type: Scene\"");
    if (errors.IsEmpty())
        roots = TreeReader(errors).Read(document);
}

std::shared_ptr<SceneFile> SceneFile::Read(std::string_view name)
{
    const std::string path = PathOf(name);
    if (path.empty()) {
        Log::Error({}, "there is no scene {0}; there are {1}", name, Strings::Join(Names(), ", "));
        return nullptr;
    }
    FileErrors errors(path);
    auto file = std::make_shared<SceneFile>();
    file->Read(errors);
    errors.Log();
    // On an error the last pointer goes here, and the destructor deletes the objects built so far.
    return errors.IsEmpty() ? file : nullptr;
}

std::vector<std::string> SceneFile::Check(std::string_view name)
{
    FileErrors errors(PathOf(name));
    SceneFile().Read(errors);
    return errors.Messages();
}

}
