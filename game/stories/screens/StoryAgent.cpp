/*
 * Holds those parts of the story agent that need the full types of numbers, input fields and
 * textures, and two components that let a scene react to the current story. The overloads that
 * take an object read its value once, at the call, and pass it to the plain ones, so later changes
 * of the object have no effect.
 */
#include "game/stories/screens/StoryAgent.h"
#include "engine/rendering/Texture.h"
#include "engine/ui/widgets/InputField.h"
#include "framework/values/NumberBehaviour.h"
#include "framework/wiring/switches/SwitchCondition.h"

namespace game {

void StoryAgent::ChangeEnergyPointsBy(NumberBehaviour* amount)
{
    if (amount)
        ChangeEnergyPointsBy(TruncateToInt(amount->ValueAsFloat()));
}

void StoryAgent::ChangeGoalPointsBy(NumberBehaviour* amount)
{
    if (amount)
        ChangeGoalPointsBy(TruncateToInt(amount->ValueAsFloat()));
}

void StoryAgent::ChangeTimePointsBy(NumberBehaviour* amount)
{
    if (amount)
        ChangeTimePointsBy(TruncateToInt(amount->ValueAsFloat()));
}

void StoryAgent::SetScreenshot(Texture* screenshot)
{
    // Without a texture this does the same as DeleteScreenshot.
    Actor()->Screenshot(screenshot ? screenshot->As<Texture2D>() : nullptr);
}

void StoryAgent::SetCharacterName(InputField* inputField)
{
    if (inputField)
        SetCharacterName(inputField->Text());
}

/// Toolbox: Hands the current story to whatever a scene binds, whenever it is enabled.
class StoryFinder : public Component
{
public:
    enum class FindMethod
    {
        Current = 0
    };

    FindMethod findMethod = FindMethod::Current;
    StoryAssetEvent onFound;

    // A value other than Current raises the event with null, so listeners must be able to take
    // that.
    void Find() { onFound.Raise(findMethod == FindMethod::Current ? TempGameData::CurrentStory() : nullptr); }

    void OnEnable() override { Find(); }

    DESCRIBE(StoryFinder, Component, (findMethod, onFound), (Find))
};
DESCRIBE_ENUM(StoryFinder::FindMethod, Current)

/// Toolbox: Holds while the active scene is the house of the current story.
class SwitchConditionInStoryScene : public SwitchCondition
{
public:
    bool negateResult = false;

    bool HasMetCondition() const override
    {
        // The comparison with the flag turns the result round: in the right scene true != true
        // gives false.
        return (TempGameData::CurrentStory()->SceneName() == Scenes::Active().Name()) != negateResult;
    }
    std::string ConditionDescription() const override
    {
        return std::string(negateResult ? "不在" : "在") + "当前故事的房间Scene里";
    }

    void OnEnable() override
    {
        // Scenes loaded while this was disabled went unnoticed, so the condition is announced anew
        // before listening starts.
        OnConditionChanged();
        loads = Scenes::SceneLoaded.Add([this](Scene, LoadMode) { OnConditionChanged(); });
    }
    void OnDisable() override { loads.reset(); }

private:
    EventToken loads;

    DESCRIBE(SwitchConditionInStoryScene, SwitchCondition, (negateResult))
};

}
