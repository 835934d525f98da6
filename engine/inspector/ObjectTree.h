#pragma once
#include "engine/core/SceneObject.h"
#include "engine/maths/Rect.h"
#include <set>

namespace engine {

class Rows;

/// The panel with the tree of all objects, and a search for them by name or by the classes of their
/// components.
class ObjectTree
{
public:
    /// Gives what was clicked, or none.
    SceneObject* Show(Rect place, const SceneObject* picked);
    /// Unfolds what lies above the object and brings it into view.
    void Reveal(const SceneObject& object);

private:
    void ShowBranch(Rows& rows, SceneObject& object, int depth);
    void ShowRow(Rows& rows, SceneObject& object, int depth, bool isFolder);
    void Search();

    std::string wanted, searched;
    int searchedInFrame = 0;
    std::vector<Ref<SceneObject>> found;
    std::set<uint32_t> unfolded; ///< Keys of objects.
    int firstRow = 0;
    const SceneObject* picked = nullptr; ///< While it is shown.
    SceneObject* clicked = nullptr;
    uint32_t revealed = 0; ///< The key of what is to come into view.
};

}
