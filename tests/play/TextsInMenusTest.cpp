// In every language, on a small monitor and on a phone, the texts of menus and tips fit their places.
#include "framework/wiring/TransitionManager.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/flow/PreloaderSceneController.h"
#include "game/flow/tips/DynamicTip.h"
#include "game/hashtags/Hashtag.h"
#include "game/medals/MedalsAgent.h"
#include "game/shop/MerchandiseShopAsset.h"
#include "game/shop/merchandise/Merchandise.h"
#include "tests/pilots/Foreigner.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

class TextsInMenus : public InEachLanguage
{
};

}

TEST_P(TextsInMenus, AtHomeAndInTheMenus)
{
    Foreigner he(GetParam(), "Home");
    he.Read("title", 3);
    // The same step is made by touch or by pad, depending on the gear under test. The choice is
    // made anew at each step, so both kinds of gear pass through the same texts.
    he.CanPoint() ? he.Touch({100, 100}) : he.Tap(PadButton::Up);
    he.Read("shelf", 2);
    for (const char* box : {"Aunt", "Marrow", "Attic"}) {
        he.CanPoint() ? he.Touch(Visitor::Middle(*he.Widget(box))) : he.Tap(PadButton::Right);
        he.Read(box);
    }
    Scenes::Load("Morning");
    he.Read("opening", 4);
    ASSERT_TRUE(he.GoToTheCards());
    ASSERT_TRUE(he.Skim(he.Deck().FindStoryMissionDesignByDesignName("alarm")));

    he.Read("shop", 3);
    for (const char* part : {"Middling", "Large", "Stickers", "Move", "Shop"})
        he.Open(part);
    he.CanPoint() ? he.Touch(Visitor::Middle(*he.Widget("Slot (copy)"))) : he.Tap(PadButton::South);
    he.Read("placing");
    // Each sticker is handed straight to the placer as its target, so its name and hashtag come up
    // without a walk through the shop for each. The first bonus hashtag is taken with front(), so
    // every sticker in this shop needs at least one.
    for (Merchandise* sticker : PropGame::Load<MerchandiseShopAsset>("shop/shops/stickers")->merchandises) {
        PropPlacer::Instance()->Target().Merchandise(sticker);
        he.Read(sticker->Name(), 0.5f);
        EXPECT_TRUE(he.HasRead(sticker->bonusHashtags.front()->description.ToString()));
    }
    PropPlacer::Instance()->Cancel();
    he.Read("shelf");
    he.Open("Pause button");
    for (const char* page : {"Dressing table", "Controls", "Settings"}) {
        he.Open(page);
        he.Open("Done");
    }
    he.Open("Book");
    he.Open("Medals tab");
    he.Leaf("On a page", 2);
    he.Open("Controls tab");
    he.Open("Close");

    he.Open("Pause button");
    // The medals are unlocked in one go, and the wait below is for the slip to carry the title of
    // the last in the list. The limit of 200 leaves room for those announced before it.
    for (Medal* medal : Scenes::Find<MedalsAgent>()->medals)
        medal->IsUnlocked(true);
    const Medal& last = *Scenes::Find<MedalsAgent>()->medals.back();
    const auto isAnnounced = [&] {
        return he.Find("Slip")->GetBelow<UiText>(true)->Text() == last.title.ToString();
    };
    EXPECT_TRUE(he.Until(isAnnounced, 200));
    he.Read("medal", 2);
    he.Open("Home");
    he.Read("home", 6);
    TempGameData::CurrentStory()->IsCompleted(true); // So there is more to lose.
    he.Open("Anew");
}

