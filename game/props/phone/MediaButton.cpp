/*
 * Lets a phone button show its type, send likes or dislikes and pass hits to the message it lies
 * on, and builds a bar of such buttons with a random share of dislikes. A like or dislike is told
 * twice, to the button's event and to the mode controller above it, which counts it. Hits go to
 * the parent block that was found at creation; without one they have no effect.
 */
#include "game/props/phone/MediaButton.h"
#include "framework/values/Ranges.h"
#include "framework/wiring/Lists.h"
#include "game/props/phone/MediaModeControler.h"
#include "game/props/phone/PhoneSocialBlock.h"

namespace game {

static void SwitchOn(SceneObject* part)
{
    // Parts are optional, so a button may lack a face or a command.
    if (part)
        part->Active(true);
}

void MediaButton::ConvertMyType()
{
    // Only the type changes here; the face follows in the next `OnFrame`.
    myCurrentButtonType =
        myCurrentButtonType == MediaButtonType::Like ? MediaButtonType::Diss : MediaButtonType::Like;
}

void MediaButton::BubbleShoot() { SwitchOn(myCmdAutoShootLoop); }

void MediaButton::BubbleShootWithForce() { SwitchOn(myCmdToShootWithForce); }

void MediaButton::SendLike()
{
    onSendLike.Raise();
    // Looked up at each call, so a button that was moved below another controller counts there.
    if (MediaModeControler* mode = GetAbove<MediaModeControler>())
        mode->CountLikeSent();
}

void MediaButton::SendDiss()
{
    onSendDiss.Raise();
    if (MediaModeControler* mode = GetAbove<MediaModeControler>())
        mode->CountDissSent();
}

void MediaButton::Hit()
{
    if (myParentBlock)
        myParentBlock->GetHit();
}

void MediaButton::Finish()
{
    if (myParentBlock)
        myParentBlock->HasTouched(true);
}

void MediaButton::OnCreate() { myParentBlock = GetAbove<PhoneSocialBlock>(); }

void MediaButton::OnFrame()
{
    SwitchOn(myCurrentButtonType == MediaButtonType::Like ? myLikeObject : myDissObject);
}

/// A bar of four buttons, some of which send dislikes.
class MediaButtonGroup : public Component
{
public:
    Ref<SceneObject> meidaButtonTemplate;
    std::vector<Ref<SceneObject>> myButtonPivots;
    RandomRangeInt dissButtonNumRange{{0, 3}};

    void BuildButtonsOnPivot()
    {
        constexpr size_t mostButtons = 4;
        std::vector<Ref<MediaButton>> buttons;
        // Empty pivots and copies without a button add nothing, so the list may be shorter than
        // the pivots.
        for (size_t i = 0; i < std::min(mostButtons, myButtonPivots.size()); ++i)
            if (MediaButton* button = BuildButtonOn(myButtonPivots[i]))
                buttons.push_back(button);
        Shuffle(buttons);
        // After the shuffle the first ones are a random choice. With 4 buttons and a draw of 2,
        // two become dislikes and the others keep the template's type; a draw above the number of
        // buttons turns them all.
        for (int i = 0; i < currentDissButtonNeedNum && i < std::ssize(buttons); ++i)
            buttons[i]->myCurrentButtonType = MediaButton::MediaButtonType::Diss;
    }

    // Drawn once, so that building again uses the same number.
    void OnCreate() override { currentDissButtonNeedNum = dissButtonNumRange.RandomValue(); }
    void OnStart() override { BuildButtonsOnPivot(); }

private:
    MediaButton* BuildButtonOn(SceneObject* pivot) const
    {
        if (!pivot || !meidaButtonTemplate)
            return nullptr;
        const SceneObject* button = Instantiate(meidaButtonTemplate, pivot);
        // Puts it exactly on its pivot, whatever place the template had.
        button->transform->LocalPositionAndRotation({}, {});
        return button->Get<MediaButton>();
    }

    int currentDissButtonNeedNum = 0;

    DESCRIBE(MediaButtonGroup, Component, (meidaButtonTemplate, myButtonPivots, dissButtonNumRange),
        (BuildButtonsOnPivot))
};

}
