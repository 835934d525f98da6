// Numbers and places that follow a curve for a while.
#include "framework/wiring/Events.h"

namespace framework {

/// Toolbox.
class CurvePlayer : public Component
{
public:
    Curve curve{{0, 0}, {1, 1}};
    bool playOnAwake = true; ///< Whenever it is enabled.
    float time = 1;
    bool ignoreTimeScale = false;

    /// Where the curve is; it stays there after the end.
    float Value() const { return value; }
    void Play() { RestartRoutine("DoPlay", DoPlay()); }

    void OnEnable() override
    {
        if (playOnAwake)
            Play();
    }

private:
    Routine DoPlay()
    {
        for (float elapsed = 0; elapsed < time;) {
            co_await NextFrame();
            elapsed += ignoreTimeScale ? Time::UnscaledDelta() : Time::Delta();
            value = curve.Evaluate(Clamp01(elapsed / time));
        }
    }

    float value = 0;

    DESCRIBE(CurvePlayer, Component, (curve, playOnAwake, time, ignoreTimeScale), (Play, Value))
};

/// Toolbox: Tells a scene in each frame of a value that goes along with a player.
template<class Value>
class CurvePlayerValue : public Component
{
public:
    Ref<CurvePlayer> curvePlayer;
    Value valueFrom{}, valueTo{};
    BoundEvent<Value> onValueUpdate;

    void OnAuthored() override { curvePlayer = Get<CurvePlayer>(); }
    void OnFrame() override
    {
        if (curvePlayer)
            onValueUpdate.Raise(LerpUnclamped(valueFrom, valueTo, curvePlayer->Value()));
    }

private:
    DESCRIBE(CurvePlayerValue, Component, (curvePlayer, valueFrom, valueTo, onValueUpdate))
};

/// Toolbox.
class CurvePlayerFloat : public CurvePlayerValue<float>
{
    DESCRIBE(CurvePlayerFloat, CurvePlayerValue<float>, ())
};

/// Toolbox.
class CurvePlayerVector3 : public CurvePlayerValue<Vec3>
{
public:
    CurvePlayerVector3() { valueTo = Vec3::One; }

    DESCRIBE(CurvePlayerVector3, CurvePlayerValue<Vec3>, ())
};

}
