/*
 * Runs the shop's rules against a live HouseGame: what a purchase costs and leaves in the save,
 * what the shelf offers, what is worn, and how goods are previewed. Goods makes merchandise with
 * chosen prices, and ShopGame stocks a shelf with it, so that a test can buy by name and read the
 * shelf back in order. Every test builds its game first, because points, story, save data and the
 * previewer are reached through it. Pictures and spawned slots are checked after some frames have
 * run.
 */
#include "engine/animation/Animator.h"
#include "engine/core/Send.h"
#include "engine/meshes/Mesh.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Renderer.h"
#include "engine/rendering/Texture.h"
#include "engine/system/App.h"
#include "engine/ui/graphics/UiText.h"
#include "game/shop/MerchandiseShop.h"
#include "game/shop/PropRelationToStory.h"
#include "game/shop/merchandise/AllMerchandiseStorage.h"
#include "game/shop/merchandise/EquipSlot.h"
#include "game/shop/merchandise/MerchandiseAgent.h"
#include "game/shop/merchandise/MerchandiseGroup.h"
#include "game/shop/previews/MerchandiseOrGameEntityPreviewImageRenderer.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "tests/game/house/HouseGame.h"

using namespace game;
using Names = std::vector<std::string>;
using Filter = MerchandiseShop::ContentFilter;

namespace {

// The entry at index n prices the copy bought when n are owned already, so {5, 8, 12} asks 5, then
// 8, then 12.
Merchandise* Goods(const std::string& name, std::vector<int> prices = {1})
{
    return Create<Merchandise>(name, [&](Merchandise& goods) {
        // Drops whatever a new object may start with, so that the entries match the given prices
        // one for one.
        goods.infoByOwnedAmount.clear();
        for (const int price : prices)
            goods.infoByOwnedAmount.emplace_back().price = price;
    });
}

// The shelf starts inactive and stays so until a test turns it on, which leaves room to set the
// filter, the order or the amount first.
class ShopGame : public HouseGame
{
public:
    // Takes a function rather than a list, so that the goods are created in the body, after the
    // HouseGame base is up. A lambda converts to this pointer as long as it captures nothing.
    explicit ShopGame(MerchandiseShopAsset::List (*stock)())
        : HouseGame(R"(
- {name: Slot, id: slot, components: [MerchandiseAgent]}
- {name: Shelf, active: false, components: [TemplateSpawner: {template: $slot}, MerchandiseShop]}
)"),
          asset(*Create<MerchandiseShopAsset>("shop")),
          shop(*Get<MerchandiseShop>("Shelf"))
    {
        Story().Points().Prop(100);
        asset.Merchandises(stock());
        shop.Actor(&asset);
    }

    // Forces a rebuild and lets a frame pass before reading the slots, so each call costs a
    // refresh. Names come in slot order, which the tests compare as well.
    Names Shelf()
    {
        shop.UpdateShopContent();
        Frames();
        Names names;
        for (const MerchandiseAgent* slot : shop.GetAllBelow<MerchandiseAgent>(true))
            names.push_back(slot->Actor()->Name());
        return names;
    }

    // Ignores the result of Purchase, so a refused purchase goes unnoticed here, and a name that
    // is not in stock does nothing.
    void Buy(const std::string& name)
    {
        for (Merchandise* goods : asset.Merchandises())
            if (goods->Name() == name)
                goods->Purchase();
    }

    // Both are bound after the base has loaded the scene, which is what lets shop find the Shelf.
    MerchandiseShopAsset& asset;
    MerchandiseShop& shop;
};

}

