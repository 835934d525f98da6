/*
 * Passes calls on to its actor, the merchandise, and does nothing without one. Placing takes the
 * longest path: make way in the placer, buy if none is owned, hand the merchandise over as the
 * placer's target and take one off the amount. If cancelling is allowed, a handler goes along for
 * that case.
 */
#include "game/shop/merchandise/MerchandiseAgent.h"

#include "game/decoration/placer/PropPlacer.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/shop/previews/MerchandisePreviewer.h"

namespace game {

int MerchandiseAgent::Amount() const { return actor ? actor->Amount() : 0; }

void MerchandiseAgent::Amount(int value)
{
    if (actor)
        actor->Amount(value);
}

void MerchandiseAgent::Purchase()
{
    if (actor)
        actor->Purchase();
}

void MerchandiseAgent::PurchaseIfNeededAndPlaceProp(bool canCancel)
{
    PropPlacer* placer = PropPlacer::Instance();
    // Way is made before any money is spent, so a placer that refuses costs nothing.
    if (!placer || !actor || !placer->TryToMakeWay())
        return;
    if (Amount() > 0) {
        PlaceProp(canCancel);
    } else if (actor->Affordable()) {
        // The purchase can still be refused by the limit; the amount then stays at 0 and PlaceProp
        // stops with a warning.
        Purchase();
        PlaceProp(canCancel, PropPlacerSharedCancelHandlers::RestoreMerchandiseAmountAndRefund);
    }
}

void MerchandiseAgent::PlaceProp(bool canCancel)
{
    PlaceProp(canCancel, PropPlacerSharedCancelHandlers::RestoreMerchandiseAmount);
}

void MerchandiseAgent::PlaceProp(bool canCancel, PropPlacer::CancelHandler cancelHandler)
{
    PropPlacer* placer = PropPlacer::Instance();
    Merchandise* merchandise = actor;
    if (!placer || !merchandise || !placer->TryToMakeWay())
        return;
    if (merchandise->Amount() < 1)
        return Log::Warning(this, "{0}.Amount = {1}, cannot place prop!", merchandise, merchandise->Amount());
    placer->Target().Merchandise(merchandise);
    placer->DisableCancelForCurrentTarget(!canCancel);
    placer->HandleCancel(canCancel ? std::move(cancelHandler) : nullptr);
    // Comes last, so the placer already has its target when listeners hear of the new amount.
    merchandise->Amount(merchandise->Amount() - 1);
}

void MerchandiseAgent::Preview()
{
    if (MerchandisePreviewer* previewer = MerchandisePreviewer::Instance(); previewer && actor)
        previewer->PreviewMerchandise(actor);
}

void MerchandiseAgent::ToggleEquipedState()
{
    if (actor)
        actor->ToggleEquipedState();
}

void MerchandiseAgent::Equip()
{
    if (actor)
        actor->Equip();
}

void MerchandiseAgent::Unequip()
{
    if (actor)
        actor->Unequip();
}

}
