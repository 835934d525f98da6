// What a slot of the shop shows of its merchandise: title, numbers and price.
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/graphics/UiImage.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/motion/transitions/TransitionWidget.h"
#include "framework/ui/displays/NumberDisplayer.h"
#include "framework/values/NumberSync.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/agents/Agent.h"
#include "framework/wiring/switches/SwitchConditionBases.h"
#include "game/hashtags/Hashtag.h"
#include "game/shop/merchandise/EquipSlot.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/shop/merchandise/MerchandiseAgent.h"

namespace game {

/// Tells what its merchandise is called, and what a sticker does.
class MerchandiseInfoSync : public AgentInfoSyncBase<Merchandise>
{
public:
    // Both are raised together by SyncInfo, with an empty string where there is nothing to tell.
    StringEvent title, description;

    // Raises both texts on every call, whether they changed or not. Without an actor both are
    // empty, so a slot that lost its merchandise shows no stale words.
    void SyncInfo() override
    {
        title.Raise(actor ? actor->Title() : std::string());
        // Just the first bonus hashtag is described. An empty list or a null first entry gives an
        // empty description.
        const Hashtag* stuckOn = actor && !actor->bonusHashtags.empty() ? actor->bonusHashtags[0] : nullptr;
        description.Raise(stuckOn ? stuckOn->description.ToString() : std::string());
    }

    void OnEnable() override
    {
        // Events that were raised while this was disabled went unheard, so the texts are synced
        // right after listening starts again.
        Listen();
        SyncInfo();
    }

    void OnDisable() override { changes.clear(); }

private:
    void OnActorChanged(Ref<Merchandise> previous) override
    {
        // A disabled component takes no tokens here; OnEnable calls Listen for whichever actor it
        // has by then.
        if (EnabledAndActive())
            Listen();
        AgentInfoSyncBase::OnActorChanged(previous);
    }

    // Rebuilds the subscriptions for the present actor. It has to run again whenever the actor
    // changes, as the tokens belong to events of the actor, its lock and its slots.
    void Listen()
    {
        const auto sync = [this](auto...) { SyncInfo(); };
        // The slots raise these events for whatever is put on or taken off, so things other than
        // the actor are filtered out.
        const auto syncIfMine = [this](EquipSlot*, Merchandise* merchandise, int) {
            if (merchandise == actor)
                SyncInfo();
        };
        // Assigning the list drops the tokens of the former actor. The language is listened to
        // even without an actor, which is why this comes before the null check.
        changes = {Localization::LanguageChanged.Add(sync)};
        if (!actor)
            return;
        changes.push_back(actor->Changed.Add(sync));
        if (actor->lockMerchandise)
            changes.push_back(actor->lockMerchandise->Changed.Add(sync));
        if (EquipSlot* slots = actor->equipSlots)
            changes.insert(changes.end(), {slots->Equiped.Add(syncIfMine), slots->Unequiped.Add(syncIfMine)});
    }

    std::vector<EventToken> changes;

    DESCRIBE(MerchandiseInfoSync, AgentInfoSyncBase<Merchandise>, (title, description))
};

/// Tells what the player is looking at on a shelf: the thing in the slot that has the selection.
class SelectedMerchandiseSync : public Component
{
public:
    MerchandiseEvent onMerchandiseChanged;
    BoolEvent onHasMerchandiseChanged;

    // Polls the selection each frame and raises the events just when the merchandise seen differs
    // from that of the frame before.
    void OnFrame() override
    {
        const EventSystem* events = EventSystem::Current();
        const SceneObject* selected = events ? events->Selected() : nullptr;
        // A selected object that is inactive in the hierarchy, or that is no merchandise slot,
        // counts as seeing nothing.
        const MerchandiseAgent* slot =
            selected && selected->ActiveInHierarchy() ? selected->Get<MerchandiseAgent>().Get() : nullptr;
        const Ref<Merchandise> seen = slot ? slot->Actor() : nullptr;
        // The exchange stores the new value and compares the old one in a single step. Moving from
        // one slot to another with the same merchandise raises nothing, and neither does a start
        // with nothing selected, since the field begins as null.
        if (seen == std::exchange(merchandise, seen))
            return;
        onMerchandiseChanged.Raise(seen);
        onHasMerchandiseChanged.Raise(seen);
    }

private:
    Ref<Merchandise> merchandise;

    DESCRIBE(SelectedMerchandiseSync, Component, (onMerchandiseChanged, onHasMerchandiseChanged))
};

/// A number of its merchandise.
class MerchandiseNumberSync : public AgentNumberSyncBase<Merchandise>
{
public:
    enum class NumberType
    {
        Amount = 0,
        Price = 1,
        Affordable = 2
    };

    // Picks both the value that is read and the maximum that is reported for it.
    NumberType numberType = NumberType::Amount;

    // Affordable is a yes or no, so its range ends at 1; amounts and prices report 9999.
    float MaxValueAsFloat() const override { return numberType == NumberType::Affordable ? 1 : 9999; }

private:
    float SyncValue() const override
    {
        if (!actor)
            return 0;
        // The answer turns into 1 or 0 as it is returned as a float.
        if (numberType == NumberType::Affordable)
            return actor->Affordable();
        return static_cast<float>(numberType == NumberType::Price ? actor->Price() : actor->Amount());
    }

