// What each hashtag makes a prop do.
#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/graphics/UiImage.h"
#include "framework/wiring/Bodies.h"
#include "framework/wiring/Materials.h"
#include "game/camera/sight/Scenery.h"
#include "game/entities/GameEntityDynamicHashtagsSaveData.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/GameEntityPropPlacerInteractions.h"
#include "game/entities/GameEntityScaler.h"
#include "game/entities/looks/ToyMaterialFactory.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/hashtags/holding/AttacherHashtagFunc.h"
#include "game/hashtags/life/LifeHashtagFunc.h"
#include "game/hashtags/looks/LightHashtagFunc.h"
#include "game/hashtags/looks/MaterialHashtagFunc.h"
#include "game/hashtags/looks/MaterialHashtagFx.h"
#include "game/hashtags/looks/PartHashtag.h"
#include "game/hashtags/looks/PartHashtagPart.h"
#include "game/hashtags/looks/ResizeHashtagFunc.h"
#include "game/hashtags/popups/PopupHashtagFunc.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/props/EmFx.h"
#include "tests/game/hashtags/HashtagGame.h"

namespace game {
namespace {

// Runs real props through short scenes and checks what can be seen or heard afterwards. A typical
// test builds a HashtagGame, puts props down, gives or takes hashtags, lets time pass with Frames
// or Seconds, and then measures bounds, colours, lights, sounds or life. Time has to pass before
// many of the checks, because hashtag functions come to life and move things over the following
// frames. Pick raises the pick event directly, with no pointer behind it. References to lights,
// buttons and glue are often kept across changes of hashtags, so those tests also rely on the
// component being kept and not made anew.
void Pick(GameEntity* prop) { prop->PlayerInteractions().Picked.Raise(prop, nullptr); }
// An enabled light that has been dimmed to nothing counts as dark, since a button may fade a light
// and not switch it off. The prop must have a light by now, as the result of the search is used
// unchecked.
bool Shines(GameEntity* prop)
{
    return prop->GetBelow<Light>()->Enabled() && prop->GetBelow<Light>()->Intensity() > 0;
}
// Looks at all the sources of a prop because it can carry several, and is false for a prop that
// has none.
bool Sounds(GameEntity* prop)
{
    return std::ranges::any_of(
        prop->GetAllBelow<AudioSource>(), [](AudioSource* source) { return source->IsPlaying(); });
}
// Reads the shared material, which is the one that paints and effects change. The part must exist,
// as the index isn't checked here.
Color ColourOf(GameEntity* prop, int part = 0)
{
    return prop->RenderPartsInfo()->Parts()[part]->SharedMaterial()->Color();
}

TEST(ButtonHashtag, StepsUpAndDownAndWaitsOnlyForThePlayer)
{
    // Three buttons make a button with the steps 0 to 3 that starts at the top. The direction
    // turns at both ends, hence 3 2 1 0 1 2 3 2.
    HashtagGame game;
    GameEntity* block = game.With("block_red", {}, {"button", "button", "button"});
    game.Frames();
    ButtonHashtagFunc& button = *block->TryGetHashtagFunction<ButtonHashtagFunc>();
    std::string steps;
    // The step is written down before the switch, so the eighth switch isn't in the text: it takes
    // the button from 2 to 1 on its way down.
    for (int i = 0; i < 8; ++i, button.SwitchButtonState())
        steps += ToText(button.CurrentButtonStep());
    EXPECT_EQ(steps, "32101232");

    // A pick this soon after the last switch is ignored, although the direct switches above
    // followed each other without any pause. After 3.1 seconds the same pick counts and takes the
    // button from 1 to 0.
    Pick(block);
    EXPECT_EQ(button.CurrentButtonStep(), 1);
    game.Seconds(3.1f);
    Pick(block);
    EXPECT_EQ(button.CurrentButtonStep(), 0);

    // With two of the three buttons gone the highest step left is 1. The copy then gets three more
    // buttons, and a button that started afresh would stand at 3, so a 1 shows that the step came
    // along with the copy.
    button.TurnOn();
    game.Take(block, "button");
    game.Take(block, "button");
    GameEntity* copy = block->Clone();
    game.Give(copy, {"button", "button", "button"});
    game.Frames();
    EXPECT_EQ(copy->TryGetHashtagFunction<ButtonHashtagFunc>()->CurrentButtonStep(), 1)
        << "the step that was cut down is saved";
}

TEST(RemoteControlHashtag, ObeysTheNearestButtonThatHasNothingElseToDo)
{
    // The blue block is the nearest button to both apples, 0.6 m from the first and about 1.2 m
    // from the second, but it has a ring to sound and is passed over. The duck comes next, at 1.5
    // m and 1.8 m, and the red block is farther from both.
    HashtagGame game;
    GameEntity* obedient = game.With("apple", {}, {"light", "remote"});
    GameEntity* contrary = game.With("apple", {0, 0, 1}, {"light", "contrary"});
    GameEntity* radio = game.With("block_blue", {0.6f, 0, 0}, {"button", "ring"});
    GameEntity* near = game.With("duck", {-1.5f, 0, 0}, {"button"});
    game.With("block_red", {3, 0, 0}, {"button"});
    game.Seconds(1.5f);
    EXPECT_TRUE(Shines(obedient));
    EXPECT_FALSE(Shines(contrary));

    // The other two buttons are left alone, so an apple that listened to one of them would not
    // change here.
    near->TryGetHashtagFunction<ButtonHashtagFunc>()->TurnOff();
    game.Seconds(1);
    EXPECT_FALSE(Shines(obedient));
    EXPECT_TRUE(Shines(contrary));
    // The glow on the material has to go out along with the light itself.
    EXPECT_EQ(GetEmissionColor(obedient->RenderPartsInfo()->Parts()[0]->SharedMaterial()), Color::Black);

    // The ring has gone on while the duck was off, as it follows the button on its own prop.
    // Without its remote the apple no longer heeds the duck, which is still off, and shines again.
    EXPECT_TRUE(Sounds(radio));
    radio->TryGetHashtagFunction<ButtonHashtagFunc>()->TurnOff();
    game.Take(obedient, "remote");
    game.Seconds(1);
    EXPECT_FALSE(Sounds(radio));
    EXPECT_TRUE(Shines(obedient));
}

TEST(LightHashtag, ShinesInThePaintsColourAndFartherWithMore)
{
    HashtagGame game;
    GameEntity *mug = game.With("mug", {}, {"light"}), *ball = game.With("ball", {5, 0, 0}, {"light"});
    game.Frames(2);
    // This reference is used until the end, so the second light hashtag has to strengthen this
    // light and not replace it.
    const Light& light = *mug->GetBelow<Light>();
    const float range = light.Range();
    EXPECT_GT(light.Color().r, light.Color().b);
    // A white light would have as much blue as red, so the margin asks for a real tint.
    const Color stripes = ball->GetBelow<Light>()->Color();
    EXPECT_GT(stripes.r, stripes.b + 0.1f) << "they are painted on its mesh";
    // The mug now has two lights, which double the range, and a paint that turns the colour from
    // reddish to bluish.
    game.Give(mug, {"light", "blue"});
    // The body is moved and not the light, which has to follow to the middle of the mug within a
    // few frames.
    game.Body(mug)->Position({2, 0.23f, 1});
    game.Frames(4);
    EXPECT_FLOAT_EQ(light.Range(), 2 * range);
    EXPECT_LT(light.Color().r, light.Color().b);
    EXPECT_LT(Distance(light.transform->Position(), game.Middle(mug)), 0.1f);
}

TEST(Television, ShowsItsFilmWhileItIsOn)
{
    // No hashtag is given here: the television brings its own button, and that is what is turned
    // off below.
    HashtagGame game;
    GameEntity* television = game.Prop("television");
    // The picture is looked up anew each time, since it may come and go with the film. A missing
    // picture and a picture without a texture both count as no film.
    const auto showsFilm = [&] {
        game.Seconds(1);
        const RawImage* picture = television->GetBelow<RawImage>();
        return picture && picture->Texture();
    };
    EXPECT_TRUE(showsFilm());
    television->TryGetHashtagFunction<ButtonHashtagFunc>()->TurnOff();
    EXPECT_FALSE(showsFilm());
}

TEST(LightHashtag, StaysOffWhenAPaintIsSlidToAnotherPartAndBack)
{
    HashtagGame game;
    GameEntity* lamp = game.With("lamp", {}, {"light", "button"});
    // Adds up the green of the glow over all the parts, so it doesn't matter which of them the
    // paint is on at the moment.
    const auto glow = [&] {
        game.Seconds(1); // Its button dims it little by little.
        float sum = 0;
        for (const auto& part : lamp->RenderPartsInfo()->Parts())
            sum += GetEmissionColor(part->SharedMaterial()).g;
        return sum;
    };
    // The test keeps hold of the data that it hands over with the paint. Later it writes another
    // part into the same data and asks for an update, which is how a paint is slid without being
    // taken off.
    const auto choice = std::make_shared<SaveData>();
    MaterialHashtag::SaveOverridePartIndex(0, choice.get());
    lamp->HashtagContainer()->AddHashtag(game.Tag("blue"), choice);
    const float on = glow();
    lamp->TryGetHashtagFunction<ButtonHashtagFunc>()->TurnOff();
    const float off = glow();
    EXPECT_LT(off, on);
    // The paint ends on the part where it began, so the glow can be compared exactly with what it
    // was before. A repaint that brought back the full glow would show as a larger sum.
    for (const int part : {1, 0}) {
        MaterialHashtag::SaveOverridePartIndex(part, choice.get());
        lamp->TryGetHashtagFunction<MaterialHashtagFunc>()->UpdateMaterials();
        game.Frames(2);
    }
    EXPECT_EQ(glow(), off);
}

TEST(FixedHashtag, HoldsInTheAirButNotWhatWasBroughtBackIntoTheRoom)
{
    HashtagGame game;
    GameEntity* block = game.With("block_red", {0, 2, 0}, {"fixed", "eyes"});
    game.Seconds(1);
    // Taken and given back with no frame in between, the hashtag must not let the block drop. Its
    // middle is about 0.23 above its bottom, so at rest in the air it is near 2.23, just above the
    // limit of 2.2.
    game.Take(block, "fixed");
    game.Give(block, {"fixed"});
    game.Seconds(1);
    EXPECT_GT(game.Middle(block).y, 2.2f);

    // Being brought back from out of bounds suspends the hold although the hashtag is still there,
    // so the block falls and its body is free. The next pick makes the hold count again.
    block->OnTeleported(TeleportReason::OutOfBounds);
    game.Seconds(2);
    EXPECT_LT(game.Middle(block).y, 0.3f);
    EXPECT_FALSE(game.Body(block)->Kinematic());
    Pick(block);
    EXPECT_TRUE(game.Body(block)->Kinematic());
}

TEST(ResizeHashtag, WhatGrowsInTheWardrobeComesOutOfTheFloor)
{
    HashtagGame game;
    // The wardrobe stands in a corner of the room with the teddy inside it, so there is little
    // space to grow into. Something that grows there can be pushed through the floor, and the last
    // line allows 3 cm of that.
    game.Prop("wardrobe", {3.1f, 0, 2.5f})->transform->Rotation(Quat::Euler(0, 180, 0));
    GameEntity* teddy = game.Prop("teddy", {3.4f, 0.15f, 2.55f});
    game.Seconds(2);
    game.Give(teddy, {"bigger", "bigger", "bigger", "bigger", "bigger"});
    game.Seconds(4);
    EXPECT_GT(teddy->GetBoundsSafely().Min().y, -0.03f);
}

TEST(FixedHashtag, FurnitureComesDownUnlessItHungThereOrTheStickerHoldsIt)
{
    HashtagGame game;
    const auto bottom = [](GameEntity* prop) { return prop->GetBoundsSafely().Min().y; };
    // Nobody places this armchair by hand, so it may hang where it was put. The second is placed
    // as if by the player and is held by its hashtag. The third stands on the table and loses its
    // support.
    GameEntity* hung = game.Prop("armchair", {-2.5f, 2, 0});
    GameEntity* stuck = game.With("armchair", {2.5f, 2, 0}, {"fixed"});
    const Ref<GameEntity> table = game.Prop("table", {0, 0, 0});
    GameEntity* standing = game.Prop("armchair", {0, 0.94f, 0});
    // The wardrobe reaches 5 cm into the top of the armchair, so the armchair is touched from
    // above even when nothing is below it. That contact must not pass for support.
    game.Prop("wardrobe", {0, standing->GetBoundsSafely().Max().y - 0.05f, 0}); // It hangs there.
    game.Seconds(1);
    stuck->PropPlacerInteractions().OnPlaced(false);
    Destroy(table->object);
    game.Seconds(3);
    EXPECT_NEAR(bottom(hung), 2, 0.01f);
    EXPECT_NEAR(bottom(stuck), 2, 0.01f);
    EXPECT_NEAR(bottom(standing), 0, 0.02f);
    // Furniture that has come down is kinematic again, so it can't be pushed about afterwards.
    EXPECT_TRUE(game.Body(standing)->Kinematic());

    // The same armchair that was allowed to hang is now placed by hand and comes down, first onto
    // the crate. Its bottom stays above 0.1 until the crate goes, and then it has to come down a
    // second time.
    const Ref<GameEntity> toy = game.Prop("crate", {-2.5f, 0, 0});
    hung->PropPlacerInteractions().OnPlaced(false);
    game.Seconds(3);
    EXPECT_GT(bottom(hung), 0.1f);
    Destroy(toy->object);
    game.Seconds(3);
    EXPECT_NEAR(bottom(hung), 0, 0.02f) << "also when a toy that it came to lie on has gone";
    EXPECT_TRUE(game.Body(hung)->Kinematic());
}

TEST(FixedHashtag, FurnitureThatCameToLieWithOneEndOnAToyComesDownWhenThatIsTaken)
{
    HashtagGame game;
    // The crate is 1 m to the side of the middle of the sofa, so the sofa lands with one end on it
    // and the other on the floor.
    const Ref<GameEntity> toy = game.Prop("crate", {1, 0, 0});
    GameEntity* sofa = game.Prop("sofa", {0, 0.8f, 0});
    // The angle is in degrees, as no angle in radians could exceed the 5 that is asked for below.
    const auto tilt = [&] { return Angle(sofa->transform->Up(), Vec3::Up); };
    sofa->PropPlacerInteractions().OnPlaced(false);
    game.Seconds(4);
    EXPECT_GT(tilt(), 5);
    // The sofa still touches the floor at its other end. That contact alone must not be enough to
    // keep it tilted.
    Destroy(toy->object);
    game.Seconds(3);
    EXPECT_LT(tilt(), 1);
    EXPECT_TRUE(game.Body(sofa)->Kinematic());
}

TEST(FixedHashtag, FurnitureIsNotFixedWhileItIsPressedIntoTheFloor)
{
    HashtagGame game;
    // The table starts 14 cm deep in the floor with a wardrobe on top of it. If it were fixed in
    // that position it would stay at -0.14 once the wardrobe has gone, far outside the tolerance
    // of 2 cm.
    GameEntity* table = game.Prop("table", {0, -0.14f, 0});
    const Ref<GameEntity> above = game.Prop("wardrobe", {0, table->GetBoundsSafely().Max().y, 0});
    game.Seconds(3);
    Destroy(above->object);
    game.Seconds(3);
    EXPECT_NEAR(table->GetBoundsSafely().Min().y, 0, 0.02f);
    EXPECT_TRUE(game.Body(table)->Kinematic());
}

TEST(CeilingHashtag, FadesUnderASteepCameraAndStaysSolid)
{
    // The bare room has no camera of its own, so one is added for the hashtag to look at.
    HashtagGame game("- {name: Camera, tag: Main Camera, components: [Camera]}\n");
    GameEntity* block = game.With("block_red", {0, 3, 0}, {"fixed", "ceiling"});
    const Renderer& look = *block->GetBelow<Renderer>();
    // Turns the camera down by so many degrees and names what can be seen of the block. A
    // switched-off renderer is told apart from a change of shader, which gives three results:
    // solid at 10, another shader at 35 and hidden at 60.
    const auto lookDown = [&](float pitch) {
        Camera::Main()->transform->Eulers({pitch, 0, 0});
        game.Frames(3);
        return look.Enabled() ? look.SharedMaterial()->Shader()->Name() : "hidden";
    };
    const std::string solid = lookDown(10);
    EXPECT_NE(lookDown(35), solid);
    EXPECT_EQ(lookDown(60), "hidden");
    // The block is hidden at this point, but things must still be able to lie on it or bump into
    // it.
    EXPECT_TRUE(block->GetBelow<Collider>()->Enabled());
    EXPECT_EQ(lookDown(10), solid);
}

TEST(WallHangHashtag, ClingsToAWallAndFallsWhereThereIsNone)
{
    HashtagGame game;
    // The inner face of the back wall is at z = 3 and half a block is 0.23, so a block that clings
    // to the wall has its middle at 2.77. It starts at 2.7 and has to be drawn those 7 cm. The
    // other block has no wall in reach and falls.
    GameEntity* onWall = game.With("block_red", {0, 2, 2.7f}, {"wallhang"});
    GameEntity* inAir = game.With("block_red", {0, 2, 0}, {"wallhang"});
    game.Seconds(5);
    EXPECT_NEAR(game.Middle(onWall).y, 2.23f, 0.15f);
    EXPECT_NEAR(game.Middle(onWall).z, 2.77f, 0.03f);
    EXPECT_LT(game.Middle(inAir).y, 0.3f);
}

TEST(AttacherHashtag, TakesTheNearestNeighboursAlong)
{
    HashtagGame game;
    GameEntity* crate = game.Prop("crate");
    GameEntity *near = game.Prop("apple", {0.55f, 0, 0}), *next = game.Prop("block_red", {-0.8f, 0, 0});
    GameEntity* far = game.Prop("duck", {0, 0, 2});
    // One glue holds one neighbour, and the apple at 0.55 m is nearer than the block at 0.8 m.
    game.Give(crate, {"glue"});
    game.Seconds(1);
    AttacherHashtagFunc& glue = *crate->TryGetHashtagFunction<AttacherHashtagFunc>();
    EXPECT_TRUE(glue.HasAttached(near) && !glue.HasAttached(next));
    // There are now three glues but two neighbours within reach, so one of them finds nothing to
    // hold. Letting go of everything makes it choose afresh, and the log, which must be listening
    // before time passes, shows how it chose.
    game.Give(crate, {"glue", "glue"});
    glue.DetachAll();
    glue.logInfo = true;
    const LogRecorder log;
    game.Seconds(1);
    for (const char* line :
        {"Found null AttachedRigidbody in attacher ", "Try to setup 3 attachers with 2 entities nearby.",
            "[1] attacher target = red block", "duck is too far by bounds distance check."})
        EXPECT_TRUE(log.Contains(line)) << line;
    EXPECT_TRUE(glue.HasAttached(near) && glue.HasAttached(next) && !glue.HasAttached(far));

    // The crate is moved by up to 2.4 m in small steps of 2 cm. MovePosition takes glued things
    // along, whereas a teleport lets go of them.
    game.Body(crate)->Kinematic(true);
    for (int i = 0; i < 120; ++i, game.Frames())
        game.Body(crate)->MovePosition(game.Body(crate)->Position() + Vec3::Up * 0.02f);
    EXPECT_GT(game.Middle(near).y, 1.2f);
    // Without any glue left the apple has to drop from where it was carried.
    crate->HashtagContainer()->SetSelfTagAmount(game.Tag("glue"), 0);
    game.Seconds(2);
    EXPECT_LT(game.Middle(near).y, 0.3f);
}

TEST(AttacherHashtag, WhatStandsOnATableStaysOnIt)
{
    HashtagGame game;
    GameEntity* table = game.Prop("table");
    GameEntity* mug = game.Prop("mug", {0.3f, table->GetBoundsSafely().Max().y, 0});
    game.Seconds(1);
    // The place is measured after the mug has settled and before it gets the glue, so any tug by
    // the glue shows as a shift of more than 1 cm.
    const Vec3 place = game.Middle(mug);
    game.Give(mug, {"glue"});
    game.Seconds(2);
    EXPECT_TRUE(mug->TryGetHashtagFunction<AttacherHashtagFunc>()->HasAttached(table));
    EXPECT_LT(Distance(game.Middle(mug), place), 0.01f);
}

TEST(AttacherHashtag, LetsGoOfWhatIsPutElsewhere)
{
    HashtagGame game;
    GameEntity *crate = game.With("crate", {}, {"glue"}), *apple = game.Prop("apple", {0.55f, 0, 0});
    game.Seconds(1);
    const Vec3 home = game.Middle(crate), beside = game.Middle(apple), away = Vec3::Left * 3;
    // Puts the crate elsewhere at once, with no movement in between.
    const auto moveCrate = [&](Vec3 way) {
        TeleportPositionAndRotation(game.Body(crate), crate->transform->Position() + way, {});
    };
    // Follows both bodies for 60 frames and keeps the highest speed seen. A bond that outlived the
    // jump would pull them together again, and that shows as speed even if both should end up in
    // the right places.
    const auto expectApart = [&](const char* how) {
        float fastest = 0;
        for (int i = 0; i < 60; ++i, game.Frames())
            fastest = std::max(
                {fastest, game.Body(crate)->Velocity().Length(), game.Body(apple)->Velocity().Length()});
        EXPECT_LT(fastest, 0.5f) << how;
        EXPECT_LT(Distance(game.Middle(crate), home + away), 0.05f) << how;
        EXPECT_LT(Distance(game.Middle(apple), beside), 0.15f) << how;
    };
    AttacherHashtagFunc& glue = *crate->TryGetHashtagFunction<AttacherHashtagFunc>();
    ASSERT_TRUE(glue.HasAttached(apple));
    moveCrate(away);
    expectApart("moved");

    // The crate comes back and has to take hold of the apple again, otherwise the second round
    // would have no bond to test. This time it is moved while inactive, as when the player carries
    // it off and puts it down.
    moveCrate(-away);
    game.Seconds(1);
    ASSERT_TRUE(glue.HasAttached(apple));
    crate->object->Active(false);
    moveCrate(away);
    crate->object->Active(true);
    expectApart("picked up and put down");
}

TEST(MagnetHashtag, DrawsAndRepelsLooseThingsOnlyWhileACardIsPlayed)
{
    HashtagGame game;
    // The director begins in a card, so the phase is changed before the magnets exist. Otherwise
    // they could move the blocks before the first check.
    game.Phase(GameDirectorStateType::Deco);
    // Both magnets are fixed, so the pull shows in the blocks alone and not in the crates.
    game.With("crate", {-2, 0, 0}, {"fixed", "attract"});
    game.With("crate", {2, 0, 0}, {"fixed", "repel"});
    GameEntity *drawn = game.Prop("block_red", {-2, 0, 1.2f}), *pushed = game.Prop("block_red", {2, 0, 0.8f});
    // At 2.4 m this block is out of reach and must stay where it is even while a card is played.
    GameEntity* beyond = game.Prop("block_red", {-2, 0, -2.4f});
    game.Seconds(1);
    EXPECT_NEAR(game.Middle(drawn).z, 1.2f, 0.01f);
    game.Phase(GameDirectorStateType::DoMission);
    game.Seconds(3);
    EXPECT_LT(game.Middle(drawn).z, 0.75f);
    EXPECT_GT(game.Middle(pushed).z, 1.3f);
    EXPECT_NEAR(game.Middle(beyond).z, -2.4f, 0.01f);
}

TEST(MaterialHashtag, PaintsThePartThatWasChosenAndKeepsEarlierPatterns)
{
    HashtagGame game;
    GameEntity* block = game.With("block_red", {}, {"eyes", "stripes"});
    game.Frames();
    const Color own = ColourOf(block), blue = game.Tag("blue")->As<MaterialHashtag>()->Material()->Color();
    // The data is still empty at first, and the paint then goes to part 0. The stripes that were
    // there before stay under the new colour.
    const auto choice = std::make_shared<SaveData>();
    block->HashtagContainer()->AddHashtag(game.Tag("blue"), choice);
    EXPECT_EQ(ColourOf(block), blue);
    EXPECT_EQ(block->RenderPartsInfo()->Parts()[0]->SharedMaterial()->MainTexture()->Name(), "stripes");

    // A negative index counts from the end. With four parts, last is 3 and the loop tries -1 and
    // 3, which both mean the last part, and then 4 and -5, which lie just outside on either side
    // and paint nothing.
    const int last = int(block->RenderPartsInfo()->Parts().size()) - 1;
    for (const auto& [index, isPainted] :
        {std::pair{-1, true}, {last, true}, {last + 1, false}, {-last - 2, false}})
    {
        // Part 0 must be back in its own colour each time, so moving a paint has to undo it where
        // it was. This needs a block of at least two parts, or the first and the last would be the
        // same.
        MaterialHashtag::SaveOverridePartIndex(index, choice.get());
        block->TryGetHashtagFunction<MaterialHashtagFunc>()->UpdateMaterials();
        EXPECT_EQ(ColourOf(block, last) == blue, isPainted) << index;
        EXPECT_EQ(ColourOf(block), own);
    }
}

TEST(MaterialHashtag, PaintCoversAllThatBelongsTogetherAndTheColoursOfTheMesh)
{
    HashtagGame game;
    const Color red = game.Tag("red")->As<MaterialHashtag>()->Material()->Color();
    // The number is how many parts have to turn red at once. It is compared exactly, so a part
    // missed and a part painted too many both fail.
    for (const auto& [name, painted] : {std::pair("wardrobe", 5), {"stool", 2}, {"teddy", 1}, {"ball", 1}}) {
        GameEntity* prop = game.With(name, {}, {"red"});
        game.Frames();
        const auto& parts = prop->RenderPartsInfo()->Parts();
        // The colour alone isn't enough: colours stored in the mesh would still show through
        // unless bleaching is on as well.
        EXPECT_EQ(std::ranges::count_if(parts,
                      [&](const auto& part) {
                          return part->SharedMaterial()->Color() == red &&
                              BleachColorShaderUtilities::IsBleachColorEnabled(part->SharedMaterial());
                      }),
            painted)
            << name;
        Destroy(prop->object);
    }
}

TEST(MaterialHashtagFx, LeavesOnePropWhenItIsPlayedOnAnother)
{
    // The effect brings its own material and fades out in 0.3 seconds.
    HashtagGame game("- {name: Flash, components: [MaterialHashtagFx: {fxMaterial: common/toys/matte, "
                     "colorMultiplierFadeOutTime: 0.3}]}\n");
    GameEntity *first = game.Prop("block_red"), *second = game.Prop("block_red", {1, 0, 0});
    const Color own = ColourOf(first);
    MaterialHashtagFx& flash = *game.Get<MaterialHashtagFx>("Flash");
    flash.SetSingleColorGradient(Color::Green);
    flash.PlayFxTo(first);
    game.Frames(5);
    EXPECT_EQ(ColourOf(first), Color::Green);
    // The second target is given as a scene object and the first as an entity, so both ways of
    // calling are used. The first block must get its colour back although its own effect was cut
    // short.
    flash.PlayFxTo(second->object);
    // This moment lies within the fade, with the green about half gone. Another 0.3 seconds is as
    // long as the whole fade, so the effect must be over by then.
    game.Seconds(1.15f);
    EXPECT_EQ(ColourOf(first), own);
    EXPECT_NEAR(ColourOf(second).g, 0.5f, 0.15f);
    game.Seconds(0.3f);
    EXPECT_EQ(ColourOf(second), own);
    EXPECT_FALSE(flash.IsPlaying());
}

TEST(PartHashtag, SitsOnTheFrontAndOnlyWhatCameLaterGrowsAnew)
{
    HashtagGame game;
    GameEntity* block = game.Prop("block_red");
    // Turned by 90 degrees, the block has its front towards +x. The pieces therefore have to lie
    // half a block, 0.23, from its middle along x.
    block->transform->Eulers({0, 90, 0});
    game.Give(block, {"eyes", "bow", "moustache"});
    game.Seconds(1);
    const std::vector<PartHashtagPiece*> pieces = block->GetAllBelow<PartHashtagPiece>();
    ASSERT_EQ(pieces.size(), 4u);
    for (const PartHashtagPiece* piece : pieces) {
        EXPECT_NEAR(piece->transform->Position().x, game.Middle(block).x + 0.23f, 0.02f);
        // Pieces grow with the prop they sit on: a size radius of 0.3535 gives them a scale of 1.
        EXPECT_NEAR(piece->transform->WorldScale().x, block->GetSizeRadius() / 0.3535f, 0.02f);
    }
    // The first piece belongs to the eyes and the last to the moustache. Taking the bow between
    // them leaves the eyes untouched but rebuilds the moustache, so the reference to the old
    // moustache is empty while three pieces can still be found.
    const Ref<PartHashtagPiece> eye = pieces[0], moustache = pieces[3];
    game.Take(block, "bow");
    game.Seconds(1);
    EXPECT_TRUE(eye && !moustache);
    EXPECT_EQ(block->GetAllBelow<PartHashtagPiece>().size(), 3u);
}

TEST(PartHashtag, LegsGrowOutOfWhatIsDrawn)
{
    HashtagGame game;
    // The second teddy stays without legs and stands in for the body of the first. On the walker
    // itself a ray might hit the legs that are being tested.
    GameEntity *walker = game.Prop("teddy", {1, 0, 0}), *bare = game.Prop("teddy", {-1, 0, 0});
    game.Give(walker, {"legs"});
    game.Frames(2);
    const std::vector<PartHashtagPiece*> legs = walker->GetAllBelow<PartHashtagPiece>();
    ASSERT_EQ(legs.size(), 4u);
    for (const PartHashtagPiece* leg : legs) {
        // The top of a leg is shifted over to the bare teddy, and a ray runs from 15 cm down the
        // leg up to it. It must cross the drawn surface on the way, which means that the leg
        // begins inside the body and no gap can be seen.
        const Vec3 aside = bare->transform->Position() - walker->transform->Position(),
                   top = leg->transform->Position() + aside, down = -leg->transform->Up();
        EXPECT_TRUE(Scenery::SurfaceOf(*bare, top + down * 0.15f, top)) << ToText(top);
    }
}

TEST(PartHashtag, LegsDontEndInTheFloorThatATeddyLiesOn)
{
    HashtagGame game;
    // These turns lay the teddy on its side, on its front and on its back. It gets its legs once
    // it has come to rest, because their direction has to suit how it lies.
    for (const Vec3 fallen : {Vec3{0, 0, 90}, {90, 0, 0}, {-90, 0, 0}}) {
        SCOPED_TRACE(ToText(fallen));
        GameEntity* teddy = game.Prop("teddy", {0, 0.3f, 0});
        teddy->transform->Rotation(Quat::Euler(fallen));
        game.Seconds(1);
        game.Give(teddy, {"legs"});
        game.Frames(2);
        // The point 0.22 below the origin of a leg is its foot, which has to end at least 1 cm
        // above the floor.
        for (const PartHashtagPiece* leg : teddy->GetAllBelow<PartHashtagPiece>())
            EXPECT_GT(leg->transform->PointToWorld({0, -0.22f, 0}).y, 0.01f);
        // Removed at once and not at the end of the frame, so that the next teddy doesn't fall
        // onto this one.
        DestroyNow(teddy->object);
    }
}

TEST(PartHashtag, OfSolidPiecesCanBeTakenOff)
{
    HashtagGame game;
    // The template is changed before the block gets its legs, as the pieces are made from it.
    game.Tag("legs")
        ->As<PartHashtag>()
        ->partTemplate->GetBelow<PartHashtagPiece>(true)
        ->object->Add<BoxCollider>();
    GameEntity* block = game.With("block_red", {}, {"legs", "swattable", "fixed"});
    game.Seconds(1);
    game.Take(block, "legs");
    game.Seconds(1);
    // A fresh block shows how many colliders there should be, so a collider of a leg that is still
    // in the list gives one too many.
    EXPECT_EQ(block->PhysicsInfo().CollidersExcludingTriggers().size(),
        game.Prop("block_red", {2, 0, 0})->PhysicsInfo().CollidersExcludingTriggers().size());
}

TEST(ResizeHashtag, AppliesEachInTurnOvershootsAndFindsItsWayBack)
{
    HashtagGame game;
    // Hashtags of size work in the order they were given. With handy first and bigger after it the
    // radius is 0.87.
    GameEntity* sofa = game.With("sofa", {}, {"handy", "bigger"});
    game.Frames();
    EXPECT_NEAR(sofa->GetSizeRadius(), 0.87f, 0.001f) << "at once, as it has only just come";
    game.Seconds(1);
    // Taking handy off and giving it back moves it behind bigger, and the radius becomes 0.75,
    // which is 0.87 without its factor of 1.16. The smallest value on the way has to lie below
    // 0.745, since the change swings past its goal.
    game.Take(sofa, "handy");
    game.Give(sofa, {"handy"});
    float least = Unlimited;
    for (int i = 0; i < 70; ++i, game.Frames())
        least = std::min(least, sofa->GetSizeRadius());
    EXPECT_NEAR(sofa->GetSizeRadius(), 0.75f, 0.001f);
    EXPECT_LT(least, 0.745f);

    // The scale is still on its way back to 1 when the sofa is switched off and on. That must end
    // the movement at the goal at once, with no tweener left behind to go on from a stale value.
    sofa->HashtagContainer()->RemoveHashtagsByCategory(game.Tag("bigger"));
    game.Seconds(0.1f);
    EXPECT_LT(sofa->Scaler().GetUniformScale(), 0.95f);
    sofa->object->Active(false);
    sofa->object->Active(true);
    game.Frames();
    EXPECT_EQ(sofa->Scaler().GetUniformScale(), 1);
    EXPECT_FALSE(sofa->Get<ResizeHashtagFunc::SizeTweener>());
}

TEST(FxHashtag, AnEffectThatEndsTakesOnlyItsOwnHashtag)
{
    HashtagGame game;
    GameEntity* duck = game.With("duck", {}, {"hearts", "hearts"});
    // Giving a hashtag in these tests changes the container alone, so the list that gets saved is
    // filled by hand to match it.
    duck->DynamicHashtagsSaveData().AddRange({game.Tag("hearts"), game.Tag("hearts")});
    game.Frames(2);
    const std::vector<EmFx*> effects = duck->GetAllBelow<EmFx>();
    ASSERT_EQ(effects.size(), 2u);
    // Destroying the object stands for an effect that has run out. One hashtag and one saved entry
    // go with it, and the other effect stays the very same object.
    Destroy(effects[0]->object);
    game.Seconds(3.5f);
    EXPECT_EQ(duck->GetAllBelow<EmFx>(), std::vector{effects[1]});
    EXPECT_EQ(game.Amount(duck, "hearts"), 1);
    EXPECT_EQ(duck->DynamicHashtagsSaveData().hashtagSaveDatas.size(), 1u);
}

TEST(SpawnerHashtag, BlowsABubbleEveryThreeSecondsAndSomeAtOnceForWhoeverSticksItOn)
{
    HashtagGame game;
    std::set<uint32_t> bubbles;
    // Looks every 0.2 seconds and collects the ids in a set, so a bubble that is seen many times
    // counts once. The result is the number of new ones since the call, here five in 15 seconds at
    // one every three seconds.
    const auto watch = [&](float seconds) {
        const size_t before = bubbles.size();
        for (float time = 0; time < seconds; time += 0.2f) {
            game.Seconds(0.2f);
            for (const SceneObject* root : Scenes::Active().Roots())
                if (root->Name().starts_with("Bubble"))
                    bubbles.insert(root->Id());
        }
        return bubbles.size() - before;
    };
    game.With("duck", {}, {"bubbles"});
    GameEntity* plain = game.Prop("duck", {1, 0, 0});
    EXPECT_EQ(watch(15), 5u);
    // After 3.5 seconds without a card, longer than one interval, no bubble may be left and none
    // may have been added.
    game.Phase(GameDirectorStateType::MissionSelect);
    game.Seconds(3.5f);
    for (const SceneObject* root : Scenes::Active().Roots())
        EXPECT_FALSE(root->Name().starts_with("Bubble"));
    game.Phase(GameDirectorStateType::Deco);
    // Given in the shop to a duck that has been there for a while, the hashtag doesn't wait for
    // its interval but blows several bubbles within the first look.
    game.Give(plain, {"bubbles"});
    EXPECT_GE(watch(0.2f), 4u);
}

TEST(AudioHashtag, IsHeardByWhoeverSticksItOnAndNotWheneverTheHouseIsLoaded)
{
    HashtagGame game;
    GameEntity* plain = game.Prop("can");
    // Counts over all that has been heard so far, so the later 1 also means that the teddy has
    // stayed silent.
    const auto heard = [&] {
        game.Seconds(1.2f);
        return std::ranges::count(
            Audio::History(), "quack", [](const auto& sound) { return sound.clip->Name(); });
    };
    // The teddy gets its hashtag in the same frame as it is made, which is how it looks when a
    // house is loaded. The can has existed for more than a second when it gets the same one.
    game.With("teddy", {1, 0, 0}, {"quack"});
    EXPECT_EQ(heard(), 0);
    game.Give(plain, {"quack"});
    EXPECT_EQ(heard(), 1);
}

TEST(AudioHashtag, ASoundThatCameLaterHasTheLastWord)
{
    HashtagGame game;
    GameEntity* duck = game.Prop("duck");
    // The wait lets earlier sounds end first. The names of all sources that play are joined, so
    // two sounds at the same time would give a longer text and fail.
    const auto heardOnPick = [&] {
        game.Seconds(2);
        Pick(duck);
        std::string heard;
        for (const AudioSource* source : duck->GetAllBelow<AudioSource>())
            heard += source->IsPlaying() ? source->Clip()->Name() : "";
        return heard;
    };
    EXPECT_EQ(heardOnPick(), "quack");
    game.Give(duck, {"honk"});
    EXPECT_EQ(heardOnPick(), "honk");
    game.Take(duck, "honk");
    EXPECT_EQ(heardOnPick(), "quack");
}

TEST(PopupHashtag, SaysANewLineAtOnceButNotThoseItCameWith)
{
    HashtagGame game;
    // This line comes with the duck, so nothing may be said for it.
    GameEntity* duck = game.With("duck", {}, {"lines/hm"});
    game.Seconds(1.5f);
    EXPECT_FALSE(duck->HashtagStates().IsPoppingUp());
    // The same function serves all the lines of the duck, so one listener hears the lines that are
    // given later too.
    PopupHashtagFunc& popup = *duck->TryGetHashtagFunction<PopupHashtagFunc>();
    std::string said;
    const EventToken listening = popup.onTextChanged.Add([&](std::string text) { said = text; });
    for (const auto& [name, line] : {std::pair{"lines/achoo", "Achoo."}, {"lines/baa", "Baa."}}) {
        game.Give(duck, {name}); // The second interrupts the first.
        game.Seconds(1);
        EXPECT_TRUE(duck->HashtagStates().IsPoppingUp() && popup.UiIsVisible());
        EXPECT_EQ(said, line);
    }
    EXPECT_GT(popup.GetBelow<GameEntityHintDisplayer>()->priority,
        game.Load<SceneObject>("missions/hint")->GetBelow<GameEntityHintDisplayer>(true)->priority)
        << "its tag would cover what it says";
    // The text is cleared at once when its line is taken, with no frame in between. The bubble
    // itself may take a while to close, hence the wait before the last check.
    game.Take(duck, "lines/baa");
    EXPECT_EQ(said, "");
    game.Seconds(4);
    EXPECT_FALSE(duck->HashtagStates().IsPoppingUp() || popup.UiIsVisible());
}

TEST(LifeHashtag, OnlyItsKillerEatsItAndItShrinksAway)
{
    HashtagGame game;
    // Three hashtags make three lives, so each bite takes a third.
    const Ref<GameEntity> block = game.With("block_red", {}, {"edible", "edible", "edible"});
    // The apple lies close to the block all the time but isn't its killer, and life must still be
    // full after the duck has been chosen and left far away.
    game.Prop("apple", {0.45f, 0, 0});
    GameEntity* duck = game.Prop("duck", {-2, 0, 0});
    game.Seconds(1.5f);
    block->TryGetHashtagFunction<LifeHashtagFunc>()->SetupByEntities({duck});
    game.Seconds(1);
    EXPECT_EQ(block->HashtagStates().LifeProgress(), 1);
    // The duck lands at -0.45, as near as the apple but on the other side. In 1.3 seconds it takes
    // two of the three lives, which leaves 1/3.
    game.Body(duck)->Position(game.Body(duck)->Position() + Vec3::Right * 1.55f);
    game.Seconds(1.3f);
    EXPECT_NEAR(block->HashtagStates().LifeProgress(), 1 / 3.0f, 0.01f);
    EXPECT_LT(block->Scaler().GetUniformScale(), 0.9f);
    game.Seconds(4);
    EXPECT_FALSE(block);
}

TEST(LifeHashtag, WhatIsHealedInTimeIsNotLost)
{
    HashtagGame game;
    const Ref<GameEntity> block = game.With("block_red", {}, {"edible"});
    game.Seconds(1.5f);
    // This takes the only life. The phase then changes before the block has gone, and that has to
    // stop its end and give it back its full size.
    block->TryGetHashtagFunction<LifeHashtagFunc>()->ApplyDamage();
    game.Seconds(1);
    game.Phase(GameDirectorStateType::Deco);
    game.Seconds(4);
    ASSERT_TRUE(block);
    EXPECT_EQ(block->Scaler().GetUniformScale(), 1);
}

TEST(LifeHashtag, ABlowPutsAWalkerOutColdUntilTheShopsOpen)
{
    HashtagGame game;
    GameEntity* block = game.With("block_red", {}, {"swattable"});
    // The apple falls onto the block from above just as the duck will later, so the difference
    // lies in who is the killer.
    GameEntity* apple = game.Prop("apple", {0, 1, 0});
    GameEntity* duck = game.Prop("duck", {2, 0, 0});
    game.Frames();
    block->TryGetHashtagFunction<LifeHashtagFunc>()->KillerEntity(duck);
    game.Seconds(1);
    EXPECT_EQ(block->HashtagStates().LifeProgress(), 1) << "the apple isn't its killer";
    // The apple is cleared away first so that the duck hits the block and not the apple.
    Destroy(apple->object);
    game.Body(duck)->Position({0, 1, 0});
    game.Give(block, {"walk"});
    game.Seconds(1);
    EXPECT_EQ(game.Amount(block, "stars"), 1);
    EXPECT_EQ(block->HashtagStates().WalkStateType(), WalkHashtagStateType::Unfunctional);
    // Opening the shop restores life, which has to take the stars away again and put the walker
    // back on its feet.
    game.Phase(GameDirectorStateType::Deco);
    game.Frames(3);
    EXPECT_EQ(game.Amount(block, "stars"), 0);
    EXPECT_EQ(block->HashtagStates().WalkStateType(), WalkHashtagStateType::Stand);
}

TEST(LifeHashtag, DoesNotHealWhileItsKillerIsHeldAgainstIt)
{
    HashtagGame game;
    auto* sore = Create<LifeHashtag>("sore");
    sore->damageSettings.damageMethod = LifeHashtagDamageSettings::DamageMethod::Collision;
    // This sets how a block that has lost its lives gets them back, and it makes recovery quick
    // enough to be noticed within the test.
    sore->deathSettings = {LifeHashtagDeathSettings::BehaviourType::Restore, 0.1f, 0.1f};
    GameEntity* block = game.With("block_red", {}, {"fixed"});
    for (int i = 0; i < 9; ++i)
        block->HashtagContainer()->AddHashtag(sore);
    // The block stands on the floor, so twice the height of its middle is its top, and the duck
    // starts in contact with it.
    GameEntity* duck = game.Prop("duck", {0, game.Middle(block).y * 2, 0});
    game.Frames(2);
    block->TryGetHashtagFunction<LifeHashtagFunc>()->KillerEntity(duck);
    duck->PlayerInteractions().HasPicked(true);
    game.Seconds(3);
    // Nine hashtags make nine lives. Six left would be 0.67 and five 0.56, so at least four must
    // be gone, which needs damage that isn't healed between one blow and the next.
    EXPECT_LT(block->HashtagStates().LifeProgress(), 0.6f);
}

TEST(LifeHashtag, WhatIsTickledRecoversOnceItIsLetGo)
{
    HashtagGame game;
    GameEntity* teddy = game.Prop("teddy");
    game.Frames(2);
    Pick(teddy);
    // The pick is an event and being held is a state, and tickling needs the teddy to stay held
    // for a while after it was picked.
    teddy->PlayerInteractions().HasPicked(true);
    game.Seconds(4);
    EXPECT_EQ(game.Amount(teddy, "hearts"), 1);
    teddy->PlayerInteractions().HasPicked(false);
    game.Seconds(2.2f);
    EXPECT_EQ(game.Amount(teddy, "hearts"), 0);
}

}
}