TEST(Merchandise, ARefundGivesBackWhatThatPurchaseCost)
{
    HouseGame game;
    StoryPoints& points = game.Story().Points();
    points.Prop(26);
    Merchandise& vase = *Goods("vase", {5, 8, 12});
    // 26 - 5 = 21, 21 - 8 = 13, 13 - 12 = 1: each copy is charged at its own price.
    for (const int left : {21, 13, 1}) {
        EXPECT_TRUE(vase.Purchase());
        EXPECT_EQ(points.Prop(), left);
    }
    EXPECT_FALSE(vase.Purchase());
    // Refunds run backwards through the prices: 1 + 12 = 13, 13 + 8 = 21, 21 + 5 = 26. Paying back
    // one fixed price would miss these sums.
    for (const int left : {13, 21, 26}) {
        EXPECT_TRUE(vase.Refund());
        EXPECT_EQ(points.Prop(), left);
    }
    EXPECT_FALSE(vase.Refund());
    // After the last refund the counter is gone from the save, not stored as zero.
    EXPECT_FALSE(game.Story().Saver().Data()->HasInt("root_i_vase_purchases_times"));

    // The first purchase leaves 26 - 5 = 21 points, enough for the next price of 8, so it is the
    // limit that refuses the second one.
    vase.purchaseLimit = Merchandise::PurchaseLimit::Unique;
    EXPECT_TRUE(vase.Purchase());
    EXPECT_FALSE(vase.Purchase());
    EXPECT_EQ(game.Story().Saver().Data()->GetInt("root_i_vase_amount"), 1);
    // A lock hides what is owned without erasing it: the amount reads 0 while the key is not
    // owned, and the earlier 1 returns once it is bought.
    vase.lockMerchandise = Goods("key");
    EXPECT_EQ(vase.Amount(), 0);
    vase.lockMerchandise->Purchase();
    EXPECT_EQ(vase.Amount(), 1);

    // Purchases are counted per story, so another story starts from none.
    TempGameData::CurrentStory(Create<Story>("another"));
    EXPECT_EQ(vase.PurchaseTimes(), 0);
}

TEST(Merchandise, NewPropsFaceTheCameraAndFlatOnesLieDown)
{
    HouseGame game;
    const GameEntity* teddy = PropGame::MerchandiseOf("teddy")->InstantiateTemplateAt({0, 0, 0}, true);
    // For unit vectors a dot product above 0.99 leaves about eight degrees of tolerance.
    EXPECT_GT(Dot(teddy->transform->Forward(), Vec3::Back), 0.99f);
    EXPECT_EQ(teddy->GetAbove<Room>(), game.Rooms().CurrentRoom());
    const GameEntity* clock = PropGame::MerchandiseOf("clock")->InstantiateTemplateAt({1.5f, 0, 0}, true);
    EXPECT_GT(Dot(clock->transform->Forward(), Vec3::Up), 0.99f);
}

TEST(MerchandiseGroup, GainsWhatTheStoryLearnsOf)
{
    HouseGame game;
    Merchandise *pear = Goods("pear"), *plum = Goods("plum");
    pear->template_ = plum->template_ = PropGame::Load<GameEntity>("house/fixtures/marrow");
    auto* group = Create<MerchandiseGroup>("fruit");
    // Pear is listed twice and also matches the template name below, yet must count once.
    group->merchandises = {pear, pear};
    group->merchByTemplateNames = {"Marrow"};
    game.Story().IdMerchRsc().Add(pear);
    EXPECT_EQ(group->AllMerchandises().size(), 1u);
    // Plum is in no list of the group; it joins through its template's name as soon as the story
    // knows it. The group was already asked once, so an answer kept from then would still say 1.
    game.Story().IdMerchRsc().Add(plum);
    EXPECT_EQ(group->AllMerchandises().size(), 2u);
    EXPECT_EQ(AllMerchandiseStorage::FindMerchandiseByName("plum"), plum);
}

