#include "engine/animation/Animator.h"
#include "framework/wiring/commands/SequenceCommand.h"
#include "game/Game.h"

namespace game {

/// Lets a lamp blink by the sequence beside it and the animator above it, with a rest between two blinks.
class LampshadeBlinker : public Component
{
public:
    float freezeTime = 0;

    void Blink()
    {
        if (!canBlink)
            return;
        if (myBlinkCommandGroup)
            myBlinkCommandGroup->Execute();
        if (myAnim)
            myAnim->SetTrigger("blink");
        canBlink = false;
        lastBlinkTimePoint = Time::Now();
    }

    void OnStart() override
    {
        myBlinkCommandGroup = Get<SequenceCommand>();
        myAnim = GetAbove<Animator>();
        lastBlinkTimePoint = Time::Now();
    }
    void OnFrame() override
    {
        if (Time::Now() > lastBlinkTimePoint + freezeTime)
            canBlink = true;
    }

private:
    Ref<SequenceCommand> myBlinkCommandGroup;
    Ref<Animator> myAnim;
    float lastBlinkTimePoint = 0;
    bool canBlink = false;

    DESCRIBE(LampshadeBlinker, Component, (freezeTime), (Blink))
};

}
