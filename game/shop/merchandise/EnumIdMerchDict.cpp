/*
 * Fetches each dictionary from GameResources::Shared by a pointer to the member that holds it.
 * Nothing is kept here, so each call asks anew, and a new dictionary needs a member there as well
 * as its Instance here.
 */
#include "game/shop/merchandise/EnumIdMerchDict.h"

#include "game/flow/GameResources.h"

namespace game {

EnumIdMerchDict* EnumIdMerchDict::Instance() { return GameResources::Shared(&GameResources::idMerch); }

EnumIdMerchGroupDict* EnumIdMerchGroupDict::Instance()
{
    return GameResources::Shared(&GameResources::idMerchGroup);
}

EnumIdMerchPlaceTextDict* EnumIdMerchPlaceTextDict::Instance()
{
    return GameResources::Shared(&GameResources::idMerchPlaceText);
}

EnumIdMerchTemplateDict* EnumIdMerchTemplateDict::Instance()
{
    return GameResources::Shared(&GameResources::idMerchTemplate);
}

EnumIdMerchPreviewUiTemplateDict* EnumIdMerchPreviewUiTemplateDict::Instance()
{
    return GameResources::Shared(&GameResources::idMerchPreviewUiTemplate);
}

EnumIdMerchTitleDict* EnumIdMerchTitleDict::Instance()
{
    return GameResources::Shared(&GameResources::idMerchTitle);
}

}
