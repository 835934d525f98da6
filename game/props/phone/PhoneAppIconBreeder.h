#pragma once
#include "game/props/phone/PhoneAppIcon.h"

namespace framework {
class TemplateSpawner;
}

namespace game {

/// An icon that can be infected: its number races up, and soon it shoots red points at the others.
class PhoneAppIconBreeder : public PhoneBadge
{
public:
    enum class StateTypes
    {
        Idle = 0,
        Infect = 1,
        Breed = 2,
        Rest = 3,
        Finish = 4 ///< For good, once its life is switched off.
    };

    RandomRangeFloat numAddintervalRangeWhenInfect{{0.2f, 0.4f}};
    RandomRangeFloat numAddintervalRangeWhenBreed{{0.01f, 0.02f}};
    // Drawn in each frame, so they end near their minimum.
    RandomRangeFloat restNeedTimeRange{{0, 3}};
    RandomRangeFloat infectToBreedNeedTimeRange{{3, 5}};
    BoundEvent<> OnShoot, OnGotInfect, OnStartBreed, OnCancelBreed, OnRestStart, OnRestFinish,
        OnGotValidAttack, OnFinalDangerBoom, OnFinalFinsh;
    int needValidAttackNum = 0; ///< To stop it breeding.
    float shootTimeInterval = 4;
    Ref<SceneObject> myShooterContainer; ///< Each spawner in it shoots one point.

    StateTypes CurrentState() const { return currentState; }
    void CurrentState(StateTypes value);
    const std::string& LastState() const { return lastState; }
    bool IsInDanger() const
    {
        return currentState == StateTypes::Infect || currentState == StateTypes::Breed;
    }

    /// Only while it is idle.
    void GotInfect();
    void BeChosenAsBasicBreeder() { GotInfect(); }
    /// A blow has landed.
    void gotValidAttackCheck();
    void GoToRest();
    void ResetMyNum() { DrawNumber(); }
    void GoToFinish();
    void BreedShoot();
    void FinalDangerBoom() { OnFinalDangerBoom.Raise(); }

    void OnEnable() override { GrowAsItsStateSays(); }
    void OnStart() override;
    void OnFrame() override;
    void OnTriggerEnter(Collider* other) override;

private:
    void GrowAsItsStateSays();
    void StartBreed();
    void FinishRest();

    StateTypes currentState = StateTypes::Idle;
    float currentStateTimeElapsed = 0;
    std::string lastState;
    int gotValidAttackNum = 0;
    float lastShootTimePoint = -999;
    std::vector<Ref<TemplateSpawner>> myShootSpawners;
    std::vector<Ref<SceneObject>> myBullets;

    DESCRIBE(PhoneAppIconBreeder, PhoneBadge,
        (numAddintervalRangeWhenInfect, numAddintervalRangeWhenBreed, restNeedTimeRange,
            infectToBreedNeedTimeRange, OnShoot, OnGotInfect, OnStartBreed, OnCancelBreed, OnRestStart,
            OnRestFinish, OnGotValidAttack, OnFinalDangerBoom, OnFinalFinsh, needValidAttackNum,
            shootTimeInterval, myShooterContainer),
        (GotInfect, BeChosenAsBasicBreeder, gotValidAttackCheck, GoToRest, ResetMyNum, GoToFinish, BreedShoot,
            FinalDangerBoom, LastState, (StateTypes() const)CurrentState))
};
DESCRIBE_ENUM(PhoneAppIconBreeder::StateTypes, Idle, Infect, Breed, Rest, Finish)

}