TEST(EquipSlot, TheLastSlotGivesWayAndOnlyWhatIsOwnedIsWorn)
{
    HouseGame game;
    auto* slots = Create<EquipSlot>("hats");
    slots->capacity = 2;
    Merchandise* hats[] = {Goods("a"), Goods("b"), Goods("c")};
    for (Merchandise* hat : hats) {
        hat->equipSlots = slots;
        // Owned before it is toggled, since a hat that is not owned cannot be worn.
        hat->Amount(1);
        hat->ToggleEquipedState();
    }
    // With room for two, a and b fill the slots; c then takes the last one, index 1, and b is
    // taken off while a stays.
    EXPECT_FALSE(hats[1]->IsEquipedInSlot());
    EXPECT_EQ(SaveFileStorage::Active().Data()->GetString("hats_1"), "c");
    hats[2]->ToggleEquipedState();
    EXPECT_FALSE(SaveFileStorage::Active().Data()->HasString("hats_1"));

    // Unlike the purchase counts, what is worn survives a change of story.
    TempGameData::CurrentStory(Create<Story>("another"));
    EXPECT_TRUE(hats[0]->IsEquipedInSlot()) << "he keeps what he wears";
}

TEST(MerchandiseShop, ShelvesOpenByDifferentPurchasesAndAreNewUntilSeen)
{
    using enum GenericLockState::StateType;
    // The return type is spelled out because a lambda cannot deduce one from a braced list.
    ShopGame game([]() -> MerchandiseShopAsset::List {
        return {Goods("2_sofa", {3}), Goods("2_rug"), Goods("2_box"), Goods("1_ball"), Goods("0_can")};
    });
    MerchandiseShopCategory& middling = *game.asset.GetCategory(MerchandiseCategoryType::Second);
    // Two different goods must be bought before this shelf opens.
    middling.LockCategoryTypePurchaseAmount(2);
    game.shop.CurrentContentFilter(Filter::First);
    game.shop.object->Active(true);
    // The stock lists sofa, rug, box, so this order comes from the shop's sorting.
    EXPECT_EQ(game.Shelf(), (Names{"2_box", "2_rug", "2_sofa"}));
    game.shop.NavigateContentFilter(1);
    EXPECT_EQ(game.Shelf(), Names{"0_can"}) << "past the locked one";

    // The same box twice counts as one towards the two that are needed; the rug makes the second
    // and opens the shelf.
    game.Buy("2_box");
    game.Buy("2_box");
    EXPECT_EQ(middling.LockStateType(), Locked);
    game.Buy("2_rug");
    EXPECT_EQ(middling.LockStateType(), NewlyUnlocked);
    // Going back now stops at the middle shelf, and visiting it is what turns NewlyUnlocked into
    // Unlocked.
    game.shop.NavigateContentFilter(-1);
    EXPECT_EQ(middling.LockStateType(), Unlocked);
    // Five steps back end on the first shelf, where box and rug have been bought and the sofa is
    // left.
    game.shop.NavigateContentFilter(-5);
    EXPECT_EQ(game.Shelf(), Names{"2_sofa"}) << "what was bought leaves the shelf";
    // Buys the rest of the stock. With nothing unbought left, the first shelf shows its three
    // goods again instead of standing empty.
    for (const char* name : {"2_sofa", "1_ball", "0_can"})
        game.Buy(name);
    EXPECT_EQ(game.Shelf().size(), 3u) << "until all has been bought";
}

TEST(MerchandiseShop, AShuffledOfferKeepsItsSlotsForTheDay)
{
    ShopGame game([] {
        MerchandiseShopAsset::List stock;
        for (int i = 0; i < 20; ++i)
            stock.push_back(Goods("thing " + std::to_string(i)));
        return stock;
    });
    game.shop.sortMethod = MerchandiseShop::SortMethod::Shuffle;
    game.shop.MaxAmount(6);
    game.shop.object->Active(true);
    const Names morning = game.Shelf();
    ASSERT_EQ(morning.size(), 6u);
    game.Buy(morning[2]);
    game.Prop("apple", {});
    game.Frames();
    Names later = game.Shelf();
    // The sold slot is refilled with something that was not among the morning's six.
    EXPECT_EQ(std::ranges::count(morning, later.at(2)), 0);
    // Putting the sold name back makes the lists comparable: the other five must not have moved.
    later[2] = morning[2];
    EXPECT_EQ(later, morning);

    // A new day brings a new shuffle.
    game.Story().Points().Time(1);
    game.Prop("apple", {1, 0, 0});
    game.Frames();
    // Slot 2 is left out because it changed with the purchase. Three slots are compared together,
    // since a new shuffle may happen to leave one of them as it was.
    EXPECT_NE(game.Shelf()[0] + game.Shelf()[1] + game.Shelf()[3], morning[0] + morning[1] + morning[3]);
}

