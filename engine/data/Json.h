#pragma once
#include "engine/types/Type.h"

namespace engine {

/// Text that isn't JSON, or whose top isn't an object.
class JsonError : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

/// The stored fields of a record as compact JSON. References to engine things can't be saved and throw.
std::string ToJson(const TypeInfo& type, void* record);
/// Writes what the text says over the record's fields; absent ones keep their values. A JsonError leaves it
/// untouched, and empty text changes nothing.
void FromJson(std::string_view text, const TypeInfo& type, void* record);

template<class T>
std::string ToJson(T& record)
{
    return ToJson(TypeOf<T>().Exact(&record), &record);
}
template<class T>
void FromJson(std::string_view text, T& record)
{
    FromJson(text, TypeOf<T>().Exact(&record), &record);
}

}
