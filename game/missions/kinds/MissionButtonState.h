#pragma once
#include "game/hashtags/Hashtag.h"
#include "game/missions/kinds/MissionKindDesign.h"

namespace game {

/// Asks to switch a prop on or off. One that has no button counts as done. What stays done can't be blundered
/// back, or the card would end in another light than it tells of.
class MissionButtonState : public Mission
{
public:
    enum class ButtonState
    {
        On = 0,
        Off = 1
    };
    struct TextByButtonStateDict : SerializableDictionary<ButtonState, LocalizedText>
    {
        DESCRIBE(TextByButtonStateDict, SerializableDictionary, ())
    };

    std::shared_ptr<GameEntityObjective> objective = NewObjective();
    ButtonState buttonState = ButtonState::On;
    Ref<Hashtag> buttonHashtag;
    bool missingTargetCompletes = true;
    TextByButtonStateDict descriptionFormatByButtonStateDict;
    bool logInfo = false;

    bool CheckHasButton(GameEntity* entity) const;
    LocalizedText DescriptionFormat() const { return descriptionFormatByButtonStateDict.Get(buttonState); }
    void OverrideDescriptionFormat(const LocalizedText& text)
    {
        for (ButtonState state : {ButtonState::On, ButtonState::Off})
            descriptionFormatByButtonStateDict.Set(state, text);
    }

    bool IsAccumulativeProgress() const override { return false; }
    std::string Description() const override;
    std::vector<LocalizedText> GetAllLocalizedTexts() const override
    {
        return descriptionFormatByButtonStateDict.values;
    }

    void OnFrame() override;

protected:
    float CalculateMissionCompleteProgress() override;
    GameEntityObjectives GetObjectives() const override { return {objective}; }
    bool CheckConfliction(const List& prevMissions) override;

private:
    /// For another line of the card.
    bool IsToBeSwitchedBack() const;

    DESCRIBE(MissionButtonState, Mission,
        (objective, buttonState, buttonHashtag, missingTargetCompletes, descriptionFormatByButtonStateDict,
            logInfo))
};
DESCRIBE_ENUM(MissionButtonState::ButtonState, On, Off)

}
