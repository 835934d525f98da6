/*
 * Opens a binary glTF file and hands out its arrays after checking where they lie. The constructor
 * splits the file into the parsed description and a window on the binary chunk. Numbers and
 * Indices then go through Find, which looks up the accessor with Entry, gets the bytes from View
 * and checks that the last row still fits. What they return is a copy, while View gives a window
 * into the caller's bytes. Errors found here are thrown through Fail; the JSON library throws its
 * own for values that are absent or of the wrong type.
 */
#include "engine/models/GltfFile.h"

namespace engine {

namespace {

[[noreturn]] void Fail(const std::string& why) { throw std::runtime_error(why); }

// Copies the bytes, since the place need not be aligned for a uint32_t.
uint32_t NumberAt(std::span<const uint8_t> bytes, size_t place)
{
    if (place + 4 > bytes.size())
        Fail("it ends too early");
    uint32_t number;
    std::memcpy(&number, &bytes[place], 4);
    return number;
}

// A key that is absent counts as 0, which is what glTF means by a missing byteOffset.
size_t Size(const nlohmann::json& object, const char* key)
{
    const auto found = object.find(key);
    return found == object.end() ? 0 : found->get<uint32_t>();
}

// The component types of glTF. 5124 is no valid type, and Find refuses it. Despite its name, Int32
// is read as unsigned, both in Numbers and in Indices.
enum NumberType
{
    Int8 = 5120,
    Byte = 5121,
    Int16 = 5122,
    Word = 5123,
    Int32 = 5125,
    Float = 5126
};

// Normalised whole numbers are divided by the largest of their type: a byte of 51 becomes 0.2. A
// signed type reaches one further down than up, so -128 / 127 is raised to -1. Floats ignore the
// flag.
template<class T>
float Read(const uint8_t* place, bool isNormalized)
{
    T number;
    std::memcpy(&number, place, sizeof(T));
    if constexpr (!std::is_same_v<T, float>)
        if (isNormalized)
            return std::max(
                static_cast<float>(number) / static_cast<float>(std::numeric_limits<T>::max()), -1.0f);
    return static_cast<float>(number);
}

}

// An array that Find has checked: `bytes` begins at its first row, and `step` is the distance in
// bytes from one row to the next.
struct GltfFile::Accessor
{
    int type;
    bool isNormalized;
    size_t count, width, step;
    std::span<const uint8_t> bytes;