TEST(MerchandiseShop, AnEditorPutsWhatIsTriedOutInFront)
{
    ShopGame game([]() -> MerchandiseShopAsset::List {
        return {Goods("a"), Goods("b"), Goods("c"), Goods("d")};
    });
    game.shop.object->Active(true);
    // As if each were moved to the front in turn: c gives c, a, b, d; the one not in stock is
    // skipped; d gives d, c, a, b. Outside the editor the list has no effect.
    game.asset.editorTestMerchandises = {
        game.asset.Merchandises()[2], Goods("missing"), game.asset.Merchandises()[3]};
    EXPECT_EQ(game.Shelf(), (Names{"a", "b", "c", "d"}));
    App::IsEditor(true);
    EXPECT_EQ(game.Shelf(), (Names{"d", "c", "a", "b"}));
}

TEST(MerchandisePreviewer, ServesEachRequestOnceWhateverHappensMeanwhile)
{
    using Photo = MerchandiseOrGameEntityPreviewImageRenderer;
    HouseGame game("- {template: shop/previewer}");
    MerchandisePreviewer& previewer = *MerchandisePreviewer::Instance();
    Merchandise* live = PropGame::MerchandiseOf("lamp");
    previewer.PreviewMerchandise(live);
    Names taken;
    const EventToken token =
        previewer.RenderImageCompleted.Add([&](MerchandisePreviewer*, const auto& request) {
            // While a picture is reported, the previewer still shows the goods it was taken of,
            // not the live ones.
            EXPECT_EQ(previewer.PreviewMerchandise(), request.imageTarget.Merchandise());
            taken.push_back(request.imageTarget.Merchandise()->Name());
        });
    const auto ask = [](const char* name) {
        auto* photo = SceneObject::Make(name)->Add<Photo>();
        photo->SetActor(PropGame::MerchandiseOf(name));
        return photo;
    };

    // Three ways to disturb a request before it is served: duck is replaced by can, mug's photo is
    // destroyed, and the previewer is switched off after one frame. Can and ball must still be
    // served, once each and in order.
    Photo* first = ask("duck");
    first->SetActor(PropGame::MerchandiseOf("can"));
    Destroy(ask("mug")->object);
    ask("ball");
    game.Frames();
    previewer.object->Active(false);
    game.Frames(3);
    previewer.object->Active(true);
    game.Frames(6);
    EXPECT_EQ(taken, (Names{"0_can", "1_ball"}));
    EXPECT_EQ(previewer.PreviewMerchandise(), live);

    bool hasAsked = false;
    const EventToken lateToken = previewer.PreviewChanged.Add([&](MerchandisePreviewer*) {
        // The flag is set in the same step that reads it, and not before the live goods are back.
        // Without it, each return to the live picture would ask for another sock.
        if (previewer.PreviewMerchandise() == live && !std::exchange(hasAsked, true))
            ask("sock");
    });
    ask("apple");
    game.Frames(6);
    EXPECT_EQ(taken.back(), "0_sock") << "asked for just as the live picture came back";
    EXPECT_EQ(previewer.PreviewMerchandise(), live);

    const Ref<Texture> picture = first->PreviewImage();
    ASSERT_TRUE(picture);
    // The photo owns its picture: disabling it destroys the texture, which empties the Ref. The
    // assertion before makes sure there was one to lose.
    first->Enabled(false);
    EXPECT_FALSE(picture);
}

