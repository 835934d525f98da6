/*
 * Derives the brightness of a room from the strongest tagged lamp and lets a sky light follow it.
 * A routine searches for that lamp at intervals, and between searches OnFrame reads how bright it
 * is at the moment. While the house is loading, the frame update holds the last brightness, and
 * the first frame afterwards searches at once. RoomMasterLightBySkyLight asks the sensor of the
 * current room for its master light and sets colour, intensity and constraint weight from it.
 */
#include "game/house/rooms/RoomBrightnessSensor.h"

#include "engine/core/Constraint.h"
#include "engine/rendering/Light.h"
#include "framework/motion/transitions/LookTransitions.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/GameSceneController.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/looks/LightHashtagFunc.h"
#include "game/house/layout/HouseSaver.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"

namespace game {

static bool IsOpening()
{
    return GameSceneController::InstanceCurrentStateType() == GameSceneController::StateTypes::Opening;
}

// Keeps the mark on the lamps in step with the reference: the old lamp loses it before the new one
// gets it. Null just clears it.
void RoomBrightnessSensor::MasterLightFunc(LightHashtagFunc* value)
{
    if (value == masterLightFunc)
        return;
    if (masterLightFunc)
        masterLightFunc->IsMasterLight(false);
    masterLightFunc = value;
    if (value)
        value->IsMasterLight(true);
}

bool RoomBrightnessSensor::CanUpdateBrightness() const
{
    // Where there is no HouseSaver there is no loading to wait for.
    const HouseSaver* saver = HouseSaver::Instance();
    return !saver || (saver->HasInitialized() && !saver->IsLoading());
}

void RoomBrightnessSensor::FindMasterLight()
{
    LightHashtagFunc* strongest = nullptr;
    // The bar starts at the minimum and rises with every lamp that passes. With a minimum of 20
    // and lamps of 15, 30, 30 and 25, the first fails, the second and third pass and the last
    // fails, so the later of two equals wins.
    float luminance = masterLightConfig.minLuminance;
    for (GameEntity* entity : GameEntityStorage::ActiveAll()) {
        if (!entity || !entity->HashtagContainer()->GetTagAmount(masterLightConfig.lightHashtag))
            continue;
        auto* light = entity->TryGetHashtagFunction<LightHashtagFunc>();
        if (light && light->MaxLuminance() >= luminance) {
            strongest = light;
            luminance = light->MaxLuminance();
        }
    }
    // Is called even if no lamp passed, so that a lamp which went out of the running loses its
    // mark.
    MasterLightFunc(strongest);
    masterEnvLight = Scenes::FirstWithTag("Env Light");
}

Routine RoomBrightnessSensor::LoopFindMasterLight()
{
    // No search is made during the opening, nor in the frame in which its end is noticed.
    if (IsOpening()) {
        co_await While(IsOpening);
        co_await NextFrame();
    }
    FindMasterLight();
    // A random first wait puts sensors that were enabled together out of step, so their searches
    // don't all fall in the same frame.
    co_await Seconds(Random::Range(0.0f, masterLightConfig.findInterval));
    for (;;) {
        FindMasterLight();
        co_await Seconds(masterLightConfig.findInterval);
    }
}

void RoomBrightnessSensor::OnFrame()
{
    // Stores the answer for this frame and gets back that of the frame before, which together show
    // the moment when loading ends.
    const bool couldUpdate = std::exchange(canUpdateBrightnessPrevFrame, CanUpdateBrightness());
    if (!canUpdateBrightnessPrevFrame)
        return;
    // The lamp found earlier may be outdated after loading, and the routine could take up to
    // findInterval to notice.
    if (!couldUpdate)
        FindMasterLight();
    brightness = masterLightFunc ? masterLightFunc->Brightness() : masterEnvLight ? 1 : 0;
}

/// Toolbox: Lets the sky light stand in for the master light of the room, with its colour.
class RoomMasterLightBySkyLight : public Component
{
public:
    float skyMasterLightIntensity = 0.5f;
    Ref<LightTransitionWidget> lightWidget;
    Ref<RotationConstraint> rotationConstraint; ///< Weighs as much as the room is bright.

    void OnStart() override
    {
        if (const Light* light = Get<Light>())
            defaultLightColor = light->Color();
        if (WidgetTransitionManager* manager = Get<WidgetTransitionManager>()) {
            colorWidget = object->Add<ColorTransitionWidget>();
            // Both ends start with the light's own colour, so the widget changes nothing until a
            // master light stands in.
            colorWidget->ColorIn(defaultLightColor);
            colorWidget->ColorOut(defaultLightColor);
            manager->AddBonusWidget(colorWidget);
        }
    }

    void OnFrame() override
    {
        const Room* room = RoomStorage::CurrentRoomInScene();
        const RoomBrightnessSensor* sensor = room ? room->BrightnessSensor() : nullptr;
        LightHashtagFunc* master = sensor ? sensor->MasterLightFunc() : nullptr;
        // If this is true, there is a sensor as well, which is why its brightness can be read
        // below without another test.
        const bool standsIn = master && master->MasterLightUseSkyLight();
        if (colorWidget)
            colorWidget->ColorOut(standsIn ? master->LightColor() : defaultLightColor);
        if (lightWidget)
            lightWidget->OutIntensity(standsIn ? skyMasterLightIntensity : 0);
        if (rotationConstraint)
            rotationConstraint->Weight(standsIn ? sensor->Brightness() : 0);
    }

private:
    Ref<ColorTransitionWidget> colorWidget;
    Color defaultLightColor = Color::White;

    DESCRIBE(RoomMasterLightBySkyLight, Component, (skyMasterLightIntensity, lightWidget, rotationConstraint))
};

}
