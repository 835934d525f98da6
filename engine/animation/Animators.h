// All animators that play, and what they have to call once all of them have moved. Inside of engine/animation
// only.
#pragma once
#include "engine/animation/AnimationPlan.h"
#include "engine/animation/Animator.h"

namespace engine {

class Animators
{
public:
    static void Add(Animator& animator);
    static void Remove(Animator& animator);
    /// After the animation of the frame it is posed once more before the picture is drawn.
    static void PoseLate(Animator& animator);

    /// The events of a clip that playback has passed, without the start and with the end of the way.
    static void CallEvents(
        Animator& animator, const AnimationPlan::Clip& clip, double from, double to, bool isFresh);
    static void CallBehaviour(Animator& animator, const std::shared_ptr<StateBehaviour>& behaviour,
        void (StateBehaviour::*call)(Animator&, int), int layer);

    static void AdvanceAll();
    static void PoseWaiting();
};

}
