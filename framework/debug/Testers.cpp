// Parts that one puts into a scene to try something.
#include "engine/input/Input.h"
#include "engine/system/App.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/debug/EasyDebugGui.h"
#include "framework/input/Vinput.h"
#include "framework/ui/menus/Selection.h"
#include "framework/wiring/TransitionManager.h"

namespace framework {

/// Holds the game at a frame rate.
class LockFrameRate : public Component
{
public:
    int frameRate = 30;
    int vSyncCount = 0;

    int FrameRate() const { return frameRate; }
    void FrameRate(int value)
    {
        frameRate = std::max(value, 0);
        App::TargetFrameRate(frameRate);
    }
    void SetFrameRate(float value) { FrameRate(TruncateToInt(value)); }

    void OnCreate() override { defaultVSyncCount = App::VerticalSyncCount(); }
    void OnEnable() override
    {
        App::TargetFrameRate(frameRate);
        App::VerticalSyncCount(vSyncCount);
    }
    void OnDisable() override
    {
        App::TargetFrameRate(-1);
        App::VerticalSyncCount(defaultVSyncCount);
    }

private:
    int defaultVSyncCount = 1;

    DESCRIBE(LockFrameRate, Component, (frameRate, vSyncCount), ((void(int))FrameRate, SetFrameRate))
};

/// Lets all texts flow out of their rectangles, so that one sees which of them don't fit.
class TextDisplayChecker : public Component
{
public:
    struct UiTextCheckSettings
    {
        bool enableBestFit = true;
        bool enableVerticleOverflow = true;

        DESCRIBE(UiTextCheckSettings, void, (enableBestFit, enableVerticleOverflow))
    };
    UiTextCheckSettings uiTextCheckSettings;

    void OnEnable() override
    {
        defaultStates.clear();
        for (UiText* text : Scenes::FindAll<UiText>()) {
            defaultStates.push_back({text, text->BestFit(), text->VerticalOverflow()});
            if (uiTextCheckSettings.enableBestFit)
                text->BestFit(true);
            if (uiTextCheckSettings.enableVerticleOverflow)
                text->VerticalOverflow(VerticalOverflow::Overflow);
        }
    }
    void OnDisable() override
    {
        for (const UiTextDefaultState& state : std::exchange(defaultStates, {})) {
            if (!state.uiText)
                continue;
            state.uiText->BestFit(state.bestFit);
            state.uiText->VerticalOverflow(state.verticleWrapMode);
        }
    }

private:
    struct UiTextDefaultState
    {
        Ref<UiText> uiText;
        bool bestFit;
        VerticalOverflow verticleWrapMode;
    };
    std::vector<UiTextDefaultState> defaultStates;

    DESCRIBE(TextDisplayChecker, Component, (uiTextCheckSettings))
};

/// Tells scenes when a named button is pressed and let go.
class InputButtonEventTrigger : public Component
{
public:
    std::string buttonName = "Jump";
    bool activeByInputModule = true; ///< Only while devices reach the user interface.
    bool useVinput = false;
    BoundEvent<> onButtonDown, onButtonUp;

    void OnFrame() override
    {
        if (activeByInputModule && !HasUiInput())
            return;
        if (useVinput ? Vinput::GetButtonDown(buttonName) : Input::ButtonDown(buttonName))
            onButtonDown.Raise();
        if (useVinput ? Vinput::GetButtonUp(buttonName) : Input::ButtonUp(buttonName))
            onButtonUp.Raise();
    }

private:
    DESCRIBE(InputButtonEventTrigger, Component,
        (buttonName, activeByInputModule, useVinput, onButtonDown, onButtonUp))
};

/// Tells scenes when a key is pressed and let go.
class KeyboardEventTrigger : public Component
{
public:
    bool anyKey = false; ///< Also buttons of the mouse. Nobody is told when they are let go.
    KeyCode key = KeyCode::Space;
    BoundEvent<> onKeyDown, onKeyUp;

    void OnFrame() override
    {
        if (anyKey ? Input::AnyDown() : Input::Down(key))
            onKeyDown.Raise();
        if (!anyKey && Input::Up(key))
            onKeyUp.Raise();
    }

    DESCRIBE(KeyboardEventTrigger, Component, (anyKey, key, onKeyDown, onKeyUp))
};

/// Shows and hides something by the keys I and O, or by two buttons.
class TransitionManagerTester : public EasyDebugGui
{
public:
    Ref<TransitionManager> transition;

    void OnAuthored() override { transition = Get<TransitionManager>(); }
    void OnFrame() override
    {
        EasyDebugGui::OnFrame();
        if (transition && Input::Down(KeyCode::I))
            transition->TransitionIn();
        if (transition && Input::Down(KeyCode::O))
            transition->TransitionOut();
    }

protected:
    void DrawDebugGUI() override
    {
        if (!transition)
            return;
        Label(Strings::Format("{0} [{1}]", transition->Name(), transition->State()), 200);
        if (Button("In", 50))
            transition->TransitionIn();
        if (Button("Out", 50))
            transition->TransitionOut();
    }

    DESCRIBE(TransitionManagerTester, EasyDebugGui, (transition))
};

}
