/*
 * Reads project.yaml when first asked, keeps the result until Invalidate, and answers from it
 * which number a scene or layer has and which layers touch. Mask and Touch both turn names into
 * numbers through Layer. A reference got from Current dangles once Invalidate has run.
 */
#include "engine/data/ProjectSettings.h"
#include "engine/data/Asset.h"
#include "engine/data/FieldReader.h"
#include "engine/system/Files.h"
#include "engine/system/Reset.h"

namespace engine {

namespace {

std::optional<ProjectSettings> current;
bool isDamaged; ///< Then each unknown layer passes for the first one, so that a slip is one line in the log.
ResetAtStart reset{[] { ProjectSettings::Invalidate(); }};

// The numbers that code counts on.
void NameFixedLayers(std::vector<std::string>& layers)
{
    // A layer is one bit of a 32-bit mask, so the list gets exactly 32 places: missing ones are
    // empty, surplus ones are cut off. A name from the file wins over a fixed one.
    layers.resize(32);
    for (auto [number, name] : {std::pair(0, "Default"), {2, "Ignore Raycast"}, {4, "Water"}, {5, "UI"}})
        if (layers[number].empty())
            layers[number] = name;
}

}

const ProjectSettings& ProjectSettings::Current()
{
    if (current)
        return *current;
    // Made before reading, so a file that can't be read leaves the defaults, to which the fixed
    // layers are added.
    current.emplace();
    const std::string path = Files::Join(Assets::ContentFolder(), "project.yaml");
    FileErrors errors(path);
    if (auto content = Files::ReadText(path)) {
        const YamlNode document = ReadYaml(content.content, errors);
        FieldReader(errors).ReadFields(TypeOf<ProjectSettings>(), &*current, document);
        errors.Log();
    }
    isDamaged = !errors.IsEmpty();
    NameFixedLayers(current->layers);
    return *current;
}

void ProjectSettings::Invalidate() { current.reset(); }

int ProjectSettings::IndexOf(std::string_view scene) const
{
    auto place = std::find(scenes.begin(), scenes.end(), scene);
    return place == scenes.end() ? -1 : static_cast<int>(place - scenes.begin());
}

int ProjectSettings::Layer(std::string_view name) const
{
    auto place = std::find(layers.begin(), layers.end(), name);
    // Unnamed layers hold empty text, so an empty name would otherwise match the first of them.
    if (place == layers.end() || name.empty())
        return isDamaged ? 0 : -1;
    return static_cast<int>(place - layers.begin());
}

LayerMask ProjectSettings::Mask(std::initializer_list<std::string_view> names) const
{
    LayerMask mask;
    for (std::string_view name : names)
        if (const int layer = Layer(name); layer >= 0)
            mask.bits |= 1u << layer;
    return mask;
}

bool ProjectSettings::Touch(int a, int b) const
{
    // The order within a pair doesn't matter: a pair of Water and UI makes both (4, 5) and (5, 4)
    // false.
    return std::none_of(passThrough.begin(), passThrough.end(), [&](const Pair& pair) {
        const int first = Layer(pair.a), second = Layer(pair.b);
        return (first == a && second == b) || (first == b && second == a);
    });
}

}
