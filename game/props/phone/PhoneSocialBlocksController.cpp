/*
 * Keeps the blocks on screen in a list whose order decides which slot each one glides to. In each
 * frame it takes out at most one touched block, sends the rest to their slots, and then checks for
 * a win and for the end of the turn. A turn starts by filling the slots on enabling. A win is
 * final: after it no turn is finished any more.
 */
#include "framework/motion/following/CopyTransformValues.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/values/StoredNumbers.h"
#include "game/props/phone/PhoneSocialBlock.h"

namespace game {

/// The screen of messages: those that are dealt with leave, the others move up, and new ones follow.
class PhoneSocialBlocksController : public Component
{
public:
    BoundEvent<> onWin;
    BoundEvent<> onTurnFinish; ///< The next turn begins when it is enabled again with no block left.
    std::vector<Ref<TemplateSpawner>> pivots; ///< The slots, in order.
    Ref<IntBehaviour> blocksRestNum;          ///< Messages still to deal with.
    int minRestBlockNum = 0;                  ///< So many may be left for a win.
    bool autoSpawnNewBlock = false;
    std::vector<Ref<SceneObject>> turnUpgrades; ///< One is switched on for each turn after the first.

    void BlocksInitialize()
    {
        // Only blocks that were really spawned are counted, so an empty slot or a failed spawn
        // can't keep the turn from ending.
        for (TemplateSpawner* pivot : pivots)
            if (SpawnBlockAt(pivot))
                ++currentBlockNumOnScreen;
        isInTurn = true;
    }
    void HandleBlockTouched(int index)
    {
        constexpr int mostWithoutNewBlocks = 4;
        if (index < 0 || index >= std::ssize(myBlocks))
            return;
        PhoneSocialBlock* block = BlockOf(myBlocks[index]);
        // Taken out before Clear, so that whatever its event sets off finds the list without this
        // block.
        myBlocks.erase(myBlocks.begin() + index);
        if (block)
            block->Clear();
        --currentBlockNumOnScreen;
        if (!blocksRestNum)
            return;
        blocksRestNum->Subtract(1);
        // The number has already been lowered here: going from 6 to 5 brings a new block, going
        // from 5 to 4 doesn't.
        if (autoSpawnNewBlock && blocksRestNum->Value() > mostWithoutNewBlocks)
            SpawnNewBlockOnScreen();
    }
    /// It doesn't count toward the turn.
    void SpawnNewBlockOnScreen()
    {
        // It appears at the last slot, and Align then moves it up to the slot of its place in the
        // list.
        if (!pivots.empty())
            SpawnBlockAt(pivots.back());
    }
    void SetNewTurnUpgrade()
    {
        // The turn has already been counted up when FinishTurn calls this: after the first turn it
        // is 2, which gives upgrade 0. Turns beyond the list bring nothing.
        const int index = currentTurn - 2;
        if (index >= 0 && index < std::ssize(turnUpgrades) && turnUpgrades[index])
            turnUpgrades[index]->Active(true);
    }
    void Win()
    {
        isWin = true;
        onWin.Raise();
    }
    void CheatToClearTurn()
    {
        // Goes over a copy, since onTouch may lead to a change of the list. The touched blocks
        // leave one per frame, so three of them take three frames.
        for (const SceneObject* listed : std::vector(myBlocks))
            if (PhoneSocialBlock* block = BlockOf(listed))
                block->HasTouched(true);
    }

    void OnEnable() override
    {
        // Being switched off and on in the middle of a turn keeps the blocks that are there.
        if (myBlocks.empty() && !isInTurn)
            BlocksInitialize();
    }
    void OnFrame() override
    {
        // The touched block goes first, so that the steps below see the new list and numbers. With
        // none touched the index is -1, which is ignored.
        HandleBlockTouched(FirstTouched());
        Align();
        // Checked before the end of the turn, so that a last block which wins doesn't also raise
        // onTurnFinish.
        if (!isWin && blocksRestNum && blocksRestNum->Value() <= minRestBlockNum)
            Win();
        if (!isWin && isInTurn && currentBlockNumOnScreen == 0)
            FinishTurn();
    }

private:
    static PhoneSocialBlock* BlockOf(const SceneObject* listed)
    {
        return listed ? listed->Get<PhoneSocialBlock>().Get() : nullptr;
    }

    bool SpawnBlockAt(TemplateSpawner* pivot)
    {
        SceneObject* block = pivot ? pivot->Spawn() : nullptr;
        if (block)
            myBlocks.push_back(block);
        return block;
    }
    int FirstTouched() const
    {
        for (int i = 0; i < std::ssize(myBlocks); ++i)
            if (const PhoneSocialBlock* block = BlockOf(myBlocks[i]); block && block->HasTouched())
                return i;
        return -1;
    }
    void Align() const
    {
        // The place in the list counts, not the slot where a block was spawned, so a gap closes by
        // itself. Blocks beyond the last slot get no new target.
        for (size_t i = 0; i < std::min(pivots.size(), myBlocks.size()); ++i)
            if (myBlocks[i] && pivots[i])
                if (CopyTransformValues* glider = myBlocks[i]->Get<CopyTransformValues>())
                    glider->Target(pivots[i]->transform);
    }
    void FinishTurn()
    {
        ++currentTurn;
        SetNewTurnUpgrade();
        // Has to be down before the event, so that a handler which enables this again can start
        // the next turn.
        isInTurn = false;
        onTurnFinish.Raise();
    }

    std::vector<Ref<SceneObject>> myBlocks;
    bool isInTurn = false, isWin = false;
    int currentBlockNumOnScreen = 0; ///< Of those that the turn began with.
    int currentTurn = 1;

    DESCRIBE(PhoneSocialBlocksController, Component,
        (onWin, onTurnFinish, pivots, blocksRestNum, minRestBlockNum, autoSpawnNewBlock, turnUpgrades),
        (BlocksInitialize, HandleBlockTouched, SpawnNewBlockOnScreen, SetNewTurnUpgrade, Win,
            CheatToClearTurn))
};

}
