#pragma once
#include "engine/types/Value.h"

namespace engine {

/// Described values as the content's files write them, so that what was tried can be copied there.
class ValueText
{
public:
    /// Short for reading: three places behind the point, and lists and records by their size or name.
    static std::string Short(const ValueType& type, const void* value);
    /// Whole, so that `Read` gives the same value.
    static std::string Exact(const ValueType& type, const void* value);
    /// Whether `Read` understands this kind; records and lists are written part by part.
    static bool CanRead(const ValueType& type);
    /// Gives what is wrong with the text, or nothing; only then the place has another value.
    static std::string Read(const ValueType& type, void* place, const std::string& text);
};

}
