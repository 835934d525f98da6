/*
 * Thins out particles for a picture and gives them back after it. Clear swaps each affected
 * system's list for a shorter one and keeps the full one in cleared, from which PutBack restores
 * it.
 */
#include "game/stories/photos/ClearAir.h"
#include "engine/rendering/Renderers.h"
#include "game/camera/sight/Scenery.h"
#include "game/camera/sight/WayOffFace.h"

namespace game {

namespace {

bool IsPartlyHidden(Vec3 middle, float reach, Vec3 lens)
{
    // Turned to face the lens, so that the four outer points lie across the line of sight, not
    // along it.
    const Quat view = Quat::Look(middle - lens);
    return std::ranges::any_of(std::array{Vec3::Zero, Vec3::Right, Vec3::Left, Vec3::Up, Vec3::Down},
        [&](Vec3 side) { return !Scenery::IsSeen(middle + view * side * reach, nullptr, lens); });
}

}

void ClearAir::Clear(const std::vector<Bounds>& faces, Vec3 lens)
{
    for (const Renderer* renderer : Renderers::All()) {
        const Ref<ParticleSystem> flying = renderer->Get<ParticleSystem>();
        if (!flying || flying->Particles().empty())
            continue;
        const Material* look = renderer->materials.empty() ? nullptr : renderer->materials.front().Get();
        const bool isWhole = look && look->Float("_Whole") > 0; // It fades where its middle is hidden.
        std::vector<Particle> rest = flying->Particles();
        const auto gone = std::erase_if(rest, [&](const Particle& particle) {
            // Faces and lens are in world space, so local particles are converted first.
            const Vec3 at =
                flying->inWorldSpace ? particle.position : flying->transform->PointToWorld(particle.position);
            // Half the size: a particle 0.4 wide reaches 0.2, and is tested for cover 0.1 from its
            // middle.
            const float reach = flying->SizeOf(particle) / 2;
            return (isWhole && IsPartlyHidden(at, reach / 2, lens)) ||
                std::ranges::any_of(faces,
                    [&](const Bounds& face) { return WayOffFace(at, reach, face, lens) != Vec3::Zero; });
        });
        if (gone > 0)
            cleared.emplace_back(flying, std::exchange(flying->Particles(), std::move(rest)));
    }
}

void ClearAir::PutBack()
{
    // A system may have been destroyed meanwhile; its list is then dropped.
    for (auto& [flying, all] : cleared)
        if (flying)
            flying->Particles() = std::move(all);
    cleared.clear();
}

}
