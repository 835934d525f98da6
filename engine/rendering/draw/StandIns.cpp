/*
 * Makes tiny textures and materials that run through shaders, blend modes and kinds of texture,
 * and adds them to draw lists. The constructor makes them all; AddSurfaces then lists each
 * material on a quad, and AddInterface lists each texture without a material. They live until the
 * destructor.
 */
#include "engine/rendering/draw/StandIns.h"
#include "engine/rendering/draw/RenderTarget.h"

namespace engine {

namespace {

// One triangle will do, as the draw call matters and not what it shows.
constexpr std::array<UiVertex, 3> corners{{{{0, 0, 0}, {}, {}}, {{0, 1, 0}, {}, {}}, {{1, 0, 0}, {}, {}}}};
constexpr std::array<uint32_t, 3> triangle{0, 1, 2};

}

StandIns::StandIns()
{
    // Sides that are powers of two or not, with mipmaps or without, repeated or clamped.
    struct Kind
    {
        int width, height;
        bool hasLevels;
        TextureWrap wrap = TextureWrap::Repeat;
    };
    // The first two serve below as even and odd, so they have to stay in front.
    for (const Kind& kind : {Kind{4, 4, true}, {6, 6, true}, {6, 4, true}, {4, 6, true}, {6, 6, false},
             {4, 4, false}, {6, 6, false, TextureWrap::Clamp}, {4, 4, false, TextureWrap::Clamp}})
    {
        textures.push_back(Texture2D::Make(kind.width, kind.height, true, kind.hasLevels));
        textures.back()->wrap = kind.wrap;
    }
    Texture *const even = textures[0], *const odd = textures[1];
    for (const int side : {4, 6}) {
        RenderTexture* const drawn = RenderTexture::Make(side, side);
        // Without a render target UploadedTexture::Of would give white in its place, and this kind
        // of texture would not be tried.
        RenderTarget::Of(*drawn);
        textures.push_back(drawn);
        Make("Mirror", nullptr)->Texture("_ReflectionTex", drawn);
    }
    Make("Mirror", nullptr);
    Make("Rim", nullptr);
    Make("UiRing", even);
    for (Texture* texture : {even, odd}) {
        Make("Lit", texture);
        Make("Lit", texture, Blend::Alpha);
        Make("Toy", texture)->Texture("_EmissionMap", even);
        Make("Unlit", texture);
        Make("Unlit", texture, Blend::Alpha);
        Make("Particle", texture);
        Make("Particle", texture)->depthTest = DepthTest::Always;
        Make("Decal", texture);
        for (const Blend blend :
            {Blend::Opaque, Blend::Alpha}) // With a peephole in it, and the edge of that.
            for (Texture* const glow : {texture, static_cast<Texture*>(nullptr)}) {
                // Two blends, each with and without emission, make four materials for each of the
                // two textures.
                Material* const cut = Make("Dither", texture, blend);
                cut->Texture("_EmissionMap", glow);
                cut->Float("_Opacity", 0.5f);
                // MaterialValues counts queues above 2500 as transparent, so 2000 keeps the
                // blended ones among the opaque things too.
                cut->RenderQueue(2000);
            }
    }
    Make("Decal", even, Blend::Additive);
    Make("Particle", even, Blend::Additive);
}

StandIns::~StandIns()
{
    // Materials go first, as they refer to the textures.
    for (const Ref<Material>& material : materials)
        Destroy(material);
    for (const Ref<Texture>& texture : textures)
        Destroy(texture);
}

Material* StandIns::Make(std::string_view shader, Texture* texture, Blend blend)
{
    Material* material = materials.emplace_back(Material::Make(shader));
    material->MainTexture(texture);
    material->blend = blend;
    return material;
}

void StandIns::AddSurfaces(DrawList& list) const
{
    for (const Ref<Material>& material : materials) {
        // Shaders after Rim are listed in both forms, as a mesh and as loose triangles.
        list.Add(*Mesh::BuiltIn("quad"), {}, {&material, 1});
        if (material->Values().shader > ShaderId::Rim)
            list.Add(corners, triangle, {}, material);
    }
    AddInterface(list);
}

void StandIns::AddInterface(DrawList& list) const
{
    for (const Ref<Texture>& texture : textures)
        list.Add(corners, triangle, {}, nullptr, texture);
    list.Add(corners, triangle, {}, nullptr, FontTexture());
}

}
