#pragma once
#include "game/Game.h"

namespace game {

class PhoneSocialBlock;

/// A button on the phone that sends a like or a dislike; on a message it tells that of hits.
class MediaButton : public Component
{
public:
    enum class MediaButtonType
    {
        Like = 0,
        Diss = 1
    };

    BoundEvent<> onSendLike, onSendDiss;
    Ref<SceneObject> myLikeObject, myDissObject; ///< The face of its type goes on, the other never off.
    MediaButtonType myCurrentButtonType = MediaButtonType::Like;
    Ref<SceneObject> myCmdAutoShootLoop, myCmdToShootWithForce;

    void ConvertMyType();
    void BubbleShoot();
    void BubbleShootWithForce();
    void SendLike();
    void SendDiss();
    void Hit();
    void Finish();

    void OnCreate() override;
    void OnFrame() override;

private:
    Ref<PhoneSocialBlock> myParentBlock;

    DESCRIBE(MediaButton, Component,
        (onSendLike, onSendDiss, myLikeObject, myDissObject, myCurrentButtonType, myCmdAutoShootLoop,
            myCmdToShootWithForce),
        (ConvertMyType, BubbleShoot, BubbleShootWithForce, SendLike, SendDiss, Hit, Finish))
};
DESCRIBE_ENUM(MediaButton::MediaButtonType, Like, Diss)

}
