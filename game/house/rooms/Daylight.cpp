// The light tells the hour: warm and low in the morning, blue at night, deep blue once the lamps are out.
#include "engine/rendering/Camera.h"
#include "engine/rendering/DecalProjector.h"
#include "engine/rendering/Environment.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/Renderer.h"
#include "engine/rendering/TextMesh.h"
#include "engine/system/Reset.h"
#include "framework/wiring/Materials.h"
#include "game/flow/GameSceneController.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"

namespace game {

struct HourOfLight
{
    float hour = 12;
    Color sky, equator, ground; ///< What comes from above, from around and from below.
    Color sun;
    float sunIntensity = 1;
    Vec3 sunAngles{45, 0, 0};
    float lamps = 1;           ///< How much they tell,
    float lampReach = 20;      ///< how far at most,
    float dazzle = 0;          ///< and how much less one sees of the other light beside them.
    float lampsOnFace = 0;     ///< How strong their light is on his face, wherever he is.
    Color beam = Color::Black; ///< What falls in through a window, and how it turns from straight ahead.
    Vec3 beamAngles{45, 0, 0};

    DESCRIBE(HourOfLight, void,
        (hour, sky, equator, ground, sun, sunIntensity, sunAngles, lamps, lampReach, dazzle, lampsOnFace,
            beam, beamAngles))
};

static HourOfLight Between(const HourOfLight& a, const HourOfLight& b, float t)
{
    return {a.hour, Lerp(a.sky, b.sky, t), Lerp(a.equator, b.equator, t), Lerp(a.ground, b.ground, t),
        Lerp(a.sun, b.sun, t), Lerp(a.sunIntensity, b.sunIntensity, t), Lerp(a.sunAngles, b.sunAngles, t),
        Lerp(a.lamps, b.lamps, t), Lerp(a.lampReach, b.lampReach, t), Lerp(a.dazzle, b.dazzle, t),
        Lerp(a.lampsOnFace, b.lampsOnFace, t), Lerp(a.beam, b.beam, t), Lerp(a.beamAngles, b.beamAngles, t)};
}

class DaylightSettings : public DataAsset
{
public:
    using Hours = std::vector<HourOfLight>; ///< Sorted; the first follows the last.
    Hours hours;
    Hours unlit; ///< While the lamps are off.

    static HourOfLight At(const Hours& hours, float hour)
    {
        if (hours.empty())
            return {};
        const auto next = std::ranges::upper_bound(hours, hour, {}, &HourOfLight::hour);
        const HourOfLight &before = next == hours.begin() ? hours.back() : next[-1],
                          &after = next == hours.end() ? hours.front() : *next;
        const float length = std::fmod(after.hour - before.hour + 24, 24.0f);
        const float elapsed = std::fmod(hour - before.hour + 24, 24.0f);
        return Between(before, after, length > 0 ? elapsed / length : 0);
    }

    DESCRIBE(DaylightSettings, DataAsset, (hours, unlit))
};

/// Noon where no story is played.
static float CurrentHour()
{
    Story* story = GameSceneController::Instance() ? TempGameData::CurrentStory() : nullptr;
    return story ? story->Clock().CurrentHour() : 12;
}

/// Gives a room's key light, on whose object it is, and the scene's ambient light the look of the hour.
class Daylight : public Component
{
public:
    Ref<DaylightSettings> settings;
    float hoursPerSecond = 2; ///< So fast it follows the clock, which jumps.

    float Brightness() const { return brightness; }
    /// Of the room's lamps, from 0 to 1.
    void Brightness(float value) { brightness = Clamp01(value); }

    /// After dark; `share` of the lamps is taken for lit where other light is near him.
    float LampsOnFace(float share) const
    {
        return settings
            ? Lerp(DaylightSettings::At(settings->unlit, hour).lampsOnFace,
                  DaylightSettings::At(settings->hours, hour).lampsOnFace, std::max(brightness, share))
            : 0;
    }