    size_t NumberSize() const
    {
        return type == Int8 || type == Byte ? 1 : type == Int16 || type == Word ? 2 : 4;
    }
};

GltfFile::GltfFile(std::span<const uint8_t> file)
{
    // A header of 12 bytes and the 8 that begin a chunk are the least that a file can have.
    if (file.size() < 20 || NumberAt(file, 0) != 0x46546C67) // "glTF"
        Fail("it is no binary glTF file");
    if (NumberAt(file, 4) != 2)
        Fail("only version 2 of glTF can be read");
    // Chunks of a length, a kind and their bytes: first the description, then the arrays.
    for (size_t place = 12; place + 8 <= file.size();) {
        const size_t length = NumberAt(file, place);
        const uint32_t kind = NumberAt(file, place + 4);
        // The loop's condition leaves at least 8 bytes after `place`, so the subtraction can't
        // wrap around, however large the length claims to be.
        if (length > file.size() - place - 8)
            Fail("it ends too early");
        const std::span<const uint8_t> chunk = file.subspan(place + 8, length);
        if (kind == 0x4E4F534A) // "JSON"
            description = Json::parse(chunk.begin(), chunk.end());
        else if (kind == 0x004E4942 && binary.empty()) // "BIN"
            binary = chunk;
        place += 8 + length;
    }
    // Without a JSON chunk the description is still null and fails here too.
    if (!description.is_object())
        Fail("it has no description");
}

const GltfFile::Json& GltfFile::List(const char* name) const
{
    // Static, because a reference to it is returned.
    static const Json none = Json::array();
    const auto found = description.find(name);
    if (found == description.end())
        return none;
    if (!found->is_array())
        Fail(std::string(name) + " is no list");
    return *found;
}

const GltfFile::Json& GltfFile::Entry(const char* list, const Json& index) const
{
    const Json& entries = List(list);
    const auto number = index.get<uint32_t>();
    if (number >= entries.size())
        Fail("there is no number " + std::to_string(number) + " in " + list);
    return entries[number];
}

std::span<const uint8_t> GltfFile::View(const Json& bufferView) const
{
    const Json& view = Entry("bufferViews", bufferView);
    const size_t begin = Size(view, "byteOffset"), length = Size(view, "byteLength");
    // Buffer 0 is the binary chunk of the file; views of other buffers are refused.
    if (Size(view, "buffer") != 0 || begin + length > binary.size())
        Fail("an array lies outside of the file");
    return binary.subspan(begin, length);
}

// Does the checks of bounds for Numbers and Indices, which read rows without testing again. They
// may also count on at least one row.
GltfFile::Accessor GltfFile::Find(const Json& index) const
{
    const Json& accessor = Entry("accessors", index);
    if (accessor.contains("sparse") || !accessor.contains("bufferView"))
        Fail("sparse arrays can't be read");
    static const std::map<std::string, size_t> widths{
        {"SCALAR", 1}, {"VEC2", 2}, {"VEC3", 3}, {"VEC4", 4}, {"MAT4", 16}};
    const auto width = widths.find(accessor.at("type").get<std::string>());
    const int type = accessor.at("componentType").get<int>();
    if (width == widths.end() || type < Int8 || type > Float || type == Int32 - 1)
        Fail("an array is of an unknown kind");

    Accessor found{type, accessor.value("normalized", false), Size(accessor, "count"), width->second, 0,
        View(accessor.at("bufferView"))};
    // Rows can lie apart, with other data between them; a stride of 0 or none means that they are
    // packed. The last row needs no gap behind it: 10 rows of three floats with a stride of 32
    // take 9 * 32 + 12 = 300 bytes.
    const size_t row = found.NumberSize() * found.width, begin = Size(accessor, "byteOffset");
    const size_t step = Size(Entry("bufferViews", accessor.at("bufferView")), "byteStride");
    found.step = step ? step : row;
    // The order matters: a count of 0 has to fail before 1 is taken from it, and `begin` has to be
    // within the bytes before it is subtracted from their size.
    if (found.count == 0 || found.step < row || begin > found.bytes.size() ||
        (found.count - 1) * found.step + row > found.bytes.size() - begin)
        Fail("an array is longer than its place in the file");
    found.bytes = found.bytes.subspan(begin);
    return found;
}

GltfFile::Array GltfFile::Numbers(const Json& index, size_t width) const
{
    const Accessor accessor = Find(index);
    if (accessor.width != width && !(width == 4 && accessor.width == 3))
        Fail("an array has " + std::to_string(accessor.width) + " numbers a row instead of " +
            std::to_string(width));
    // The type is the same for the whole array, so the reader is chosen once, before the loop.
    float (*read)(const uint8_t*, bool) = nullptr;
    switch (accessor.type) {
    case Int8:
        read = Read<int8_t>;
        break;
    case Byte:
        read = Read<uint8_t>;
        break;
    case Int16:
        read = Read<int16_t>;
        break;
    case Word:
        read = Read<uint16_t>;
        break;
    case Int32:
        read = Read<uint32_t>;
        break;
    default:
        read = Read<float>;
    }
    // Colours may come without opacity: what is missing in a row is 1.
    Array array{width, std::vector<float>(accessor.count * width, 1.0f)};
    for (size_t row = 0; row < accessor.count; ++row)
        for (size_t i = 0; i < accessor.width; ++i) {
            const float number =
                read(&accessor.bytes[row * accessor.step + i * accessor.NumberSize()], accessor.isNormalized);
            // NaN or infinity would otherwise spread into whatever is computed from the array.
            if (!std::isfinite(number))
                Fail("an array holds a number that is not finite");
            array.numbers[row * width + i] = number;
        }
    return array;
}

std::vector<int> GltfFile::Indices(const Json& index) const
{
    const Accessor accessor = Find(index);
    if (accessor.width != 1 || (accessor.type != Byte && accessor.type != Word && accessor.type != Int32))
        Fail("triangles are made of whole numbers");
    std::vector<int> indices(accessor.count);
    for (size_t i = 0; i < accessor.count; ++i) {
        // Starts at 0 because just 1 or 2 of its 4 bytes are overwritten for the smaller types.
        uint32_t number = 0;
        std::memcpy(&number, &accessor.bytes[i * accessor.step], accessor.NumberSize());
        // The limit keeps the cast to int from going negative. Whether the vertex exists is
        // checked in MeshReader::ReadTriangles, which knows their count.
        if (number >= 1u << 30)
            Fail("a triangle has a corner that doesn't exist");
        indices[i] = static_cast<int>(number);
    }
    return indices;
}

}
