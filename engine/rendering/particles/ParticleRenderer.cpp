/*
 * Hands the living particles of a ParticleSystem to the draw list and tells how much room they
 * take. Show needs a system, a particle and a shared material, even for meshes. Pictures are
 * gathered into one piece of geometry in world space, while meshes are added one by one with their
 * own matrix and tint.
 */
#include "engine/rendering/particles/ParticleRenderer.h"
#include "engine/rendering/draw/DrawList.h"
#include "engine/rendering/particles/ParticleSystem.h"

namespace engine {

ParticleSystem* ParticleRenderer::System() const
{
    // The system is looked up on first use and then kept; as long as there is none, each call
    // searches again.
    if (!system)
        system = object->Get<ParticleSystem>();
    return system;
}

Bounds ParticleRenderer::Bounds() const
{
    const ParticleSystem* system = System();
    if (!system || system->Particles().empty())
        return {transform->Position(), {}};
    engine::Bounds box{system->Particles().front().position, {}};
    float largest = 0;
    for (const Particle& particle : system->Particles()) {
        box.Unite(particle.position);
        largest = std::max(largest, system->SizeOf(particle));
    }
    // Positions are only centres. A picture of size 1 reaches about 0.71 from its centre to a
    // corner, so the box needs a margin.
    box.Grow(largest * 2);
    return system->inWorldSpace ? box : box.Transformed(transform->ToWorld());
}

Bounds ParticleRenderer::LocalBounds() const { return Bounds().Transformed(transform->ToLocal()); }

void ParticleRenderer::ShowPictures(DrawList& list, const ParticleSystem& system) const
{
    // These keep their memory between calls and are shared by all particle renderers, so two calls
    // must not overlap.
    static std::vector<UiVertex> vertices;
    static std::vector<uint32_t> indices;
    vertices.clear();
    indices.clear();
    const View& view = list.Seen();
    const Affine& toWorld = transform->ToWorld();
    const float scale = system.inWorldSpace ? 1 : std::abs(transform->WorldScale().x);
    for (const Particle& particle : system.Particles()) {
        const Vec3 center = system.inWorldSpace ? particle.position : toWorld.Point(particle.position);
        const float half = system.SizeOf(particle) * scale / 2;
        Vec3 right = view.right, up = view.up;
        // The picture's up follows the movement, and its right stays perpendicular to the view
        // direction, which turns it towards the camera around its path.
        if (alongVelocity) {
            const Vec3 way = system.TotalVelocity(particle);
            up = Normalize(system.inWorldSpace ? way : toWorld.Vector(way));
            right = Normalize(Cross(up, view.forward));
        } else if (particle.rotation.z != 0) {
            // Both axes are worked out from the view's, not from each other. At 90 degrees the
            // picture's top points to the view's right.
            const float angle = particle.rotation.z * Radians, c = std::cos(angle), s = std::sin(angle);
            right = view.right * c - view.up * s;
            up = view.right * s + view.up * c;
        }
        right *= half;
        up *= half;
        const Color32 color = system.ColorOf(particle);
        const auto first = static_cast<uint32_t>(vertices.size());
        vertices.push_back({center - right - up, {0, 0}, color});
        vertices.push_back({center - right + up, {0, 1}, color});
        vertices.push_back({center + right + up, {1, 1}, color});
        vertices.push_back({center + right - up, {1, 0}, color});
        // Two triangles share the diagonal from the first corner to the third; the second particle
        // gets 4, 5, 6 and 4, 6, 7.
        indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }
    // The corners are in world space already, so no further transform may be applied.
    list.Add(vertices, indices, Affine::Identity, SharedMaterial());
}

void ParticleRenderer::ShowMeshes(DrawList& list, const ParticleSystem& system) const
{
    size_t next = 0;
    for (const Particle& particle : system.Particles()) {
        // Meshes take turns: with three of them, the fourth particle gets the first again. An
        // empty entry draws nothing but still uses up its turn.
        const Mesh* mesh = meshes[next++ % meshes.size()];
        if (!mesh)
            continue;
        Quat rotation = Quat::Euler(particle.rotation);
        if (alongVelocity)
            rotation = Quat::Look(system.TotalVelocity(particle)) * rotation;
        const Affine own = Affine::From(particle.position, rotation, Vec3::One * system.SizeOf(particle));
        list.Tint(system.ColorOf(particle));
        list.Add(*mesh, system.inWorldSpace ? own : transform->ToWorld() * own, materials);
    }
    // The tint stays set in the list, so without this the last particle's colour would carry over
    // to what is added next.
    list.Tint(Color::White);
}

void ParticleRenderer::Show(DrawList& list) const
{
    const ParticleSystem* system = System();
    if (!system || system->Particles().empty() || !SharedMaterial())
        return;
    if (meshes.empty())
        ShowPictures(list, *system);
    else
        ShowMeshes(list, *system);
}

}
