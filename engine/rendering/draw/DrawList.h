#pragma once
#include "engine/rendering/Peepholes.h"
#include "engine/rendering/draw/Geometry.h"
#include "engine/rendering/draw/ShaderKind.h"
#include "engine/rendering/draw/View.h"

namespace engine {

class ReflectionProbe;
class Renderer;

/// What is drawn in one view: renderers put in what they show, and the list brings it into a good order,
/// equal things together in one instanced draw call.
class DrawList
{
public:
    enum class Purpose
    {
        RenderTarget,
        Shadow
    };
    void Begin(const View& view, Purpose purpose);
    /// Where a renderer stands that is seen in the view, or casts a shadow into it; none for all others.
    static std::optional<Bounds> BoxOf(
        const Renderer& renderer, const View& view, Purpose purpose = Purpose::RenderTarget);
    /// Frustum culling: takes what every renderer shows that is seen in the view, or casts a shadow into it.
    /// Where nothing is drawn, it is enough to know who that is.
    void Collect(bool isDrawn = true);

    // For renderers.
    const View& Seen() const { return *view; }
    /// Colours what is added next.
    void Tint(Color color) { tint = {color.r, color.g, color.b, color.a}; }
    /// A mesh with a material for each part, and each further material over the whole.
    void Add(const Mesh& mesh, const Affine& toWorld, std::span<const Ref<Material>> materials);
    void Add(
        const UploadedMesh& mesh, int parts, const Affine& toWorld, std::span<const Ref<Material>> materials);
    /// Triangles made for this picture.
    void Add(std::span<const UiVertex> vertices, std::span<const uint32_t> indices, const Affine& toWorld,
        const Material* material, const Texture* texture = nullptr);

    /// Adds the triangles of a canvas, the whole of which sorts as one thing.
    void Add(const CanvasDrawing& canvas);

    /// Brings everything into order and onto the graphics card.
    void Prepare();

    enum class Part
    {
        Opaque,
        Decals, ///< They lie on what is opaque.
        Transparent,
        Whole ///< Particles that look by themselves whether they are hidden.
    };
    void Draw(Part part) const;
    /// The depth of what others make way for, or of all.
    void DrawShown(bool isAll) const;
    /// How something shows where other things hide it.
    enum class SeeThrough : uint8_t
    {
        None,
        Strong,
        Faint
    };
    /// Around all that shows so.
    const std::optional<Bounds>& Around(SeeThrough how) const { return seeThrough[static_cast<int>(how)]; }
    bool ShowsAnyThroughOthers() const { return Around(SeeThrough::Faint) || Around(SeeThrough::Strong); }
    /// Around what others make way for.
    const std::optional<Bounds>& AroundShown() const { return shown; }
    /// Those things alone, in plain light.
    void Draw(SeeThrough how) const;
    void DrawShadows() const;
    /// In the order in which it was put in, whatever lies before what.
    void DrawFlat() const;

    static void Release();

    bool HasLit() const { return hasLit; }
    bool HasDecals() const { return hasDecals; }
    bool HasWhole() const { return hasWhole; }
    /// Around all that was collected.
    const std::optional<Bounds>& Around() const { return around; }
    int CallCount() const { return static_cast<int>(calls.size()); }
    int SeenCount() const { return seenCount; }
    int TriangleCount() const { return triangleCount; }

private:
    /// One thing in the world, with the lamps that reach it.
    struct Placed
    {
        Affine toWorld;
        Vec4 tint;
        float depth = 0;
        uint32_t id = 0;
        std::array<uint32_t, 4> bits{};
        const ReflectionProbe* probe = nullptr;
        SeeThrough seeThrough = SeeThrough::None;
        bool isMirrored = false, isShown = false;
    };
    struct Item
    {
        const MaterialValues* material;
        Triangles triangles;
        const Texture* texture;
        uint64_t kin;
        uint32_t placed;
        int clip; ///< Among `clips`, or -1.
    };
    struct Call
    {
        uint32_t item, instances, offset; ///< The offset counts bytes in the buffer of instances.
    };

    uint32_t Place(const Affine& toWorld, float depth);
    void AddSlots(
        const UploadedMesh& mesh, int parts, const Affine& toWorld, std::span<const Ref<Material>> materials);
    void AddItem(const MaterialValues& material, const Triangles& triangles, uint32_t placed,
        uint64_t geometry, const Texture* texture, int clip = -1);
    static Part PartOf(const MaterialValues& material);
    bool IsCut(const Item& item) const;
    void OrderOpaque();
    void OrderTransparent();
    void WriteInstances(std::span<const uint32_t> order);
    void WriteInstance(const Item& item, uint8_t* to) const;
    enum class Style
    {
        Normal,
        Plain,
        Depth,
        Flat
    };
    void Issue(const Call& call, Style style) const;

    const View* view = nullptr;
    Purpose purpose = Purpose::RenderTarget;
    const Renderer* current = nullptr;
    Bounds currentBox;
    float unseenPixels = 0; ///< By so many a simpler level of detail may be off.
    Vec4 tint{1, 1, 1, 1};
    std::vector<Placed> placed;
    std::vector<Item> items;
    std::vector<Vec4> clips;
    std::vector<uint32_t> opaque, transparent;
    std::vector<Call> calls;
    size_t opaqueCalls = 0;
    std::vector<uint8_t> instances;
    std::optional<Bounds> around, shown;
    std::array<std::optional<Bounds>, 3> seeThrough;
    int seenCount = 0, triangleCount = 0;
    bool hasLit = false, hasDecals = false, hasWhole = false;
};

}
