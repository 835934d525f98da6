#pragma once
#include "engine/data/Asset.h"

namespace engine {

/// A film. Its length is known from the start; its pictures are read when it is played.
class VideoClip : public DataAsset
{
public:
    std::string file; ///< An ivf file of VP8 pictures; empty: it keeps its time and shows nothing.
    float length = 0; ///< Seconds.

    DESCRIBE(VideoClip, DataAsset, (length))
};

}
