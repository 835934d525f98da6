/*
 * Loads the surfaces once, on first use, and looks them up by physics material. The first one
 * marked as default is the default surface; if none is marked, the first loaded takes its place
 * with a warning. With no surfaces at all, the default is none.
 */
#include "game/entities/sensing/Surface.h"
#include "engine/system/Reset.h"

namespace game {

namespace {

struct Known
{
    // Being a member initialiser, this runs before the constructor's body, which searches the
    // list.
    std::vector<Ref<Surface>> surfaces = Resources::LoadAll<Surface>("Surfaces");
    Ref<Surface> defaultSurface;

    Known()
    {
        const auto marked =
            std::ranges::find_if(surfaces, [](const Ref<Surface>& surface) { return surface->isDefault; });
        if (marked != surfaces.end()) {
            defaultSurface = *marked;
        } else if (surfaces.empty()) {
            Log::Warning("No surface loaded!");
        } else {
            defaultSurface = surfaces.front();
            Log::Warning(
                {}, "No surface marked as default, the 1st one {0} is chosen to be default", defaultSurface);
        }
    }
};

std::optional<Known> known;
const ResetAtStart forgetSurfaces{[] { known.reset(); }};

// Loads on the first call and after a reset; references handed out before a reset no longer hold
// after it.
const Known& Loaded() { return known ? *known : known.emplace(); }

}

bool Surface::BelongsTo(const PhysicsMaterial* physicMaterial) const
{
    return physicMaterial &&
        std::find(physicMaterials.begin(), physicMaterials.end(), physicMaterial) != physicMaterials.end();
}

const std::vector<Ref<Surface>>& SurfaceStorage::Surfaces() { return Loaded().surfaces; }
Surface* SurfaceStorage::DefaultSurface() { return Loaded().defaultSurface; }

Surface* SurfaceStorage::GetSurfaceFor(const PhysicsMaterial* physicMaterial)
{
    // If two surfaces list the same material, the one loaded first wins.
    for (const Ref<Surface>& surface : Surfaces())
        if (surface && surface->BelongsTo(physicMaterial))
            return surface;
    return nullptr;
}

Surface* SurfaceStorage::GetSurfaceFor(const Collider* collider)
{
    return collider ? GetSurfaceFor(collider->Material()) : nullptr;
}

}