    DESCRIBE(MerchandiseNumberSync, AgentNumberSyncBase<Merchandise>, (numberType))
};
DESCRIBE_ENUM(MerchandiseNumberSync::NumberType, Amount, Price, Affordable)

/// Toolbox: Compares how many of a merchandise are owned.
class SwitchConditionMerchandiseAmount : public SwitchConditionFloatBase
{
public:
    Ref<Merchandise> merchandise;

    // Evaluates once at once, so the switch is right before the first change, then again on each
    // change of the merchandise that is set at this moment.
    void OnEnable() override
    {
        OnConditionChanged();
        if (merchandise)
            changes = merchandise->Changed.Add([this](Merchandise*) { OnConditionChanged(); });
    }

    void OnDisable() override { changes.reset(); }

private:
    // No merchandise counts as owning 0, so the comparison still has a number to work with.
    float Value() const override { return merchandise ? static_cast<float>(merchandise->Amount()) : 0; }
    std::string ValueName() const override { return merchandise ? merchandise->Name() + "拥有数量" : "Null"; }

    EventToken changes;

    DESCRIBE(SwitchConditionMerchandiseAmount, SwitchConditionFloatBase, (merchandise))
};

/// One coin of a price, in the look of its money.
class MerchandisePriceIcon : public Component
{
public:
    // Indexed by the numeric value of the score type, so the order of the sprites has to follow
    // that enum.
    std::vector<Ref<Sprite>> spriteByPriceTypes;

    void SetPriceType(PlayerScore::ScoreType priceType)
    {
        // As an unsigned index, a negative type becomes huge and fails the bounds check below. A
        // type without an entry leaves the image as it was.
        const auto index = static_cast<size_t>(priceType);
        if (UiImage* image = Get<UiImage>(); image && index < spriteByPriceTypes.size())
            image->Sprite(spriteByPriceTypes[index]);
    }

    void SetPriceTypeFor(Merchandise* merchandise)
    {
        if (merchandise)
            SetPriceType(merchandise->PriceScoreType());
    }

    DESCRIBE(MerchandisePriceIcon, Component, (spriteByPriceTypes), (SetPriceType, SetPriceTypeFor))
};

/// Shows the price of its merchandise as a row of coins.
class MerchandisePriceIconsDisplayer : public AgentBehaviour<Merchandise>
{
public:
    using Requires = Classes<TemplateSpawnsNumberDisplayer>;

    // Merchandise priced in one of these types gets a row of 0 instead of its price.
    std::vector<PlayerScore::ScoreType> hiddenPriceTypes;

    TemplateSpawnsNumberDisplayer* TemplateNumberDisplayer() const
    {
        return Get<TemplateSpawnsNumberDisplayer>();
    }

    // Sets the length of the row first and dresses the coins second, because Display decides which
    // instances there are to dress.
    void UpdateDisplay()
    {
        TemplateSpawnsNumberDisplayer* row = TemplateNumberDisplayer();
        if (!row)
            return;
        // A price of 3 in a type that isn't hidden displays 3; the same price in a hidden type, or
        // no actor, displays 0.
        const bool isShown = actor && std::ranges::count(hiddenPriceTypes, actor->PriceScoreType()) == 0;
        row->Display(isShown ? static_cast<float>(actor->Price()) : 0);
        for (const SceneObject* coin : row->Instances())
            if (MerchandisePriceIcon* icon = coin ? coin->Get<MerchandisePriceIcon>() : nullptr)
                icon->SetPriceTypeFor(actor);
    }

    void OnStart() override { UpdateDisplay(); }

private:
    void OnActorChanged(Ref<Merchandise> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        UpdateDisplay();
    }

    DESCRIBE(MerchandisePriceIconsDisplayer, AgentBehaviour<Merchandise>, (hiddenPriceTypes), (UpdateDisplay))
};

/// Toolbox: A slot that is covered until it gets a merchandise.
class MerchandiseSlotDisplayer : public Component
{
public:
    BoundEvent<> onGetNewMerchandise;
    Ref<WidgetTransitionManager> openMaskTran;
    Ref<UiText> titleText;
    Ref<game::Merchandise> merchandise;

    game::Merchandise* Merchandise() const { return merchandise; }
    // Setting the same merchandise again does nothing: no event, no new title, no transition.
    void Merchandise(game::Merchandise* value)
    {
        if (value == merchandise)
            return;
        // Stored before the event is raised, so that a listener asking for the merchandise gets
        // the new one.
        merchandise = value;
        if (value)
            onGetNewMerchandise.Raise();
        if (titleText)
            titleText->Text(value ? value->Title() : std::string());
        if (openMaskTran)
            value ? openMaskTran->TransitionOut() : openMaskTran->TransitionIn(true);
    }

    void OnStart() override
    {
        // The setter returns early when null is set on an empty slot, so the cover of a slot that
        // starts empty has to be closed here.
        if (!merchandise && openMaskTran)
            openMaskTran->TransitionIn(true);
    }

    DESCRIBE(MerchandiseSlotDisplayer, Component, (onGetNewMerchandise, openMaskTran, titleText, merchandise),
        ((void(game::Merchandise*))Merchandise))
};

}
