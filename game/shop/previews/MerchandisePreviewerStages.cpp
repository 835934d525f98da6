// The turntable on which the previewer shows a thing.
#include "engine/animation/Animator.h"
#include "framework/wiring/time/Tweener.h"
#include "game/hashtags/Hashtag.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/shop/previews/MerchandisePreviewer.h"

namespace game {

/// Moves the thing by an animation, whose parameter "Mode" follows the thing's hashtags.
class MerchandisePreviewerStageAuto : public Component
{
public:
    using Requires = Classes<Animator>;

    struct ModeSettings
    {
        int mode = 0;
        std::vector<Ref<Hashtag>> hashtags; ///< One of them is enough.

        bool CanBeUsedFor(const Merchandise* merchandise) const
        {
            // Settings without hashtags never fit, as any_of is false for an empty list. Unset
            // entries are skipped, so they can't match an unset hashtag of the merchandise.
            return merchandise && std::ranges::any_of(hashtags, [&](const Ref<Hashtag>& hashtag) {
                return hashtag && std::ranges::count(merchandise->Hashtags(), hashtag) > 0;
            });
        }

        DESCRIBE(ModeSettings, void, (mode, hashtags))
    };

    Ref<MerchandisePreviewer> previewer;
    int defaultMode = 0;
    std::vector<ModeSettings> modeSettings; ///< The first that fits.
    bool logInfo = false;

    Animator* MyAnimator() const { return Get<Animator>(); }
    bool IsWorking() const { return MyAnimator()->Enabled(); }
    void IsWorking(bool value) { MyAnimator()->Enabled(value); }

    void SetupStageForNewPreview()
    {
        const Merchandise* shown = previewer ? previewer->PreviewMerchandise() : nullptr;
        // Order decides: if the first entry lists A with mode 1 and the second B with mode 2, a
        // thing with both hashtags gets mode 1. Without merchandise nothing fits and defaultMode
        // is used.
        const auto fitting = std::ranges::find_if(
            modeSettings, [&](const ModeSettings& each) { return each.CanBeUsedFor(shown); });
        const int mode = fitting == modeSettings.end() ? defaultMode : fitting->mode;
        if (logInfo)
            Log::Info(this, "Setup stage for {0}, hashtags = {1}, mode = {2}", shown,
                shown ? ToText(shown->Hashtags()) : "", mode);
        MyAnimator()->Float("Mode", static_cast<float>(mode));
        IsWorking(true);
    }

    void OnEnable() override
    {
        // The event tells only of later changes, so what is already shown has to be set up here.
        SetupStageForNewPreview();
        if (previewer)
            previewChanges =
                previewer->PreviewChanged.Add([this](MerchandisePreviewer*) { SetupStageForNewPreview(); });
    }

    void OnDisable() override { previewChanges.reset(); }

private:
    EventToken previewChanges;

    DESCRIBE(MerchandisePreviewerStageAuto, Component, (previewer, defaultMode, modeSettings, logInfo),
        ((void(bool))IsWorking, SetupStageForNewPreview))
};

/// Lets the player spin the thing; left alone, it turns back.
class MerchandisePreviewerStageManual : public Component
{
public:
    float horizontalRotateSpeed = 60; ///< Degrees in a second.
    float loseControlDelay = 5;
    Tweener clearRotationTweener{0, 1, 2, EaseType::easeInOutCubic};

    float HorizontalRotateStrength() const { return horizontalRotateStrength; }
    void HorizontalRotateStrength(float value) { horizontalRotateStrength = value; }

    bool InControl() const { return inControl; }
    void InControl(bool value)
    {
        // OnFrame calls this each frame, so only the step from true to false may start the
        // routine; starting it at each false would throw it back to its beginning every frame.
        if (std::exchange(inControl, value) && !value)
            RestartRoutine("ClearManualRotation", ClearManualRotation());
    }

    void LoseControl(bool instantly)
    {
        // Puts the last input so far back that the next OnFrame finds the delay exceeded, and its
        // InControl(false) then starts the slow turn back.
        lastInputTime = -Unlimited;
        if (!instantly)
            return;
        // A turn back still under way would otherwise go on writing its own rotation over the
        // reset one.
        StopRoutine("ClearManualRotation");
        transform->LocalRotation({});
        // Set directly, because the setter would start the slow turn back.
        inControl = false;
    }

