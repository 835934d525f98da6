/*
 * Makes saved values on demand and remembers them by kind and name, so that all who ask share one
 * object. A key is built from the root's own key, a mark for the kind and the name: "door" and
 * "count" give "door_i_count" for an int. The values lie in the document if one is set, otherwise
 * at the save location. Changing the document forgets the remembered values, and the next question
 * makes new ones.
 */
#pragma once
#include "framework/saves/Savable.h"

namespace framework {

/// Hands out the saved values of one thing, whose keys all begin with its own. Who asks twice gets the same
/// value.
class SavablesRoot
{
public:
    explicit SavablesRoot(std::string saveKey, SaveLocation saveLocation = SaveLocation::SaveData)
        : saveKey(std::move(saveKey)), saveLocation(saveLocation)
    {}
    // The location keeps its default here and is used only if the document is later set to none.
    SavablesRoot(std::string saveKey, std::shared_ptr<SaveData> data) : SavablesRoot(std::move(saveKey))
    {
        this->data = std::move(data);
    }

    const std::shared_ptr<SaveData>& Data() const { return data; }
    /// Those handed out before keep to the old document.
    void Data(std::shared_ptr<SaveData> value)
    {
        // Setting the same document again keeps the values shared with those who already hold
        // them.
        if (value == data)
            return;
        data = std::move(value);
        ClearChildren();
    }

    // The value for a missing entry counts only when the child is made; later calls with another
    // one get the first child unchanged.
    std::shared_ptr<SavableInt> GetChildInt(std::string_view name, int missing = 0)
    {
        return Child<SavableInt>("_i_", name, missing);
    }
    std::shared_ptr<SavableFloat> GetChildFloat(std::string_view name, float missing = 0)
    {
        return Child<SavableFloat>("_f_", name, missing);
    }
    std::shared_ptr<SavableBool> GetChildBool(std::string_view name, bool missing = false)
    {
        return Child<SavableBool>("_b_", name, missing);
    }
    std::shared_ptr<SavableString> GetChildString(std::string_view name, std::string missing = {})
    {
        return Child<SavableString>("_s_", name, std::move(missing));
    }
    template<class T>
    std::shared_ptr<SavableJsonObject<T>> GetChildJsonObject(std::string_view name)
    {
        return Child<SavableJsonObject<T>>("_j_", name);
    }

    // Only the root lets go. Values handed out live on with their holders, but are no longer
    // shared with those who ask next.
    void ClearChildren() { children = {}; }

private:
    struct Made
    {
        std::string_view type;
        // Its kind is erased here, so the cast in Child relies on the type noted beside it.
        std::shared_ptr<void> savable;
    };

    template<class Kind, class... Default>
    std::shared_ptr<Kind> Child(const char (&infix)[4], std::string_view name, Default... missing)
    {
        // The middle letter of the mark, such as 'i' in "_i_", picks the table, so an int and a
        // text may have the same name.
        auto& ofKind = children[infix[1]];
        auto child = ofKind.find(name);
        // Records of different types share the letter 'j'. If the name was last used for another
        // type, a new child replaces it, as the cast below would otherwise be wrong.
        if (child == ofKind.end() || child->second.type != CompilerName<Kind>()) {
            std::string key = saveKey + infix + std::string(name);
            const Made made{CompilerName<Kind>(),
                data ? std::make_shared<Kind>(std::move(key), std::move(missing)..., data)
                     : std::make_shared<Kind>(std::move(key), std::move(missing)..., saveLocation)};
            child = ofKind.insert_or_assign(std::string(name), made).first;
        }
        return std::static_pointer_cast<Kind>(child->second.savable);
    }

    std::string saveKey;
    SaveLocation saveLocation;
    std::shared_ptr<SaveData> data;
    std::map<char, std::map<std::string, Made, std::less<>>> children; ///< By the letter of their kind.
};

}
