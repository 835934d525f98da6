#pragma once
#include "engine/physics/Collider.h"
#include "framework/languages/LocalizedText.h"
#include "game/Game.h"

namespace game {

/// A kind of ground, known by the physics materials of its colliders.
class Surface : public DataAsset
{
public:
    LocalizedText title;
    bool isDefault = false;
    float speedScale = 1;
    std::vector<Ref<PhysicsMaterial>> physicMaterials;

    std::string Title() const { return title.ToString(); }
    float SpeedScale() const { return speedScale; }
    void SpeedScale(float value) { speedScale = value; }
    bool BelongsTo(const Collider* collider) const { return collider && BelongsTo(collider->Material()); }
    bool BelongsTo(const PhysicsMaterial* physicMaterial) const;

    DESCRIBE(Surface, DataAsset, (title, isDefault, speedScale, physicMaterials), ((void(float))SpeedScale))
};

using SurfaceEvent = BoundEvent<Surface*>;

/// All surfaces: those of the resources folder "Surfaces".
class SurfaceStorage
{
public:
    static const std::vector<Ref<Surface>>& Surfaces();
    static Surface* DefaultSurface();
    /// None for a material that no surface lists; the default one is no fallback.
    static Surface* GetSurfaceFor(const PhysicsMaterial* physicMaterial);
    static Surface* GetSurfaceFor(const Collider* collider);
};

}
