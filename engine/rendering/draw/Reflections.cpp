/*
 * Draws what reflection probes see into panoramas and finds the probe that a glossy thing should
 * mirror. Update lets probes draw their sides through LookAround, then fills and sorts the ready
 * list, on which At and Find rely. Each side is drawn into one shared square target and projected
 * from there into the probe's own panorama, whose mip levels are made last. Probes enter and leave
 * through OnEnable and OnDisable, and the lists hold bare pointers to them.
 */
#include "engine/rendering/draw/Reflections.h"
#include "engine/maths/Sort.h"
#include "engine/rendering/Quality.h"
#include "engine/rendering/draw/Drawing.h"
#include "engine/rendering/draw/RenderTarget.h"
#include "engine/rendering/draw/State.h"
#include "engine/rendering/draw/UploadedTexture.h"
#include "engine/rendering/draw/View.h"

namespace engine {

/// An equirectangular map: all directions in one picture, left to right once round and below to above.
class Panorama
{
public:
    RenderTarget picture;
};

namespace {

// Shared by all probes, as a side is needed only until it is in the panorama; going from one
// resolution to another allocates it anew.
RenderTarget side;

// Right, up and ahead.
constexpr Vec3 ways[6][3] = {{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}, {{0, 0, -1}, {0, 1, 0}, {1, 0, 0}},
    {{-1, 0, 0}, {0, 1, 0}, {0, 0, -1}}, {{0, 0, 1}, {0, 1, 0}, {-1, 0, 0}},
    {{1, 0, 0}, {0, 0, -1}, {0, 1, 0}}, {{1, 0, 0}, {0, 0, 1}, {0, -1, 0}}};

void DrawSide(const ReflectionProbe& probe, RenderTarget& panorama, const Vec3 (&way)[3])
{
    View view;
    view.eye = probe.transform->Position();
    view.right = way[0], view.up = way[1], view.forward = way[2];
    // Planes of 0 and 0 become 0.001 and 0.002, so the range of depths is never empty.
    view.nearPlane = std::max(probe.nearPlane, 0.001f);
    view.farPlane = std::max(probe.farPlane, view.nearPlane * 2);
    view.layers = probe.cullingMask.bits;
    view.FindSides();
    Drawing::DrawFrom(view, side);

    panorama.Use();
    State::Invalidate();
    State::Blending(Blend::Opaque);
    State::Depth(DepthTest::Always, false);
    const Program& program = Programs::OfScreen("panorama.glsl");
    State::Use(program);
    const GLint places[] = {program.viewRight, program.viewUp, program.viewAhead};
    for (int i = 0; i < 3; ++i) {
        const Vec4 axis{way[i].x, way[i].y, way[i].z, 0};
        gl::Uniform4fv(places[i], 1, &axis.x);
    }
    UploadedTexture::BindTo(MainUnit, side.ColorTexture());
    Drawing::CoverScreen(program);
}

// The rougher the thing, the smaller the mip level that it shows.
void MakeLevels(const RenderTarget& panorama)
{
    UploadedTexture::BindForWriting(panorama.ColorTexture());
    // MakeTexture allowed level 0 alone. A panorama of 256 by 128 goes down to 4 by 2 at level 6.
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 6);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    // The left and right edges meet in the same direction, so filtering has to run across them;
    // above and below stay clamped.
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_REPEAT);
    gl::GenerateMipmap(GL_TEXTURE_2D);
}

float Volume(const ReflectionProbe& probe) { return probe.size.x * probe.size.y * probe.size.z; }

}

void Reflections::LookAround(ReflectionProbe& probe)
{
    const int size = Clamp(probe.resolution, 16, 1024);
    if (!probe.drawn)
        probe.drawn = std::make_shared<Panorama>();
    RenderTarget& panorama = probe.drawn->picture;
    if (!panorama.IsThere() || panorama.Height() != size)
        probe.sidesToDraw = ReflectionProbe::sides;
    // At least one side in each update, so a whole turn is spread over as many updates as there
    // are sides.
    if (probe.mode == ReflectionProbeMode::Realtime)
        probe.sidesToDraw = std::max(probe.sidesToDraw, 1);
    if (!probe.sidesToDraw)
        return;
    panorama.Resize(size * 2, size, RenderTarget::Kind::Color);
    side.Resize(size, size, RenderTarget::Kind::ColorAndDepth);
    for (; probe.sidesToDraw > 0; --probe.sidesToDraw) {
        DrawSide(probe, panorama, ways[probe.nextSide]);
        probe.nextSide = (probe.nextSide + 1) % ReflectionProbe::sides;
    }
    MakeLevels(panorama);
}

void Reflections::Update()
{
    ready.clear();
    if (all.empty() || Quality::Level() == 0)
        return;
    // Before any is ready, so that none sees another's picture, which may be half drawn.
    for (ReflectionProbe* probe : all)
        if (probe->mode != ReflectionProbeMode::Custom)
            LookAround(*probe);
    for (const ReflectionProbe* probe : all)
        if (probe->mode != ReflectionProbeMode::Custom || probe->picture)
            ready.push_back(probe);
    // Find takes the first box that holds the point, so this order makes it the smallest; equal
    // ones keep the order in which they were enabled.
    StableSort(
        ready, [](const ReflectionProbe* a, const ReflectionProbe* b) { return Volume(*a) < Volume(*b); });
}

const ReflectionProbe* Reflections::Find(Vec3 point)
{
    for (const ReflectionProbe* probe : ready)
        if (probe->Bounds().Contains(point))
            return probe;
    return nullptr;
}

bool Reflections::ShowOn(const MaterialValues& material)
{
    return material.shader <= ShaderId::Dither && material.surface.x > 0.6f;
}

GLuint Reflections::TextureOf(const ReflectionProbe& probe)
{
    // Cameras may draw on demand before it has looked around for the first time.
    return probe.mode == ReflectionProbeMode::Custom || !probe.drawn ? UploadedTexture::Of(probe.picture)
                                                                     : probe.drawn->picture.ColorTexture();
}

void Reflections::Remove(ReflectionProbe& probe)
{
    // Both lists, since ready keeps its pointers until the next Update and the probe may be gone
    // by then.
    std::erase(all, &probe);
    std::erase(ready, &probe);
}

void Reflections::Release()
{
    // The list of all stays, as its probes are still enabled; LookAround notices through IsThere
    // when a panorama is lost.
    ready.clear();
    side.Release();
}

void ReflectionProbe::OnEnable() { Reflections::Add(*this); }
void ReflectionProbe::OnDisable() { Reflections::Remove(*this); }

}
