// Surfaces that flow: water, belts, clouds.
#include "engine/rendering/Renderer.h"
#include "engine/system/Reset.h"
#include "engine/ui/graphics/UiImage.h"
#include "framework/wiring/Materials.h"

namespace framework {

/// Moves the texture of a material or of an image.
class UVScroller : public Component
{
public:
    // An index past either end is clamped to the nearest material instead of failing.
    int materialIndex = 0;
    bool scrollSharedMaterial = false;
    bool singleton = true;    ///< Many objects may show a shared material, but one scrolls it.
    std::string propertyName; ///< Empty: the main texture.
    Vec2 speed{1, 0};         ///< Whole textures per second.
    bool ignoreTimeScale = false;

    Vec2 Speed() const { return speed; }
    void Speed(Vec2 value) { speed = value; }
    float SpeedX() const { return speed.x; }
    void SpeedX(float value) { speed.x = value; }
    float SpeedY() const { return speed.y; }
    void SpeedY(float value) { speed.y = value; }

    void OnStart() override
    {
        // Claims matter only where several scrollers could move one shared material. In the other
        // cases nothing is recorded and each one scrolls.
        Material* material = scrollSharedMaterial && singleton ? TargetMaterial() : nullptr;
        if (!material)
            return;
        // Looking up a new material adds an empty entry, which this scroller then claims. If
        // another scroller already holds the entry, this one leaves, as two would move the texture
        // at twice the speed.
        Ref<UVScroller>& scroller = scrollers[material];
        if (scroller && scroller != this) {
            Enabled(false);
            Destroy(this);
        } else {
            scroller = this;
        }
    }
    void OnFrame() override
    {
        // A speed of 0.5 and a frame of 0.02 seconds give a step of 0.01 textures.
        const Vec2 step = speed * (ignoreTimeScale ? Time::UnscaledDelta() : Time::Delta());
        if (Material* material = TargetMaterial())
            SetTextureOffsetFallbackToMain(
                material, propertyName, Wrap(GetTextureOffsetFallbackToMain(material, propertyName) + step));
        // An image beside it moves as well, by the place of its UV rectangle, while width and
        // height keep the tiling.
        if (const Ref<RawImage> image = Get<RawImage>()) {
            Rect shown = image->UvRect();
            const Vec2 place = Wrap(Vec2{shown.x, shown.y} + step);
            image->UvRect({place.x, place.y, shown.width, shown.height});
        }
    }

private:
    Material* TargetMaterial() const
    {
        const Ref<Renderer> renderer = Get<Renderer>();
        // With no materials the upper bound of the clamp below would be -1, so an empty list ends
        // here.
        if (!renderer || renderer->SharedMaterials().empty())
            return nullptr;
        const auto& materials = scrollSharedMaterial ? renderer->SharedMaterials() : renderer->OwnMaterials();
        return materials[Clamp(materialIndex, 0, static_cast<int>(materials.size()) - 1)];
    }
    // Keeps just the part after the whole number, so the offset stays small however long it runs.
    // Floor also handles flow backwards: 1.25 becomes 0.25, and -0.25 becomes 0.75.
    static Vec2 Wrap(Vec2 offset) { return {offset.x - Floor(offset.x), offset.y - Floor(offset.y)}; }

    // Which scroller moves which shared material. It is static, so claims hold across all objects
    // until they are cleared.
    static inline std::map<Ref<Material>, Ref<UVScroller>, Ref<Material>::Order> scrollers;
    static inline ResetAtStart reset{[] { scrollers.clear(); }};

    DESCRIBE(UVScroller, Component,
        (materialIndex, scrollSharedMaterial, singleton, propertyName, speed, ignoreTimeScale),
        ((void(Vec2))Speed, (void(float))SpeedX, (void(float))SpeedY))
};

/// Toolbox: Moves the texture over a mesh, whatever its material.
class MeshUvScroller : public Component
{
public:
    using Requires = Classes<MeshHolder>;

    Vec2 speed; ///< Whole textures per second.
    bool uvSet0 = true;
    bool ignoreTimeScale = false;
    bool scrollSharedMesh = false;
    bool randomInitialOffset = false;

    void OnCreate() override
    {
        const Ref<MeshHolder> holder = Get<MeshHolder>();
        mesh = scrollSharedMesh ? holder->SharedMesh() : holder->OwnMesh();
        if (!mesh)
            return;
        // The unscrolled coordinates are the base for each later write and for the restoring at
        // the end.
        defaultUvs = uvSet0 ? mesh->Uvs() : mesh->SecondUvs();
        if (randomInitialOffset)
            Scroll(Random::Range(0.0f, 3600.0f));
    }
    void OnFrame() override { Scroll(ignoreTimeScale ? Time::UnscaledDelta() : Time::Delta()); }
    void OnAppQuit() override
    {
        // A shared mesh gets its first coordinates back, so the scrolling does not stay in it.
        if (scrollSharedMesh && mesh)
            Write(defaultUvs);
    }

private:
    void Scroll(float seconds)
    {
        if (!mesh || speed == Vec2())
            return;
        offset += speed * seconds;
        // Dropping whole textures keeps the offset precise. Truncate keeps the sign, so -1.25
        // becomes -0.25.
        offset = {offset.x - Truncate(offset.x), offset.y - Truncate(offset.y)};
        // The whole offset is added to a fresh copy of the base, so rounding errors don't pile up
        // in the vertices.
        std::vector<Vec2> uvs = defaultUvs;
        for (Vec2& uv : uvs)
            uv += offset;
        Write(std::move(uvs));
    }
    void Write(std::vector<Vec2> value)
    {
        uvSet0 ? mesh->Uvs(std::move(value)) : mesh->SecondUvs(std::move(value));
    }

    Ref<Mesh> mesh;
    std::vector<Vec2> defaultUvs;
    Vec2 offset;

    DESCRIBE(
        MeshUvScroller, Component, (speed, uvSet0, ignoreTimeScale, scrollSharedMesh, randomInitialOffset))
};

}
