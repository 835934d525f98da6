/*
 * Measures the light at a prop by moving the mission's own object, with its sensor, to the prop
 * and comparing the reading with a target. Each calculation moves that object, so a progress query
 * is not free of side effects. The design copies its target and comparison into the mission and
 * asks the house for a light besides the prop.
 */
#include "framework/wiring/maths/MathAddons.h"
#include "framework/wiring/switches/SwitchConditionBases.h"
#include "game/entities/GameEntity.h"
#include "game/entities/sensing/LightAwareness.h"
#include "game/hashtags/EnumIdHashtagDict.h"
#include "game/hashtags/Hashtag.h"
#include "game/missions/Wording.h"
#include "game/missions/kinds/MissionKindDesign.h"
#include "game/missions/objectives/GameEntityRequirement.h"

namespace game {

/// Asks to get a prop into the light, or into the dark. The sensor on its own object goes with the prop.
class MissionLightIntensity : public Mission
{
public:
    using Requires = Classes<LightAwareness>;
    using CompareMethod = SwitchConditionFloatBase::CompareMethod;

    std::shared_ptr<GameEntityObjective> illuminateObjective = NewObjective();
    float targetLightIntensity = 1;
    CompareMethod compareMethod = CompareMethod::GreaterOrEqual;
    LocalizedText descriptionFormat; ///< {1} is the intensity.

    // The sensor is looked up on the mission's own object, not on the prop.
    LightAwareness* IlluminateTargetLightAwareness() const { return Get<LightAwareness>(); }
    float CalculateMissionCompleteProgressFor(const Transform* target);

    bool IsAccumulativeProgress() const override { return false; }
    std::string Description() const override
    {
        return Filled(descriptionFormat, TitleOf(illuminateObjective), targetLightIntensity);
    }
    std::vector<LocalizedText> GetAllLocalizedTexts() const override { return {descriptionFormat}; }

protected:
    float CalculateMissionCompleteProgress() override
    {
        const GameEntity* target = AchieverOf(illuminateObjective);
        // While the prop is missing or inactive, the progress stays as it was instead of dropping
        // to 0.
        return target && target->object->ActiveInHierarchy()
            ? CalculateMissionCompleteProgressFor(target->transform)
            : Progress();
    }
    GameEntityObjectives GetObjectives() const override { return {illuminateObjective}; }

    DESCRIBE(MissionLightIntensity, Mission,
        (illuminateObjective, targetLightIntensity, compareMethod, descriptionFormat),
        (IlluminateTargetLightAwareness))
};

float MissionLightIntensity::CalculateMissionCompleteProgressFor(const Transform* target)
{
    LightAwareness* sensor = IlluminateTargetLightAwareness();
    if (!target || !sensor)
        return 0;
    // The sensor has to be in place before it is updated, or the reading would belong to the spot
    // of the previous call.
    transform->PositionAndRotation(target->Position(), target->Rotation());
    sensor->UpdateAwareness();
    const float light = sensor->TotalAwareIntensity();
    switch (compareMethod) {
    case CompareMethod::GreaterOrEqual:
        // Progress is the light's share of the target and isn't capped: with a target of 2, a
        // light of 1 gives 0.5 and a light of 3 gives 1.5.
        return MathAddons::InverseLerpUnclamped(0, targetLightIntensity, light);
    case CompareMethod::Equal:
        return InverseLerp(targetLightIntensity - 0.5f, targetLightIntensity + 0.3f, light);
    case CompareMethod::LessOrEqual:
        // The bounds are reversed so that less light means more progress: with a target of 1, a
        // light of 2 gives 0, 1.5 gives 0.5 and 1 gives 1.
        return InverseLerp(targetLightIntensity + 1, targetLightIntensity, light);
    default:
        return 0;
    }
}

class MissionLightIntensityDesign : public MissionKindDesign<MissionLightIntensity>
{
public:
    std::shared_ptr<GameEntityObjectiveDesign> illuminateObjectiveDesign = NewObjectiveDesign();
    float targetLightIntensity = 1;
    MissionLightIntensity::CompareMethod compareMethod = MissionLightIntensity::CompareMethod::GreaterOrEqual;
    LocalizedText descriptionFormat;

    MissionLightIntensityDesign() : MissionKindDesign(&descriptionFormat, {&illuminateObjectiveDesign}) {}
    std::string Description() const override { return {}; }

protected:
    std::shared_ptr<GameEntityRequirement> GetBasicRequirement() const override
    {
        auto someLight = std::make_shared<GameEntityHashtagRequirement>();
        // Without the dictionary the requirement keeps its default hashtags.
        if (const EnumIdHashtagDict* byId = EnumIdHashtagDict::Instance())
            someLight->hashtags = {byId->Find(HashtagId::Light)};
        someLight->compareMethod = HashtagCompareMethod::Category;
        someLight->onlyPlaceables = false;
        auto every = std::make_shared<GameEntityRequirementList>();
        // The base's part covers the prop itself. It is not null here, because the constructor
        // lists one objective field.
        every->Add(MissionKindDesign::GetBasicRequirement());
        every->Add(someLight);
        return every;
    }
    void SetupMissionByDesignChoice(
        MissionLightIntensity& mission, const MissionDesignChoice& choice, bool) override
    {
        // These settings are copied before the choice is looked at, so they take effect even if it
        // holds no objective; the mission then keeps the objective it had.
        mission.descriptionFormat = descriptionFormat;
        mission.targetLightIntensity = targetLightIntensity;
        mission.compareMethod = compareMethod;
        if (const auto objective = ChosenObjective(mission, choice))
            mission.illuminateObjective = objective;
    }

    DESCRIBE(MissionLightIntensityDesign, MissionKindDesign,
        (illuminateObjectiveDesign, targetLightIntensity, compareMethod, descriptionFormat))
};

}
