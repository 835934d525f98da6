#pragma once
#include "engine/animation/AnimationClip.h"
#include "engine/models/GltfFile.h"

namespace engine {

/// Makes a clip of an animation in a model file.
class ClipReader
{
public:
    /// Paths of the file's objects from the template's root down; none for those that aren't part of it.
    using Paths = std::vector<std::optional<std::string>>;

    /// None if nothing in it moves an object. Takes the frames of all its channels from `framesLeft`, or
    /// throws.
    static AnimationClip* Read(const GltfFile& file, const GltfFile::Json& animation, const Paths& paths,
        const std::string& name, size_t& framesLeft);
};

}
