/*
 * Gathers the icons and breeders below it at the start, then works out anew in each frame whether
 * the numbers are down and whether the breeders are in danger, and raises an event when either
 * becomes true. In breeder mode a clock runs beside this. Once the warm-up is over, it infects one
 * randomly drawn breeder at a time, with a random pause before each, until the draws are used up.
 */
#include "framework/wiring/Lists.h"
#include "game/props/phone/PhoneAppIconBreeder.h"

namespace game {

/// The screen of red numbers: it infects the first breeders, and tells when all numbers are down.
class PhoneAppIconsManager : public Component
{
public:
    BoundEvent<> onClear;
    BoundEvent<> onBreederBoom; ///< All breeders are in danger at once; without their mode from the start.
    bool activeBreederMode = false;
    float modeWarmUpNeedTime = 0;
    int targetBasicBreederNum = 2; ///< Draws, also those that hit a breeder who is out of the question.
    RandomRangeFloat NextBasicBreederChooseTimeInterval{{3, 6}};

    bool IsCleared() const { return isCleared; }
    // A value set from outside raises the event too, but lasts only until OnFrame works it out
    // again.
    void IsCleared(bool value) { Set(isCleared, value, onClear); }
    bool IsBreederAllBoom() const { return isBreederAllBoom; }
    void IsBreederAllBoom(bool value) { Set(isBreederAllBoom, value, onBreederBoom); }

    void FinalDangerBoom()
    {
        for (PhoneAppIconBreeder* breeder : phoneAppBreederIcons)
            if (breeder)
                breeder->FinalDangerBoom();
    }

    void OnStart() override
    {
        std::ranges::copy(GetAllBelow<PhoneAppIcon>(true), std::back_inserter(phoneAppIcons));
        std::ranges::copy(GetAllBelow<PhoneAppIconBreeder>(true), std::back_inserter(phoneAppBreederIcons));
    }
    void OnFrame() override
    {
        if (activeBreederMode)
            InfectWhenDue();
        // An icon that is gone counts as down, while a breeder that is gone does not count as in
        // danger and so holds back the boom.
        const auto isDown = [](const PhoneBadge* icon) { return !icon || icon->Number() <= 0; };
        const auto isInDanger = [](const PhoneAppIconBreeder* icon) { return icon && icon->IsInDanger(); };
        IsCleared(std::ranges::all_of(phoneAppIcons, isDown) &&
            (!activeBreederMode || std::ranges::all_of(phoneAppBreederIcons, isDown)));
        IsBreederAllBoom(!activeBreederMode || std::ranges::all_of(phoneAppBreederIcons, isInDanger));
    }

private:
    static void Set(bool& outcome, bool value, const BoundEvent<>& reached)
    {
        // Only the step from false to true raises the event. Falling back is silent and arms it
        // again.
        if (!std::exchange(outcome, value) && value)
            reached.Raise();
    }

    void InfectWhenDue()
    {
        modeStartTimeElapse += Time::Delta();
        if (modeStartTimeElapse <= modeWarmUpNeedTime || currentBasicBreederNum >= targetBasicBreederNum)
            return;
        // A negative time point means that none was chosen yet, so the first pause runs from the
        // end of the warm-up. The pause is drawn again in each frame, which favours its minimum:
        // with a warm-up of 2 and a range of 3 to 6, the first infection comes after 5 seconds at
        // the earliest and soon after 8 at the latest.
        const float since = lastBreederChosenTimePoint < 0 ? modeWarmUpNeedTime : lastBreederChosenTimePoint;
        if (modeStartTimeElapse > since + NextBasicBreederChooseTimeInterval.RandomValue())
            InfectNext();
    }
    void InfectNext()
    {
        const auto isLeft = [this](const PhoneAppIconBreeder* breeder) {
            return breeder && breeder->CurrentState() != PhoneAppIconBreeder::StateTypes::Finish &&
                std::ranges::count(myChooseList, breeder, &Ref<PhoneAppIconBreeder>::Get) == 0;
        };
        // Needed before the loop below, which would never end with no breeder left to find.
        if (std::ranges::none_of(phoneAppBreederIcons, isLeft))
            return;
        lastBreederChosenTimePoint = modeStartTimeElapse;
        PhoneAppIconBreeder* chosen = nullptr;
        // Null is not left, so there is at least one draw. Misses count as well: with a target of
        // 2, two misses and a hit bring the count to 3, and no second breeder is chosen.
        for (; !isLeft(chosen); ++currentBasicBreederNum)
            chosen = GetRandomElement(phoneAppBreederIcons);
        myChooseList.push_back(chosen);
        chosen->GotInfect();
    }

    std::vector<Ref<PhoneAppIcon>> phoneAppIcons;
    std::vector<Ref<PhoneAppIconBreeder>> phoneAppBreederIcons, myChooseList;
    bool isCleared = false, isBreederAllBoom = false;
    float modeStartTimeElapse = 0, lastBreederChosenTimePoint = -999;
    int currentBasicBreederNum = 0;

    DESCRIBE(PhoneAppIconsManager, Component,
        (onClear, onBreederBoom, activeBreederMode, modeWarmUpNeedTime, targetBasicBreederNum,
            NextBasicBreederChooseTimeInterval),
        ((void(bool))IsCleared, (void(bool))IsBreederAllBoom, FinalDangerBoom))
};

}
