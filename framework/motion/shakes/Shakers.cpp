// What shakes can do.
#include "engine/audio/AudioSource.h"
#include "engine/core/RectTransform.h"
#include "engine/physics/Rigidbody.h"
#include "framework/motion/shakes/ShakeSensor.h"
#include "framework/values/ColorDisplayer.h"
#include "framework/values/Ranges.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/GetOrAdd.h"
#include "framework/wiring/time/TimeScaler.h"

namespace framework {

/// Toolbox: Pushes its object about the place where it was.
class OffsetShaker : public Shaker
{
public:
    // Distance moved for one unit of intensity: at 0.1 an intensity of (2, 0, 0) pushes the object
    // 0.2 along x.
    float intensityToOffset = 0.1f;

    Vec3 DefaultPosition() const { return defaultPosition; }
    // Stores the new rest place without moving the object; the next Shake starts from it.
    void DefaultPosition(Vec3 value) { defaultPosition = value; }

    void Shake(Vec3 intensity) override
    {
        // Reckoned from the rest place and not from where the object is now, so repeated shakes
        // don't add up, and an intensity of zero puts the object back exactly.
        const Vec3 place = defaultPosition + intensity * intensityToOffset;
        if (auto* rect = transform->As<RectTransform>())
            rect->AnchoredPosition(place.XY());
        else
            transform->LocalPosition(place);
    }
    void OnCreate() override
    {
        // The rest place must be read in the same terms in which Shake writes it: the anchored
        // position for a RectTransform, whose z stays 0 because Shake writes only x and y, and the
        // local position otherwise.
        const auto* rect = transform->As<RectTransform>();
        const Vec2 anchored = rect ? rect->AnchoredPosition() : Vec2();
        defaultPosition = rect ? Vec3{anchored.x, anchored.y, 0} : transform->LocalPosition();
    }

private:
    Vec3 defaultPosition;

    DESCRIBE(OffsetShaker, Shaker, (intensityToOffset), ((void(Vec3))DefaultPosition))
};

/// Toolbox: Turns its object to and fro.
class RotateShaker : public Shaker
{
public:
    float intensityToRotation = 0.1f; ///< Degrees.

    void Shake(Vec3 intensity) override
    {
        // Intensity is added axis by axis to the resting Euler angles: rest (0, 90, 0) with
        // intensity (10, 0, 0) gives (1, 90, 0).
        const Quat rotation = Quat::Euler(defaultEulerAngles + intensity * intensityToRotation);
        const Transform* parent = transform->Parent();
        // The body is turned in world space, so the parent's rotation goes in front of the local
        // one; the transform takes the local rotation as it is.
        if (body)
            body->MoveRotation(parent ? parent->Rotation() * rotation : rotation);
        else
            transform->LocalRotation(rotation);
    }
    void OnCreate() override
    {
        defaultEulerAngles = transform->LocalEulers();
        body = Get<Rigidbody>();
    }

private:
    Vec3 defaultEulerAngles;
    Ref<Rigidbody> body;

    DESCRIBE(RotateShaker, Shaker, (intensityToRotation))
};

/// Toolbox: Swells and shrinks its object.
class ScaleShaker : public Shaker
{
public:
    float intensityToScaleOffset = 0.1f;
    // When set, OnStart overwrites defaultLocalScale with the scale the object has then; when
    // clear, the value set by hand is the one shaken about.
    bool autoGetDefaultScale = true;
    Vec3 defaultLocalScale{1, 1, 1};

    void Shake(Vec3 intensity) override
    {
        // An offset, not a factor: a resting scale of 2 with intensity 1 becomes 2.1, not 2.2.
        // Unequal intensities stretch the axes unequally.
        transform->LocalScale(defaultLocalScale + intensity * intensityToScaleOffset);
    }
    void OnStart() override
    {
        if (autoGetDefaultScale)
            defaultLocalScale = transform->LocalScale();
    }

    DESCRIBE(ScaleShaker, Shaker, (intensityToScaleOffset, autoGetDefaultScale, defaultLocalScale))
};

/// Toolbox: Flashes in another colour.
class ColorShaker : public Shaker
{
public:
    Color colorDefault, colorMaxShake = Color::Black;
    // Weighs the axes before the strength is taken. By default only x counts, so (0.3, 5, 0) has a
    // strength of 0.3.
    Vec3 axisMask{1, 0, 0};
    Ref<ColorDisplayer> colorDisplayer; ///< None: the one on its object.

    Color ColorDefault() const { return colorDefault; }
    void ColorDefault(Color value) { colorDefault = value; }
    Color ColorMaxShake() const { return colorMaxShake; }
    void ColorMaxShake(Color value) { colorMaxShake = value; }

    void Shake(Vec3 intensity) override
    {
        // The length has no sign, so a push to either side flashes alike.
        const float strength = Scale(intensity, axisMask).Length();
        GetOrAdd<GenericColorDisplayer>(colorDisplayer, *this)
            .Display(Lerp(colorDefault, colorMaxShake, strength));
    }

