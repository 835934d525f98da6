#pragma once
#include "framework/values/NumberStack.h"
#include "framework/values/Ranges.h"
#include "framework/wiring/Events.h"
#include "game/missions/Wording.h"
#include "game/missions/kinds/MissionKindDesign.h"

namespace engine {
class RectTransform;
}
namespace framework {
class FloatBehaviour;
class TransitionManager;
}

namespace game {

class EdaGenerator;

/// The ring in which props are to be put. An entity beside it gives it its size.
class MissionPlaceObjectDestination : public Component
{
public:
    Ref<FloatBehaviour> progress; ///< Gets the product of the progresses of all missions that use it.
    Ref<TransitionManager> transition;
    StringEvent onCenterTextChanged; ///< Its number, where a card has several rings.
    Ref<RectTransform> arrow;        ///< Points to it on the screen until all is there.

    TransitionManager* Transition() const { return transition; }
    GameEntity* MyEntity() const;
    /// What one sees of it, or a mere point; its own place may be below the floor.
    Bounds Area() const;
    void UpdateMissionProgress(const Mission* mission);
    void SetCenterText(const std::string& centerText) { onCenterTextChanged.Raise(centerText); }
    /// On whatever is below it.
    void LayDown();
    /// From its middle; a prop that is held over it is as near as if it lay there. Unlimited from `most` on.
    float DistanceTo(GameEntity& prop, float most) const;

    void OnFrame() override;

private:
    NumberScaler totalProgress;

    DESCRIBE(MissionPlaceObjectDestination, Component, (progress, transition, onCenterTextChanged, arrow))
};

/// Asks to bring a prop to a destination, which it owns.
class MissionPlaceObject : public Mission
{
public:
    std::shared_ptr<GameEntityObjective> placeObjective = NewObjective();
    Ref<MissionPlaceObjectDestination> destination;
    float destRadiusToFullProgressDistance = 1;
    float progressDistanceRange = 1; ///< So far beyond that, the progress is 0.
    Ref<Transform> objectWaypoint;   ///< Kept on the prop.
    LocalizedText descriptionFormat;
    LocalizedText descriptionFormatForDestCenterText; ///< {1} is the destination's number.
    bool logInfo = false;

    MissionPlaceObjectDestination* Destination() const override { return destination; }
    void Destination(MissionPlaceObjectDestination* value);
    bool HasPickedValidObject() const { return placeObjective && placeObjective->HasPicked(); }
    /// Draws one in the room that is shown, of several one that the prop is far from.
    void GenerateDestination(const EdaGenerator& generator);
    void UpdateDistanceRange();
    float CalculatePlaceProgressFor(GameEntity* gameEntity) const;
    void UpdateWaypoints();

    bool IsAccumulativeProgress() const override { return false; }
    std::string Description() const override;
    std::vector<LocalizedText> GetAllLocalizedTexts() const override
    {
        return {descriptionFormat, descriptionFormatForDestCenterText};
    }

    void OnEnable() override;
    void OnAfterFrame() override;
    void OnDisable() override { ShowDestination(false, false); }
    void OnDestroy() override;
    void OnDrawGuides(bool isPicked) override;

protected:
    float CalculateMissionCompleteProgress() override;
    GameEntityObjectives GetObjectives() const override { return {placeObjective}; }
    size_t DigestOfDetails() const override { return Digest(destinationCenterText); }
    bool CheckConfliction(const List& prevMissions) override;

private:
    void BringDestinationAlong();
    void ShowDestination(bool isShown, bool instant) const;
    Routine UpdateDestinationCenterText();
    std::string DestinationNumber() const;

    std::shared_ptr<const EdaGenerator> destinationGenerator; ///< None where an earlier sibling has it.
    std::string destinationCenterText;
    ClampRangeFloat distanceRange{{0.2f, 1.2f}};

    DESCRIBE(MissionPlaceObject, Mission,
        (placeObjective, destination, destRadiusToFullProgressDistance, progressDistanceRange, objectWaypoint,
            descriptionFormat, descriptionFormatForDestCenterText, logInfo),
        (HasPickedValidObject))
};

}
