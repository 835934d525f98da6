/*
 * Turns what a played card left undone into a small mission and into a piece of story text. Both
 * are worked out from the play record of the card that owns the tail, and both give nothing once a
 * prop from that record is gone, so mission and text drop out together. Each objective finds its
 * prop either in its own merchandise or by its index among the record's achievers. The owner card,
 * where there is one, adds the wording of the role that the achiever played. Nothing is kept
 * between calls.
 */
#include "game/stories/designs/StoryMissionDesignTail.h"
#include "game/entities/GameEntity.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/missions/objectives/GameEntityObjectiveTextFormater.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignPlayRecord.h"
#include "game/stories/play/StoryMission.h"

namespace game {

namespace {

/// The earliest of equal ones.
std::shared_ptr<MissionDesignChoice> BestChoice(const MissionDesign& design)
{
    // Starts from -1, so a choice that scores 0 can still win, while one at -1 or below can't.
    // Scores of 3, 5 and 5 give the second choice. The result is null when no choice qualifies,
    // and CreateMission relies on that.
    std::shared_ptr<MissionDesignChoice> best;
    for (const auto& choice : design.GetAllDesignChoices())
        if (choice && choice->Score() > (best ? best->Score() : -1))
            best = choice;
    return best;
}

/// The player may bin what a tail is about, and that is the end of the tail.
bool HasLostItsProp(const StoryMissionDesignTail& tail, const StoryMissionDesignPlayRecord& record)
{
    using Objective = StoryMissionDesignTailObjectiveDesign;
    // One lost prop is enough. Only an index that the record really covers counts as lost: with
    // two achievers, index 1 without an entity ends the tail, but index 2 or -1 doesn't.
    // Merchandise objectives don't depend on the record and are passed over.
    return std::ranges::any_of(tail.tailObjectiveDesigns, [&record](const Objective& objective) {
        return objective.objectiveType == Objective::ObjectiveType::AchieverEntityInRecord &&
            objective.keyObjectiveIndex >= 0 &&
            objective.keyObjectiveIndex < std::ssize(record.achievers.Entities()) &&
            !record.FindAchieverEntityAt(objective.keyObjectiveIndex);
    });
}

}

// Falls back to "___" rather than an empty title, so that a gap stays visible in the sentence.
// Without an owner card or a matching role, the achiever's bare title is used.
std::string StoryMissionDesignTailObjectiveDesign::GetObjectiveTitle(
    StoryMissionDesign* tailOwnerDesign, const StoryMissionDesignPlayRecord* tailOwnerPlayRecord) const
{
    if (objectiveType == ObjectiveType::Merchandise)
        return mercandise ? mercandise->Title() : "___";
    const GameEntity* achiever = FindAchieverEntityInRecord(tailOwnerPlayRecord);
    if (!achiever)
        return "___";
    const auto role = tailOwnerDesign
        ? tailOwnerDesign->GetStaticAndDynamicKeyObjectiveDesignAt(keyObjectiveIndex, tailOwnerPlayRecord)
        : nullptr;
    return role ? role->FormatEntityTitle(achiever->Title()) : achiever->Title();
}

// Merchandise needs neither owner nor record; an achiever needs the record, and takes its hint
// from the role if one is found. Callers must expect null.
std::shared_ptr<GameEntityObjectiveDesign> StoryMissionDesignTailObjectiveDesign::CreateObjectiveDesign(
    StoryMissionDesign* ownerDesign, const StoryMissionDesignPlayRecord* storyMissionRecord) const
{
    if (objectiveType == ObjectiveType::Merchandise) {
        if (!mercandise) {
            Log::Warning({}, "objectiveType is {0}, but merchandise is null!", objectiveType);
            return nullptr;
        }
        const GameEntityMerchandiseRequirement requirement(
            GameEntityMerchandiseRequirement::List{mercandise});
        return std::make_shared<GameEntityObjectiveDesign>(
            GameEntityObjectiveSingleDesign::OfMerchandise(requirement), LocalizedText());
    }
    GameEntity* achiever = FindAchieverEntityInRecord(storyMissionRecord);
    if (!achiever)
        return nullptr;
    const auto role = ownerDesign
        ? ownerDesign->GetStaticAndDynamicKeyObjectiveDesignAt(keyObjectiveIndex, storyMissionRecord)
        : nullptr;
    return std::make_shared<GameEntityObjectiveDesign>(
        std::make_shared<GameEntityObjective>(achiever, role ? role->Hint() : LocalizedText()));
}

GameEntity* StoryMissionDesignTailObjectiveDesign::FindAchieverEntityInRecord(
    const StoryMissionDesignPlayRecord* playRecord) const
{
    // A null record and a missing entity end alike, in a warning and a null result.
    GameEntity* achiever = playRecord ? playRecord->FindAchieverEntityAt(keyObjectiveIndex) : nullptr;
    if (!achiever)
        Log::Warning(
            {}, "Failed to find achiever entity at index {0} in record: {1}", keyObjectiveIndex, playRecord);
    return achiever;
}

std::string StoryMissionDesignTailObjectiveDesign::ToString() const
{
    return Strings::Format("{0} (ObjectiveType = {1}, keyObjectiveIndex = {2}, merchandise = {3})",
        "StoryMissionDesignTailObjectiveDesign", objectiveType, keyObjectiveIndex, mercandise);
}

void StoryMissionDesignTailObjectiveDesign::OnBeforeSerialize()
{
    // Drops merchandise left over from another choice of type, which this type doesn't read,
    // before it can be saved along.
    if (objectiveType == ObjectiveType::AchieverEntityInRecord)
        mercandise = nullptr;
}

MissionDesign* StoryMissionDesignTail::TemplateDesign() const
{
    const EnumIdTemplateMissionDesignDict* templates = EnumIdTemplateMissionDesignDict::Instance();
    // The id is looked up only if no design is set directly. Without a dictionary the result is
    // null, which IsEmpty takes as no tail at all.
    return templateDesign || !templates ? templateDesign : templates->Find(templateDesignId);
}

Mission* StoryMissionDesignTail::CreateMission(
    StoryMissionDesign* ownerDesign, const StoryMissionDesignPlayRecord* playRecord) const
{
    if (!playRecord || IsEmpty() || HasLostItsProp(*this, *playRecord))
        return nullptr;
    GameEntityObjectiveDesigns objectives;
    for (const StoryMissionDesignTailObjectiveDesign& objective : tailObjectiveDesigns) {
        // A failed objective is still added, as null, so that the later ones keep their positions.
        objectives.push_back(objective.CreateObjectiveDesign(ownerDesign, playRecord));
        if (!objectives.back())
            Log::Warning(ownerDesign, "TailMissionObjectiveDesign failed to create objective design: {0}",
                objective.ToString());
    }

    MissionDesign* design = MissionDesignOverride::Create(
        TemplateDesign(), objectives, overrideDescription, forceCompleteByCountDown, {});
    // Without a choice no mission is instantiated, since there would be nothing to set it up with.
    const auto choice = BestChoice(*design);
    Mission* mission = choice ? design->InstantiateMission() : nullptr;
    if (mission)
        design->SetupGenericMissionByDesignChoice(mission, choice.get(), false);
    // The override design exists only for this call. It has to outlive the setup above, and it is
    // destroyed whether or not a mission came out.
    DestroyNow(design);
    return mission;
}

std::string StoryMissionDesignTail::FormatStory(StoryMissionDesign* tailOwnerDesign,
    const StoryMissionDesignPlayRecord* tailOwnerPlayRecord, bool formatMerchTitles) const
{
    if (tailOwnerPlayRecord && HasLostItsProp(*this, *tailOwnerPlayRecord))
        return {};
    // Titles follow the order of the objectives, so the first objective fills the first place.
    // Without a record the list stays empty.
    std::vector<std::string> titles;
    if (tailOwnerPlayRecord)
        for (const StoryMissionDesignTailObjectiveDesign& objective : tailObjectiveDesigns) {
            const std::string title = objective.GetObjectiveTitle(tailOwnerDesign, tailOwnerPlayRecord);
            titles.push_back(formatMerchTitles
                    ? GameEntityObjectiveTextFormater::Instance()->FormatMerchandiseTitleForMissionStory(
                          title)
                    : title);
        }
    return StoryMission::FormatStory(storyFormat.ToString(), {}, titles, false);
}

}