    void OnEnable() override { LoseControl(true); }

    void OnFrame() override
    {
        if (horizontalRotateStrength != 0) {
            lastInputTime = Time::Now();
            transform->Rotate(Vec3::Up, horizontalRotateSpeed * horizontalRotateStrength * Time::Delta());
        }
        // With a delay of 5, input last seen at 10 keeps control up to and including 15.
        InControl(Time::Now() - lastInputTime <= loseControlDelay);
    }

private:
    Routine ClearManualRotation()
    {
        const Quat start = transform->LocalRotation();
        Tweener& tweener = clearRotationTweener;
        // The tweener is a field used again each time; without going back to 0 it would still be
        // completed from last time and the loop would be skipped.
        tweener.TimeElapsed(0);
        while (!tweener.IsCompleted()) {
            co_await NextFrame();
            tweener.TimeElapsed(tweener.TimeElapsed() + Time::Delta());
            transform->LocalRotation(Slerp(start, Quat(), tweener.Value()));
        }
    }

    float horizontalRotateStrength = 0;
    float lastInputTime = -Unlimited;
    bool inControl = false;

    DESCRIBE(MerchandisePreviewerStageManual, Component,
        (horizontalRotateSpeed, loseControlDelay, clearRotationTweener),
        ((void(float))HorizontalRotateStrength, (void(bool))InControl, LoseControl))
};

/// Holds the animation while the player spins the thing, and begins anew with each thing.
class MerchandisePreviewerStagesController : public Component
{
public:
    Ref<MerchandisePreviewer> previewer;
    Ref<MerchandisePreviewerStageAuto> stageAuto;
    Ref<MerchandisePreviewerStageManual> stageManual;

    void ResetStages()
    {
        if (stageManual)
            stageManual->LoseControl(true);
        if (stageAuto) {
            stageAuto->IsWorking(true);
            stageAuto->MyAnimator()->Play(stageAuto->MyAnimator()->StateName());
        }
    }

    /// Once the thing before has turned back to how its photo has it.
    void ShowNext(Merchandise* merchandise) { RestartRoutine("ShowNext", TurnBackFor(merchandise)); }

    void OnEnable() override
    {
        ResetStages();
        if (previewer)
            previewChanges = previewer->PreviewChanged.Add([this](MerchandisePreviewer*) { ResetStages(); });
    }

    void OnFrame() override
    {
        // While ShowNext runs, the animator must rest too, or it could write over the rotation
        // that TurnBackFor gives the same transform.
        if (stageAuto)
            stageAuto->IsWorking(!IsRunning("ShowNext") && (!stageManual || !stageManual->InControl()));
    }

    void OnDisable() override { previewChanges.reset(); }

private:
    Routine TurnBackFor(Ref<Merchandise> next)
    {
        // Both turns are put together and handed to the automatic stage, so the manual one can be
        // cleared at once while the whole turn still fades out: 30 and 50 degrees about the same
        // axis become 80.
        const Quat turned = stageAuto->transform->LocalRotation() * stageManual->transform->LocalRotation();
        stageManual->LoseControl(true);
        // Gives the share of the turn that is left, in unscaled time, so that a slowed or stopped
        // game doesn't hold it up. After 0.125 of the 0.25 seconds the easing leaves a quarter: 80
        // degrees have become 20.
        Tweener tweener(1, 0, 0.25f, EaseType::easeOutQuad);
        // While the texture shows something other than the merchandise, the turn couldn't be seen,
        // so the next thing comes at once.
        while (previewer->IsLive() && !tweener.IsCompleted()) {
            tweener.TimeElapsed(tweener.TimeElapsed() + Time::UnscaledDelta());
            stageAuto->transform->LocalRotation(Slerp({}, turned, tweener.Value()));
            co_await NextFrame();
        }
        // What has a sprite, such as a sticker, needs no stage.
        const bool needsStage = next && next->previewInfo.NeedToRenderPreviewImage();
        previewer->PreviewMerchandise(needsStage ? next.Get() : nullptr);
        ResetStages(); // Also if it is the same thing again.
    }

    EventToken previewChanges;

    DESCRIBE(MerchandisePreviewerStagesController, Component, (previewer, stageAuto, stageManual),
        (ResetStages, ShowNext))
};

}
