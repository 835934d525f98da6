#include "game/hashtags/AllHashtagStorage.h"
#include "game/hashtags/Hashtag.h"
#include "game/hashtags/IdHashtagResources.h"
#include "tests/support/AuthoredAssets.h"
#include "tests/support/TestGame.h"

using namespace game;

TEST(HashtagFiles, EachIsFoundAgainByASave)
{
    TestGame game("- {template: flow/resources}");
    const auto hashtags = AuthoredAssets<Hashtag>("hashtags/");
    ASSERT_FALSE(hashtags.empty());
    for (const auto& [path, hashtag] : hashtags)
        EXPECT_EQ(AllHashtagStorage::SharedIdHashtagResources()->Find(hashtag->Name()), hashtag)
            << path << " must be listed under sharedIdHashtags in flow/resources, where saves look for it";
}
