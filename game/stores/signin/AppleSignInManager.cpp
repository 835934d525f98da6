/*
 * Saves user details by id, hands out the cached sign-in values and keeps the newest manager as
 * the instance.
 */
#include "game/stores/signin/AppleSignInManager.h"
#include "framework/saves/SavablesRoot.h"

namespace game {

AppleSignInUserDetailInfo& AppleSignInUserDetailInfoDict::GetOrCreateDetailInfo(const std::string& userId)
{
    // An empty entry is made first, so the returned reference always has an object behind it.
    if (!Get(userId))
        Set(userId, std::make_shared<AppleSignInUserDetailInfo>());
    return *Get(userId);
}

SavableJsonObject<AppleSignInUserDetailInfoDict> AppleSignInManager::UserDetailsSaver()
{
    return SavableJsonObject<AppleSignInUserDetailInfoDict>("apple_sign_in_user_details");
}

std::shared_ptr<AppleSignInUserDetailInfo> AppleSignInManager::GetSavedUserDetailInfo(
    const std::string& userId)
{
    // Null both when nothing was saved and when the user is unknown.
    const std::shared_ptr<AppleSignInUserDetailInfoDict> users = UserDetailsSaver().Value();
    return users ? users->Get(userId) : nullptr;
}

std::shared_ptr<SavableString> AppleSignInManager::Cache(std::string_view name, SaveLocation location)
{
    return SavablesRoot("apple_sign_in", location).GetChildString(name);
}

void AppleSignInManager::OnCreate()
{
    if (instance)
        Destroy(instance->object);
    instance = this;
    // An object with a parent is left to its parent's lifetime.
    if (!object->Parent())
        KeepAcrossLoads(object);
}

}