    DESCRIBE(ColorShaker, Shaker, (colorDefault, colorMaxShake, axisMask, colorDisplayer),
        ((void(Color))ColorDefault, (void(Color))ColorMaxShake))
};

/// Toolbox: Tells a scene how strong the shake is.
class FloatShaker : public Shaker
{
public:
    ClampRangeFloat valueRange{{0, 1}};
    Vec3 axisMask{1, 1, 1};
    FloatEvent onShakeFloat;

    void Shake(Vec3 intensity) override
    {
        // The masked length is the fraction at which valueRange is read; (0.6, 0.8, 0) has length
        // 1 under the default mask.
        onShakeFloat.Raise(valueRange.Lerp(Scale(intensity, axisMask).Length()));
    }

    DESCRIBE(FloatShaker, Shaker, (valueRange, axisMask, onShakeFloat))
};

/// Toolbox: Makes the sound of its object louder and higher.
class AudioShaker : public Shaker
{
public:
    using Requires = Classes<AudioSource>;

    float intensityToVolume = 0.5f, intensityToPitch = 0.1f;

    void Shake(Vec3 intensity) override
    {
        // The source is fetched in OnStart, so a shake that comes earlier has nothing to act on
        // and is dropped.
        if (!audioSource)
            return;
        const float strength = intensity.Length();
        // Strength 1 lifts a resting volume of 0.5 to 1 and a resting pitch of 1 to 1.1. Both
        // start from the stored values, so shakes don't build up.
        audioSource->Volume(defaultVolume + strength * intensityToVolume);
        audioSource->Pitch(defaultPitch + strength * intensityToPitch);
    }
    void OnStart() override
    {
        audioSource = Get<AudioSource>();
        // Read once. Volume or pitch set on the source by others later is overwritten at the next
        // shake.
        defaultVolume = audioSource->Volume();
        defaultPitch = audioSource->Pitch();
    }

private:
    Ref<AudioSource> audioSource;
    float defaultVolume = 1, defaultPitch = 1;

    DESCRIBE(AudioShaker, Shaker, (intensityToVolume, intensityToPitch))
};

/// Toolbox: Slows the game down, to a halt at full strength.
class TimeFreezeShaker : public Shaker
{
public:
    // Strength 0.25 leaves time at 0.75; from strength 1 on it is 0, and the limit keeps it from
    // going negative. It writes through timeScale, which OnEnable has to fetch first.
    void Shake(Vec3 intensity) override { timeScale->value = 1 - std::min(intensity.Length(), 1.0f); }
    void OnEnable() override
    {
        Shaker::OnEnable();
        // Starts at 1, the value Shake gives for no intensity, so enabling alone slows nothing.
        timeScale = TimeScaler::AddScale(1, this);
    }
    void OnDisable() override
    {
        Shaker::OnDisable();
        // Takes the entry back, or a shaker disabled in the middle of a shake would leave its last
        // slowdown in force.
        TimeScaler::RemoveScale(timeScale);
    }

private:
    TimeScaler::Scale timeScale;

    DESCRIBE(TimeFreezeShaker, Shaker, ())
};

/// Lets gamepads rumble, unless the game is paused.
class GamepadVibrationShaker : public Shaker
{
public:
    float stopVibrationTimeScale = 0.1f;
    bool logInfo = false;

    void Shake(Vec3 intensity) override
    {
        // x and y become the two motor values and z is dropped. Below the threshold zeros are sent
        // rather than nothing, so that a rumble already going stops; a scale of exactly 0.1 still
        // rumbles by default.
        const Vec2 motors = Time::Scale() < stopVibrationTimeScale ? Vec2() : intensity.XY();
        Vibrate(motors);
        if (logInfo && !(motors == Vec2::Zero))
            Log::Info(this, "{0} = {1:f2}", "vibration", motors);
    }
    void OnAuthored() override
    {
        Shaker::OnAuthored();
        if (!sensor || sensor->intensityBlendMode == ShakeSensor::IntensityBlendMode::Max)
            return;
        // Written to the sensor itself, so the setting stays changed after this call.
        sensor->intensityBlendMode = ShakeSensor::IntensityBlendMode::Max;
        Log::Warning(this,
            "手柄震动推荐使用（Max）IntensityBlendMode，避免多个震源叠加导致手柄震感过大。\n"
            "已自动修改{0}.intensityBlendMode",
            sensor);
    }
    void OnCreate() override
    {
        // Gathered once, at creation; vibrators added to the object later aren't reached.
        for (GamepadVibrator* vibrator : GetAll<GamepadVibrator>())
            vibrators.push_back(vibrator);
    }
    void OnDisable() override
    {
        Shaker::OnDisable();
        // The last intensity sent would otherwise stand, as no further Shake need follow to clear
        // it.
        Vibrate({});
    }

private:
    void Vibrate(Vec2 motors)
    {
        // The list outlives its entries, so each is checked before use.
        for (const Ref<GamepadVibrator>& vibrator : vibrators)
            if (vibrator)
                vibrator->VibrationIntensity(motors);
    }

    std::vector<Ref<GamepadVibrator>> vibrators;

    DESCRIBE(GamepadVibrationShaker, Shaker, (stopVibrationTimeScale, logInfo))
};

}
