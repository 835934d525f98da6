/*
 * Lets a developer drive a TransitionManager by hand. The keys are polled in OnFrame and the
 * buttons are drawn in DrawDebugGUI; both paths end in the same two calls on the reference taken
 * in OnAuthored, and do nothing without it.
 */
#include "engine/input/Input.h"
#include "framework/debug/EasyDebugGui.h"
#include "framework/wiring/TransitionManager.h"

namespace framework {

/// Toolbox: Shows and hides something by the keys I and O, or by two buttons.
class TransitionManagerTester : public EasyDebugGui
{
public:
    Ref<TransitionManager> transition;

    void OnAuthored() override { transition = Get<TransitionManager>(); }
    void OnFrame() override
    {
        EasyDebugGui::OnFrame();
        // The two keys are checked independently, so pressing both in one frame calls TransitionIn
        // and then TransitionOut.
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
