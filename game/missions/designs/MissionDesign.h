#pragma once
#include "game/missions/designs/MissionDesignChoice.h"

namespace game {

class GameEntityRequirement;

/// Describes a mission of one kind. It tries each of its choices on a test mission, and makes the real one
/// with the choice that leaves the player most to do.
class MissionDesign : public DataAsset, public ILocalizedTextsSource
{
public:
    enum class DesignChoiceTestMethod
    {
        FullScoreTest = 0,
        CheckHasValidObjectivesChoice = 1 ///< Ends at the first valid choice.
    };
    struct DesignChoiceTestResult
    {
        std::shared_ptr<MissionDesignChoice> designChoice;
        float playableScore = 0;
    };
    /// The names that its texts get when they are exported for translation.
    using TextAssetNames = Table<const LocalizedText*, std::string>;

    bool logInfo = false;
    bool ForceCompleteByCountDown = false; ///< Its missions stay done once they have been held so.
    bool IgnoreProgressInDesignTest = false;
    LocalizedText stillMissing, keepsItDone; ///< For its missions.

    /// Whether the house allows for it; worked out once a frame.
    bool Playable();
    /// What the house must offer; none for nothing.
    const std::shared_ptr<GameEntityRequirement>& BasicRequirement() const;
    /// None, with a warning, where no choice is valid.
    Mission* CreateMission(SceneObject* parent);
    std::vector<DesignChoiceTestResult> GetValidDesignChoicesTestResults(
        SceneObject* parent, DesignChoiceTestMethod testMethod);

    virtual const TypeInfo& GetMissionType() const = 0;
    virtual GameEntityObjectiveDesigns ObjectiveDesigns() const = 0;
    virtual void ObjectiveDesigns(const GameEntityObjectiveDesigns& value) = 0;
    virtual MissionDesignChoices GetAllDesignChoices() const = 0;
    virtual bool IgnoresProgressInDesignTest() const { return IgnoreProgressInDesignTest; }
    void SetupGenericMissionByDesignChoice(
        Mission* mission, const MissionDesignChoice* designChoice, bool forDesignTest);

    /// A copy of the kind's template that isn't set up yet.
    Mission* InstantiateMission() const;
    /// Lends a mission of the kind, without a trace of its earlier tests.
    Mission* GetTestMission() const;
    /// Switches it off, detaches it and keeps it for the next test.
    static void ReturnTestMission(Mission* testMission);

    virtual std::string Description() const { return Name(); }
    /// Its places take the titles of the objectives.
    virtual const LocalizedText& DescriptionFormat() const = 0;
    virtual void DescriptionFormat(const LocalizedText& value) = 0;
    /// Its sentence in a story's text.
    std::string ToStringForStory(bool formatObjectiveTitles) const;
    std::string ToStringForStory(std::vector<std::string> objectiveTitles, bool formatObjectiveTitles) const;
    /// What follows the titles there.
    virtual std::vector<std::string> GetBonusToStringForStoryTextParams() const { return {}; }
    std::string ToString() const override { return Description(); }
    virtual TextAssetNames GetAutoTextAssetNameDict() const;
    std::vector<LocalizedText> GetAllLocalizedTexts() const override;

protected:
    /// Gives false to see no more.
    using ChoiceVisitor = std::function<bool(const std::shared_ptr<MissionDesignChoice>&)>;

    virtual std::shared_ptr<GameEntityRequirement> GetBasicRequirement() const = 0;
    virtual bool GetPlayable();
    /// In the order of `GetAllDesignChoices`; a design with very many makes them one by one.
    virtual void EachDesignChoice(const ChoiceVisitor& visit) const;
    /// The mission is of the design's type.
    virtual void Setup(Mission& mission, const MissionDesignChoice& designChoice, bool forDesignTest) = 0;
    virtual void OnSingleTestCompleted(Mission&) {}

private:
    static void InitializeTestMission(Mission& testMission);
    /// None for a choice that isn't valid.
    std::optional<float> Test(
        Mission& testMission, const MissionDesignChoice& choice, DesignChoiceTestMethod method);

    int lastUpdatePlayableFrameCount = -1;
    bool cachedPlayable = true;
    mutable std::optional<std::shared_ptr<GameEntityRequirement>> basicRequirement;

    DESCRIBE(MissionDesign, DataAsset,
        (logInfo, ForceCompleteByCountDown, IgnoreProgressInDesignTest, stillMissing, keepsItDone),
        (BasicRequirement, (GameEntityObjectiveDesigns() const)ObjectiveDesigns, Description,
            GetBonusToStringForStoryTextParams))
};

/// The design of missions of the class T.
template<class T>
class MissionDesignGeneric : public MissionDesign
{
public:
    const TypeInfo& GetMissionType() const override { return TypeOf<T>(); }

protected:
    virtual void SetupMissionByDesignChoice(
        T& mission, const MissionDesignChoice& designChoice, bool forDesignTest) = 0;

private:
    void Setup(Mission& mission, const MissionDesignChoice& designChoice, bool forDesignTest) final
    {
        SetupMissionByDesignChoice(static_cast<T&>(mission), designChoice, forDesignTest);
    }

    DESCRIBE(MissionDesignGeneric, MissionDesign, ())
};

namespace MissionDesignOverride {

/// A copy of a design with other objectives, and with another description unless that is empty. The objective
/// designs are shared with the caller, who ends the copy by `DestroyNow`.
MissionDesign* Create(const MissionDesign* templateDesign,
    const GameEntityObjectiveDesigns& overrideObjectiveDesigns, const LocalizedText& overrideDescription,
    bool forceCompleteByCountDown, const std::string& name);

}

}
