#include "engine/rendering/Camera.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/WayOffFace.h"

namespace game {

/// Moves each of its things off the faces that it would lie over.
static void MoveOffFaces(auto&& things, const auto& move)
{
    const Camera* camera = Camera::Main();
    if (!camera || things.empty())
        return;
    const Vec3 lens = camera->transform->Position();
    for (const MustSee::Kind kind : {MustSee::HisFace, MustSee::Face})
        for (const MustSee& face : MustSee::Of(kind))
            for (auto& thing : things)
                move(thing, face.box, lens);
}

/// Lets the pictures that come off a thing fly beside and above faces, where they would fly past them. For
/// particles in the space of the world.
class PassesFaces : public Component
{
public:
    using Requires = Classes<ParticleSystem>;

    void OnAfterFrame() override
    {
        ParticleSystem& system = *Get<ParticleSystem>();
        MoveOffFaces(system.Particles(), [&](Particle& particle, const Bounds& face, Vec3 lens) {
            const float size = std::max(particle.startSize, system.SizeOf(particle));
            particle.position += WayOffFace(particle.position, size / 2, face, lens);
        });
    }

    DESCRIBE(PassesFaces, Component, ())
};

/// The look of a thing that turns up where he lies, such as a coin: beside a face rather than before it.
class BesideFaces : public Component
{
public:
    float radius = 0.2f;

    void OnAfterFrame() override
    {
        if (!transform->Parent())
            return;
        Vec3 place = transform->Parent()->Position();
        MoveOffFaces(std::span(&place, 1), [this](Vec3& middle, const Bounds& face, Vec3 lens) {
            middle += WayOffFace(middle, radius, face, lens);
        });
        transform->Position(place);
    }

    DESCRIBE(BesideFaces, Component, (radius))
};

}
