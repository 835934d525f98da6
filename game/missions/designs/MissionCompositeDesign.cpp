/*
 * Turns a list of child designs into one mission and offers the combinations of the children's
 * choices as its own. Each group makes a filled copy of its template on first use, and objectives,
 * requirements, choices and child missions are drawn from those copies. The base class drives the
 * tests: it visits EachDesignChoice, sets up a test mission with each choice offered and ends each
 * test with OnSingleTestCompleted, which gives the borrowed children back. The objective lists are
 * cached, so code that changes the groups or the bonus designs has to reset both caches.
 */
#include "game/missions/designs/MissionCompositeDesign.h"
#include "game/flow/TempGameData.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/stories/Story.h"

namespace game {

namespace {

/// Counts through the Cartesian product of the lists like an odometer, the first list fastest. Gives false if
/// the visitor ended it.
template<class Visit>
bool EachCombination(const std::vector<MissionDesignChoices>& lists, const Visit& visit)
{
    // Each list needs at least one entry, as place 0 is read at once. With no lists at all the
    // visitor is called once, with an empty combination.
    std::vector<size_t> places(lists.size());
    MissionDesignChoices combination(lists.size());
    for (;;) {
        for (size_t i = 0; i < lists.size(); ++i)
            combination[i] = lists[i][places[i]];
        if (!visit(combination))
            return false;
        // Turns the first wheel; one that reaches its end goes back to 0 and carries to the next.
        // Sizes 2 and 3 give the places 00, 10, 01, 11, 02, 12; then the carry passes the last
        // wheel and the count is over.
        size_t wheel = 0;
        while (wheel < lists.size() && ++places[wheel] == lists[wheel].size())
            places[wheel++] = 0;
        if (wheel == lists.size())
            return true;
    }
}

}

MissionDesign* MissionCompositeDesign::DesignsGroup::TemplateDesign() const
{
    const auto* byId = templateDesign ? nullptr : EnumIdTemplateMissionDesignDict::Instance();
    return byId ? byId->Find(templateDesignId).Get() : templateDesign.Get();
}

MissionDesign* MissionCompositeDesign::DesignsGroup::Design() const
{
    // Made on first use, hence the mutable field. Without a template Create gives null, and the
    // next call tries again.
    if (!dynamicDesign)
        dynamicDesign = MissionDesignOverride::Create(
            TemplateDesign(), overrideObjectiveDesigns, overrideDescription, forceCompleteByCountDown, name);
    return dynamicDesign;
}

std::shared_ptr<GameEntityRequirement> MissionCompositeDesign::DesignsGroup::BasicRequirement() const
{
    return Design() ? Design()->BasicRequirement() : std::make_shared<GameEntityMerchandiseRequirement>();
}

MissionDesignChoices MissionCompositeDesign::DesignsGroup::GetAllChildDesignChoices() const
{
    return Design() ? Design()->GetAllDesignChoices() : MissionDesignChoices();
}

void MissionCompositeDesign::DesignsGroup::Refresh()
{
    // Pointers got from Design() must not be kept beyond this.
    DestroyNow(dynamicDesign);
    for (const auto& design : overrideObjectiveDesigns)
        if (design)
            design->Refresh();
}

float MissionCompositeDesign::DesignChoice::Score() const
{
    // A missing bonus choice counts as 1. A bonus of 0.5 with children of 1 and 0.8 gives 0.4.
    float score = choiceOfBonusKeyObjectives ? choiceOfBonusKeyObjectives->Score() : 1;
    for (const auto& choice : childDesignChoices)
        score *= choice->Score();
    return score;
}

const GameEntityObjectiveDesigns& MissionCompositeDesign::StaticKeyObjectiveDesigns() const
{
    if (!cachedStaticKeyObjectiveDesigns) {
        // The indexes count through the joined list. If the children give a, b and c, the bonus is
        // x and the indexes are 0, 2 and 9, the keys are a, c and x; 9 is out of range and is
        // skipped.
        const GameEntityObjectiveDesigns all = ObjectiveDesigns();
        GameEntityObjectiveDesigns& keys = cachedStaticKeyObjectiveDesigns.emplace();
        for (int index : keyMissionObjectiveIndexes)
            if (index >= 0 && index < std::ssize(all))
                keys.push_back(all[index]);
        std::ranges::copy(bonusKeyObjectiveDesigns, std::back_inserter(keys));
    }
    // The reference points into the cache, so it holds only until Refresh or the ObjectiveDesigns
    // setter resets that.
    return *cachedStaticKeyObjectiveDesigns;
}

std::shared_ptr<GameEntityObjectiveDesign> MissionCompositeDesign::GetStaticKeyObjectiveDesignAt(
    int index) const
{
    const GameEntityObjectiveDesigns& keys = StaticKeyObjectiveDesigns();
    return index >= 0 && index < std::ssize(keys) ? keys[index] : nullptr;
}

bool MissionCompositeDesign::HasMoreFreedomInFreeMode() const
{
    return std::ranges::any_of(
        StaticKeyObjectiveDesigns(), [](const auto& key) { return key && key->HasMoreFreedomInFreeMode(); });
}

bool MissionCompositeDesign::FreedomEnabled() const
{
    return HasMoreFreedomInFreeMode() && TempGameData::CurrentStory()->IsCompleted();
}

MissionDesign* MissionCompositeDesign::GetChildDesignAt(int index) const
{
    return index >= 0 && index < std::ssize(designsGroups) ? designsGroups[index].Design() : nullptr;
}

std::vector<Ref<MissionDesign>> MissionCompositeDesign::GetTemplateDesigns() const
{
    std::vector<Ref<MissionDesign>> templates;
    // A group without a template adds a null, so that positions match those in designsGroups.
    for (const DesignsGroup& group : designsGroups)
        templates.push_back(group.TemplateDesign());
    return templates;
}

void MissionCompositeDesign::Refresh()
{
    for (DesignsGroup& group : designsGroups)
        group.Refresh();
    for (const auto& design : bonusKeyObjectiveDesigns)
        if (design)
            design->Refresh();
    cachedStaticKeyObjectiveDesigns.reset();
    cachedObjectiveDesigns.reset();
}

void MissionCompositeDesign::LogInfo()
{
    Log::Info(
        this, "{0}.Playable = <color={1}>{2}</color>", Name(), Playable() ? "green" : "red", Playable());
    if (!Playable() && !BasicRequirement()->HasMetForHouse())
        Log::Info(this, "BasicRequirement not met for house = {0}", BasicRequirement());
}

GameEntityObjectiveDesigns MissionCompositeDesign::ObjectiveDesigns() const
{
    if (!cachedObjectiveDesigns) {
        GameEntityObjectiveDesigns all;
        for (const DesignsGroup& group : designsGroups)
            if (const MissionDesign* design = group.Design())
                std::ranges::move(design->ObjectiveDesigns(), std::back_inserter(all));
        std::ranges::copy(bonusKeyObjectiveDesigns, std::back_inserter(all));
        cachedObjectiveDesigns = std::move(all);
    }
    return *cachedObjectiveDesigns;
}

void MissionCompositeDesign::ObjectiveDesigns(const GameEntityObjectiveDesigns& value)
{
    if (value.empty())
        return;
    auto next = value.begin();
    // Deals the list out by the number of designs each child has now. With children of 2 and 3 and
    // a list of 4, the first takes 2, the second finds only 2 left for its 3 and ends the loop,
    // and those 2 are added to the bonus designs.
    for (const DesignsGroup& group : designsGroups) {
        MissionDesign* design = group.Design();
        if (!design)
            continue;
        const auto count = std::ssize(design->ObjectiveDesigns());
        if (count > value.end() - next)
            break;
        // This reaches the group's copy, not overrideObjectiveDesigns, so a Refresh of the group
        // loses it.
        design->ObjectiveDesigns({next, next + count});
        next += count;
    }
    bonusKeyObjectiveDesigns.insert(bonusKeyObjectiveDesigns.end(), next, value.end());
    cachedStaticKeyObjectiveDesigns.reset();
    cachedObjectiveDesigns.reset();
}

std::shared_ptr<GameEntityRequirement> MissionCompositeDesign::GetBasicRequirement() const
{
    auto every = std::make_shared<GameEntityRequirementList>();
    for (const DesignsGroup& group : designsGroups)
        every->Add(group.BasicRequirement());
    for (const auto& design : bonusKeyObjectiveDesigns)
        if (design)
            every->Add(design->BasicRequirement());
    return every;
}

MissionDesignChoices MissionCompositeDesign::GetAllDesignChoices() const
{
    MissionDesignChoices all;
    // In the base class EachDesignChoice walks this list; here it is the other way round.
    // EachDesignChoice must stay overridden, or the two would call each other without end.
    EachDesignChoice([&](const std::shared_ptr<MissionDesignChoice>& choice) {
        all.push_back(choice);
        return true;
    });
    return all;
}

void MissionCompositeDesign::EachDesignChoice(const ChoiceVisitor& visit) const
{
    std::vector<MissionDesignChoices> byGroup;
    for (const DesignsGroup& group : designsGroups) {
        MissionDesignChoices choices = group.GetAllChildDesignChoices();
        // One group without choices leaves no combination at all, whatever the others offer.
        if (choices.empty()) {
            if (logInfo)
                Log::Info(this,
                    "{0}.designGroup[{1}] has no ChildDesignChoice, {2} will return empty designChoices.",
                    *this, byGroup.size(), *this);
            return;
        }
        // All groups but the first begin with their last choice.
        if (!byGroup.empty())
            std::rotate(choices.begin(), choices.end() - 1, choices.end());
        // Two groups that both offer a, b, c now hold a, b, c and c, a, b, so the first
        // combination pairs a with c and not a with a.
        byGroup.push_back(std::move(choices));
    }
    if (byGroup.empty())
        return;

    auto offer = [&](std::span<const std::shared_ptr<MissionDesignChoice>> bonuses) {
        return EachCombination(byGroup, [&](const MissionDesignChoices& children) {
            return std::ranges::all_of(bonuses, [&](const auto& bonus) {
                // A new object for each visit, because visitors keep the pointer, with its own
                // copy of the children, because EachCombination overwrites its vector.
                auto choice = std::make_shared<DesignChoice>();
                choice->childDesignChoices = children;
                choice->choiceOfBonusKeyObjectives =
                    std::static_pointer_cast<MissionDesignChoiceOfObjectives>(bonus);
                return visit(choice);
            });
        });
    };
    MissionDesignChoices bonuses =
        MissionDesignChoiceOfObjectives::CreateFromObjectiveDesigns(bonusKeyObjectiveDesigns);
    // A single null lets the loop over the bonuses run once for a design that has none.
    if (bonuses.empty())
        bonuses.emplace_back();
    // The first bonus is tried with all combinations of children before any other. With 6
    // combinations and 3 bonuses that is 6 visits, then 12 more, unless the visitor ended the
    // first round.
    if (offer(std::span(bonuses).first(1)) && bonuses.size() > 1)
        offer(std::span(bonuses).subspan(1));
}

void MissionCompositeDesign::SetupMissionByDesignChoice(
    MissionComposite& mission, const MissionDesignChoice& designChoice, bool forDesignTest)
{
    mission.description = description;
    mission.keyMissionObjectiveIndexes = keyMissionObjectiveIndexes;
    mission.keyObjectivesFocusSettings = keyObjectivesFocusSettings;
    // Walks a copy of the list, as the children leave the mission meanwhile. A nested composite
    // can come from the pool with the children of its last test, since OnSingleTestCompleted is
    // called just for the tested mission; they go back before new ones are borrowed.
    for (Mission* child : Mission::List(mission.Missions())) {
        if (forDesignTest)
            ReturnTestMission(child);
        else if (child)
            Discard(child->object);
    }

    if (const auto* choice = dynamic_cast<const DesignChoice*>(&designChoice)) {
        for (size_t i = 0; i < choice->childDesignChoices.size(); ++i)
            AddChild(mission, i, choice->childDesignChoices[i].get(), forDesignTest);
        // In a test the bonus objectives stay out of the mission, and the bonus counts through the
        // choice's Score().
        if (!forDesignTest && choice->choiceOfBonusKeyObjectives)
            for (const auto& objective : choice->choiceOfBonusKeyObjectives->objectives)
                if (objective)
                    mission.otherKeyObjectives.push_back(objective);
    } else {
        Log::Warning(
            this, "{0} is not {1}. Failed to create any child missions.", designChoice, "DesignChoice");
    }
    mission.ReloadMissions();
    // Test() calls UpdateProgress on the composite itself, after this returns, so the children get
    // theirs here.
    if (forDesignTest)
        for (Mission* child : mission.Missions())
            child->UpdateProgress();
}

void MissionCompositeDesign::AddChild(
    MissionComposite& mission, size_t index, const MissionDesignChoice* choice, bool forDesignTest)
{
    if (index >= designsGroups.size())
        return Log::Warning(this, "[{0}] element in childDesignChoices exceed designsGroups.Count {1}", index,
            designsGroups.size());
    MissionDesign* design = designsGroups[index].Design();
    if (!design)
        return Log::Warning(this, "designsGroup [{0}] has no designs", index);
    Mission* child = forDesignTest ? design->GetTestMission() : design->InstantiateMission();
    if (!child)
        return;
    child->object->SetParent(mission.object);
    child->object->Active(true);
    if (forDesignTest && design->IgnoresProgressInDesignTest())
        mission.IgnoreProgressForMission(child);
    // A child that is a composite comes back to SetupMissionByDesignChoice and gets children of
    // its own.
    design->SetupGenericMissionByDesignChoice(child, choice, forDesignTest);
}

void MissionCompositeDesign::OnSingleTestCompleted(Mission& testMission)
{
    auto& composite = static_cast<MissionComposite&>(testMission);
    for (Mission* child : composite.Missions())
        ReturnTestMission(child);
    composite.ReloadMissions();
}

MissionDesign::TextAssetNames MissionCompositeDesign::GetAutoTextAssetNameDict() const
{
    TextAssetNames names;
    auto name = [&](const LocalizedText& text, const std::string& ending) {
        if (!names.Has(&text))
            names.Set(&text, AutoNameTextAssetPrefix() + "_" + Name() + "_" + ending);
    };
    name(description, "desc");
    const GameEntityObjectiveDesigns designs = ObjectiveDesigns();
    // The first name given to a text is kept, so counting from the end names a design used at 0
    // and 2 for its last place: o2_hint.
    for (size_t i = designs.size(); i-- > 0;)
        if (designs[i])
            name(designs[i]->Hint(), Strings::Format("o{0}_hint", i));
    for (size_t i = 0; i < designsGroups.size(); ++i)
        name(designsGroups[i].overrideDescription, Strings::Format("ms{0}_desc", i));
    return names;
}

std::vector<LocalizedText> MissionCompositeDesign::GetAllLocalizedTexts() const
{
    std::vector<LocalizedText> texts = MissionDesign::GetAllLocalizedTexts();
    for (const DesignsGroup& group : designsGroups)
        if (group.overrideDescription.IsValid())
            texts.push_back(group.overrideDescription);
    return texts;
}

}
