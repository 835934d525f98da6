#pragma once
#include <string>
#include <vector>

namespace framework {

/// When an editor shows a field, as conditions on its neighbours: "mode==1,2", "amount!=0".
class VisibleByMultiProperties
{
public:
    struct PropertyVisibility
    {
        std::string propertyName;
        std::vector<float> values;
        bool visibleOnContainsValues = false;

        bool operator==(const PropertyVisibility&) const = default;
    };

    std::vector<std::string> propertyVisibilityStrings;

    explicit VisibleByMultiProperties(std::vector<std::string> strings)
        : propertyVisibilityStrings(std::move(strings))
    {}

    /// Conditions without an operator and values that are no numbers are left out, with a warning.
    const std::vector<PropertyVisibility>& PropertyVisibilities();

private:
    std::vector<PropertyVisibility> parsed;
};

}
