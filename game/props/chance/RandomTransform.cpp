/*
 * Draws a rotation and a scale for the target, at the start or on request, applies them, and then
 * removes itself unless it is told to stay.
 */
#include "framework/values/Ranges.h"
#include "game/Game.h"

namespace game {

/// Turns and sizes an object by chance, once.
class RandomTransform : public Component
{
public:
    bool playOnAwake = true;
    bool autoDestroy = true;        ///< The component only.
    Ref<Transform> targetTransform; ///< None: its own.
    bool setRotate = true;
    bool setScale = true;
    bool randomEulerAngle = false; ///< It takes the drawn angles, instead of turning further by them.
    RandomRangeFloat randomRotationX, randomRotationY, randomRotationZ;
    RandomRangeFloat randomEulerAngleX, randomEulerAngleY, randomEulerAngleZ;
    bool isSperateScaleAxis = false;
    RandomRangeFloat randomScaleXYZ{{1, 1}};
    RandomRangeFloat randomScaleX{{1, 1}}, randomScaleY{{1, 1}}, randomScaleZ{{1, 1}};

    void SetByRandomValue()
    {
        Transform& target = targetTransform ? *targetTransform : *transform;
        // Set angles replace, turns add: a drawn 30 about Y leaves an object that stood at 90 at
        // 30 here, but at 120 in the branch below.
        if (setRotate && randomEulerAngle)
            target.LocalEulers(Draw(randomEulerAngleX, randomEulerAngleY, randomEulerAngleZ));
        else if (setRotate)
            target.Rotate(Draw(randomRotationX, randomRotationY, randomRotationZ));
        // The scale is replaced, not multiplied: with the default ranges of 1 to 1 an object of
        // scale 2 gets 1. The shared draw keeps the three axes equal; separate draws may stretch
        // the object.
        if (setScale)
            target.LocalScale(isSperateScaleAxis ? Draw(randomScaleX, randomScaleY, randomScaleZ)
                                                 : Vec3::One * randomScaleXYZ.RandomValue());
        // If it stays, a further call turns the object on from where it is, but sets angles and
        // scale afresh.
        if (autoDestroy)
            Destroy(this);
    }

    void OnStart() override
    {
        if (playOnAwake)
            SetByRandomValue();
    }

private:
    static Vec3 Draw(RandomRangeFloat x, RandomRangeFloat y, RandomRangeFloat z)
    {
        // Braces fix the order of the draws: X, then Y, then Z.
        return {x.RandomValue(), y.RandomValue(), z.RandomValue()};
    }

    DESCRIBE(RandomTransform, Component,
        (playOnAwake, autoDestroy, targetTransform, setRotate, setScale, randomEulerAngle, randomRotationX,
            randomRotationY, randomRotationZ, randomEulerAngleX, randomEulerAngleY, randomEulerAngleZ,
            isSperateScaleAxis, randomScaleXYZ, randomScaleX, randomScaleY, randomScaleZ),
        (SetByRandomValue))
};

}
