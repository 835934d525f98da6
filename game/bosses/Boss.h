#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/missions/Wording.h"
#include "game/shop/merchandise/MerchandiseOrGameEntity.h"

namespace framework {
class BoolBehaviour;
class RoutineCommandBehavior;
}

namespace game {

class GameEntityObjective;
class UgcSkin;

/// Base of what tunes one kind of boss.
class BossSettings : public DataAsset
{
    DESCRIBE(BossSettings, DataAsset, ())
};

/// Base of the daydreams after big chores: small games with an opening, a progress and an ending, made of the
/// props that they are handed.
class Boss : public Component
{
public:
    using Objectives = std::vector<std::shared_ptr<GameEntityObjective>>;

    std::vector<MerchandiseOrGameEntity> customizeProps; ///< What each place means is up to the kind.
    std::vector<LocalizedText> customizeHints;           ///< Place for place with the props.
    Ref<BossSettings> settings;
    Ref<UgcSkin> skin;
    Ref<RoutineCommandBehavior> openingCommand, playCommand;
    Ref<BoolBehaviour> readyToPlay, hasCompleted;
    Ref<RoutineCommandBehavior> endingCommand;
    bool logInfo = false;

    /// On the object tagged "Boss", or none.
    static Boss* Instance();

    /// A list that is left out stays as it is.
    void Customize(std::optional<std::vector<MerchandiseOrGameEntity>> props,
        std::optional<std::vector<LocalizedText>> hints);
    int CustomizePropsCount() const { return static_cast<int>(customizeProps.size()); }
    /// The default stands in for a wrong index and for an empty place.
    MerchandiseOrGameEntity GetCustomizeProp(int index, Merchandise* defaultMerchandise) const;
    /// Empty for a wrong index.
    LocalizedText GetHint(int index) const;
    BossSettings* Settings() const { return settings; }
    void Settings(BossSettings* value) { settings = value; }
    UgcSkin* Skin() const { return skin; }
    void Skin(UgcSkin* value);

    bool HasFinishedOpening() const { return hasFinishedOpening; }
    void HasFinishedOpening(bool value) { hasFinishedOpening = value; }
    bool ReadyToPlay() const;
    void ReadyToPlay(bool value);
    /// 0 until it is ready to play; at 1 it completes.
    float Progress() const;
    void ForceComplete() { overrideProgress = 1; }
    bool HasCompleted() const;
    void HasCompleted(bool value);
    bool HasFinishedEnding() const { return hasFinishedEnding; }
    void HasFinishedEnding(bool value) { hasFinishedEnding = value; }

    /// What the hints speak of: a kind may put others in place of those made of its props.
    virtual Objectives GetObjectivesForHintMission(Objectives objectivesByCustomizeProps)
    {
        return objectivesByCustomizeProps;
    }
    virtual float GetProgress() const = 0;
    /// Fills the kind's own numbers or names in.
    virtual std::string FormatDescription(const std::string& descriptionFormat) = 0;

    // Kinds that override these call them too.
    void OnEnable() override { RestartRoutine("Opening", Opening()); }
    void OnAfterFrame() override;

protected:
    /// The place to build the game: props, settings and skin are there by now.
    virtual void OnSetupCompleted() {}
    virtual void OnHasCompleted() {}

    /// None also for settings of another kind.
    template<class T>
    T* SettingsAs() const
    {
        return settings ? settings->As<T>() : nullptr;
    }

    /// Stands in for a number that the stage lacks.
    static constexpr const char* unknownNumber = "??";
    /// A pattern that can't be filled gives an empty text and a warning.
    template<class... T>
    static std::string Fill(std::string_view pattern, const T&... arguments)
    {
        return FillPlaces(pattern, std::array<FormatArgument, sizeof...(T)>{FormatArgument(arguments)...});
    }
    /// Runs a command from its beginning to its end; none takes no time.
    static Routine Perform(Ref<RoutineCommandBehavior> command);

private:
    Routine Opening();
    Routine Ending();
    void HandSkinDown() const;

    float overrideProgress = -1;
    bool hasFinishedOpening = false, hasFinishedEnding = false;

    DESCRIBE(Boss, Component,
        (customizeProps, customizeHints, settings, skin, openingCommand, playCommand, readyToPlay,
            hasCompleted, endingCommand, logInfo),
        ((void(bool))ReadyToPlay, (void(UgcSkin*))Skin, ForceComplete, Progress, CustomizePropsCount,
            (bool() const)HasFinishedOpening, (bool() const)HasFinishedEnding))
};

}
