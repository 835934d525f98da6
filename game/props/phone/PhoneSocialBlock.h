#pragma once
#include "game/Game.h"

namespace game {

/// A message on the phone, which takes some hits and a last touch to get rid of.
class PhoneSocialBlock : public Component
{
public:
    BoundEvent<> onHit, onTouch, onClear;
    std::vector<Ref<SceneObject>> lifeHints; ///< Each hit lights one, but never the last.

    void GetHit();
    bool HasTouched() const { return hasTouched; }
    void HasTouched(bool value);
    void Clear() { onClear.Raise(); }

private:
    bool hasTouched = false;

    DESCRIBE(PhoneSocialBlock, Component, (onHit, onTouch, onClear, lifeHints),
        (GetHit, (void(bool))HasTouched, Clear))
};

}