    /// The one of the present room, or none.
    static Daylight* Current() { return current; }
    /// Until the next `Show`.
    void ShowHour(float which)
    {
        if (settings)
            Show(DaylightSettings::At(settings->hours, which));
    }
    void Show()
    {
        if (!settings)
            return;
        shownHour = hour;
        shownBrightness = brightness;
        Show(Between(DaylightSettings::At(settings->unlit, hour), DaylightSettings::At(settings->hours, hour),
            brightness));
    }

    void OnEnable() override
    {
        current = this;
        hour = CurrentHour();
        Show();
    }
    void OnDisable() override
    {
        if (current == this)
            current = nullptr;
    }
    void OnFrame() override
    {
        const float ahead = std::fmod(CurrentHour() - hour + 24, 24.0f),
                    step = hoursPerSecond * Time::Delta();
        hour = ahead > step && ahead < 12 ? std::fmod(hour + step, 24.0f) : CurrentHour();
        if (hour != shownHour || brightness != shownBrightness)
            Show();
    }

private:
    void Show(const HourOfLight& look)
    {
        Environment& around = *Environment::Current();
        around.ambientSky = look.sky;
        around.ambientEquator = look.equator;
        around.ambientGround = look.ground;
        around.lampIntensity = look.lamps;
        around.lampReach = look.lampReach;
        around.dazzle = look.dazzle;
        if (Light* sun = Get<Light>()) {
            sun->Color(look.sun);
            sun->Intensity(look.sunIntensity);
            transform->Rotation(Quat::Euler(look.sunAngles));
        }
    }

    static inline Ref<Daylight> current;
    static inline ResetAtStart reset{[] { current = nullptr; }};

    float hour = 12, shownHour = -1;
    float brightness = 1, shownBrightness = 1;

    DESCRIBE(Daylight, Component, (settings, hoursPerSecond), ((void(float))Brightness))
};

/// What the lamps of the room throw on his face after dark, also where he turns it away from them. While they
/// are off, the fire does, or whatever else shines near him.
class LamplightOnFace : public Component
{
public:
    void OnFrame() override
    {
        Get<Light>()->Intensity(Daylight::Current() ? Daylight::Current()->LampsOnFace(LightNear()) : 0);
    }

private:
    float LightNear() const
    {
        constexpr float farther = 1.5f; // A face shows light that is too faint for a floor.
        const Vec3 face = transform->Parent()->Position();
        float most = 0;
        for (const Light* light : Light::All())
            if (light->kind == LightKind::Point && light->mode != LightMode::PerPixel && light->intensity > 0)
                most = std::max(most,
                    light->intensity *
                        (farther - (light->transform->Position() - face).Length() / light->range));
        return Clamp01(most);
    }

    DESCRIBE(LamplightOnFace, Component, ())
};

/// Lets the camera beside it see by the light of noon, such as goods for the shop's shelf.
class NoonForCamera : public Component
{
public:
    void OnEnable() override
    {
        Camera::BeforeDrawing.Add(this, &NoonForCamera::Begin);
        Camera::AfterDrawing.Add(this, &NoonForCamera::End);
    }
    void OnDisable() override
    {
        Camera::BeforeDrawing.Remove(this, &NoonForCamera::Begin);
        Camera::AfterDrawing.Remove(this, &NoonForCamera::End);
    }

private:
    void Begin(Camera* camera)
    {
        if (Daylight* light = Daylight::Current(); light && camera == Get<Camera>())
            light->ShowHour(12);
    }
    void End(Camera* camera)
    {
        if (Daylight* light = Daylight::Current(); light && camera == Get<Camera>())
            light->Show();
    }

    DESCRIBE(NoonForCamera, Component, ())
};

/// The patch of sun or moonlight that a window throws into the room, along its own Z.
class WindowBeam : public Component
{
public:
    Ref<DaylightSettings> settings;

