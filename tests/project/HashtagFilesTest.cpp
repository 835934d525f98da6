/*
 * Holds the authored hashtags against what a running game makes of them: whether a lookup by name
 * leads back to them, and whether the goods that add them have something to say.
 */
#include "game/hashtags/AllHashtagStorage.h"
#include "game/hashtags/Hashtag.h"
#include "game/hashtags/IdHashtagResources.h"
#include "game/shop/merchandise/Merchandise.h"
#include "tests/support/AuthoredAssets.h"
#include "tests/support/TestGame.h"

using namespace game;

TEST(HashtagFiles, EachIsFoundAgainByASave)
{
    TestGame game("- {template: flow/resources}");
    const auto hashtags = AuthoredAssets<Hashtag>("hashtags/");
    ASSERT_FALSE(hashtags.empty());
    // Compares the objects, not just the names, so of two hashtags with one name at least one
    // fails.
    for (const auto& [path, hashtag] : hashtags)
        EXPECT_EQ(AllHashtagStorage::SharedIdHashtagResources()->Find(hashtag->Name()), hashtag)
            << path << " must be listed under sharedIdHashtags in flow/resources, where saves look for it";
}

TEST(HashtagFiles, EachStickerSaysWhatItDoes)
{
    TestGame game("- {template: flow/resources}");
    int stickers = 0;
    for (const auto& [path, goods] : AuthoredAssets<Merchandise>()) {
        // Of the goods that add a hashtag, those with no bonus hashtag are passed over, which also
        // makes the call of front() below valid.
        if (goods->templateId != EnumIdMerchTemplateDict::Id::DecoToolAddHashtag ||
            goods->bonusHashtags.empty())
            continue;
        ++stickers;
        EXPECT_FALSE(goods->bonusHashtags.front()->description.ToString().empty()) << path;
    }
    EXPECT_GT(stickers, 0);
}
