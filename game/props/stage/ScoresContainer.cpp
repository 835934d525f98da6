/*
 * Adds whole amounts to either of two number behaviours, both through one shared helper.
 */
#include "framework/values/StoredNumbers.h"
#include "game/Game.h"

namespace game {

/// Keeps what a toy has earned, in two numbers.
class ScoresContainer : public Component
{
public:
    Ref<IntBehaviour> happy, wealth;

    void AddHappyBy(int amount) { Add(happy, amount); }
    void AddWealthBy(int amount) { Add(wealth, amount); }

private:
    static void Add(NumberBehaviour* score, int amount)
    {
        // A number that is not set is skipped, so a toy may have just one.
        if (score)
            score->Add(static_cast<float>(amount));
    }

    DESCRIBE(ScoresContainer, Component, (happy, wealth), (AddHappyBy, AddWealthBy))
};

}