TEST(MerchandisePreviewer, EachThingStaysWholeAsItTurns)
{
    HouseGame game("- {template: shop/previewer}");
    MerchandisePreviewer& previewer = *MerchandisePreviewer::Instance();
    Transform& stage = *game.Find("Turns by itself")->transform;
    std::vector<Ref<Merchandise>> all;
    for (const char* shop : {"shop/shops/props", "stories/seaside/pack/props"})
        std::ranges::copy(
            PropGame::Load<MerchandiseShopAsset>(shop)->Merchandises(), std::back_inserter(all));
    for (Merchandise* goods : all) {
        previewer.PreviewMerchandise(goods);
        float reach = 0;
        // Twelve angles, 330 down to 0 in steps of 30, so the stage is left unturned for the next
        // goods.
        for (int angle = 330; angle >= 0; angle -= 30) {
            stage.LocalEulers({0, static_cast<float>(angle), 0});
            for (const MeshRenderer* part : stage.GetAllBelow<MeshRenderer>())
                for (const Vec3 vertex : part->Mesh()->Vertices()) {
                    const Vec3 seen =
                        previewer.previewCamera->WorldToViewport(part->transform->PointToWorld(vertex));
                    // The middle of the viewport is 0.5, so reach is the largest distance from it
                    // over all vertices and angles. Below 0.45 means everything lies between 0.05
                    // and 0.95 on both axes.
                    reach = std::max({reach, std::abs(seen.x - 0.5f), std::abs(seen.y - 0.5f)});
                }
        }
        EXPECT_LT(reach, 0.45f) << goods->Name() << " lies below the frame of what is selected";
    }
}

TEST(EquipSlot, ScenesShowAndCountWhatIsOwnedAndWorn)
{
    HouseGame game(R"(
- {name: Head top, components: [TemplateSpawner, EquipSlotTemplateSpawner: {equipSlot: player/clothes/skin/hat}]}
- {name: Hatted, id: hatted}
- {name: Owner, id: owner}
- name: Wears
  components:
  - SwitchConditionEquipedAmount: {equipSlots: player/clothes/skin/hat, compareMethod: Equal, compareValue: 1}
  - Switch: {onWhenMetCondition: {sceneObjects: [$hatted]}}
- name: Owns
  components:
  - SwitchConditionMerchandiseAmount: {merchandise: Global Merchandises/colander, compareMethod: Equal, compareValue: 1}
  - Switch: {onWhenMetCondition: {sceneObjects: [$owner]}}
)");
    Merchandise& hat = *PropGame::Load<Merchandise>("Global Merchandises/colander");
    // The hat borrows the mug's template, which gives the spawner on the head something to put up.
    hat.template_ = PropGame::MerchandiseOf("mug")->template_;
    // Two frames let the switches and the spawner catch up. The values are: one is owned, one is
    // worn, and how many things sit on the head.
    const auto seen = [&] {
        game.Frames(2);
        return std::tuple(
            game.Find("Owner")->Active(), game.Find("Hatted")->Active(), game.Find("Head top")->ChildCount());
    };
    hat.Amount(1);
    EXPECT_EQ(seen(), std::tuple(true, false, 0));
    hat.ToggleEquipedState();
    EXPECT_EQ(seen(), std::tuple(true, true, 1));
    // Taking the hat off removes the spawned thing but leaves the ownership as it was.
    hat.ToggleEquipedState();
    EXPECT_EQ(seen(), std::tuple(true, false, 0));
}

