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
        for (const MustSee& face : MustSee::Of(kind)) {
            constexpr float withEars = 1.4f; // A heart on them seems to be on the face.
            const Bounds head{face.box.center, face.box.extents * (kind == MustSee::Face ? withEars : 1)};
            for (auto& thing : things)
                move(thing, head, lens);
        }
}

/// Lets the pictures that come off a thing fly beside and above faces and writing, where they would fly past
/// them, and beside each other, or hearts would clump into a blob. For particles in the space of the world.
class PassesFaces : public Component
{
public:
    using Requires = Classes<ParticleSystem>;

    void OnAfterFrame() override
    {
        ParticleSystem& system = *Get<ParticleSystem>();
        const Camera* camera = Camera::Main();
        if (!camera || !system.inWorldSpace)
            return;
        KeepApart(system.Particles(), camera->transform->Position());
        MoveOffWriting(system.Particles(), camera->transform->Position());
        MoveOffFaces(system.Particles(), [&](Particle& particle, const Bounds& face, Vec3 lens) {
            const float size = std::max(particle.startSize, system.SizeOf(particle));
            particle.position += WayOffFace(particle.position, size / 2, face, lens);
        });
    }

private:
    static constexpr float radius = 0.4f; ///< No picture fills its corners.

    /// The younger ones make way, as they are still tiny.
    static void KeepApart(std::vector<Particle>& particles, Vec3 lens)
    {
        for (Particle& particle : particles)
            for (const Particle& older : particles)
                if (older.age > particle.age)
                    particle.position += WayOffFace(particle.position, particle.startSize * radius,
                        {older.position, Vec3::One * (older.startSize * radius)}, lens);
    }
    /// Off that part of the line that is nearest.
    static void MoveOffWriting(std::vector<Particle>& particles, Vec3 lens)
    {
        for (const MustSee& writing : MustSee::Of(MustSee::Text)) {
            Bounds line = writing.box;
            const float height = std::exchange(line.extents.y, 0.0f);
            const Vec3 ahead = (line.center - lens).Normalized();
            const float far = Distance(line.center, lens);
            for (Particle& particle : particles) {
                const Vec3 way = particle.position - lens;
                const Vec3 behind = lens + way * (far / std::max(Dot(way, ahead), 0.1f));
                particle.position += WayOffFace(particle.position, particle.startSize * radius,
                    {line.ClosestPoint(behind), Vec3::One * height}, lens);
            }
        }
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
