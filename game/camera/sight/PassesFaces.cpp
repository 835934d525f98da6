#include "engine/rendering/Camera.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "game/camera/sight/MustSee.h"

namespace game {

/// Lets the pictures that come off a thing fly beside and above faces, where they would fly past them. For
/// particles in the space of the world.
class PassesFaces : public Component
{
public:
    using Requires = Classes<ParticleSystem>;

    void OnAfterFrame() override
    {
        ParticleSystem& system = *Get<ParticleSystem>();
        const Camera* camera = Camera::Main();
        if (system.Particles().empty() || !camera)
            return;
        const Vec3 lens = camera->transform->Position();
        constexpr float turned = 1.5f; // In a close-up he is drawn with his face to the lens.
        std::vector<Particle> moved;
        for (const MustSee::Kind kind : {MustSee::HisFace, MustSee::Face})
            for (const MustSee& face : MustSee::Of(kind)) {
                const Bounds box{face.box.center, face.box.extents * (kind == MustSee::HisFace ? turned : 1)};
                for (size_t i = 0; i < system.Particles().size(); ++i) {
                    const Particle& particle = moved.empty() ? system.Particles()[i] : moved[i];
                    const Vec3 way = WayOff(particle.position,
                        std::max(particle.startSize, system.SizeOf(particle)) / 2, box, lens);
                    if (way == Vec3::Zero)
                        continue;
                    if (moved.empty())
                        moved = system.Particles();
                    moved[i].position += way;
                }
            }
        if (!moved.empty())
            system.Particles(std::move(moved));
    }

private:
    /// By which a disc no longer lies before a face.
    static Vec3 WayOff(Vec3 disc, float radius, const Bounds& face, Vec3 lens)
    {
        const Vec3 ahead = (face.center - lens).Normalized();
        const float far = Distance(face.center, lens), depth = Dot(disc - lens, ahead);
        const float size = std::max(face.extents.x, face.extents.y);
        if (depth <= 0 || depth > far + size)
            return {};
        const Vec3 aside = disc - lens - ahead * depth;
        const float clear = size * depth / far + radius;
        if (aside.Length() >= clear)
            return {};
        const Vec3 out = aside == Vec3::Zero ? Vec3::Up : aside.Normalized();
        return out * (clear - aside.Length());
    }

    DESCRIBE(PassesFaces, Component, ())
};

}
