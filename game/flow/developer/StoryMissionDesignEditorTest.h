#pragma once
#include "game/stories/designs/StoryMissionDesign.h"

namespace game {

/// For whoever writes a card: plays it as soon as the scene has opened, whatever would be dealt.
class StoryMissionDesignEditorTest : public Component
{
public:
    /// None: in an editor the one that the story's deck has for tests; else it only goes away.
    Ref<StoryMissionDesign> testDesign;

    void OnStart() override { StartRoutine("Test", Test()); }

private:
    Routine Test();

    DESCRIBE(StoryMissionDesignEditorTest, Component, (testDesign))
};

}
