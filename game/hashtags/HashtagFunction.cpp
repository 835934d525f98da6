/*
 * Runs the life of a function object below a prop. Starting, enabling again and changes of the
 * prop's hashtags or skin lead to `CheckFunctionInfoHasChanged`, which compares the served amount
 * and the skin with the last ones and calls the kind's set-up when either differs. The handlers
 * stay idle until `OnStart` has run, and again once `DestroySelf` has marked the object.
 */
#include "game/hashtags/HashtagFunction.h"
#include "framework/wiring/agents/Agent.h"
#include "game/entities/GameEntity.h"
#include "game/entities/skins/UgcSkin.h"

namespace game {

GameEntity* HashtagFunction::MyEntity() const
{
    if (!myEntity)
        myEntity = GetAbove<GameEntity>();
    return myEntity;
}

HashtagContainer* HashtagFunction::ServedContainer() const
{
    return MyEntity() && !isDestroying ? myEntity->HashtagContainer() : nullptr;
}

int HashtagFunction::TagAmount() const
{
    if (!MyEntity())
        return 1;
    int amount = 0;
    if (const HashtagContainer* container = ServedContainer())
        for (const Hashtag* hashtag : container->Hashtags())
            amount += ApplicableFor(hashtag);
    return amount;
}

bool HashtagFunction::ApplicableFor(const HashtagContainer* hashtagsContainer) const
{
    return hashtagsContainer &&
        std::ranges::any_of(
            hashtagsContainer->Hashtags(), [this](const Hashtag* hashtag) { return ApplicableFor(hashtag); });
}

bool HashtagFunction::IsReplaced() const
{
    return MyEntity() &&
        std::ranges::any_of(myEntity->HashtagFunctions(), [this](const HashtagFunction* other) {
            return other && other != this && &other->Type() == &Type() && !other->isDestroying;
        });
}

bool HashtagFunction::CheckFunctionInfoHasChanged()
{
    UgcSkin* skin = MyEntity() ? myEntity->Skin() : nullptr;
    const int amount = TagAmount();
    // The last amount starts at -1 and an amount is never negative, so the first check always
    // counts as a change.
    if (skin == lastSkin.Get() && amount == lastTagAmount)
        return false;
    // Both are stored before the calls below, so a check made from within them finds no change and
    // doesn't recurse.
    lastSkin = skin;
    const int before = std::exchange(lastTagAmount, amount);
    OnFunctionInfoChanged();
    // For a new prop the first check goes from -1 to, say, 1 without `OnGiven`; a later step from
    // 1 to 2 calls it.
    const bool cameWithTheProp = before <= 0 && isCreatedOnEntityNewlySpawned;
    if (amount > before && !cameWithTheProp)
        OnGiven();
    return true;
}

void HashtagFunction::DestroySelf()
{
    // From here on `TagAmount` is 0 for a function with a prop, so the check below sees a drop,
    // such as from 2 to 0.
    if (std::exchange(isDestroying, true))
        return;
    Destroy(object);
    // In a room that isn't shown it hears of no change, and would leave its paint and its parts behind.
    if (hasStarted)
        CheckFunctionInfoHasChanged();
}

void HashtagFunction::OnCreate()
{
    if (setEntityToChildAgents)
        IAgent<GameEntity>::SetActorToChildren(object, MyEntity(), includeInactiveAgents);
}

void HashtagFunction::OnEnable()
{
    // Catches what changed while it was disabled and unsubscribed.
    const bool infoHasChanged = hasStarted && CheckFunctionInfoHasChanged();
    if (GameEntity* entity = MyEntity()) {
        entity->HashtagContainer()->HashtagsChanged.Add(this, &HashtagFunction::HandleHashtagChanged);
        entity->SkinChanged.Add(this, &HashtagFunction::HandleSkinChanged);
    }
    OnEnableCompleted(infoHasChanged);
}

void HashtagFunction::OnStart()
{
    if (!isDestroying)
        CheckFunctionInfoHasChanged();
    // Set after the first check, so changes that it causes don't come back through the handlers.
    hasStarted = true;
}

void HashtagFunction::OnDisable()
{
    GameEntity* entity = MyEntity();
    if (!entity)
        return;
    if (const Ref<HashtagContainer> container = entity->Get<HashtagContainer>())
        container->HashtagsChanged.Remove(this, &HashtagFunction::HandleHashtagChanged);
    entity->SkinChanged.Remove(this, &HashtagFunction::HandleSkinChanged);
}

void HashtagFunction::HandleHashtagChanged(HashtagContainer*)
{
    // The check runs first, and the call follows even if it found nothing.
    if (hasStarted && !isDestroying)
        HandleHashtagChangedCompleted(CheckFunctionInfoHasChanged());
}

void HashtagFunction::HandleSkinChanged(GameEntity*, UgcSkin*)
{
    if (hasStarted && !isDestroying)
        CheckFunctionInfoHasChanged();
}

}
