#pragma once
#include "game/entities/sensing/Surface.h"

namespace game {

/// Base of those that know on which surface something is.
class SurfaceDetector : public Component
{
public:
    SurfaceEvent onSurfaceChange;

    Event<SurfaceDetector*, Surface*, Surface*> SurfaceChanged; ///< With the new one, then the old one.

    Collider* TouchingCollider() const { return touchingCollider; }
    /// A collider of no known surface changes nothing.
    void TouchingCollider(Collider* value);
    Surface* CurrentSurface() const { return currentSurface; }
    void CurrentSurface(Surface* value);

private:
    Ref<Collider> touchingCollider;
    Ref<Surface> currentSurface;

    DESCRIBE(SurfaceDetector, Component, (onSurfaceChange),
        ((void(Collider*))TouchingCollider, (void(Surface*))CurrentSurface))
};

/// Tells how much of a body with many detectors is on each surface.
class SurfaceDetectorsGroup : public Component
{
public:
    bool getDetectorsInChildren = true;
    bool logInfo = false;

    std::vector<Ref<SurfaceDetector>>& Detectors();
    /// The share of the detectors that are on it, 0 to 1.
    float GetSurfaceWeight(const Surface* surface);

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnSurfaceChanged(SurfaceDetector* detector, Surface* surface, Surface* previous);
    void Recount();

    std::optional<std::vector<Ref<SurfaceDetector>>> detectors;
    std::vector<int> countBySurfaces; ///< In the order of the storage.

    DESCRIBE(SurfaceDetectorsGroup, Component, (getDetectorsInChildren, logInfo))
};

}