TEST(MerchandisePreviewer, ASpunThingTurnsBackWhenLeftAloneAndAtOnceForTheNext)
{
    HouseGame game(R"(
- {template: shop/previewer, id: studio, components: [MerchandisePreviewerAgent]}
- name: Turntable
  id: table
  components:
  - Animator
  - MerchandisePreviewerStageManual
  - MerchandisePreviewerStagesController: {previewer: $studio/MerchandisePreviewer, stageManual: $table/MerchandisePreviewerStageManual}
)");
    SceneObject* table = game.Find("Turntable");
    const auto spin = [&] {
        Send(table, "HorizontalRotateStrength", 1.0f);
        game.Seconds(1);
        Send(table, "HorizontalRotateStrength", 0.0f);
    };
    // Measured as a signed difference from 0, so that a hair below zero does not read as nearly
    // 360.
    const auto angle = [&] { return DeltaAngle(0, table->transform->Eulers().y); };
    spin();
    game.Seconds(4);
    // A second at full strength turns it by 60 degrees, and four idle seconds later it still
    // stands there; by 7.5 seconds it has turned back.
    EXPECT_NEAR(angle(), 60, 2);
    game.Seconds(3.5f);
    EXPECT_NEAR(angle(), 0, 0.1f);
    spin();
    // No frame passes between this and the check, so the next goods must reset the angle at once.
    Send(game.Find("Previewer"), "SetPreviewMerchandise", PropGame::MerchandiseOf("duck"));
    EXPECT_NEAR(angle(), 0, 0.1f);
}

TEST(PropRelationToStory, NamesTheCardsThatAPropIsGoodFor)
{
    using enum PropRelationToStory::RelationType;
    HouseGame game;
    // RelatedDesigns is given no story, so the current one has to be set before asking.
    TempGameData::CurrentStory(PropGame::Load<Story>("stories/aunt/story"));
    const auto cards = [](const char* prop, PropRelationToStory::RelationType relation) {
        Names names;
        for (const auto& design :
            PropRelationToStory::RelatedDesigns(PropGame::MerchandiseOf(prop), relation))
            names.push_back(design->Name());
        return names;
    };
    EXPECT_EQ(cards("mug", CanBeUsedInMission), Names{"tea"});
    EXPECT_EQ(cards("ramp", CanBeUsedInMission), Names{});
    EXPECT_EQ(cards("mug", MakeMissionPlayable), Names{}) << "every card can be played in any house";
}

TEST(MerchandisePreviewer, TheStageAndItsLabelFollowWhatIsShown)
{
    HouseGame game(R"(
- {template: shop/previewer, id: studio}
- name: Stage
  active: false
  components:
  - Animator
  - MerchandisePreviewerStageAuto: {previewer: $studio/MerchandisePreviewer, defaultMode: 1, modeSettings: [{mode: 2, hashtags: [hashtags/light]}]}
- {name: Bell, id: bell, active: false}
- {name: Listener, components: [MerchandisePreviewerInfoSync: {onPreviewEntityChanged: [{target: $bell, call: Active, value: true}]}]}
- {name: Price card, id: label, components: [UiText, MerchandiseSlotDisplayer: {titleText: $label/UiText}]}
)");
    Animator& stage = *game.Get<Animator>("Stage");
    // The stage reports its mode through this parameter, so the controller is in place before the
    // object is activated.
    stage.Controller(Create<AnimationController>("stage",
        [](AnimationController& controller) { controller.parameters.emplace_back().name = "Mode"; }));
    stage.object->Active(true);
    // Lamp matches the hashtag and gives mode 2. Duck comes second, to show that the mode falls
    // back to the default of 1.
    for (const auto& [name, mode] : {std::pair("lamp", 2), {"duck", 1}}) {
        // Silenced in each round, so that finding it active proves the event came for these goods.
        game.Find("Bell")->Active(false);
        MerchandisePreviewer::Instance()->PreviewMerchandise(PropGame::MerchandiseOf(name));
        Send(game.Find("Price card"), "Merchandise", PropGame::MerchandiseOf(name));
        EXPECT_EQ(stage.Float("Mode"), mode);
        EXPECT_TRUE(game.Find("Bell")->Active());
        EXPECT_EQ(game.Get<UiText>("Price card")->Text(), name);
    }
}
