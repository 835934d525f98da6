/*
 * Holds the fixed tables of shader kinds and their properties, and turns names into shared Shader
 * objects. Named finds the kind and then gives the one object kept for it, creating it when
 * needed, while Kind leads from such an object back to its table row. Properties are described
 * once for all shaders, with a bit mask that says which of them have each. Global numbers live
 * apart from materials, with a version that tells readers when to look again.
 */
#include "engine/rendering/draw/ShaderKind.h"
#include "engine/system/Log.h"
#include "engine/system/Reset.h"

namespace engine {

namespace {

// The number in each row is what RenderQueue gives. The array of shared shaders has one place per
// row and is indexed by id, so ids must stay below the number of rows.
constexpr ShaderKind kinds[] = {
    {"Lit", ShaderId::Lit, 2000, Blend::Opaque},
    {"Toy", ShaderId::Toy, 2000, Blend::Opaque},
    {"Dither", ShaderId::Dither, 2000, Blend::Opaque},
    {"Rim", ShaderId::Rim, 3000, Blend::Additive},
    {"Unlit", ShaderId::Unlit, 2000, Blend::Opaque},
    {"Particle", ShaderId::Particle, 3000, Blend::Alpha},
    {"Sky", ShaderId::Sky, 1000, Blend::Opaque},
    {"Mirror", ShaderId::Mirror, 2000, Blend::Opaque},
    {"Decal", ShaderId::Decal, 2600, Blend::Alpha},
    {"Ui", ShaderId::Ui, 3000, Blend::Alpha},
    {"UiRing", ShaderId::UiRing, 3000, Blend::Alpha},
};

// One bit per shader, so a mask of 32 bits has room for ids 0 to 31.
constexpr uint32_t Bit(ShaderId id) { return 1u << static_cast<int>(id); }
constexpr uint32_t all = ~0u;
// The name lit covers Lit, Toy and Dither together; a property for Lit alone needs
// Bit(ShaderId::Lit).
constexpr uint32_t toy = Bit(ShaderId::Toy), lit = Bit(ShaderId::Lit) | toy | Bit(ShaderId::Dither);
constexpr uint32_t sky = Bit(ShaderId::Sky);
constexpr Vec4 white{1, 1, 1, 1};

// The third entry of each row is the mask: _Metallic belongs to Lit, Toy, Dither and Decal, so
// Unlit doesn't have it. Names are unique, as Find stops at the first match.
constexpr ShaderProperty properties[] = {
    {"_Color", ShaderProperty::Color, all, white},
    {"_BaseColor", ShaderProperty::Color, all, white},
    {"_MainTex", ShaderProperty::Texture, all, {}},
    {"_EmissionColor", ShaderProperty::Color, lit | Bit(ShaderId::Decal), {0, 0, 0, 1}},
    {"_EmissionMap", ShaderProperty::Texture, lit, {}},
    {"_Shininess", ShaderProperty::Float, lit | Bit(ShaderId::Decal), {0.5f}},
    {"_Metallic", ShaderProperty::Float, lit | Bit(ShaderId::Decal), {}},
    {"_BumpMap", ShaderProperty::Texture, lit, {}},
    {"_Cutoff", ShaderProperty::Float, Bit(ShaderId::Lit) | toy | Bit(ShaderId::Unlit), {}},
    {"_Opacity", ShaderProperty::Float, Bit(ShaderId::Dither), {1}},
    {"_StickerMap", ShaderProperty::Texture, toy, {}},
    {"_StickerTiling", ShaderProperty::Float, toy, {1}},
    {"_Whole", ShaderProperty::Float, Bit(ShaderId::Particle), {}},
    {"_FadeDistance", ShaderProperty::Float, Bit(ShaderId::Particle) | Bit(ShaderId::Decal), {}},
    {"_RotateProgress", ShaderProperty::Float, Bit(ShaderId::UiRing), {}},
    {"_Tint", ShaderProperty::Color, sky, {0.5f, 0.5f, 0.5f, 1}},
    {"_Exposure", ShaderProperty::Float, sky, {1}},
    {"_Rotation", ShaderProperty::Float, sky, {}},
    {"_ReflectionTex", ShaderProperty::Texture, Bit(ShaderId::Mirror), {}},
    {"_UiDepthTest", ShaderProperty::Float, Bit(ShaderId::Ui), {4}},
};

std::array<Ref<Shader>, std::size(kinds)> shaders;
std::vector<std::pair<std::string, float>> globals;
uint32_t globalsVersion = 0;
ResetAtStart reset{[] {
    shaders = {};
    globals.clear();
    // Counted up instead of set to zero, so that whoever remembers an earlier version notices that
    // the globals are gone.
    ++globalsVersion;
}};

const ShaderKind* FindKind(std::string_view name)
{
    for (const ShaderKind& kind : kinds)
        if (kind.name == name)
            return &kind;
    return nullptr;
}

}

const ShaderProperty* ShaderProperty::Find(std::string_view name)
{
    for (const ShaderProperty& property : properties)
        if (property.name == name)
            return &property;
    return nullptr;
}

Shader* Shader::Named(std::string_view name)
{
    const ShaderKind* kind = FindKind(name);
    if (!kind) {
        Log::Error({}, "There is no shader {0}", name);
        // The fallback gives the shared Unlit object itself. Nothing is kept under the unknown
        // name, so each further request logs the error again.
        kind = FindKind("Unlit");
    }
    // A reference into the array, so what is found below is remembered for the next call. A stored
    // asset goes before a newly created shader.
    Ref<Shader>& shader = shaders[static_cast<int>(kind->id)];
    if (!shader)
        if (EngineObject* stored = Assets::Find("shaders/" + std::string(kind->name), TypeOf<Shader>()))
            shader = static_cast<Shader*>(stored);
    if (!shader)
        shader = Create<Shader>(std::string(kind->name));
    return shader;
}

const ShaderKind& Shader::Kind() const
{
    // Looked up at first use and then kept, so a later change of name has no effect. The fallback
    // is kept too, and the error appears once per object.
    if (!kind)
        kind = FindKind(Name());
    if (!kind) {
        Log::Error(this, "There is no shader of that name; Unlit takes its place");
        kind = FindKind("Unlit");
    }
    return *kind;
}

bool Shader::HasProperty(std::string_view name) const
{
    const ShaderProperty* property = ShaderProperty::Find(name);
    // An unknown property gives false before the shader's own kind is looked up.
    return property && property->IsIn(Kind().id);
}

int Shader::RenderQueue() const { return Kind().queue; }

void Shader::SetGlobal(std::string_view name, float value)
{
    // Goes up even when the value stays the same; readers may then refresh without need but never
    // miss a change.
    ++globalsVersion;
    for (auto& [known, stored] : globals)
        if (known == name) {
            stored = value;
            return;
        }
    globals.emplace_back(name, value);
}

const float* Shader::Global(std::string_view name)
{
    // The pointer leads into the vector, and SetGlobal with a new name can move its contents. Read
    // the number at once rather than keeping the pointer.
    for (const auto& [known, stored] : globals)
        if (known == name)
            return &stored;
    return nullptr;
}

uint32_t Shader::GlobalsVersion() { return globalsVersion; }

}
