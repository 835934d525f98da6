/*
 * Turns every few hits into a timed spell, which OnFrame ends. Hits during a spell are not
 * counted.
 */
#include "game/Game.h"

namespace game {

/// Makes something reel for a while after every few hits.
class DizzyEffecter : public Component
{
public:
    int howManyHitGetOnceDizzy = 3; ///< 0: never.
    float dizzyKeepTime = 4;
    BoundEvent<> OnDizzyStart, OnDizzyCancel;
    int maxDizzyCount = 3; ///< After so many spells it is used to it.

    void GetHitDamage()
    {
        if (isInDizzy)
            return;
        ++damageHitCount;
        // With 3 and 3, the hits 3, 6 and 9 start spells and later ones don't. The test for 0 must
        // come first, as it guards the remainder from a division by zero.
        if (howManyHitGetOnceDizzy != 0 && damageHitCount % howManyHitGetOnceDizzy == 0 &&
            currentDizzyCount < maxDizzyCount)
            GetInDizzy();
    }
    // A direct call passes over the limit, but still uses up one of the spells and restarts the
    // time.
    void GetInDizzy()
    {
        dizzyStartTimePoint = Time::Now();
        isInDizzy = true;
        ++currentDizzyCount;
        OnDizzyStart.Raise();
    }
    void CancelDizzy()
    {
        isInDizzy = false;
        OnDizzyCancel.Raise();
    }

    void OnFrame() override
    {
        if (isInDizzy && Time::Now() > dizzyStartTimePoint + dizzyKeepTime)
            CancelDizzy();
    }

private:
    int damageHitCount = 0, currentDizzyCount = 0;
    float dizzyStartTimePoint = 0;
    bool isInDizzy = false;

    DESCRIBE(DizzyEffecter, Component,
        (howManyHitGetOnceDizzy, dizzyKeepTime, OnDizzyStart, OnDizzyCancel, maxDizzyCount),
        (GetHitDamage, GetInDizzy, CancelDizzy))
};

}
