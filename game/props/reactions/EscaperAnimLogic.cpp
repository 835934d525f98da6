/*
 * Turns the walker's forward strength into one running state, which drives the animator and the
 * particle effects together.
 */
#include "engine/animation/Animator.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "game/locomotion/walker/StickyWalker.h"

namespace game {

/// Lets a fleeing walker run and raise dust, from when it gets going until it stands quite still.
class EscaperAnimLogic : public Component
{
public:
    std::vector<Ref<ParticleSystem>> myEffects;

    void OnStart() override
    {
        myAnim = GetBelow<Animator>();
        walker = Get<StickyWalker>();
    }
    void OnFrame() override
    {
        constexpr float leastRunningStrength = 0.2f;
        if (!walker)
            return;
        // Strengths between 0 and 0.2 change nothing, so a walker that slows down keeps running
        // until it stops, without flicker at the threshold.
        if (walker->ForwardStrength() >= leastRunningStrength)
            ShowRunning(true);
        else if (walker->ForwardStrength() == 0)
            ShowRunning(false);
    }
    // The effects end with their objects.
    void OnDeactivated() override { effectPlaying = false; }

private:
    void ShowRunning(bool isRunning)
    {
        if (myAnim)
            myAnim->Bool("run", isRunning);
        // The effects are touched only on a change, or Play would be called in each frame.
        // Deactivation clears the flag, so the next run starts them again.
        if (std::exchange(effectPlaying, isRunning) == isRunning)
            return;
        for (ParticleSystem* effect : myEffects)
            if (effect)
                isRunning ? effect->Play() : effect->Stop();
    }

    Ref<Animator> myAnim;
    Ref<StickyWalker> walker;
    bool effectPlaying = false;

    DESCRIBE(EscaperAnimLogic, Component, (myEffects))
};

}