TEST_P(TextsInMenus, InTipsAndQuestions)
{
    Foreigner he(GetParam(), "Aunt");
    ASSERT_TRUE(he.GoToTheCards());
    he.Wait(1.5f);
    const Ref<BoolBehaviour> isAsked = he.Find("Coming (copy)")->Get<BoolBehaviour>();
    // The question is switched on by hand for as long as it is read, and off again so that it
    // doesn't stand among the texts that follow.
    isAsked->Value(true);
    he.Read("coming-up");
    isAsked->Value(false);
    ASSERT_TRUE(he.Cast(he.Deck().FindStoryMissionDesignByDesignName("tidy")));
    // From here on the loop brings the tips in and out itself, so their manager is disabled lest
    // it do the same at its own times.
    he.Get<DynamicTipsManager>("Tips")->Enabled(false);
    const auto tips = he.Find("Tips")->GetAllBelow<TransitionManager>(true);
    for (TransitionManager* tip : tips)
        tip->TransitionOut();
    // Half a second lets the tips finish going out, so that the loop starts with none of them on
    // the screen and reads them one by one.
    he.Wait(0.5f);
    for (TransitionManager* tip : tips) {
        tip->TransitionIn();
        he.Read("tip", 1.6f);
        // A tip that had already gone out again would have left nothing to read, and the reading
        // would prove little. So it must still be in after the 1.6 seconds.
        EXPECT_TRUE(tip->IsStateIn());
        tip->TransitionOut();
    }
    ASSERT_TRUE(he.Use(he.CanPoint() ? "Flag" : "Give up", PadButton::Back));
    he.Read("giving-up");
    he.Open("Really give up");
    he.Read("given-up", 2);

    // What follows is the advice about the mouse, reached by playing mouse moves to someone who
    // holds a pad. With fingers the test ends here.
    if (he.CanPoint())
        return;
    ASSERT_TRUE(he.GoToTheCards());
    he.Open("Pause button");
    he.Open("Controls");
    Visitor::Play("- {frame: 1, move: [5, 5]}\n- {frame: 3, move: [50, 50]}\n- {frame: 5, mouse: 0}");
    he.Read("mouse");
}

TEST_P(TextsInMenus, InTheAdviceWhileAStoryLoads)
{
    Foreigner he(GetParam(), "Preloader");
    // Without its controller the scene stays as it is, and the loop below alone decides which
    // piece of advice is shown.
    Destroy(Scenes::Find<PreloaderSceneController>());
    const SceneObject& all = *he.Find("Advice");
    for (int shown = 0; shown < all.ChildCount(); ++shown) {
        // One child is active in each round. With three of them and shown at 1, children 0 and 2
        // are switched off and 1 is on.
        for (int i = 0; i < all.ChildCount(); ++i)
            all.Child(i)->Active(i == shown);
        he.Read("advice");
        EXPECT_TRUE(he.HasRead(all.Child(shown)->Get<UiText>()->Text()));
    }
}

TEST(TextsOnTheScreen, FollowWhenTheLanguageIsChanged)
{
    Foreigner he({LocalizationLanguageTypes::Chinese, Gear::Pad}, "Aunt");
    // The step has to return whether it succeeded. Waiting has no such result to give, so the
    // comma yields true after it, while the steps below return what they reached.
    ASSERT_TRUE(he.InEnglishFirst("opening", [&] { return he.Wait(3), true; }));
    ASSERT_TRUE(he.InEnglishFirst("shop", [&] { return he.GoOn(Visitor::In(GameDirectorStateType::Deco)); }));
    ASSERT_TRUE(he.InEnglishFirst("cards", [&] { return he.GoToTheCards(); }));
    ASSERT_TRUE(he.InEnglishFirst(
        "lines", [&] { return he.Cast(he.Deck().FindStoryMissionDesignByDesignName("dust")); }));
    // So does what is hidden meanwhile, such as the strip with the act.
    for (Mission* line : GameMissionController::MissionInScene()->Missions())
        line->ForceComplete();
    ASSERT_TRUE(he.GoOn(Visitor::In(GameDirectorStateType::MissionComplete)));
    he.Read("result", 4);
    ASSERT_TRUE(he.GoOn(Visitor::In(GameDirectorStateType::Deco)));
    ASSERT_TRUE(he.InEnglishFirst("book", [&] {
        he.Wait(1);
        he.Open("Pause button");
        he.Open("Book");
        return he.Widget("Medals tab") != nullptr;
    }));
}

TEST(TextsOnTheScreen, WhatAThingIsGoodForStaysBesideTheTabsOfTheShop)
{
    Foreigner he({LocalizationLanguageTypes::French, Gear::Pad}, "Marrow");
    ASSERT_TRUE(he.GoOn(Visitor::In(GameDirectorStateType::Deco)));
    he.Wait(2);
    for (int i = 0; i < 2; ++i)
        he.Tap(PadButton::RightShoulder);
    // The loop gives up once the clock reaches 60, so a missing text fails the expectation below
    // instead of keeping the test running for ever.
    while (!he.HasRead("Faire du compost") && he.Now() < 60)
        he.Tap(PadButton::Right);
    EXPECT_TRUE(he.HasRead("Faire du compost"));
}

INSTANTIATE_TEST_SUITE_P(
    In, TextsInMenus, InEachLanguage::With(Gear::Pad, Gear::Fingers), InEachLanguage::Name);
