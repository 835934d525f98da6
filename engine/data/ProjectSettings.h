#pragma once
#include "engine/types/Describe.h"

namespace engine {

/// What `project.yaml` in the content folder says of the whole game.
struct ProjectSettings
{
    std::string company, product, version;
    std::vector<std::string> scenes; ///< The first one starts.
    std::vector<std::string> layers; ///< By number; an empty one has no name.
    /// Pairs of layers that don't touch, by name.
    struct Pair
    {
        std::string a, b;
        DESCRIBE(Pair, void, (a, b))
    };
    std::vector<Pair> passThrough;

    int IndexOf(std::string_view scene) const;
    /// The mask of the named layers; an unknown name adds none.
    LayerMask Mask(std::initializer_list<std::string_view> names) const;
    /// -1 if there is none.
    int Layer(std::string_view name) const;
    bool Touch(int a, int b) const;

    static const ProjectSettings& Current();
    /// The file is read again when next asked for.
    static void Invalidate();

    DESCRIBE(ProjectSettings, void, (company, product, version, scenes, layers, passThrough))
};

}
