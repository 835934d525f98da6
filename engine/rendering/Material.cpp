/*
 * Keeps the properties of a material by name in short lists and turns them into the MaterialValues
 * that drawing reads. Reading or writing a property mostly begins with Knows, which warns once if
 * the shader doesn't declare the name. Values keeps its last result and works it out again only
 * when isStale is set or the version of the shader globals has moved. Code that writes the public
 * fields directly doesn't set that mark.
 */
#include "engine/rendering/Material.h"
#include "engine/rendering/draw/ShaderKind.h"
#include "engine/system/Log.h"
#include "engine/system/Reset.h"

namespace engine {

namespace {

std::string_view Canonical(std::string_view name) { return name == "_BaseColor" ? Shader::mainColor : name; }

template<class List>
auto* Find(List& list, std::string_view name)
{
    // Only the stored side is made canonical, which lets an entry stored as "_BaseColor" match
    // too. A caller that may hold that name must convert it first, as Color does.
    for (auto& entry : list)
        if (Canonical(entry.name) == name)
            return &entry;
    // The cast gives this return the same type as &entry, const or not, since auto must deduce one
    // type from both. The list may be empty: decltype doesn't evaluate list[0].
    return static_cast<decltype(&list[0])>(nullptr);
}

// The reference holds only until the next entry is added to the same list, which may move them
// all.
template<class List>
auto& FindOrAdd(List& list, std::string_view name)
{
    if (auto* found = Find(list, name))
        return *found;
    list.emplace_back();
    list.back().name = name;
    return list.back();
}

std::vector<std::pair<std::string, std::string>> warned;
ResetAtStart reset{[] { warned.clear(); }};

// One warning for each shader and name; code often sets what only some shaders have.
void WarnOnce(const Material& material, std::string_view name)
{
    std::pair<std::string, std::string> key(material.shader ? material.shader->Name() : "", name);
    if (std::find(warned.begin(), warned.end(), key) != warned.end())
        return;
    Log::Warning(&material, "The shader {0} has no property {1}", key.first, key.second);
    warned.push_back(std::move(key));
}

// The sRGB curve, straight near black and a power above it: 0.5 becomes about 0.214.
float ToLinear(float value)
{
    return value <= 0.04045f ? value / 12.92f : std::pow((value + 0.055f) / 1.055f, 2.4f);
}

// Alpha is a share and not a brightness, so it stays as it is either way.
Vec4 ToVector(Color color, bool isLinear)
{
    return isLinear ? Vec4{ToLinear(color.r), ToLinear(color.g), ToLinear(color.b), color.a}
                    : Vec4{color.r, color.g, color.b, color.a};
}

uint64_t Mix(uint64_t hash, uint64_t value)
{
    hash = (hash ^ value) * 0x9e3779b97f4a7c15;
    return hash ^ hash >> 29;
}

// Materials that differ only in colours, tiling, flags or other numbers get the same kin, as none
// of these is mixed in.
uint64_t KinOf(const MaterialValues& v)
{
    // Each value has eight bits to itself: blend Alpha adds 256 and can't be taken for a shader.
    // The casts must come before the shifts, since 32 and 40 are too far for a 32-bit number.
    uint64_t kin = Mix(0,
        static_cast<uint64_t>(v.shader) | uint64_t(v.blend) << 8 | uint64_t(v.cull) << 16 |
            uint64_t(v.depthTest) << 24 | uint64_t(v.depthWrite) << 32 | uint64_t(v.IsWhole()) << 40);
    // An empty slot still takes its turn with a 0, so the same texture in another slot leads to
    // another sequence.
    for (const Ref<Texture>& used : {v.main, v.emissionMap, v.bump, v.sticker, v.reflection})
        kin = Mix(kin, used ? used.Identity() : 0);
    return Mix(kin, uint64_t(v.queue));
}

// Bleach goes with every lit shader, the other flags with Toy alone.
uint32_t FlagsOf(const Material& material, const ShaderKind& kind, bool hasSticker)
{
    uint32_t flags = kind.IsLit() && material.HasKeyword("_BLEACH") ? MaterialValues::Bleach : 0;
    if (kind.id != ShaderId::Toy)
        return flags;
    if (hasSticker && material.HasKeyword("_STICKER_MAP_ENABLED"))
        flags |= MaterialValues::Sticker;
    // Here the missing keyword sets the flag, so a Toy material without keywords has ByPosition.
    if (!material.HasKeyword("_SEPERATE_BASE_TILING"))
        flags |= MaterialValues::ByPosition;
    if (material.HasKeyword("TRIPLANAR_SPACE_WORLD"))
        flags |= MaterialValues::InWorld;
    if (material.HasKeyword("_DYE"))
        flags |= MaterialValues::Dye;
    return flags;
}

// By the numbers of graphics cards, where 4 is the usual test, 5 what lies behind and 8 always.
DepthTest UiDepthTest(DepthTest preset, float number)
{
    return number == 4 ? preset
        : number == 5  ? DepthTest::Greater
        : number == 8  ? DepthTest::Always
                       : DepthTest::LessEqual;
}

}

Material* Material::Make(engine::Shader* shader, std::string name)
{
    return Create<Material>(std::move(name), [shader](Material& material) { material.shader = shader; });
}

void Material::OnEnable()
{
    isStale = true;
    // Shader(nullptr) can still take the shader away later, which is why other methods test for
    // it.
    if (!shader)
        shader = Shader::Named("Lit");
}

void Material::Check(const YamlNode& file, FileErrors& errors) const
{
    // Falls back on the same shader as OnEnable, so names are judged by what the material will
    // use.
    const engine::Shader* used = shader ? shader.Get() : Shader::Named("Lit");
    // These must match the field names given to DESCRIBE; a list renamed only there would go
    // unchecked.
    for (const char* list : {"colors", "floats", "vectors", "textures"})
        if (const YamlNode* entries = file.Find(list))
            for (const YamlNode& entry : entries->children)
                if (const YamlNode* name = entry.Find("name"); name && !used->HasProperty(name->text))
                    errors.Add(*name, "the shader " + used->Name() + " has no property " + name->text);
}

void Material::Shader(engine::Shader* value)
{
    shader = value;
    isStale = true;
}

int Material::RenderQueue() const
{
    // What is drawn may use another number: Values chooses 3000 when no queue is set and the blend
    // differs from the shader's.
    return renderQueue >= 0 ? renderQueue : shader ? shader->RenderQueue() : 2000;
}

void Material::RenderQueue(int value)
{
    renderQueue = value;
    isStale = true;
}

bool Material::HasProperty(std::string_view name) const { return shader && shader->HasProperty(name); }

// After a true answer callers use shader properties without a null test, so whatever a shader
// declares must also be found by ShaderProperty::Find.
bool Material::Knows(std::string_view name) const
{
    if (HasProperty(name))
        return true;
    WarnOnce(*this, name);
    return false;
}

float Material::Float(std::string_view name) const
{
    if (!Knows(name))
        return 0;
    if (const NamedFloat* found = Find(floats, name))
        return found->value;
    return ShaderProperty::Find(name)->value.x;
}

void Material::Float(std::string_view name, float value)
{
    if (!Knows(name))
        return;
    NamedFloat& entry = FindOrAdd(floats, name);
    if (entry.value != value)
        isStale = true;
    entry.value = value;
}

Color Material::Color(std::string_view name) const
{
    if (!Knows(name))
        return Color::White;
    name = Canonical(name);
    if (const NamedColor* found = Find(colors, name))
        return found->value;
    const Vec4 value = ShaderProperty::Find(name)->value;
    return {value.x, value.y, value.z, value.w};
}

void Material::Color(std::string_view name, engine::Color value)
{
    if (!Knows(name))
        return;
    FindOrAdd(colors, Canonical(name)).value = value;
    isStale = true;
}

Vec4 Material::Vector(std::string_view name) const
{
    // Colours live in their own list, so a name that isn't among the vectors is read as a colour,
    // stored or preset. An undeclared name gives zeros without a warning, because HasProperty is
    // silent.
    if (const NamedVector* found = Find(vectors, name))
        return found->value;
    const engine::Color color = HasProperty(name) ? Color(name) : engine::Color{0, 0, 0, 0};
    return {color.r, color.g, color.b, color.a};
}

void Material::Vector(std::string_view name, Vec4 value)
{
    if (!Knows(name))
        return;
    // Keeps a colour in one list only, so that Color and Vector read the same value.
    if (ShaderProperty::Find(name)->type == ShaderProperty::Color)
        Color(name, {value.x, value.y, value.z, value.w});
    else
        FindOrAdd(vectors, name).value = value;
}

Texture* Material::Texture(std::string_view name) const
{
    if (!Knows(name))
        return nullptr;
    const NamedTexture* found = Find(textures, name);
    return found ? found->texture.Get() : nullptr;
}

void Material::Texture(std::string_view name, engine::Texture* value)
{
    if (!Knows(name))
        return;
    FindOrAdd(textures, name).texture = value;
    isStale = true;
}

Vec2 Material::TextureScale(std::string_view name) const
{
    // Doesn't ask Knows, so Values can read the main texture's scale for a shader that declares
    // none without causing a warning.
    const NamedTexture* found = Find(textures, name);
    return found ? found->scale : Vec2::One;
}

void Material::TextureScale(std::string_view name, Vec2 value)
{
    if (!Knows(name))
        return;
    // May add an entry that has a scale but no texture; Texture then still returns null.
    FindOrAdd(textures, name).scale = value;
    isStale = true;
}

Vec2 Material::TextureOffset(std::string_view name) const
{
    const NamedTexture* found = Find(textures, name);
    return found ? found->offset : Vec2::Zero;
}

void Material::TextureOffset(std::string_view name, Vec2 value)
{
    if (!Knows(name))
        return;
    FindOrAdd(textures, name).offset = value;
    isStale = true;
}

bool Material::HasKeyword(std::string_view keyword) const
{
    return std::find(keywords.begin(), keywords.end(), keyword) != keywords.end();
}

void Material::EnableKeyword(std::string_view keyword)
{
    if (HasKeyword(keyword))
        return;
    keywords.emplace_back(keyword);
    isStale = true;
}

void Material::DisableKeyword(std::string_view keyword)
{
    if (std::erase(keywords, keyword))
        isStale = true;
}

// The result is refilled in place, so a reference kept from an earlier call shows new values after
// a later one.
const MaterialValues& Material::Values() const
{
    if (!values)
        values = std::make_shared<MaterialValues>();
    // The exchange has to come first: after a moved version, && would skip it and leave the mark
    // set for another needless pass.
    if (!std::exchange(isStale, false) && globalsVersion == Shader::GlobalsVersion())
        return *values;
    globalsVersion = Shader::GlobalsVersion();

    const ShaderKind& kind = (shader ? shader.Get() : Shader::Named("Unlit"))->Kind();
    // A property foreign to this kind of shader counts as 0; otherwise a global wins over the
    // material's own value, and that over the preset.
    auto number = [&](std::string_view name) {
        const ShaderProperty& property = *ShaderProperty::Find(name);
        if (!property.IsIn(kind.id))
            return 0.0f;
        if (const float* global = Shader::Global(name))
            return *global;
        const NamedFloat* found = Find(floats, name);
        return found ? found->value : property.value.x;
    };
    auto color = [&](std::string_view name, bool isLinear) {
        const NamedColor* found = Find(colors, name);
        const Vec4 preset = ShaderProperty::Find(name)->value;
        return ToVector(
            found ? found->value : engine::Color{preset.x, preset.y, preset.z, preset.w}, isLinear);
    };
    // A texture that this kind doesn't use stays in the list but isn't passed on, which also keeps
    // the sticker flag off.
    auto texture = [&](std::string_view name) -> Ref<engine::Texture> {
        const NamedTexture* found = Find(textures, name);
        return found && ShaderProperty::Find(name)->IsIn(kind.id) ? found->texture : nullptr;
    };

    MaterialValues& v = *values;
    v.shader = kind.id;
    v.color = color(kind.id == ShaderId::Sky ? "_Tint" : Shader::mainColor, kind.IsLit());
    v.emission = kind.IsLit() || kind.id == ShaderId::Decal ? color("_EmissionColor", true) : Vec4{};
    v.surface = {Clamp01(number("_Shininess")), Clamp01(number("_Metallic")), number("_Cutoff"),
        kind.id == ShaderId::Dither ? number("_Opacity") : 1};
    if (kind.id == ShaderId::Particle) {
        v.surface.x = number("_Whole");
        v.surface.y = number("_FadeDistance");
    }
    // Must follow the lines that set emission and surface.x: it reuses the free fourth number. A
    // surface.x of 0 gives 2, 0.5 about 45 and 1 gives 1024.
    v.emission.w = std::exp2(9 * v.surface.x + 1);
    const Vec2 scale = TextureScale(Shader::mainTexture), offset = TextureOffset(Shader::mainTexture);
    v.tiling = {scale.x, scale.y, offset.x, offset.y};
    v.extra = {number("_StickerTiling"), number("_RotateProgress"), number("_Exposure"), number("_Rotation")};
    v.main = texture(Shader::mainTexture);
    v.emissionMap = texture("_EmissionMap");
    v.bump = texture("_BumpMap");
    v.sticker = texture("_StickerMap");
    v.reflection = texture("_ReflectionTex");
    v.flags = FlagsOf(*this, kind, v.sticker);
    // Opaque means that the material has no wish of its own, so it can't make a blended shader
    // opaque.
    v.blend = blend == Blend::Opaque ? kind.blend : blend;
    v.cull = kind.Is2D() || kind.id == ShaderId::Particle ? Cull::Off : cull;
    v.depthTest = kind.id == ShaderId::Ui ? UiDepthTest(depthTest, number("_UiDepthTest")) : depthTest;
    if (kind.id == ShaderId::Decal) {
        // The far sides of its box, so that one may stand in it.
        v.cull = Cull::Front;
        // The far sides mostly lie behind the surface that the decal covers, where LessEqual would
        // drop them.
        v.depthTest = DepthTest::Always;
        v.surface.z = v.blend == Blend::Additive; // It is light.
        v.surface.w = number("_FadeDistance");
    }
    // Stands after the cases above to have the last word on the depth test.
    if (v.IsWhole())
        v.depthTest = DepthTest::Always;
    // An opaque shader whose material is set to Additive lands at 3000 and so writes no depth
    // below; with a renderQueue of 2500 it still may.
    v.queue = renderQueue >= 0 ? renderQueue : v.blend == kind.blend ? kind.queue : 3000;
    // What is blended writes depth, to hide its own inside, only if it is drawn before all else that is
    // blended: that would vanish behind it.
    v.depthWrite =
        depthWrite && (v.blend == Blend::Opaque || (kind.blend == Blend::Opaque && v.queue < 3000));

    // Comes last because it hashes fields set above, the queue and depthWrite among them.
    v.kin = KinOf(v);
    return v;
}

}
