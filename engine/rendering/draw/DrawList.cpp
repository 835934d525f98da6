/*
 * Turns what a view sees into few instanced OpenGL calls. Begin empties the list for a view and a
 * purpose; Collect has each visible renderer add its geometry, which AddItem stores with a kin, a
 * hash of what the things in one call must share. Prepare sorts the items, joins neighbours of
 * equal kin into calls and uploads their instance data. Only then can the drawing methods hand
 * calls to Issue, which sets the state and draws. The sorting vectors and the instance buffer are
 * shared by all lists.
 */
#include "engine/rendering/draw/DrawList.h"
#include "engine/data/ProjectSettings.h"
#include "engine/rendering/Quality.h"
#include "engine/rendering/Renderers.h"
#include "engine/rendering/draw/Context.h"
#include "engine/rendering/draw/Lighting.h"
#include "engine/rendering/draw/Reflections.h"
#include "engine/rendering/draw/RingBuffer.h"
#include "engine/rendering/draw/State.h"
#include "engine/rendering/draw/UploadedTexture.h"
#include <bit>
#include <cassert>
#include <limits>
#include <numeric>

namespace engine {

namespace {

// What the shader reads for each instance. Eight vectors and four integers of 32 bits make 144
// bytes, and WriteInstance copies them as they lie here, so a change of order or size needs the
// same change in the shaders.
struct Instance
{
    Vec4 x, y, z, color, emission, surface, tiling, extra;
    std::array<uint32_t, 4> bits;
};
static_assert(sizeof(Instance) == Programs::instanceSize);

/// Things of one kin, drawn together.
struct Group
{
    uint64_t kin;
    int queue;
    float depth; ///< Of the nearest.
    // How many items the group has, and where the next of them goes in the order; start moves on
    // while the order is filled.
    uint32_t count, start;
};
std::vector<Group> groups;
std::vector<int> table; ///< Finds a group by its kin: a hash table with open addressing, -1 where it is free.
std::vector<uint32_t> groupOf, ranks, order;

void ClearGroups(size_t most)
{
    groups.clear();
    // A power of two lets a mask replace the remainder, and at most half the places get used, so a
    // search always meets a free one. 100 items give a table of 256.
    table.assign(std::bit_ceil(std::max<size_t>(64, most * 2)), -1);
}

uint32_t FindGroup(uint64_t kin, int queue)
{
    const size_t last = table.size() - 1;
    // Starts at the low bits of the kin and steps on, wrapping at the end, until it meets the same
    // kin or a free place.
    size_t place = kin & last;
    while (table[place] >= 0 && groups[table[place]].kin != kin)
        place = (place + 1) & last;
    if (table[place] < 0) {
        table[place] = static_cast<int>(groups.size());
        // The largest float as depth lets the first item's depth win in OrderOpaque.
        groups.push_back({kin, queue, std::numeric_limits<float>::max(), 0, 0});
    }
    return table[place];
}

// A call may claim a whole block, wherever it begins.
constexpr size_t largestBlock = 65536;
RingBuffer instanceBuffer(GL_UNIFORM_BUFFER, largestBlock);

size_t Alignment()
{
    // Asked once and kept, so the first call needs a current context; Prepare checks for one
    // before it gets here. 256 stays if the driver gives no answer.
    static const size_t alignment = [] {
        GLint value = 256;
        gl::GetIntegerv(GL_UNIFORM_BUFFER_OFFSET_ALIGNMENT, &value);
        return static_cast<size_t>(value);
    }();
    return alignment;
}

uint64_t Mix(uint64_t hash, uint64_t value)
{
    hash = (hash ^ value) * 0x9e3779b97f4a7c15;
    // Folds the upper half into the lower, because FindGroup looks only at the low bits.
    return hash ^ hash >> 32;
}

// Works out which features the shader program must have for a material. Flags count only with a
// texture, apart from Sticker, which asks for details by itself.
int NeedsOf(const MaterialValues& material, const Texture* texture)
{
    int needs = 0;
    if (material.emissionMap || material.bump || (texture && material.flags) ||
        (material.flags & MaterialValues::Sticker))
        needs |= Programs::Details;
    if (material.surface.z > 0 || material.surface.w < 1)
        needs |= Programs::Holes;
    if (material.blend != Blend::Opaque)
        needs |= Programs::SeeThrough;
    return needs;
}

// A cut thing gets bit 24, which WriteInstance joins with the material's flags in the same
// integer, so those flags must leave this bit free.
uint32_t BitsOf(bool isCut) { return isCut << 24; } ///< Beside those of its material.

// A normal map of one pixel that points straight out: 128 is about 0 and 255 is 1 once the range
// is spread to -1 to 1. Issue binds it where a material with details has no bump map.
const Texture* FlatBump()
{
    static Ref<Texture2D> flat;
    if (!flat)
        flat = Texture2D::Make(Image{1, 1, 3, {128, 128, 255}}, false, "flat");
    return flat;
}

const MaterialValues& PlainUi()
{
    static Ref<Material> plain;
    if (!plain)
        plain = Material::Make("Ui", "plain");
    return plain->Values();
}

}

void DrawList::Begin(const View& newView, Purpose newPurpose)
{
    // Only the address is kept, so the view must outlive the collecting.
    view = &newView;
    purpose = newPurpose;
    placed.clear();
    items.clear();
    clips.clear();
    opaque.clear();
    transparent.clear();
    calls.clear();
    around.reset();
    shown.reset();
    opaqueCalls = 0;
    seenCount = triangleCount = 0;
    // How many pixels of error may go unnoticed when AddSlots picks a level of detail. A bias of 2
    // gives 0.75 for shadows and 0.4 otherwise; the lower limit of 0.01 prevents a division by
    // zero.
    unseenPixels =
        (purpose == Purpose::Shadow ? 1.5f : 0.8f) / std::max(RenderSettings::Current()->detailBias, 0.01f);
    hasLit = hasDecals = hasWhole = false;
    seeThrough = {};
}

// Gives the box of a renderer that belongs in this view, or nothing. Things that only cast shadows
// are left out of the picture, and things that cast none are left out of the other purposes. The
// box is worked out after these cheaper tests.
std::optional<Bounds> DrawList::BoxOf(const Renderer& renderer, const View& view, Purpose purpose)
{
    const int layer = renderer.object->Layer();
    if (!(view.layers >> layer & 1) || Renderers::IsHidden(renderer) ||
        renderer.shadowCasting ==
            (purpose == Purpose::RenderTarget ? ShadowCasting::ShadowsOnly : ShadowCasting::Off))
        return {};
    const Bounds box = renderer.Bounds();
    if (!view.Sees(box) || !view.Reaches(layer, box))
        return {};
    return box;
}

void DrawList::Collect(bool isDrawn)
{
    for (Renderer* renderer : Renderers::All()) {
        const std::optional<Bounds> box = BoxOf(*renderer, *view, purpose);
        if (!box)
            continue;
        // Set before Show runs, because Place and AddSlots read this box for depth, lighting and
        // detail.
        currentBox = *box;
        if (view->isCameras)
            Renderers::MarkSeen(*renderer);
        ++seenCount;
        Unite(around, currentBox);
        // Without drawing, the pass still counts the renderers and unites their boxes.
        if (!isDrawn)
            continue;
        current = renderer;
        renderer->Show(*this);
    }
    // What is added from now on belongs to no renderer, so Place gives it no id, lights or probe.
    current = nullptr;
}

// Stores what all items of one thing have in common and returns its index, which stays valid while
// the vector grows.
uint32_t DrawList::Place(const Affine& toWorld, float depth)
{
    Placed& place = placed.emplace_back();
    place.toWorld = toWorld;
    place.tint = tint;
    place.depth = depth;
    // A negative determinant means that the transform turns triangles inside out. A mirrored view
    // does so too, and the two cancel out, hence the comparison.
    place.isMirrored = (Dot(Cross(toWorld.x, toWorld.y), toWorld.z) < 0) != view->isMirrored;
    if (!current)
        return static_cast<uint32_t>(placed.size() - 1);
    place.id = current->Id();
    if (purpose == Purpose::RenderTarget) {
        static const ProjectSettings* settings = nullptr;
        static int water = 4, ignoreRaycast = 2;
        // The layers are looked up by name only when the current settings are another object than
        // last time. A name that isn't found falls back to 4 or 2.
        if (settings != &ProjectSettings::Current()) {
            settings = &ProjectSettings::Current();
            water = settings->Layer("Water") >= 0 ? settings->Layer("Water") : 4;
            ignoreRaycast = settings->Layer("Ignore Raycast") >= 0 ? settings->Layer("Ignore Raycast") : 2;
        }
        const int layer = current->object->Layer();
        place.seeThrough = layer == water ? SeeThrough::Strong
            : layer == ignoreRaycast      ? SeeThrough::Faint
                                          : SeeThrough::None;
        place.isShown = Peepholes::IsShown(current->object);
        if (place.isShown) {
            place.seeThrough = SeeThrough::None; // It has peepholes instead.
            Unite(shown, currentBox);
        }
        // Comes after the test above, so that a shown thing counts towards the box of None and not
        // of its layer.
        Unite(seeThrough[static_cast<int>(place.seeThrough)], currentBox);
        Lighting::Choose(currentBox, layer, place.bits);
        place.bits[2] = BitsOf(Peepholes::IsCut(current->object));
        place.probe = Reflections::At(currentBox.center);
    }
    return static_cast<uint32_t>(placed.size() - 1);
}

void DrawList::AddItem(const MaterialValues& material, const Triangles& triangles, uint32_t place,
    uint64_t geometry, const Texture* texture, int clip)
{
    // Transparent things cast no shadow here, so a shadow list holds opaque items only.
    if (triangles.count == 0 || (purpose == Purpose::Shadow && material.IsTransparent()))
        return;
    // Issue and the drawing methods read these properties from a call's first item alone, so
    // things that differ in them need different kins. Bit 0 is the mirroring, bits 1 and 2 how it
    // is seen through, bit 3 the cut and bit 4 whether it is shown: mirrored and cut adds 1 + 8 =
    // 9.
    uint64_t kin = Mix(Mix(material.kin, geometry),
        placed[place].isMirrored | static_cast<int>(placed[place].seeThrough) << 1 |
            (placed[place].bits[2] > 0) << 3 | placed[place].isShown << 4);
    // A call binds one reflection texture, so things at different probes can't share it.
    if (const ReflectionProbe* probe = placed[place].probe; probe && Reflections::ShowOn(material))
        kin = Mix(kin, probe->Id());
    const auto index = static_cast<uint32_t>(items.size());
    // The item points at the material's values and the texture without owning them; both must last
    // until the list is drawn.
    items.push_back({&material, triangles, texture, kin, place, clip});
    (material.IsTransparent() ? transparent : opaque).push_back(index);
    // Relies on the order of the shader ids: those up to Dither count as lit. Issue compares in
    // the same way.
    hasLit |= material.shader <= ShaderId::Dither && !material.IsTransparent();
    hasDecals |= PartOf(material) == Part::Decals;
    hasWhole |= PartOf(material) == Part::Whole;
}

void DrawList::Add(const Mesh& mesh, const Affine& toWorld, std::span<const Ref<Material>> materials)
{
    AddSlots(UploadedMesh::Of(mesh), mesh.SubMeshCount(), toWorld, materials);
}

void DrawList::Add(
    const UploadedMesh& mesh, int parts, const Affine& toWorld, std::span<const Ref<Material>> materials)
{
    AddSlots(mesh, parts, toWorld, materials);
}

void DrawList::AddSlots(
    const UploadedMesh& mesh, int parts, const Affine& toWorld, std::span<const Ref<Material>> materials)
{
    if (parts == 0)
        return;
    const uint32_t place = Place(toWorld, view->Depth(currentBox.center));
    // The longest axis stands for the scale. The tiny minimum keeps a thing that is scaled to
    // nothing from dividing by zero.
    const float scale = std::max({toWorld.x.Length(), toWorld.y.Length(), toWorld.z.Length(), 1e-6f});
    // Turns the error allowed in pixels into a length in the mesh's own units: with a pixel of
    // 0.01, 0.8 pixels and a scale of 2 it is 0.004.
    const int level = mesh.LevelWithin(view->PixelSizeAt(currentBox) * unseenPixels / scale);
    for (size_t slot = 0; slot < materials.size(); ++slot) {
        const Material* material = materials[slot];
        if (!material)
            continue;
        const MaterialValues& values = material->Values();
        // Materials beyond the mesh's parts ask for part -1 instead of one that isn't there.
        const Triangles triangles =
            mesh.Part(static_cast<int>(slot) < parts ? static_cast<int>(slot) : -1, level);
        // The vertex arrays fill the upper half of the key and the first index the lower, so equal
        // parts of one mesh at one level come together.
        AddItem(values, triangles, place,
            uint64_t(triangles.arrays) << 32 | triangles.first << 1 | (triangles.count > 0), values.main);
    }
}

void DrawList::Add(std::span<const UiVertex> vertices, std::span<const uint32_t> indices,
    const Affine& toWorld, const Material* material, const Texture* texture)
{
    if (indices.empty() || purpose == Purpose::Shadow)
        return;
    // Without a material the plain one for the user interface serves, and a texture that is passed
    // in goes before the material's own.
    const MaterialValues& values = material ? material->Values() : PlainUi();
    const uint32_t place = Place(toWorld, view->Depth(currentBox.center));
    const Triangles triangles = Stream::Add(vertices, indices);
    AddItem(values, triangles, place, triangles.first, texture ? texture : values.main.Get());
}

void DrawList::Add(const CanvasDrawing& canvas)
{
    if (canvas.indices.empty())
        return;
    // The depth comes from the canvas's origin, since currentBox belongs to renderers.
    const uint32_t place = Place(canvas.toWorld, view->Depth(canvas.toWorld.origin));
    if (canvas.mode == CanvasDrawing::Mode::World) // Such as the picture on a television.
        placed[place].bits[2] = BitsOf(Peepholes::IsCut(canvas.object.Get()));
    // All batches share one upload; each then takes its own range of the indices.
    const Triangles all = Stream::Add(canvas.vertices, canvas.indices);
    for (const UiBatch& batch : canvas.batches) {
        // Skips a batch that reaches past the indices. Adding in size_t keeps the sum from
        // wrapping at 32 bits.
        if (size_t(batch.firstIndex) + batch.indexCount > canvas.indices.size())
            continue;
        const MaterialValues& values = batch.material ? batch.material->Values() : PlainUi();
        int clip = -1;
        if (batch.clip) {
            clip = static_cast<int>(clips.size());
            const Vec2 min = batch.clip->Min(), max = batch.clip->Max();
            clips.push_back({min.x, min.y, max.x, max.y});
        }
        // Arrays of 0 mark streamed geometry, for which Issue takes the stream's arrays and start.
        const Triangles triangles{0, GL_UNSIGNED_INT, all.first + batch.firstIndex, batch.indexCount};
        AddItem(values, triangles, place, triangles.first,
            batch.texture ? batch.texture.Get() : values.main.Get(), clip);
    }
}

// Equal things come together for instancing; the groups go by queue, then from near to far, so that overdraw
// costs little.
void DrawList::OrderOpaque()
{
    ClearGroups(opaque.size());
    groupOf.resize(opaque.size());
    for (size_t i = 0; i < opaque.size(); ++i) {
        const Item& item = items[opaque[i]];
        groupOf[i] = FindGroup(item.kin, item.material->queue);
        Group& group = groups[groupOf[i]];
        group.depth = std::min(group.depth, placed[item.placed].depth);
        ++group.count;
    }
    ranks.resize(groups.size());
    std::iota(ranks.begin(), ranks.end(), 0);
    // Equal queue and depth fall back to the group's number, the order in which the groups were
    // first met, so the result doesn't vary between runs of the sort.
    std::sort(ranks.begin(), ranks.end(), [](uint32_t a, uint32_t b) {
        const Group &x = groups[a], &y = groups[b];
        return x.queue != y.queue ? x.queue < y.queue : x.depth != y.depth ? x.depth < y.depth : a < b;
    });
    uint32_t start = 0;
    // Each group gets the sum of the counts before it: groups of 2, 3 and 1 items start at 0, 2
    // and 5. The loop below then drops every item into its group's next place, without sorting
    // single items.
    for (uint32_t rank : ranks) {
        groups[rank].start = start;
        start += groups[rank].count;
    }
    order.resize(opaque.size());
    for (size_t i = 0; i < opaque.size(); ++i)
        order[groups[groupOf[i]].start++] = opaque[i];
    assert(start == opaque.size());
}

// Sorts single items by queue, then from far to near, as blending needs. Equal depths go by id and
// then by the order of adding, so that they don't flicker. Instancing happens only where
// neighbours chance to be of one kin.
void DrawList::OrderTransparent()
{
    order = transparent;
    std::sort(order.begin(), order.end(), [this](uint32_t a, uint32_t b) {
        const Item &x = items[a], &y = items[b];
        if (x.material->queue != y.material->queue)
            return x.material->queue < y.material->queue;
        const Placed &p = placed[x.placed], &q = placed[y.placed];
        return p.depth != q.depth ? p.depth > q.depth : p.id != q.id ? p.id < q.id : a < b;
    });
}

void DrawList::WriteInstance(const Item& item, uint8_t* to) const
{
    const Placed& place = placed[item.placed];
    const Affine& m = place.toWorld;
    const MaterialValues& v = *item.material;
    // The axes are columns, but the shader gets rows, each with its part of the origin at the end,
    // so a row times (position, 1) gives one world coordinate.
    const Instance instance{{m.x.x, m.y.x, m.z.x, m.origin.x}, {m.x.y, m.y.y, m.z.y, m.origin.y},
        {m.x.z, m.y.z, m.z.z, m.origin.z}, Scale(v.color, place.tint), v.emission, v.surface, v.tiling,
        v.extra, {place.bits[0], place.bits[1], (IsCut(item) ? place.bits[2] : 0) | v.flags, place.bits[3]}};
    std::memcpy(to, &instance, sizeof(instance));
}

void DrawList::WriteInstances(std::span<const uint32_t> sorted)
{
    const size_t alignment = Alignment();
    const auto most = static_cast<size_t>(Programs::MostInstances());
    for (size_t i = 0; i < sorted.size();) {
        const Item& first = items[sorted[i]];
        size_t end = i + 1;
        // A call takes neighbours of the same kin up to the limit of one block. An item with a
        // clip starts a call that nothing joins, because the clip is set once for the whole call.
        while (end < sorted.size() && end - i < most && items[sorted[end]].kin == first.kin && first.clip < 0)
            ++end;
        // OpenGL takes a uniform range only at a multiple of the alignment: 300 bytes at an
        // alignment of 256 go on at 512.
        const size_t offset = (instances.size() + alignment - 1) / alignment * alignment;
        calls.push_back({sorted[i], static_cast<uint32_t>(end - i), static_cast<uint32_t>(offset)});
        triangleCount += static_cast<int>(first.triangles.count / 3 * (end - i));
        instances.resize(offset + (end - i) * sizeof(Instance));
        for (size_t at = offset; i < end; ++i, at += sizeof(Instance))
            WriteInstance(items[sorted[i]], &instances[at]);
    }
}

// Must run after everything was added and before any drawing. Without a context it leaves the list
// without calls, so the drawing methods do nothing.
void DrawList::Prepare()
{
    if (!Context::IsThere())
        return;
    instances.clear();
    OrderOpaque();
    WriteInstances(order);
    // Marks where the opaque calls end. They must be written first, because the drawing methods
    // split the calls here; the order vector is then used again for the transparent ones.
    opaqueCalls = calls.size();
    OrderTransparent();
    WriteInstances(order);
    if (calls.empty())
        return;
    const size_t start = instanceBuffer.Write(instances.data(), instances.size(), Alignment());
    for (Call& call : calls) {
        // The offsets counted from the start of this list's data; now they count from the start of
        // the shared buffer. Both parts are multiples of the alignment, so the sum is one too.
        call.offset += static_cast<uint32_t>(start);
        assert(call.offset % Alignment() == 0);
    }
}

void DrawList::Release() { instanceBuffer.Release(); }

// Draws one call with the material, texture and placing of its first item; equal kin is what lets
// that item speak for the others.
void DrawList::Issue(const Call& call, Style style) const
{
    const Item& item = items[call.item];
    const MaterialValues& material = *item.material;
    const bool isDepthOnly = purpose == Purpose::Shadow || style == Style::Depth;
    int needs = NeedsOf(material, item.texture) | (IsCut(item) ? Programs::Holes : 0);
    if (const ReflectionProbe* probe = placed[item.placed].probe;
        probe && !isDepthOnly && Reflections::ShowOn(material))
    {
        needs |= Programs::Reflections;
        UploadedTexture::BindTo(ReflectionUnit, Reflections::TextureOf(*probe));
    } else if (material.shader == ShaderId::Mirror) {
        UploadedTexture::BindTo(ReflectionUnit, UploadedTexture::Of(material.reflection));
    }
    if (style == Style::Plain && material.shader <= ShaderId::Dither)
        needs |= Programs::Plain;
    const Program& program =
        isDepthOnly ? Programs::OfDepth(needs) : Programs::OfSurface(material.shader, needs);
    State::Use(program);
    // For shadows, blending and depth stay as DrawShadows set them. The flat style sets only the
    // blending, further down, and leaves depth to the caller.
    if (style != Style::Flat && purpose == Purpose::RenderTarget) {
        if (material.shader == ShaderId::Decal)
            State::BlendingOfDecal(material.blend);
        else
            State::Blending(material.blend);
        State::Depth(material.depthTest, material.depthWrite);
    }
    if (style == Style::Flat)
        State::Blending(material.blend);
    // Shadows draw both sides of a triangle. Elsewhere the mirroring tells which side is the
    // front.
    State::Culling(purpose == Purpose::Shadow ? Cull::Off : material.cull, placed[item.placed].isMirrored);

    if (needs & Programs::Details && !isDepthOnly) {
        UploadedTexture::BindTo(EmissionUnit, UploadedTexture::Of(material.emissionMap));
        UploadedTexture::BindTo(
            BumpUnit, UploadedTexture::Of(material.bump ? material.bump.Get() : FlatBump()));
        UploadedTexture::BindTo(StickerUnit, UploadedTexture::Of(material.sticker));
    }
    // Last, because a picture that is used for the first time is uploaded through this unit.
    if (!isDepthOnly || needs & Programs::Holes)
        UploadedTexture::BindTo(MainUnit, UploadedTexture::Of(item.texture));
    // Programs without this uniform have a negative place for it. Others keep the last value, so
    // an item without a clip must set a rectangle that covers everything.
    if (program.clip >= 0) {
        constexpr Vec4 everywhere{-1e9f, -1e9f, 1e9f, 1e9f};
        gl::Uniform4fv(program.clip, 1, &(item.clip < 0 ? everywhere : clips[item.clip]).x);
    }
    State::Arrays(item.triangles.arrays ? item.triangles.arrays : Stream::Arrays());
    // Binds a full block however few instances there are, because the range has to be as large as
    // the block that the shader declares.
    gl::BindBufferRange(GL_UNIFORM_BUFFER, 2, instanceBuffer.Id(), call.offset,
        GLsizeiptr(Programs::MostInstances()) * sizeof(Instance));
    const size_t start = item.triangles.arrays ? 0 : Stream::Start();
    // The offset is in bytes: first index 6 lies at byte 12 with 16-bit indices and at 24 with
    // 32-bit ones.
    const size_t size = item.triangles.indexType == GL_UNSIGNED_SHORT ? 2 : 4;
    gl::DrawElementsInstanced(GL_TRIANGLES, static_cast<GLsizei>(item.triangles.count),
        item.triangles.indexType, reinterpret_cast<const void*>(start + item.triangles.first * size),
        static_cast<GLsizei>(call.instances));
}

// The order of the tests matters: a transparent decal counts as a decal even if it is whole.
DrawList::Part DrawList::PartOf(const MaterialValues& material)
{
    return !material.IsTransparent()         ? Part::Opaque
        : material.shader == ShaderId::Decal ? Part::Decals
        : material.IsWhole()                 ? Part::Whole
                                             : Part::Transparent;
}

void DrawList::Draw(Part part) const
{
    // The calls after the opaque ones mix decals, whole and other transparent things, so each is
    // tested again in the loop.
    const size_t begin = part == Part::Opaque ? 0 : opaqueCalls;
    const size_t end = part == Part::Opaque ? opaqueCalls : calls.size();
    const auto draw = [&](const auto& counts) {
        for (size_t i = begin; i < end; ++i)
            if (const MaterialValues& material = *items[calls[i].item].material;
                PartOf(material) == part && counts(material))
                Issue(calls[i], Style::Normal);
    };
    const auto hidesItsInside = [](const MaterialValues& material) {
        return material.depthWrite && material.blend != Blend::Opaque;
    };
    // A thing may have several parts, each of which ends where another covers it: only what is nearest of
    // them all is blended.
    if (part == Part::Transparent) {
        // The first pass writes only depth, and the second blends what passes against it, so that
        // pass needs a depth test that lets equal depth through. Colours must be switched on again
        // in between.
        gl::ColorMask(false, false, false, false);
        draw(hidesItsInside);
        gl::ColorMask(true, true, true, true);
    }
    draw([](const MaterialValues&) { return true; });
}

// What is blended stays whole, unless its shader asks.
bool DrawList::IsCut(const Item& item) const
{
    const MaterialValues& material = *item.material;
    return placed[item.placed].bits[2] > 0 &&
        (!material.IsTransparent() || material.shader == ShaderId::Rim || material.shader == ShaderId::Ui);
}

// Draws depth only, for all opaque calls or for just those that are shown. Testing the first item
// is enough, since being shown is part of the kin.
void DrawList::DrawShown(bool isAll) const
{
    for (size_t i = 0; i < opaqueCalls; ++i)
        if (isAll || placed[items[calls[i].item].placed].isShown)
            Issue(calls[i], Style::Depth);
}

void DrawList::DrawShadows() const
{
    // Set once for all calls, as Issue leaves both alone when the purpose is a shadow.
    State::Blending(Blend::Opaque);
    State::Depth(DepthTest::LessEqual, true);
    for (size_t i = 0; i < opaqueCalls; ++i)
        Issue(calls[i], Style::Normal);
}

// Goes through the transparent calls too, after the opaque ones, and relies on the depth state
// that the caller has set.
void DrawList::DrawFlat() const
{
    for (const Call& call : calls)
        Issue(call, Style::Flat);
}

void DrawList::Draw(SeeThrough how) const
{
    // Covers opaque and transparent calls alike; the first item decides, because how a thing is
    // seen through is part of its kin.
    for (const Call& call : calls)
        if (placed[items[call.item].placed].seeThrough == how)
            Issue(call, Style::Plain);
}

}
