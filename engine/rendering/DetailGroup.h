#pragma once
#include "engine/rendering/Renderer.h"

namespace engine {

/// Levels of detail (LOD): shows one of several renderers, the simpler the smaller the thing is on screen.
class DetailGroup : public Component
{
public:
    static constexpr bool isBehaviour = false;

    struct Level
    {
        float height = 0; ///< Below this share of the screen's height the next level takes over.
        std::vector<Ref<Renderer>> renderers;
        DESCRIBE(Level, void, (height, renderers))
    };
    std::vector<Level> levels; ///< The most detailed first.

    /// Shows this level whatever the distance; -1 leaves it to the camera again.
    void Force(int level) { forced = level; }
    void RecomputeBounds() { isMeasured = false; }

    void OnDisable() override;
    /// Chooses for every group by what the main camera sees.
    static void ChooseAll();
    void OnEnable() override;

private:
    void Measure();
    int Choose(const class Camera* camera) const;
    void Show(int level);

    int forced = -1;
    int shown = -2;
    bool isMeasured = false;
    float size = 1;
    Vec3 center;

    DESCRIBE(DetailGroup, Component, (levels), (Force, RecomputeBounds))
};

}
