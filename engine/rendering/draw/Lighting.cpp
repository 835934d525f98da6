/*
 * Gathers the lights of one view, draws their shadow maps and hands the values to the shaders in
 * two uniform blocks. Begin comes first, since it fills the lists of suns and lamps that the other
 * steps share. DrawShadows then gives some lamps a row in the lamp map, and Upload writes those
 * rows out; it must follow also because drawing a map overwrites frame.toClip. Choose works on the
 * lists of the last Begin, and its numbers count suns first and lamps after, the order in which
 * Upload writes them.
 */
#include "engine/rendering/draw/Lighting.h"
#include "engine/core/Transform.h"
#include "engine/maths/Sort.h"
#include "engine/rendering/Environment.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/Peepholes.h"
#include "engine/rendering/Quality.h"
#include "engine/rendering/Renderers.h"
#include "engine/rendering/draw/Context.h"
#include "engine/rendering/draw/DrawList.h"
#include "engine/rendering/draw/Drawing.h"
#include "engine/rendering/draw/RenderTarget.h"
#include "engine/rendering/draw/State.h"
#include "engine/rendering/draw/UploadedTexture.h"

namespace engine {

namespace {

// As the shaders know them.
struct ShaderLight
{
    Vec4 position, color, direction, beam, side, shadow;
};
struct FrameValues
{
    // Has to stay first: the plain vertex shader in Programs.cpp declares a Frame block that holds
    // nothing else.
    Matrix4 toClip;
    Vec4 eye, viewForward, ambientSky, ambientEquator, ambientGround;
    Vec4 mirroredSky, mirroredEquator, mirroredGround;
    Vec4 fogColor, fogRange;
    Matrix4 toSunShadow;
    Vec4 sunShadow;
    Vec4 outline;
};

struct Lamp
{
    const Light* light;
    Vec3 position;
    float range, strength;
    int rank;
    // Row in the lamp map, given out by DrawShadows; -1 as long as the lamp has no shadow map.
    int shadowRow;
};
std::vector<const Light*> suns;
std::vector<Lamp> lamps;
std::vector<ShaderLight> shaderLights;
FrameValues frame;
GLuint frameBuffer = 0, lightBuffer = 0, plainSampler = 0;
RenderTarget sunMap, lampMap;
DrawList casters;
const Light* shadowSun = nullptr;
const Texture* shownCookie = nullptr; ///< Spot lights share one cookie at a time.

constexpr int mostShadowLamps = 4;

float ToLinear(float value) { return value <= 0 ? 0 : std::pow(value, 2.2f); }
Vec4 Linear(Color color, float strength)
{
    return {ToLinear(color.r) * strength, ToLinear(color.g) * strength, ToLinear(color.b) * strength, 1};
}
/// How much of its part of the shadow map a light uses, across and up.
float ShareOfMap(const Light& light)
{
    return light.shadowResolution == ShadowResolution::High  ? 1
        : light.shadowResolution == ShadowResolution::Medium ? 0.5f
                                                             : 0.25f;
}
Vec4 Wide(Vec3 v, float w) { return {v.x, v.y, v.z, w}; }
/// What belongs to the room; others, such as a camera's flash, shine the same at every hour.
bool IsLamp(const Light& light) { return light.mode != LightMode::PerPixel; }

ShaderLight ToShader(const Lamp& lamp, float lampIntensity)
{
    const Light& light = *lamp.light;
    ShaderLight result;
    result.position = Wide(lamp.position, 1 / lamp.range);
    result.color = Linear(light.color, light.intensity * (IsLamp(light) ? lampIntensity : 1));
    result.direction = Wide(light.transform->Forward(), light.kind == LightKind::Spot ? 1 : 0);
    const float outer = std::cos(Clamp(light.outerAngle, 1, 179) * Radians / 2);
    const float inner = std::cos(Clamp(light.innerAngle, 0, light.outerAngle) * Radians / 2);
    // The second number scales the span between the two cosines to 1. Angles of 90 and 60 degrees
    // have cosines of 0.707 and 0.866, which gives about 6.3. Equal angles would divide by zero;
    // the floor makes it 1000, a nearly hard edge.
    result.beam = {outer, 1 / std::max(inner - outer, 0.001f), std::max(light.shadowNearPlane, 0.01f), 0};
    result.shadow = {static_cast<float>(lamp.shadowRow), ShareOfMap(light),
        light.shadows == LightShadows::Hard ? 0.0f : 1.0f, light.shadowStrength};
    // The root is the tangent of the half angle: 1 for a beam of 90 degrees. Upload has to settle
    // shownCookie before this runs.
    if (light.cookie && light.cookie == shownCookie)
        result.side = Wide(light.transform->Right(), std::sqrt(1 / (outer * outer) - 1));
    return result;
}

// Takes the view as a copy, since it sets the height to that of the map part. The frame block goes
// up again for each map, as each has its own toClip; Upload later puts back the camera's.
void DrawMap(View view, int x, int y, int size)
{
    view.pixelsHigh = size;
    casters.Begin(view, DrawList::Purpose::Shadow);
    casters.Collect();
    casters.Prepare();
    frame.toClip = view.ToClip();
    Lighting::UploadFrame();
    gl::Viewport(x, y, size, size);
    casters.DrawShadows();
    Drawing::facts.shadowCalls += casters.CallCount();
    Drawing::facts.shadowTriangles += casters.TriangleCount();
}

/// Around all that throws shadows, seen or not, so that it stays the same while the camera looks round. A
/// backdrop far out would leave the room but a corner of the map.
Bounds AroundCasters(const View& view, const Bounds& seen)
{
    std::optional<Bounds> all;
    for (const Renderer* renderer : Renderers::All())
        if (renderer->shadowCasting != ShadowCasting::Off && view.layers >> renderer->object->Layer() & 1 &&
            !Renderers::IsHidden(*renderer))
            Unite(all, renderer->Bounds());
    if (!all)
        return seen;
    // An axis on which casters and seen box don't meet ends with no width instead of a negative
    // one: casters from 0 to 10 and a seen box from 20 to 30 give 20 to 20.
    const Vec3 min = Max(all->Min(), seen.Min()), max = Max(Min(all->Max(), seen.Max()), min);
    return Bounds::FromMinMax(min, max);
}

View SunView(const Light& sun, const View& view, const Bounds& around, int size)
{
    // As much of the seen things as lies within the distance, snapped to texels, so that the shadow map stays
    // in place while the camera moves.
    const float distance = RenderSettings::Current()->shadowDistance;
    const Vec3 ahead = view.eye + view.forward * (distance / 2);
    const Vec3 reach{distance, distance, distance};
    const Vec3 min = Max(around.Min(), ahead - reach), max = Min(around.Max(), ahead + reach);
    const Vec3 center = (min + max) / 2;
    float radius = std::max((max - min).Length() / 2, 0.5f);
    // Rounds the radius up to a quarter step of a power of two, so that small changes of the box
    // keep the texel size: 10 becomes 2^3.5, about 11.3, and holds until the box outgrows that.
    radius = std::exp2(std::ceil(std::log2(radius) * 4) / 4);

    View result;
    result.isFlat = true;
    result.layers = view.layers;
    result.forward = sun.transform->Forward();
    result.right = sun.transform->Right();
    result.up = sun.transform->Up();
    result.half = {radius, radius};
    const float texel = 2 * radius / size;
    // Rounds down to whole texels along an axis. Right, up and forward have to be at right angles
    // to each other, since the eye is put together again from its parts along them.
    auto snapped = [&](Vec3 axis) { return axis * (std::floor(Dot(center, axis) / texel) * texel); };
    const float behind = radius + 20;
    result.eye =
        snapped(result.right) + snapped(result.up) + result.forward * (Dot(center, result.forward) - behind);
    result.nearPlane = 0;
    result.farPlane = behind + 2 * radius; // To walls behind all that throws shadows.
    result.FindSides();
    return result;
}

void DrawSunMap(const View& view, const Bounds& around, int size)
{
    const View sun = SunView(*shadowSun, view, AroundCasters(view, around), size);
    sunMap.Resize(size, size, RenderTarget::Kind::Depth);
    sunMap.Use();
    gl::Clear(GL_DEPTH_BUFFER_BIT);
    DrawMap(sun, 0, 0, size);

    Matrix4 toMap = sun.ToClip();
    // Moves clip space from -1 to 1 into 0 to 1, by adding half of w to half of x, y and z. With w
    // at 1, x = -1 gives 0 and x = 1 gives 1. The halving also strikes w, which is therefore put
    // back.
    for (Vec4& column : toMap.columns) {
        const float w = column.w;
        column = column * 0.5f + Vec4{w, w, w, 0} * 0.5f;
        column.w = w;
    }
    frame.toSunShadow = toMap;
    frame.sunShadow = {shadowSun->shadowStrength, 1.0f / size, sun.half.x * 2, sun.farPlane};
}

// Each cube face around a point light is a shadow map of its own; the shader knows these axes.
void DrawLampMap(const Lamp& lamp, uint32_t layers, int cell)
{
    constexpr Vec3 sides[6][3] = {{{0, 0, -1}, {0, 1, 0}, {1, 0, 0}}, {{0, 0, 1}, {0, 1, 0}, {-1, 0, 0}},
        {{1, 0, 0}, {0, 0, -1}, {0, 1, 0}}, {{1, 0, 0}, {0, 0, 1}, {0, -1, 0}},
        {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}, {{-1, 0, 0}, {0, 1, 0}, {0, 0, -1}}};
    // The lamp's row holds the faces side by side. A smaller share fills only the lower left of
    // each cell, while the cells keep their places: with cells of 512, medium resolution draws 256
    // pixels at 0, 512, 1024 and so on. Spot lights get six faces too, as the kind isn't asked.
    for (int side = 0; side < 6; ++side) {
        View view;
        view.eye = lamp.position;
        view.right = sides[side][0];
        view.up = sides[side][1];
        view.forward = sides[side][2];
        view.nearPlane = std::max(lamp.light->shadowNearPlane, 0.01f);
        view.farPlane = std::max(lamp.range, view.nearPlane * 2);
        view.layers = layers;
        view.FindSides();
        DrawMap(view, side * cell, lamp.shadowRow * cell, RoundToInt(ShareOfMap(*lamp.light) * cell));
    }
}

// The mean colour of a band of the sky's picture.
Vec4 SkyAt(const Texture2D& picture, const Material& sky, float low, float high)
{
    // Averages 64 samples, taken at the middle of their cells, after they are made linear;
    // averaging before would come out too dark.
    Vec4 sum;
    constexpr int across = 16, up = 4;
    const Color tint = sky.Color("_Tint") * (2 * sky.Float("_Exposure"));
    for (int x = 0; x < across; ++x)
        for (int y = 0; y < up; ++y)
            sum += Linear(picture.Sample((x + 0.5f) / across, Lerp(low, high, (y + 0.5f) / up)) * tint, 1);
    return sum / (across * up);
}

// Makes the buffer on first use and gives it a new store each time, so that the driver needn't
// wait for draws that still read the old one. The place must match the number that Connect in
// Programs.cpp gives the block.
template<class T>
void Fill(GLuint& buffer, int place, const T* data, size_t size)
{
    if (!buffer)
        gl::GenBuffers(1, &buffer);
    gl::BindBuffer(GL_UNIFORM_BUFFER, buffer);
    gl::BufferData(GL_UNIFORM_BUFFER, size, data, GL_STREAM_DRAW);
    gl::BindBufferBase(GL_UNIFORM_BUFFER, place, buffer);
}

}

void Lighting::Begin(const View& view)
{
    suns.clear();
    lamps.clear();
    shadowSun = nullptr;
    const Environment* around = Environment::Find();
    const float reach = around ? around->lampReach : 1000;
    for (const Light* light : Light::All()) {
        const float strength = light->intensity * std::max({light->color.r, light->color.g, light->color.b});
        if (light->kind == LightKind::Directional) {
            suns.push_back(light);
            continue;
        }
        const Vec3 position = light->transform->Position();
        const float range = IsLamp(*light) ? std::min(light->range, reach) : light->range;
        if (strength <= 0 || range <= 0 || !view.Sees({position, Vec3::One * range}))
            continue;
        const int rank = light->mode == LightMode::PerPixel ? 0 : light->mode == LightMode::Auto ? 1 : 2;
        lamps.push_back({light, position, range, strength, rank, -1});
    }
    // The sun with shadows comes first, as shaders expect it.
    StableSort(suns, [](const Light* a, const Light* b) {
        const bool x = a->shadows != LightShadows::None, y = b->shadows != LightShadows::None;
        return x != y ? x : a->intensity > b->intensity;
    });
    if (suns.size() > 4)
        suns.resize(4);
    const size_t most = Programs::mostLights - suns.size();
    if (lamps.size() > most) {
        // Only the lamp's own strength counts here, not its distance. After this the order must
        // stay, since Choose hands out places in this list.
        std::sort(
            lamps.begin(), lamps.end(), [](const Lamp& a, const Lamp& b) { return a.strength > b.strength; });
        lamps.resize(most);
    }
}

void Lighting::Choose(const Bounds& box, int layer, std::array<uint32_t, 4>& bits)
{
    constexpr size_t room = 8;
    constexpr float faintest = 0.001f; // Nobody sees less.
    struct Chosen
    {
        float strength;
        uint32_t lamp;
    };
    // The spare slot takes a lamp that is weaker than a full list; count then stays at most and
    // the lamp is dropped.
    std::array<Chosen, room + 1> chosen;
    const size_t most = std::min<size_t>(Quality::LampsPerRenderer(), room);
    size_t count = 0;
    for (size_t i = 0; i < lamps.size(); ++i) {
        const Lamp& lamp = lamps[i];
        const float squared = box.DistanceSquared(lamp.position), range = lamp.range * lamp.range;
        if (squared >= range || !lamp.light->layers.Has(layer))
            continue;
        const float share = squared / range, fade = 1 - share * share;
        // Falls with the square of the distance and fades smoothly to 0 at the range. For strength
        // 4, distance 5 and range 10, share is 0.25 and fade 0.9375, which gives about 0.14. The
        // floor keeps the result finite at distance 0.
        float strength = lamp.strength * fade * fade / std::max(squared, 0.01f);
        if (strength < faintest)
            continue;
        // Comes after the test for faintness, or low ranks would hardly ever pass it. A lamp of
        // rank 0 at 0.002 counts as 2000 and goes before one of rank 1 at 50.
        strength *= lamp.rank == 0 ? 1e6f : lamp.rank == 2 ? 1e-6f : 1;
        size_t at = count;
        for (; at > 0 && chosen[at - 1].strength < strength; --at)
            chosen[at] = chosen[at - 1];
        chosen[at] = {strength, static_cast<uint32_t>(i + suns.size())};
        count = std::min(count + 1, most);
    }
    bits = {0, 0, 0, static_cast<uint32_t>(count)};
    // The first two numbers take four places of 8 bits each, the last one holds the count. The
    // sixth choice, i = 5, goes into bits[1], shifted by 8. A place has to stay below 256 to fit.
    for (size_t i = 0; i < count; ++i)
        bits[i / 4] |= chosen[i].lamp << i % 4 * 8;
}

void Lighting::DrawShadows(const View& view, const std::optional<Bounds>& around)
{
    // Cleared before the early return, so that a view without a sun map hands over a shadow
    // strength of 0.
    frame.sunShadow = {};
    const int size = Quality::ShadowMapSize();
    if (size == 0 || !around || !Quality::Shadows())
        return;
    // A clear obeys the scissor, which could leave old depths in the maps.
    gl::Disable(GL_SCISSOR_TEST);
    gl::Enable(GL_POLYGON_OFFSET_FILL);
    gl::PolygonOffset(1.5f, 2);
    State::Invalidate();
    State::Depth(DepthTest::LessEqual, true);
    if (!suns.empty() && suns[0]->shadows != LightShadows::None) {
        shadowSun = suns[0];
        DrawSunMap(view, *around, RoundToInt(ShareOfMap(*shadowSun) * size));
    }

    std::array<Lamp*, mostShadowLamps> chosen{};
    int count = 0;
    for (Lamp& lamp : lamps)
        if (lamp.light->shadows != LightShadows::None) {
            // Ranks by how bright the lamp is at the eye, unlike Choose, which measures from a
            // box. Coming closer than a distance of 1 adds nothing.
            const float strength = lamp.strength / std::max((lamp.position - view.eye).LengthSquared(), 1.0f);
            int at = count;
            auto value = [&](const Lamp& other) {
                return other.strength / std::max((other.position - view.eye).LengthSquared(), 1.0f);
            };
            // There is no spare slot as in Choose, so the tests keep a full list from writing past
            // its end. Quality::ShadowLamps() mustn't exceed the 4 slots and rows there are.
            for (; at > 0 && value(*chosen[at - 1]) < strength; --at)
                if (at < mostShadowLamps)
                    chosen[at] = chosen[at - 1];
            if (at < mostShadowLamps)
                chosen[at] = &lamp;
            count = std::min(count + 1, Quality::ShadowLamps());
        }
    if (count > 0) {
        // Six faces across and four lamps up: a size of 2048 gives cells of 512 and a map of 3072
        // by 2048.
        const int side = size / 4;
        lampMap.Resize(side * 6, side * mostShadowLamps, RenderTarget::Kind::Depth);
        lampMap.Use();
        gl::Clear(GL_DEPTH_BUFFER_BIT);
        for (int i = 0; i < count; ++i) {
            chosen[i]->shadowRow = i;
            DrawLampMap(*chosen[i], view.layers, side);
        }
    }
    gl::Disable(GL_POLYGON_OFFSET_FILL);
}

void Lighting::UploadFrame() { Fill(frameBuffer, 0, &frame, sizeof(frame)); }

// Glossy things mirror the sky in three broad bands; without a picture of it, the light that comes from
// everywhere.
void Lighting::MirrorSky(const Environment* around)
{
    // The environment whose sky was sampled last. Three bands cost 192 samples, so they are taken
    // again only for another environment, after InvalidateSky or after a time without a picture; a
    // changed tint alone isn't noticed here.
    static uint32_t known = 0;
    const Material* sky =
        around && around->sky && around->sky->HasProperty("_Tint") ? around->sky.Get() : nullptr;
    const auto* picture = sky && sky->MainTexture() ? sky->MainTexture()->As<Texture2D>() : nullptr;
    if (!picture) {
        frame.mirroredSky = frame.ambientSky;
        frame.mirroredEquator = frame.ambientEquator;
        frame.mirroredGround = frame.ambientGround;
        isSkyKnown = false;
    } else if (!isSkyKnown || known != around->Id()) {
        frame.mirroredSky = SkyAt(*picture, *sky, 0.7f, 1);
        frame.mirroredEquator = SkyAt(*picture, *sky, 0.45f, 0.6f);
        frame.mirroredGround = SkyAt(*picture, *sky, 0, 0.3f);
        known = around->Id();
        isSkyKnown = true;
    }
}

void Lighting::Upload(const View& view)
{
    const Environment* around = Environment::Find();
    static const Color sky{0.74f, 0.8f, 0.88f, 1}, equator{0.72f, 0.68f, 0.62f, 1},
        ground{0.5f, 0.4f, 0.32f, 1};
    const float ambient = around ? around->ambientIntensity : 1;
    frame.toClip = view.ToClip();
    // The fourth numbers carry extras: here 0 for a flat view and 1 for others, in viewForward the
    // number of suns, in ambientSky the dazzle.
    frame.eye = Wide(view.eye, view.isFlat ? 0 : 1);
    frame.viewForward = Wide(view.forward, static_cast<float>(suns.size()));
    frame.ambientSky = Linear(around ? around->ambientSky : sky, ambient);
    frame.ambientEquator = Linear(around ? around->ambientEquator : equator, ambient);
    frame.ambientGround = Linear(around ? around->ambientGround : ground, ambient);
    frame.ambientSky.w = around ? around->dazzle : 0;
    MirrorSky(around);
    const Color fog = around ? around->fogColor : Color::Black;
    frame.fogColor = {fog.r, fog.g, fog.b, around && around->fog ? 1.0f : 0.0f};
    // Start of the fog, one over its length, strength of reflections, and whether the sun's shadow
    // is hard. Fog from 10 to 60 gives 0.02; the floor keeps equal ends from dividing by zero.
    frame.fogRange = {around ? around->fogStart : 0,
        around ? 1 / std::max(around->fogEnd - around->fogStart, 0.001f) : 0,
        around ? around->reflectionIntensity : 1,
        shadowSun && shadowSun->shadows == LightShadows::Hard ? 1.0f : 0.0f};
    frame.outline = Peepholes::Outline();
    frame.outline.w *= static_cast<float>(view.pixelsHigh);
    UploadFrame();

    // Has the full length for any number of lights, so that the buffer covers the whole block.
    // Places past count may hold lights of an earlier view, but Choose gives out no number for
    // them.
    shaderLights.resize(Programs::mostLights);
    size_t count = 0;
    for (const Light* sun : suns)
        shaderLights[count++] = {
            {}, Linear(sun->color, sun->intensity), Wide(sun->transform->Forward(), 0), {}, {}, {}};
    shownCookie = nullptr;
    for (const Lamp& lamp : lamps)
        if (!shownCookie && lamp.light->kind == LightKind::Spot)
            shownCookie = lamp.light->cookie;
    for (const Lamp& lamp : lamps)
        shaderLights[count++] = ToShader(lamp, around ? around->lampIntensity : 1);
    Fill(lightBuffer, 1, shaderLights.data(), shaderLights.size() * sizeof(ShaderLight));

    if (Quality::ShadowMapSize() > 0) {
        // Shaders with shadows always read the maps, also where no light throws any.
        for (RenderTarget* map : {&sunMap, &lampMap})
            if (!map->IsThere())
                map->Resize(4, 4, RenderTarget::Kind::Depth);
        if (!plainSampler) {
            gl::GenSamplers(1, &plainSampler);
            gl::SamplerParameteri(plainSampler, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
            gl::SamplerParameteri(plainSampler, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
            gl::SamplerParameteri(plainSampler, GL_TEXTURE_COMPARE_MODE, GL_NONE);
        }
        // The same depths are bound to two units. On this one the sampler overrides the texture's
        // own settings and turns comparing off, so that plain depths can be read.
        gl::BindSampler(SunDepthUnit, plainSampler);
        UploadedTexture::BindTo(SunShadowUnit, sunMap.DepthTexture());
        UploadedTexture::BindTo(SunDepthUnit, sunMap.DepthTexture());
        UploadedTexture::BindTo(LampShadowUnit, lampMap.DepthTexture());
        UploadedTexture::BindTo(CookieUnit, UploadedTexture::Of(shownCookie));
    }
}

void Lighting::Release()
{
    frameBuffer = lightBuffer = plainSampler = 0;
    sunMap.Release();
    lampMap.Release();
}

}
