#pragma once
#include "framework/saves/Savable.h"

namespace framework {

/// Hands out the saved values of one thing, whose keys all begin with its own. Who asks twice gets the same
/// value.
class SavablesRoot
{
public:
    explicit SavablesRoot(std::string key, SaveLocation location = SaveLocation::SaveData)
        : key(std::move(key)), location(location)
    {}
    SavablesRoot(std::string key, std::shared_ptr<SaveData> data) : SavablesRoot(std::move(key))
    {
        this->data = std::move(data);
    }

    const std::shared_ptr<SaveData>& Data() const { return data; }
    /// Those handed out before keep to the old document.
    void Data(std::shared_ptr<SaveData> value)
    {
        if (value == data)
            return;
        data = std::move(value);
        ClearChildren();
    }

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

    void ClearChildren() { children.clear(); }

private:
    struct Made
    {
        std::string_view type;
        std::shared_ptr<void> savable;
    };

    template<class Kind, class... Default>
    std::shared_ptr<Kind> Child(const char* infix, std::string_view name, Default... missing)
    {
        std::string childKey = key + infix + std::string(name);
        Made& child = children[childKey];
        if (child.type != CompilerName<Kind>())
            child = {CompilerName<Kind>(),
                data ? std::make_shared<Kind>(std::move(childKey), std::move(missing)..., data)
                     : std::make_shared<Kind>(std::move(childKey), std::move(missing)..., location)};
        return std::static_pointer_cast<Kind>(child.savable);
    }

    std::string key;
    SaveLocation location;
    std::shared_ptr<SaveData> data;
    std::unordered_map<std::string, Made> children;
};

}
