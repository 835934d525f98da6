/*
 * Keeps one entry of 1 per touched treasure, named by its id, and gives their sum as the count. A
 * second add of the same treasure is logged and not counted, so a single removal is enough to undo
 * it.
 */
#pragma once
#include "framework/values/NumberStack.h"
#include "game/Game.h"

namespace game {

/// Counts the treasures that a player touches at the moment.
class PlayerTouchedTreasuresCounter
{
public:
    int Count() const { return RoundToInt(countOffseter.Value()); }
    void AddTouchedTreasure(const Component* treasure)
    {
        if (!treasure)
            return;
        const std::string name = ToText(treasure->Id());
        if (countOffseter.HasNumberWithName(name))
            Log::Warning(
                treasure, "countOffseter already has a number with name: {0}. Cannot add it again.", name);
        else
            countOffseter.AddNumber(name, 1);
    }
    // Finds the entry by id, so the treasure must still have the id it was added with.
    void RemoveTouchedTreasure(const Component* treasure)
    {
        if (treasure)
            countOffseter.RemoveNumberByName(ToText(treasure->Id()));
    }

private:
    NumberOffsetter countOffseter;
};

}
