#pragma once
#include "framework/saves/Savable.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Knows when the player has played long enough to be asked what he thinks of the game. Scenes do
/// the counting and the asking.
class FeedbackPrompt : public DataAsset
{
public:
    int daysUntilPrompt = 1;
    int usesUntilPrompt = 5;
    int significantEventsUntilPrompt = 0;

    int Uses() const { return SavableInt(Name() + "_us").Value(); }
    void Uses(int value) { SavableInt(Name() + "_us").Value(std::max(value, 0)); }
    int SignificantEvents() const { return SavableInt(Name() + "_se").Value(); }
    void SignificantEvents(int value) { SavableInt(Name() + "_se").Value(std::max(value, 0)); }
    bool HasAccepted() const { return SavableBool(Name() + "_acpt").Value(); }
    void HasAccepted(bool value);
    /// Only the day is kept; today while there is none.
    DateTime LastPromptDateTime() const;
    void LastPromptDateTime(const DateTime& value);
    std::string LastPromptDateTimeSaveKey() const { return Name() + "_dt"; }
    /// Whole ones since then.
    int Days() const { return FloorToInt((DateTime::Now() - LastPromptDateTime()).Days()); }

    bool IsReadyToPrompt() const;
    void Reset();

    DESCRIBE(FeedbackPrompt, DataAsset, (daysUntilPrompt, usesUntilPrompt, significantEventsUntilPrompt),
        ((void(int))Uses, (void(int))SignificantEvents, (void(bool))HasAccepted, IsReadyToPrompt, Reset,
            LastPromptDateTimeSaveKey, Days))
};

/// Toolbox: Lets each version of the game ask anew.
class FeedbackPromptResetByVersionBase : public Component
{
public:
    static constexpr const char* LastVersionSaveKey = "fdbk_last_version";

    std::vector<Ref<FeedbackPrompt>> prompts;

    virtual std::string CurrentVersion() const = 0;

    void OnStart() override;

    DESCRIBE(FeedbackPromptResetByVersionBase, Component, (prompts), (CurrentVersion))
};

}
