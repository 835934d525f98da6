// The names and values of enumerations.
#pragma once
#include "framework/Framework.h"

namespace framework::EnumHelper {

/// The declared name of a value; empty for a value that nobody declared.
template<class Enum>
std::string_view EnumToString(Enum value)
{
    return DescribeEnum(static_cast<Enum*>(nullptr)).NameOf(static_cast<int>(value));
}
/// In the order of the unsigned numbers, so that −1 comes last.
template<class Enum>
std::span<const EnumInfo::Value> GetEnumValues()
{
    return DescribeEnum(static_cast<Enum*>(nullptr)).values;
}
template<class Enum>
int GetEnumValuesCount()
{
    return static_cast<int>(GetEnumValues<Enum>().size());
}

}
