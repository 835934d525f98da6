/*
 * Drives the animator of the face in one of two modes, chosen in OnFrame: by hand, playing the
 * states of eyes and mouth by name, or automatically, passing energy and actions on as parameters
 * to the controller that the animator began with. A mission's ending switches to the first mode
 * and picks the face. Timed overrides run beside both as routines on layers of their own, raising
 * a layer's weight and dropping it again. The agent at the end lets a scene start such overrides
 * on a chosen player.
 */
#include "game/player/face/PlayerFaceController.h"
#include "engine/animation/Animator.h"
#include "engine/rendering/Material.h"
#include "engine/rendering/Renderer.h"
#include "game/player/PlayerFinder.h"
#include "game/player/limbs/PlayerFeetController.h"
#include "game/player/vitals/PlayerEnergy.h"
#include "game/stories/play/BossPlayer.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

namespace {

const AnimationName energyName("Energy"), isAwakeName("IsAwake"), isExhaustedName("IsExhausted"),
    isSoftSleepName("IsSoftSleep"), isSnoozingName("IsSnoozing"), isWorkingHardName("IsWorkingHard"),
    isFetchingName("IsFetching"), isFootFetchingName("IsFootFetching");

// The null pointer carries nothing but the enum's type, by which its description is found. The
// name is played as an animator state, so whoever renames an enumerator has to rename that state
// too.
template<class Type>
std::string_view StateOf(Type type)
{
    return DescribeEnum(static_cast<Type*>(nullptr)).NameOf(static_cast<int>(type));
}

}

void PlayerFaceController::OnCreate()
{
    if (!player)
        player = GetAbove<Player>();
    if (anim)
        animDefault = anim->Controller();
}

void PlayerFaceController::OnFrame()
{
    if (!anim)
        return;
    // Comes before the choice below, so that an ending which sets or clears controlManually counts
    // in the same frame.
    UpdateMissionEndingFace();
    // A face set by hand is kept up even at a time scale of 0, while the automatic parameters are
    // then left as they are.
    if (controlManually)
        ControlManually();
    else if (Time::Scale() > 0)
        ControlAutomatically();
}

// The timers of the overrides end with the object, and would leave their grimace on him.
void PlayerFaceController::OnDisable()
{
    if (anim)
        for (const int layer : {eyesOverrideLayerIndex, mouthOverrideLayerIndex})
            anim->LayerWeight(layer, 0);
}

void PlayerFaceController::UpdateMissionEndingFace()
{
    StoryMission* mission = GameMissionController::MissionInScene();
    if (!mission || mission->HasGivenUp()) // His face is left to the result.
        return;
    const bool isRelaxed = Player::Instance() && Player::Instance()->IsRelaxed();
    const bool isDone = isRelaxed && mission->Progress() == 1;
    // The time has to pass without a break: once he isn't relaxed or the progress isn't 1, it
    // starts again from 0. With a delay of 1 and frames of 0.25 s, the fourth frame reaches just
    // 1, which is not more than the delay, so the face comes with the fifth.
    missionProgressFullTimeElapsed = isDone ? missionProgressFullTimeElapsed + Time::Delta() : 0;
    const bool shows = mission->IsPlayingBoss() ? isRelaxed && mission->BossPlayer()->HasFinished()
                                                : missionProgressFullTimeElapsed > missionEndingFaceDelay;
    // Under a mission that isn't given up this overwrites controlManually every frame, whoever set
    // it. The face is picked just in the frame where it turns from false to true, so eyes or mouth
    // changed later in the ending stay changed.
    if (std::exchange(controlManually, shows) || !shows)
        return;
    currentEyeType = mission->winEndingShow.playerEyesType;
    currentMouthType = mission->winEndingShow.playerMouthType;
}

void PlayerFaceController::ControlManually()
{
    if (anim->Controller() != animManually)
        anim->Controller(animManually);
    for (const auto& [layer, state] : {std::pair{0, StateOf(currentEyeType)}, {1, StateOf(currentMouthType)}})
        if (!anim->IsInState(state, layer))
            anim->Play(state, layer);
}

