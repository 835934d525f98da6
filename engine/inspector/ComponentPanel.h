#pragma once
#include "engine/core/SceneObject.h"
#include "engine/maths/Rect.h"
#include <map>
#include <set>

namespace engine {

class Edit;
class Rows;

/// The panel that lists the components of an object with all that they describe: fields and read-outs, live
/// and to be changed where that is possible, and operations as buttons.
class ComponentPanel
{
public:
    /// Gives another object whose reference was clicked, or none.
    SceneObject* Show(Rect place, SceneObject& object);

private:
    void ShowObject(Rows& rows, SceneObject& object);
    void ShowComponent(Rows& rows, Component& component);
    void ShowFields(Rows& rows, EngineObject& thing);
    /// Those of the component or asset, or of a record in it.
    void ShowReadOuts(Rows& rows, EngineObject& thing, const TypeInfo& type, const void* record = nullptr);
    void ShowOperations(Rows& rows, EngineObject& thing);
    /// The same of any of them.
    void ShowAll(Rows& rows, EngineObject& thing);

    /// One value in a row, and below it its parts if it has any and is unfolded.
    void ShowValue(Rows& rows, Edit& edit, std::string_view name, const ValueType& type, void* value);
    void ShowParts(Rows& rows, Edit& edit, const ValueType& type, void* value);
    void ShowRecord(Rows& rows, Edit& edit, const TypeInfo& type, void* record);
    void ShowChoices(Rows& rows, Edit& edit, const ValueType& type, void* value);
    void ShowCalls(Rows& rows, const BoundEventBase& event);
    void ShowLine(Edit& edit, const ValueType& type, void* value, Rect place);
    /// Gives whether what lies at the path is unfolded.
    bool ShowFold(Rect place, std::string_view text);
    void ShowWrong(Rows& rows);
    void Press(EngineObject& thing, const Operation& operation);
    /// The same path on another object or component is another line to write in.
    std::string Id() const { return ToText(component) + path; }

    std::set<std::string> unfolded{"Transform", "RectTransform"}; ///< Paths of classes, fields and parts.
    std::string path;                                             ///< Of what is being shown.
    std::string wrongId, wrong;                   ///< What couldn't be written where, and why.
    std::map<std::string, std::string> arguments; ///< For operations, by their ids.
    int firstRow = 0;
    float inset = 0;
    uint32_t object = 0, component = 0; ///< The keys of what is shown.
    SceneObject* clicked = nullptr;
};

}
