/*
 * Declares a mission design put together from groups, each a template with what is filled into it.
 * The filled copies and the objective lists are derived from the stored fields when first asked
 * for, and stay in mutable members until Refresh drops them, so an edit of a stored field shows in
 * them only after a Refresh. Choices run side by side with the groups: entry i of a choice belongs
 * to group i.
 */
#pragma once
#include "game/missions/MissionComposite.h"
#include "game/missions/designs/MissionDesign.h"
#include "game/missions/designs/MissionFactory.h"

namespace game {

/// The design of a mission with children. Its choices are all combinations of theirs.
class MissionCompositeDesign : public MissionDesignGeneric<MissionComposite>
{
public:
    /// One child: a template design, and what is filled into it.
    class DesignsGroup
    {
    public:
        // Of the filled copy; if empty, the copy is called after the template, with _o added.
        std::string name;
        Ref<MissionDesign> templateDesign; ///< Wins over the id.
        EnumIdTemplateMissionDesignDict::Id templateDesignId = EnumIdTemplateMissionDesignDict::Id::None;
        // Replaces the template's own flag, also when false.
        bool forceCompleteByCountDown = false;
        bool visibleInStory = true;
        // If its text is empty, the template's description stays.
        LocalizedText overrideDescription;
        GameEntityObjectiveDesigns overrideObjectiveDesigns;

        MissionDesign* TemplateDesign() const;
        /// The filled copy of the template; none without one.
        MissionDesign* Design() const;
        std::shared_ptr<GameEntityRequirement> BasicRequirement() const;
        MissionDesignChoices GetAllChildDesignChoices() const;
        void Refresh();

        DESCRIBE(DesignsGroup, void,
            (name, templateDesign, templateDesignId, forceCompleteByCountDown, visibleInStory,
                overrideDescription, overrideObjectiveDesigns),
            (Design, BasicRequirement))

    private:
        // Made by Design() and destroyed by Refresh().
        mutable Ref<MissionDesign> dynamicDesign;
    };

    class DesignChoice : public MissionDesignChoice
    {
    public:
        MissionDesignChoices childDesignChoices; ///< One for each group.
        // Null where there is no bonus to choose; Score() then leaves it out.
        std::shared_ptr<MissionDesignChoiceOfObjectives> choiceOfBonusKeyObjectives;

        float Score() const override;
        std::string ToString() const override { return ToText(childDesignChoices); }
    };

    LocalizedText description;
    std::vector<DesignsGroup> designsGroups;
    // Entries out of range are skipped.
    std::vector<int> keyMissionObjectiveIndexes{0};      ///< Into `ObjectiveDesigns`.
    GameEntityObjectiveDesigns bonusKeyObjectiveDesigns; ///< Key objectives that belong to no child.
    KeyObjectivesFocusSettings keyObjectivesFocusSettings;

    const GameEntityObjectiveDesigns& StaticKeyObjectiveDesigns() const;
    std::shared_ptr<GameEntityObjectiveDesign> GetStaticKeyObjectiveDesignAt(int index) const;
    bool HasMoreFreedomInFreeMode() const;
    bool FreedomEnabled() const;
    MissionDesign* GetChildDesignAt(int index) const;
    /// With the gaps among them.
    virtual std::vector<Ref<MissionDesign>> GetTemplateDesigns() const;
    /// Forgets all that was made from the stored fields.
    virtual void Refresh();
    virtual void LogInfo();

    /// Those of the children one after the other, then the bonus ones.
    GameEntityObjectiveDesigns ObjectiveDesigns() const override;
    // Deals the list out to the children in order and adds what is left to the bonus designs. An
    // empty list changes nothing.
    void ObjectiveDesigns(const GameEntityObjectiveDesigns& value) override;
    // Holds the whole product at once: three groups of 10 choices make 1000 objects for each bonus
    // choice. EachDesignChoice makes them one at a time, and its visitor can stop early.
    MissionDesignChoices GetAllDesignChoices() const override;

    std::string Description() const override { return description.ToString(); }
    const LocalizedText& DescriptionFormat() const override { return description; }
    void DescriptionFormat(const LocalizedText& value) override { description = value; }
    virtual std::string AutoNameTextAssetPrefix() const { return "cms"; }
    TextAssetNames GetAutoTextAssetNameDict() const override;
    std::vector<LocalizedText> GetAllLocalizedTexts() const override;

protected:
    std::shared_ptr<GameEntityRequirement> GetBasicRequirement() const override;
    // Visits nothing if there are no groups or if one of them has no choices.
    void EachDesignChoice(const ChoiceVisitor& visit) const override;
    void SetupMissionByDesignChoice(
        MissionComposite& mission, const MissionDesignChoice& designChoice, bool forDesignTest) override;
    void OnSingleTestCompleted(Mission& testMission) override;

private:
    void AddChild(
        MissionComposite& mission, size_t index, const MissionDesignChoice* choice, bool forDesignTest);

    // Built from the list below, so the two are reset together.
    mutable std::optional<GameEntityObjectiveDesigns> cachedStaticKeyObjectiveDesigns;
    mutable std::optional<GameEntityObjectiveDesigns> cachedObjectiveDesigns;

    DESCRIBE(MissionCompositeDesign, MissionDesignGeneric<MissionComposite>,
        (description, designsGroups, keyMissionObjectiveIndexes, bonusKeyObjectiveDesigns,
            keyObjectivesFocusSettings),
        (Refresh, LogInfo, StaticKeyObjectiveDesigns, HasMoreFreedomInFreeMode, FreedomEnabled,
            GetTemplateDesigns))
};

}