    void OnFrame() override
    {
        const float hour = CurrentHour();
        if (!settings || std::exchange(shownHour, hour) == hour)
            return;
        const HourOfLight look = DaylightSettings::At(settings->hours, hour);
        transform->LocalRotation(Quat::Euler(look.beamAngles));
        if (DecalProjector* patch = Get<DecalProjector>())
            patch->OwnMaterial()->Color("_EmissionColor", look.beam);
    }

private:
    float shownHour = -1;

    DESCRIBE(WindowBeam, Component, (settings))
};

/// On a ceiling, which glows a little, as no lamp shines up at it: it takes the light that comes from the
/// floor.
class CeilingGlow : public Component
{
public:
    Color usual{0.65f, 0.53f, 0.45f, 1}; ///< What comes from there by day.
    float strongest = 0.6f;              ///< What glows more does so by itself, such as stars.

    void OnStart() override
    {
        for (Renderer* part : GetAllBelow<Renderer>())
            if (const Color glow = GetEmissionColor(part->SharedMaterial());
                glow.r + glow.g + glow.b > 0 && std::max({glow.r, glow.g, glow.b}) < strongest)
                glowing.emplace_back(part->OwnMaterial(), glow);
    }
    void OnFrame() override
    {
        const Color light = Environment::Current()->ambientGround;
        if (std::exchange(shown, light) == light)
            return;
        // It keeps its own colour, or white flowers on it would be blue by night.
        const float share = std::min({light.r / usual.r, light.g / usual.g, light.b / usual.b});
        for (const auto& [material, glow] : glowing)
            SetEmissionColor(material, glow * share);
    }

private:
    std::vector<std::pair<Ref<Material>, Color>> glowing;
    Color shown{0, 0, 0, 0};

    DESCRIBE(CeilingGlow, Component, (usual, strongest))
};

/// For a shade that has no light of its own: it glows and goes out with the lamps of the room.
class GlowOfLamps : public Component
{
public:
    void OnStart() override
    {
        for (Renderer* part : GetAllBelow<Renderer>())
            if (const Color glow = GetEmissionColor(part->SharedMaterial()); glow.r + glow.g + glow.b > 0)
                glowing.emplace_back(part->OwnMaterial(), glow);
    }
    void OnFrame() override
    {
        const float lit = Daylight::Current() ? Daylight::Current()->Brightness() : 1;
        if (std::exchange(shown, lit) != lit)
            for (const auto& [material, glow] : glowing)
                SetEmissionColor(material, glow * lit);
    }

private:
    std::vector<std::pair<Ref<Material>, Color>> glowing;
    float shown = 1;

    DESCRIBE(GlowOfLamps, Component, ())
};

/// For words painted on a wall, which are drawn without light: by day they get dark with it, and after dark
/// they glow like the stars on the ceiling, or one couldn't read them.
class WallPaint : public Component
{
public:
    Color usual{0.7f, 0.69f, 0.7f, 1}; ///< The light around by day.
    Color glow{0.93f, 0.87f, 0.68f, 1};

    void OnStart() override
    {
        words = Get<TextMesh>();
        if (words)
            paint = words->Color();
    }
    void OnFrame() override
    {
        const Color light = Environment::Current()->ambientEquator;
        if (!words || std::exchange(shown, light) == light)
            return;
        const Color share{
            Clamp01(light.r / usual.r), Clamp01(light.g / usual.g), Clamp01(light.b / usual.b), 1};
        constexpr float dark = 0.74f, dusk = 0.78f; // How red the light is beside its blue.
        words->Color(Lerp(glow, paint * share, InverseLerp(dark, dusk, light.r / std::max(light.b, 0.01f))));
    }

private:
    Ref<TextMesh> words;
    Color paint, shown{0, 0, 0, 0};

    DESCRIBE(WallPaint, Component, (usual, glow))
};

}
