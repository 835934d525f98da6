/*
 * Tries the choices of a mission design on a borrowed test mission and makes the real mission from
 * the best of them. Playable() and CreateMission() share GetValidDesignChoicesTestResults: by
 * default the first stops at one valid choice, while the second scores them all. For each choice
 * Test() resets the mission, sets it up, checks and scores its objectives and lets the design
 * clean up. Test missions come from a pool shared by the designs of a mission class, so what
 * GetTestMission lends has to go back through ReturnTestMission. The rest makes texts for stories
 * and translation, and overriding copies of templates.
 */
#include "game/missions/designs/MissionDesign.h"
#include "engine/system/Reset.h"
#include "framework/wiring/Lists.h"
#include "game/missions/MissionComposite.h"
#include "game/missions/designs/MissionFactory.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/missions/objectives/GameEntityObjectiveTextFormater.h"

namespace game {

namespace {

/// The test missions that nobody has borrowed, by their class; all designs share them.
std::map<const TypeInfo*, Mission::List> testMissionPoolDict;
const ResetAtStart forgetPools{[] { testMissionPoolDict.clear(); }};

void Wake(Mission& testMission, SceneObject* parent)
{
    testMission.object->SetParent(parent);
    testMission.object->Active(true);
    // Under a parent that is switched off the mission stays inactive although it is switched on
    // itself, so it is then tested without that parent.
    if (testMission.object->ActiveInHierarchy())
        return;
    testMission.object->SetParent(nullptr);
    Log::Warning(&testMission, "Test mission is not activeInHierarchy in parent: {0}", parent);
}

}

bool MissionDesign::Playable()
{
    // A second call in the same frame gets the kept answer, even if the house has changed in
    // between.
    if (lastUpdatePlayableFrameCount == Time::FrameCount())
        return cachedPlayable;
    // A null requirement counts as met. An unmet one spares the trying of choices.
    if (!BasicRequirement() || BasicRequirement()->HasMetForHouse()) {
        if (logInfo)
            Log::Info(this, "BasicRequirement has met for house. Update playable score.");
        cachedPlayable = GetPlayable();
    } else {
        if (logInfo)
            Log::Info(this, "Not playable for not meeting basic requirement: {0}", BasicRequirement());
        cachedPlayable = false;
    }
    lastUpdatePlayableFrameCount = Time::FrameCount();
    return cachedPlayable;
}

bool MissionDesign::GetPlayable()
{
    return !GetValidDesignChoicesTestResults(nullptr, DesignChoiceTestMethod::CheckHasValidObjectivesChoice)
                .empty();
}

const std::shared_ptr<GameEntityRequirement>& MissionDesign::BasicRequirement() const
{
    // The optional tells a requirement not yet asked for from a null one, which means that nothing
    // is required.
    if (!basicRequirement)
        basicRequirement = GetBasicRequirement();
    return *basicRequirement;
}

Mission* MissionDesign::CreateMission(SceneObject* parent)
{
    auto results = GetValidDesignChoicesTestResults(parent, DesignChoiceTestMethod::FullScoreTest);
    if (results.empty()) {
        Log::Warning(this, "{0} has no valid design choice, so no mission is created.", Name());
        return nullptr;
    }
    // Shuffling before a stable sort leaves equal scores in random order: of 0.5, 1 and 1, either
    // 1 can come first, but not the 0.5.
    Shuffle(results);
    std::ranges::stable_sort(results, std::greater(), &DesignChoiceTestResult::playableScore);
    if (logInfo) {
        std::string list = "Priority design choices:";
        for (const auto& [choice, score] : results)
            Strings::FormatTo(list, "\n[Score: {0:f2}] - {1}", score, choice);
        Log::Info(this, list);
    }

    Mission* mission = InstantiateMission();
    if (!mission)
        return nullptr;
    const MissionDesignChoice& chosen = *results.front().designChoice;
    mission->object->SetParent(parent);
    SetupGenericMissionByDesignChoice(mission, &chosen, false);
    const std::string choiceText = chosen.ToString();
    mission->Name(choiceText.empty() ? Name() : Name() + " (" + choiceText + ")");
    return mission;
}

void MissionDesign::EachDesignChoice(const ChoiceVisitor& visit) const
{
    for (const auto& choice : GetAllDesignChoices())
        if (!visit(choice))
            return;
}

std::vector<MissionDesign::DesignChoiceTestResult> MissionDesign::GetValidDesignChoicesTestResults(
    SceneObject* parent, DesignChoiceTestMethod testMethod)
{
    std::vector<DesignChoiceTestResult> results;
    // Empty until the first choice arrives, so a design without choices borrows nothing. Once it
    // is filled, a null inside means that no test mission could be made.
    std::optional<Ref<Mission>> testMission;
    EachDesignChoice([&](const std::shared_ptr<MissionDesignChoice>& choice) {
        if (!testMission && (testMission = GetTestMission())->Get())
            Wake(**testMission, parent);
        // Asks whether there is a score, not whether it is above 0, so a valid choice with nothing
        // left to do is kept with 0. Without a test mission each choice passes with 1.
        if (const auto score = *testMission ? Test(**testMission, *choice, testMethod) : 1.0f)
            results.push_back({choice, *score});
        return results.empty() || testMethod == DesignChoiceTestMethod::FullScoreTest;
    });
    ReturnTestMission(testMission.value_or(nullptr));
    return results;
}

std::optional<float> MissionDesign::Test(
    Mission& testMission, const MissionDesignChoice& choice, DesignChoiceTestMethod method)
{
    // One mission serves for all choices, so what the last test left has to go first.
    testMission.ResetProgress();
    SetupGenericMissionByDesignChoice(&testMission, &choice, true);
    std::optional<float> score;
    if (GameEntityObjective::ObjectivesCanBeAchievedByUniqueEntities(testMission.Objectives(), logInfo)) {
        score = 1;
        if (method == DesignChoiceTestMethod::FullScoreTest) {
            // Progress of 0.25 leaves 0.75 to do, and a choice score of 0.5 then makes it 0.375. A
            // design that ignores progress starts from 1.
            testMission.UpdateProgress();
            score = IgnoresProgressInDesignTest() ? 1 : 1 - testMission.Progress();
        }
        if (logInfo && choice.Score() != 1)
            Log::Info(this, "{0} score ({1}) mutiplied by {2}", choice, *score, choice.Score());
        *score *= choice.Score();
        if (logInfo)
            Log::Info(this, "Test mission with choice {0} result: progress = {1:p1}, playableScore = {2:f2}",
                choice, testMission.Progress(), *score);
    } else {
        if (logInfo)
            Log::Info(this,
                "Test mission's design choice {0} failed to pass objectives check. Objectives:\n{1}", choice,
                testMission.Objectives());
    }
    // Runs for refused choices too, or a composite would hold on to its borrowed children.
    OnSingleTestCompleted(testMission);
    return score;
}

void MissionDesign::SetupGenericMissionByDesignChoice(
    Mission* mission, const MissionDesignChoice* designChoice, bool forDesignTest)
{
    // Setup() casts to the design's mission class without a check of its own, so the type is
    // tested here.
    if (!mission || !mission->Type().Is(GetMissionType()) || !designChoice)
        return Log::Warning(this,
            "Setup mission failed for invalid params: mission = {0}, designChoice = {1}", mission,
            designChoice);
    Setup(*mission, *designChoice, forDesignTest);
    // The children of a composite came through here one by one and have their objectives ready.
    if (mission->As<MissionComposite>())
        return;
    mission->RefreshObjectives();
    for (const auto& objective : mission->Objectives())
        if (objective)
            objective->InitializeByMission(mission);
}

Mission* MissionDesign::InstantiateMission() const
{
    Mission* mission = MissionFactory::InstantiateMission(GetMissionType());
    if (!mission) {
        Log::Warning(this, "Failed to instantiate mission for type {0}! Please check Resources/Missions.",
            GetMissionType().name);
        return nullptr;
    }
    mission->Name(Name());
    mission->overrideCompleteCountDown.enabled = ForceCompleteByCountDown;
    mission->stillMissing = stillMissing;
    mission->keepsItDone = keepsItDone;
    return mission;
}

Mission* MissionDesign::GetTestMission() const
{
    Mission::List& pool = testMissionPoolDict[&GetMissionType()];
    std::erase(pool, nullptr);
    if (pool.empty()) {
        Mission* made = InstantiateMission();
        if (made)
            InitializeTestMission(*made);
        return made;
    }
    // Out of the pool while it is lent, so two children of the same class get two missions. It is
    // still switched off; the borrower has to activate it.
    Mission* lent = pool.front();
    pool.erase(pool.begin());
    lent->ResetProgress();
    return lent;
}

void MissionDesign::InitializeTestMission(Mission& testMission)
{
    testMission.Name("TestMission: " + testMission.Type().name);
    for (SceneObject* child : testMission.object->Children())
        child->Active(false);
    KeepAcrossLoads(testMission.object);
}

void MissionDesign::ReturnTestMission(Mission* testMission)
{
    if (!testMission)
        return;
    testMission->object->Active(false);
    testMission->object->SetParent(nullptr);
    KeepAcrossLoads(testMission->object);
    Mission::List& pool = testMissionPoolDict[&testMission->Type()];
    // Listed twice, a mission could be lent to two borrowers at once.
    if (std::find(pool.begin(), pool.end(), testMission) == pool.end())
        pool.push_back(testMission);
}

std::string MissionDesign::ToStringForStory(bool formatObjectiveTitles) const
{
    std::vector<std::string> titles;
    // A null design gives an empty title, so that the later titles keep their places in the
    // format.
    for (const auto& design : ObjectiveDesigns())
        titles.push_back(design ? design->ToStringForStory() : "");
    return ToStringForStory(std::move(titles), formatObjectiveTitles);
}

std::string MissionDesign::ToStringForStory(
    std::vector<std::string> objectiveTitles, bool formatObjectiveTitles) const
{
    const std::string format = DescriptionFormat().ToString();
    if (format.empty())
        return Description();
    std::vector<std::string> texts = std::move(objectiveTitles);
    if (formatObjectiveTitles)
        for (std::string& title : texts)
            title = GameEntityObjectiveTextFormater::Instance()->FormatMerchandiseTitleForMissionStory(title);
    // Added after the titles were formatted, so these stay as they are. With two titles, {2} is
    // the first of them.
    std::ranges::move(GetBonusToStringForStoryTextParams(), std::back_inserter(texts));
    try {
        return Strings::Format(format, std::vector<FormatArgument>(texts.begin(), texts.end()));
    } catch (const FormatError& error) {
        Log::Warning(this, "{0} DescFormat = {1}; Params = {2}", error.what(), format, texts);
        return {};
    }
}

MissionDesign::TextAssetNames MissionDesign::GetAutoTextAssetNameDict() const
{
    TextAssetNames names;
    names.Set(&DescriptionFormat(), "ms_" + Name() + "_desc");
    return names;
}

std::vector<LocalizedText> MissionDesign::GetAllLocalizedTexts() const
{
    std::vector<LocalizedText> texts{DescriptionFormat(), stillMissing, keepsItDone};
    std::erase_if(texts, [](const LocalizedText& text) { return !text.IsValid(); });
    return texts;
}

MissionDesign* MissionDesignOverride::Create(const MissionDesign* templateDesign,
    const GameEntityObjectiveDesigns& overrideObjectiveDesigns, const LocalizedText& overrideDescription,
    bool forceCompleteByCountDown, const std::string& name)
{
    if (!templateDesign)
        return nullptr;
    // The template itself stays unchanged, so several groups can use the same one.
    MissionDesign* copy = Copy(templateDesign, name.empty() ? templateDesign->Name() + "_o" : name);
    copy->ObjectiveDesigns(overrideObjectiveDesigns);
    // Unlike the description, the flag is replaced in any case: false here switches off a true in
    // the template.
    copy->ForceCompleteByCountDown = forceCompleteByCountDown;
    if (!overrideDescription.ToString().empty())
        copy->DescriptionFormat(overrideDescription);
    return copy;
}

}