void PlayerFaceController::ControlAutomatically()
{
    if (anim->Controller() != animDefault)
        anim->Controller(animDefault);
    // Needs no player, so it stands before the check for one.
    if (storyEnergy)
        anim->Float(energyName, storyEnergy->ValueAsFloat());
    if (!player)
        return;
    const PlayerEnergy* energy = player->Energy();
    const bool isSoftSleep = energy && energy->IsNapExhausted();
    const bool isKnockedOut = (energy && energy->IsDeeplyExhausted()) || player->IsFainted();
    const bool snoozes = BoolBehaviour::Get(isSnoozing, false), isFetching = player->IsUsingHandsOrFeet();
    // Awake means none of the three sleeps. If he is nap-exhausted but neither knocked out nor
    // snoozing, IsSoftSleep is the one of these four that is true.
    anim->Bool(isAwakeName, !snoozes && !isSoftSleep && !isKnockedOut);
    anim->Bool(isExhaustedName, isKnockedOut);
    anim->Bool(isSoftSleepName, isSoftSleep);
    anim->Bool(isSnoozingName, snoozes);
    anim->Bool(
        isWorkingHardName, player->InState(PlayerStateTypes::Sideward) || player->IsCharging() || isFetching);
    anim->Bool(isFetchingName, isFetching);
    // This parameter is a float, so the condition arrives as 0 or 1; without a feet controller it
    // is 0.
    anim->Float(isFootFetchingName, player->FeetController() && player->FeetController()->HasAction());
}

// False under automatic control, whatever currentEyeType says, and by hand for Close, Exhausted,
// Eddy and Smile. Snoring stops its particles while this holds.
bool PlayerFaceController::OpensEyesOnRequest() const
{
    using enum EyesType;
    return controlManually && std::ranges::count(std::array{Open, Effort, Boring, Wave}, currentEyeType) > 0;
}

void PlayerFaceController::SetEyesOverrideForDuration(EyesType eyeType, float duration)
{
    // Eyes and mouth have routines of different names, so restarting one leaves the other's timer
    // alone.
    if (anim)
        RestartRoutine("OverrideEyes", Override(StateOf(eyeType), eyesOverrideLayerIndex, duration));
}

void PlayerFaceController::SetMouthOverrideForDuration(MouthType mouthType, float duration)
{
    if (anim)
        RestartRoutine("OverrideMouth", Override(StateOf(mouthType), mouthOverrideLayerIndex, duration));
}

Routine PlayerFaceController::Override(std::string_view state, int layer, float duration)
{
    anim->Play(state, layer);
    anim->LayerWeight(layer, 1);
    co_await Seconds(duration);
    anim->LayerWeight(layer, 0);
}

void PlayerFaceController::EyesMaterial(Material* value)
{
    // The new value is stored even when it is null, but then the meshes keep the material they
    // have.
    if (std::exchange(eyesMaterial, value) == value || !value)
        return;
    // With a root the list is gathered afresh, replacing what was assigned; without one the
    // assigned meshes are used.
    if (eyesMeshRoot) {
        const std::vector<MeshRenderer*> found = eyesMeshRoot->GetAllBelow<MeshRenderer>(true);
        eyesMeshes.assign(found.begin(), found.end());
    }
    for (const Ref<MeshRenderer>& mesh : eyesMeshes)
        if (mesh)
            mesh->SharedMaterial(value);
}

/// Lets scenes make the player pull a face for a moment.
class PlayerFaceExpressionOverrideAgent : public Component
{
public:
    PlayerFinder playerFinder;
    Ref<Player> targetPlayer;
    bool overrideEyes = false;
    PlayerFaceController::EyesType targetEyesType{};
    float eyesDuration = 0;
    bool overrideMouth = false;
    PlayerFaceController::MouthType targetMouthType{};
    float mouthDuration = 0;

    Player* TargetPlayer() { return targetPlayer ? targetPlayer.Get() : playerFinder.Find(transform); }
    void TargetPlayer(Player* value) { targetPlayer = value; }
    void SetOverride()
    {
        PlayerFaceController* face = TargetPlayer() ? TargetPlayer()->Face() : nullptr;
        if (face && overrideEyes)
            face->SetEyesOverrideForDuration(targetEyesType, eyesDuration);
        if (face && overrideMouth)
            face->SetMouthOverrideForDuration(targetMouthType, mouthDuration);
    }

private:
    // The cast picks the setter from the two overloads of TargetPlayer.
    DESCRIBE(PlayerFaceExpressionOverrideAgent, Component,
        (playerFinder, targetPlayer, overrideEyes, targetEyesType, eyesDuration, overrideMouth,
            targetMouthType, mouthDuration),
        ((void(Player*))TargetPlayer, SetOverride))
};

}
