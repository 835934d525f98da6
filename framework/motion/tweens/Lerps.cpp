// Values of an object between two ends, all led by one transition.
#include "engine/audio/AudioSource.h"
#include "engine/core/RectTransform.h"
#include "framework/motion/transitions/ValueTransitionManager.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/Events.h"

namespace framework {

/// Toolbox.
class LerpBase : public Component
{
public:
    /// 0 gives one end and 1 the other; beyond them it goes on.
    virtual void Lerp(float t) = 0;
    // What it changes becomes one of its ends, as it is now.
    virtual void ReadFromValue() = 0;
    // Together with ReadFromValue this lets both ends be taken from the object: pose it, read one
    // end, pose it again, read the other.
    virtual void ReadToValue() = 0;

    DESCRIBE(LerpBase, Component, (), (Lerp, ReadFromValue, ReadToValue))
};

/// Toolbox.
class LerpFloat : public LerpBase
{
public:
    enum class Types
    {
        Generic, ///< Tells the scene.
        FloatBehaviour,
        AudioVolume = 20 ///< Also begins and ends the sound.
    };

    Types type = Types::Generic;
    float from = 0, to = 1;
    FloatEvent onValueChange;

    float From() const { return from; }
    void From(float value) { from = value; }
    float To() const { return to; }
    void To(float value) { to = value; }

    void Lerp(float t) override
    {
        // Not clamped, so an ease that overshoots is kept: from 0 to 10, a t of 1.1 gives 11.
        const float value = LerpUnclamped(from, to, t);
        if (type == Types::Generic)
            onValueChange.Raise(value);
        else if (type == Types::FloatBehaviour)
            NumberBehaviour::Set(Get<class FloatBehaviour>(), value);
        else if (Ref<AudioSource> source = Get<AudioSource>())
            SetVolume(*source, value);
    }
    void ReadFromValue() override { from = Value(); }
    void ReadToValue() override { to = Value(); }

private:
    // Generic has nothing to read from and gives 0, so reading an end in that type replaces it
    // with 0. The same goes for AudioVolume without a source on the object.
    float Value() const
    {
        if (type == Types::FloatBehaviour)
            return NumberBehaviour::Get(Get<class FloatBehaviour>(), 0);
        const Ref<AudioSource> source = Get<AudioSource>();
        return type == Types::AudioVolume && source ? source->Volume() : 0;
    }
    static void SetVolume(AudioSource& source, float value)
    {
        source.Volume(value);
        // The volume is read back from the source, so what it really took decides. Play and Stop
        // are called only when being heard and playing disagree; otherwise the sound would start
        // afresh with each step. From 0 to 1, t = 0 stops it, the first step above 0 starts it,
        // and later steps change only the volume.
        const bool isHeard = source.Volume() > 0;
        if (isHeard != source.IsPlaying())
            isHeard ? source.Play() : source.Stop();
    }

    DESCRIBE(LerpFloat, LerpBase, (type, from, to, onValueChange), ((void(float))From, (void(float))To))
};
DESCRIBE_ENUM(LerpFloat::Types, Generic, FloatBehaviour, AudioVolume)

/// Toolbox.
class LerpVector2 : public LerpBase
{
public:
    enum class Types
    {
        Generic
    };

    Types type = Types::Generic;
    Vec2 from, to;
    Vector2Event onValueChange;

    void Lerp(float t) override { onValueChange.Raise(LerpUnclamped(from, to, t)); }
    // The only type just tells the scene, so there is no present value to take, and reading resets
    // the end to its default.
    void ReadFromValue() override { from = {}; }
    void ReadToValue() override { to = {}; }

    DESCRIBE(LerpVector2, LerpBase, (type, from, to, onValueChange))
};
DESCRIBE_ENUM(LerpVector2::Types, Generic)

/// Toolbox.
class LerpVector3 : public LerpBase
{
public:
    enum class Types
    {
        Generic, ///< Tells the scene.
        Position,
        Scale,
        EulerAngles ///< Each by itself, so it may go round more than once.
    };

    Types type = Types::Position;
    Vec3 from, to;
    // Counts for EulerAngles, and for Position unless the object has a RectTransform. Scale is
    // local either way.
    bool isLocal = true;
    Vector3Event onValueChange;

    void Lerp(float t) override
    {
        // Each part is carried on by itself and without limits. Angles from 0 to 720 pass 360 at t
        // = 0.5, where a blend of rotations would see no way to go at all.
        const Vec3 value = LerpUnclamped(from, to, t);
        switch (type) {
        case Types::Generic:
            onValueChange.Raise(value);
            break;
        case Types::Position:
            Place(value);
            break;
        case Types::Scale:
            transform->LocalScale(value);
            break;
        case Types::EulerAngles:
            isLocal ? transform->LocalEulers(value) : transform->Eulers(value);
            break;
        }
    }
    void ReadFromValue() override { from = Value(); }
    void ReadToValue() override { to = Value(); }

private:
    Vec3 Value() const
    {
        switch (type) {
        case Types::Generic:
            break;
        case Types::Position:
            // A RectTransform is read by its anchored position whatever isLocal says, to match
            // what Place writes. The z comes from the local position.
            if (const auto* rect = transform->As<RectTransform>())
                return {rect->AnchoredPosition().x, rect->AnchoredPosition().y, transform->LocalPosition().z};
            return isLocal ? transform->LocalPosition() : transform->Position();
        case Types::Scale:
            return transform->LocalScale();
        case Types::EulerAngles:
            return isLocal ? transform->LocalEulers() : transform->Eulers();
        }
        return {};
    }
    void Place(Vec3 value)
    {
        // Only x and y are written here, so the depth of a RectTransform stays as it is.
        if (auto* rect = transform->As<RectTransform>())
            rect->AnchoredPosition(value.XY());
        else
            isLocal ? transform->LocalPosition(value) : transform->Position(value);
    }

    DESCRIBE(LerpVector3, LerpBase, (type, from, to, isLocal, onValueChange))
};
DESCRIBE_ENUM(LerpVector3::Types, Generic, Position, Scale, EulerAngles)

/// Toolbox: Leads the lerps of its object from one end to the other as it comes in, and back.
class LerpsTransition : public ValueTransitionManager
{
public:
    // When empty it is filled at the first progress shown and then kept, so lerps added to the
    // object afterwards do not join by themselves.
    std::vector<Ref<LerpBase>> lerps; ///< None: all on its object.

protected:
    void OnProgressValueUpdated(float progress) override
    {
        if (lerps.empty())
            for (LerpBase* lerp : GetAll<LerpBase>())
                lerps.push_back(lerp);
        // Entries whose lerp is gone are passed over and stay in the list. Those left all get the
        // same progress, already eased by the manager, so 0 gives each its from and 1 its to.
        for (const Ref<LerpBase>& lerp : lerps)
            if (lerp)
                lerp->Lerp(progress);
    }

    DESCRIBE(LerpsTransition, ValueTransitionManager, (lerps))
};

}
