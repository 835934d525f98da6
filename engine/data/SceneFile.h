#pragma once
#include "engine/core/SceneObject.h"
#include "engine/data/Yaml.h"

namespace engine {

/// A scene file that was read whole, with all its objects, of which no hook has run.
class SceneFile
{
public:
    ~SceneFile();
    /// By name in the folder of scenes, or by the path of a .yaml file. None, with all that is wrong logged,
    /// if it isn't there or not right.
    static std::shared_ptr<SceneFile> Read(std::string_view name);
    static bool Exists(std::string_view name);
    /// All scenes of the content folder.
    static std::vector<std::string> Names();
    /// What is wrong in a scene, each with file and line.
    static std::vector<std::string> Check(std::string_view name);

    /// Hands the objects over.
    std::vector<SceneObject*> Take() { return std::exchange(roots, {}); }

private:
    static std::string PathOf(std::string_view name);
    void Read(FileErrors& errors);
    std::vector<SceneObject*> roots;
};

}
