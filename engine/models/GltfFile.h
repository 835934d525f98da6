#pragma once
#include "engine/maths/Vector.h"
#include <nlohmann/json.hpp>

namespace engine {

/// A binary glTF 2.0 file: its description, and the arrays that the description speaks of. Whatever is wrong
/// in it throws.
class GltfFile
{
public:
    using Json = nlohmann::json;

    /// The bytes must outlive it.
    explicit GltfFile(std::span<const uint8_t> file);

    const Json& Description() const { return description; }
    /// The list of that name; an empty one where the file has none.
    const Json& List(const char* name) const;
    /// An entry of such a list, or an error.
    const Json& Entry(const char* list, const Json& index) const;

    /// Numbers in rows of equal length. Normalised ones come as 0 to 1 or -1 to 1.
    struct Array
    {
        size_t width = 1;
        std::vector<float> numbers;

        size_t Count() const { return numbers.size() / width; }
        const float* operator[](size_t row) const { return &numbers[row * width]; }
    };
    Array Numbers(const Json& accessor, size_t width) const;
    std::vector<int> Indices(const Json& accessor) const;
    std::span<const uint8_t> View(const Json& bufferView) const;

private:
    struct Accessor;
    Accessor Find(const Json& index) const;

    Json description;
    std::span<const uint8_t> binary;
};

}
