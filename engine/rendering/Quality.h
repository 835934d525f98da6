#pragma once
#include "engine/core/Scene.h"
#include "engine/data/Asset.h"

namespace engine {

/// What the player's choice of quality changes, and what else the picture costs.
class RenderSettings : public DataAsset
{
public:
    float renderScale = 1;
    float shadowDistance = 30;
    float detailBias = 1; ///< Above 1 details stay longer.

    /// Above the lowest level, what is brighter than white stays so until the picture is finished.
    bool hdr = true;

    // Wishes that are kept for whoever asks: there is one way of drawing, which tones its colours by itself.
    int gradingMode = 0;
    int gradingTableSize = 32;

    static RenderSettings* Current();

    DESCRIBE(RenderSettings, DataAsset,
        (renderScale, shadowDistance, detailBias, hdr, gradingMode, gradingTableSize))
};

/// A part of the drawing by name, and how all is drawn. These too are kept for whoever asks.
class RenderFeature : public DataAsset
{
public:
    bool isActive = true;

    DESCRIBE(RenderFeature, DataAsset, (isActive))
};
class RendererSettings : public DataAsset
{
public:
    int mode = 0;
    std::vector<Ref<RenderFeature>> features;

    DESCRIBE(RendererSettings, DataAsset, (mode, features))
};

/// The levels from which the player chooses.
class Quality
{
public:
    static int Count();
    static const std::vector<std::string>& Names();
    static int Level();
    /// Without `applyExpensive` HDR and the size of shadow maps wait for the next scene.
    static void Level(int value, bool applyExpensive = true);
    static void Raise(bool applyExpensive = true) { Level(Level() + 1, applyExpensive); }
    static void Lower(bool applyExpensive = true) { Level(Level() - 1, applyExpensive); }
    /// After a real change: the previous level and the present one.
    static inline Event<int, int> Changed;

    // What may be changed for a while, such as for what is seen in a mirror; another level brings its own.
    static int LampsPerRenderer();
    static void LampsPerRenderer(int value);
    static bool Shadows();
    static void Shadows(bool value);

    // What the level means for the drawing code.
    static int ShadowMapSize(); ///< 0: no shadows.
    static int ShadowLamps();
    static int Samples(); ///< Of multisampling (MSAA).
    static bool IsHdr();
    static void ApplyExpensive(Scene, LoadMode);
};

}
