// During a card, in furnished rooms, he does what the player means: his hands take what the card is about, or
// another thing, and a click leads him to what he is asked to touch.
#include "engine/maths/Random.h"
#include "engine/physics/Collider.h"
#include "engine/ui/canvas/Canvas.h"
#include "game/flow/tips/DynamicTip.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/house/HouseTreasureSpawner.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/missions/kinds/MissionPlaceObject.h"
#include "game/player/hands/RigidbodyAttacherAttachTrigger.h"
#include "game/player/input/PlayerInputActionByMouse.h"
#include "tests/pilots/HisPlayer.h"
#include "tests/pilots/Insister.h"
#include "tests/pilots/Stagehand.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

/// A card is being played. He lies somewhere in the room of its thing, among that and other loose things.
class CardRoom : public Insister
{
public:
    // One seed serves the game and the test's own dice. No card is in play yet: Begin has to
    // succeed before anything else here is called, since the other methods ask the card for its
    // things.
    CardRoom(Controls controls, int seed, const std::string& scene)
        : Insister(scene), player(controls), chance(seed)
    {}

    // Gives false if he can't move in, can't choose the card, or has a card about hands of which
    // no thing is loose. Callers assert on it. Without isAboutHands he stays in the room in which
    // the card began, and the caller goes elsewhere itself.
    bool Begin(std::string_view card, bool isAboutHands = true)
    {
        if (!MoveIn(House::LivedIn) || !Choose(card))
            return false;
        Wait(1);
        if (!isAboutHands)
            return true;
        // The first loose thing of the card decides the room. An objective may have no thing, so
        // that is asked before anything else.
        for (const auto& objective : Card().Objectives())
            if (GameEntity* thing = objective->AchieverEntity(); thing && IsLoose(thing)) {
                RoomStorage::Instance()->StartRoom(RoomOf(thing));
                Wait(2);
                return true;
            }
        return false;
    }
    // Lays him down and up to four loose things around him, with what the player means first. It
    // begins again from the start if a thing has vanished meanwhile or if neither hand has a clear
    // way, so on return a later Take can fairly be expected to succeed.
    void Strew(bool isCardsMeant)
    {
        std::vector<Ref<GameEntity>> things = LooseThings();
        // The list comes shuffled, and the partition keeps that order within both groups: which
        // thing of the card is first is chance, but the card's are before the others. For another
        // thing the first of those is swapped to the front. If there is none, the card's thing is
        // meant after all.
        std::ranges::stable_partition(things, &CardRoom::IsOfCard);
        const auto others = std::ranges::find_if_not(things, &CardRoom::IsOfCard);
        if (!isCardsMeant && others != things.end())
            std::iter_swap(things.begin(), others);
        meant = things.front();

        std::vector<Vec3> places;
        // If 200 draws don't find four places around where he lies, he is laid down somewhere else
        // and all places are drawn anew, since they are measured from him.
        while (places.size() < 4) {
            places.clear();
            LieDownSomewhere();
            for (int tries = 0; tries < 200 && places.size() < 4; ++tries) {
                // The first place is for what is meant and lies at most 100 degrees to either side
                // of ahead; the others may be anywhere round him.
                const float range = places.empty() ? 100 : 180;
                const Vec3 place = player.Chest() +
                    Quat::Euler(0, chance.Range(-range, range), 0) * Man().Walker()->Crawler()->DirForward() *
                        chance.Range(0.75f, 1.5f);
                // Loose things don't block a place, as they are about to be moved or can be
                // shoved. The 0.62 keeps the things from touching each other.
                if (IsFree({place.x, 0.4f, place.z}, 0.3f) &&
                    std::ranges::none_of(places, [&](Vec3 other) { return Distance(other, place) < 0.62f; }))
                    places.push_back(place);
            }
        }
        if (!std::ranges::all_of(things, &Ref<GameEntity>::Get)) // Somebody has eaten one meanwhile.
            return Strew(isCardsMeant);
        // Places and things are paired by index, so the meant thing gets the place ahead. With
        // fewer than four loose things some places stay empty, and with more the rest stays where
        // it was.
        for (size_t i = 0; i < places.size() && i < things.size(); ++i)
            Stagehand::Move(
                things[i], {places[i].x, things[i]->GetBoundsSafely().extents.y + 0.07f, places[i].z});
        Wait(0.7f);
        if (!FreeHand())
            Strew(isCardsMeant);
    }
    /// What the card is about lies a little beyond his reach, and all else in other directions: two things
    /// beside him, and what lay there before.
    void StrewOutOfReach()
    {
        // Strew chooses the thing of the card and brings other things near him, which the loop
        // below then needs at least two of.
        Strew(true);
        std::vector<Ref<GameEntity>> others;
        for (const Ref<GameEntity>& thing : GameEntityStorage::ActiveAll())
            if (thing && thing != meant && IsLoose(thing) && Distance(player.Chest(), At(thing)()) < 3)
                others.push_back(thing);
        // The order of these conditions matters. The distances of the other things are measured
        // from the hand that would take the meant one, so that has to be lying in its new place
        // first. Things that nobody has moved are checked as well, because he lies somewhere new
        // in each round.
        do {
            LieDownSomewhere();
        } while (!Lay(meant, 1.4f, 2.1f) || !Lay(others[0], 0.3f, 1) || !Lay(others[1], 0.3f, 1) ||
            std::ranges::any_of(others, [this](GameEntity* other) { return LiesOnTheWay(other); }));
        Wait(0.7f);
    }
    /// What the player means lies in the thick of other things, the first of them right before or behind it
    /// as he sees it: another thing of the card, if he means none of those.
    void Crowd(bool isCardsMeant)
    {
        std::vector<Ref<GameEntity>> things = LooseThings();
        std::ranges::stable_partition(things, &CardRoom::IsOfCard);
        if (!isCardsMeant)
            std::iter_swap(things.begin(), std::ranges::find_if_not(things, &CardRoom::IsOfCard));
        meant = things.front();
        // Laying him down lets time pass, in which a thing may be eaten, so the references are
        // looked at before one is used. The meant thing ends between 0.2 and 1.1 from the hand
        // that is for it.
        do {
            LieDownSomewhere();
            if (!std::ranges::all_of(things, &Ref<GameEntity>::Get))
                return Crowd(isCardsMeant);
        } while (!Lay(meant, 0.2f, 1.1f));
        // Both are flat on the floor: the middle of the crowd, and the direction from there to the
        // camera, from which the angles below are counted.
        const Vec3 middle = ProjectOnPlane(At(meant)(), Vec3::Up),
                   sight = ProjectOnPlane(Camera::Main()->transform->Position() - middle, Vec3::Up);
        std::vector<Vec3> places{middle};
        // Up to five others gather round the meant thing. One that finds no room in 100 draws is
        // left where it was, and the next is tried.
        for (size_t i = 1; i < things.size() && places.size() < 6; ++i) {
            const Vec3 size = things[i]->GetBoundsSafely().Size();
            const float radius = std::max(size.x, size.z) / 2;
            for (int tries = 0; tries < 100; ++tries) {
                // While the middle is the only place, the angle is 0 or 180, which is right before
                // the thing or right behind it as the camera sees it. Later ones may come from any
                // side.
                const float angle = places.size() == 1 ? static_cast<float>(chance.Range(0, 2)) * 180
                                                       : chance.Range(0.0f, 360.0f);
                const Vec3 place =
                    middle + Quat::Euler(0, angle, 0) * sight.Normalized() * chance.Range(0.3f, 0.8f);
                // The wider the thing, the more room it needs to what already lies there, so that
                // bodies don't start inside each other and burst apart.
                const auto isNear = [&](Vec3 other) { return Distance(other, place) < radius + 0.15f; };
                if (std::abs(place.x) > 3.4f || std::abs(place.z) > 2.4f ||
                    !IsFree({place.x, 0.4f, place.z}, std::min(radius, 0.3f)) ||
                    std::ranges::any_of(places, isNear))
                    continue;
                Stagehand::Move(things[i], {place.x, size.y / 2 + 0.04f, place.z});
                places.push_back(place);
                break;
            }
        }
        Wait(0.7f);
    }
    /// As a person does who sees where it is: a little late, up to twenty degrees off, from the hand or from
    /// all of him, and not always with the nearer hand. Gives what he got each time until he had it.
    std::vector<Ref<GameEntity>> Grabs(int most)
    {
        // One entry for each try, null if the hand stayed empty. The list ends with the meant
        // thing or after "most" tries, so its length tells at which try he had it.
        std::vector<Ref<GameEntity>> got;
        while (std::ssize(got) < most && (got.empty() || got.back() != meant)) {
            // In one try of three it is the right hand, whichever is nearer. Half the tries aim
            // from the hand and the others from his chest, which gives different directions on the
            // screen for the same goal.
            const auto hand = chance.Range(0, 3) == 0 ? player.Right : player.HandFor(At(meant)());
            const bool fromHand = chance.Range(0, 2) == 0;
            float error = chance.Range(-20.0f, 20.0f);
            const auto isFull = [&] { return player.PickerOf(hand).PickedRigidbody(); };
            const auto seen = [](Vec3 point) { return Camera::Main()->WorldToScreen(point).XY(); };
            player.Press(hand);
            // He has four seconds for a try. The aim is taken on the screen in each round, so it
            // follows his arm and the thing as they move.
            for (const float end = Now() + 4; !isFull() && Now() < end;) {
                const Vec2 from = seen(fromHand ? player.Hand(hand) : player.Chest()),
                           way = seen(At(meant)()) - from;
                // When a wrong thing glows, the player corrects himself. The sign of the cross
                // product tells on which side it lies: with the way (1, 0) and the wrong thing at
                // (1, 1), above it, the product is -1 and the error falls by 15, which turns the
                // push downward. By keys the step is 30, and the error stays within 45.
                if (GameEntity* marked = MarkedFor(hand); marked && marked != meant) {
                    const Vec2 wrong = seen(marked->GetBoundsSafely().center) - from;
                    error = Clamp(error +
                            (wrong.x * way.y - wrong.y * way.x > 0 ? 1 : -1) *
                                (player.controls == Controls::Keys ? 30 : 15),
                        -45, 45);
                }
                // The lateness of a person: direction and error are settled before these 0.15
                // seconds, so he steers by what he has seen a moment ago.
                Until(isFull, 0.15f);
                const Vec3 push = Quat::Euler(0, 0, error) * Vec3(way.x, way.y, 0).Normalized();
                player.Steer(push.XY());
                Until(isFull, chance.Range(0.2f, 0.35f));
            }
            player.Steer({});
            Wait(0.3f);
            player.Release(hand);
            // Read after the button is up and not before, as a hand may still let go then.
            got.push_back(GameEntity::GetFrom(player.PickerOf(hand).PickedRigidbody()));
            Wait(0.5f);
            // A short tap drops the wrong thing before the next try. After the last try this is
            // left out, since both hands are emptied below anyway.
            if (got.back() && got.back() != meant && std::ssize(got) < most) {
                player.Press(hand);
                player.Release(hand);
                Wait(0.7f);
            }
        }
        player.Hands().DropAll();
        // A second try means that a thing was refused or missed, and the next crowd must not be
        // judged by that memory. A hit at once needs no wait.
        Wait(got.size() > 1 ? 6 : 0); // Until what he has refused is forgotten.
        if (std::getenv("PILOT_TELLS")) {
            std::string tale = Strings::Format("means {0}{1}:", meant, IsOfCard(meant) ? " of the card" : "");
            for (const Ref<GameEntity>& thing : got)
                tale += Strings::Format(" {0}", thing);
            Say(tale);
        }
        return got;
    }
    // Starts with empty hands and gives each hand its thing; null leaves that hand empty. The
    // things may come from another room.
    void LieDownWith(GameEntity* inRight, GameEntity* inLeft = nullptr)
    {
        player.Hands().DropAll();
        LieDownSomewhere();
        for (const auto& [hand, thing] : {std::pair(player.Right, inRight), {player.Left, inLeft}}) {
            if (!thing)
                continue;
            if (thing->OwnerRoom() != RoomStorage::CurrentRoomInScene())
                thing->MoveToRoom(RoomStorage::CurrentRoomInScene());
            Rigidbody& body = Stagehand::Body(thing);
            // The thing is brought over the hand, and a moment passes before it is attached, so
            // that the joint is made where the body already is and doesn't fling it.
            body.Position(player.Hand(hand) + Vec3::Up * 0.2f);
            Wait(0.05f);
            player.PickerOf(hand).attacher->Attach(&body);
        }
    }
    // Needs at least one loose thing that isn't the card's, as the result is used without asking.
    GameEntity* AnotherThing()
    {
        const std::vector<Ref<GameEntity>> things = LooseThings();
        return *std::ranges::find_if_not(things, &CardRoom::IsOfCard);
    }
    GameEntity* Meant() const { return meant; }
    bool TakesAnother() const { return takesAnother; }
    // Whether he gets exactly the meant thing. An empty hand and a wrong thing both give false;
    // the second can be told from takesAnother. The hands are empty afterwards, so the next try
    // can begin at once.
    bool Take()
    {
        const Rigidbody* body = &Stagehand::Body(meant);
        // A hand with a clear way comes first. StrewOutOfReach puts things beyond what FreeHand
        // accepts, and then the nearer hand is used.
        const Rigidbody* taken = player.Reach(FreeHand().value_or(player.HandFor(At(meant)())), body);
        if (std::getenv("PILOT_TELLS"))
            Say(Strings::Format("means {0}{1} and takes {2}", meant, IsOfCard(meant) ? " of the card" : "",
                GameEntity::GetFrom(taken)));
        player.Hands().DropAll();
        takesAnother = taken && taken != body;
        return taken == body;
    }
    /// From the stool on which it lies, somewhere before him; the player steers at the stool.
    bool TakeFromStool()
    {
        // The thing lies on top of the stool while the push is aimed at the stool's seat, so on
        // the screen the direction is a little too low. What counts is that he takes the thing and
        // not the stool.
        meant = Card().KeyAchieverAt(0);
        GameEntity* stool = Prop("1_stool");
        Bounds seat;
        // The outer loop repeats everything if the thing rolls off: after the wait its middle has
        // to be above the top of the seat. The inner one looks for a spot on which the stool can
        // stand, at most 80 degrees from ahead.
        do {
            Vec3 place;
            do {
                LieDownSomewhere();
                place = player.Chest() +
                    Quat::Euler(0, chance.Range(-80, 80), 0) * Man().Walker()->Crawler()->DirForward() *
                        chance.Range(0.8f, 1.5f);
            } while (std::abs(place.x) > 3.4f || std::abs(place.z) > 2.4f ||
                !IsFree({place.x, 0.4f, place.z}, 0.35f));
            Stagehand::Move(stool, {place.x, stool->GetBoundsSafely().extents.y + 0.02f, place.z});
            Wait(0.3f);
            seat = stool->GetBoundsSafely();
            Stagehand::Move(meant,
                {seat.center.x, seat.Max().y + meant->GetBoundsSafely().extents.y + 0.02f, seat.center.z});
            Wait(0.7f);
        } while (At(meant)().y < seat.Max().y); // It has rolled off.
        const auto hand = player.HandFor(At(meant)());
        player.Press(hand);
        const auto seen = [](Vec3 point) { return Camera::Main()->WorldToScreen(point).XY(); };
        // Aimed once and then left so for up to four seconds, unlike in Grabs, where the aim is
        // corrected.
        player.Steer((seen(seat.center) - seen(player.Hand(hand))).Normalized());
        Until([&] { return player.PickerOf(hand).PickedRigidbody(); }, 4);
        const GameEntity* taken = GameEntity::GetFrom(player.PickerOf(hand).PickedRigidbody());
        player.Steer({});
        player.Release(hand);
        player.Hands().DropAll();
        takesAnother = taken && taken != meant;
        return taken == meant;
    }
    /// With the hand that has just let go of another thing, and only a short push away from that. Gives what
    /// the hand has in the end.
    GameEntity* TakeAfterAShortPush()
    {
        // The hand first holds a thing that isn't the card's, drops it at a tap, and is then
        // pressed and pushed briefly toward the card's thing. The trap is that the dropped thing
        // is still the nearest.
        std::vector<Ref<GameEntity>> things = LooseThings();
        const Ref<GameEntity> other = *std::ranges::find_if_not(things, &CardRoom::IsOfCard);
        meant = *std::ranges::find_if(things, &CardRoom::IsOfCard);
        LieDownSomewhere();
        Rigidbody& held = Stagehand::Body(other);
        held.Position(player.Hand() + Vec3::Up * 0.25f);
        Wait(0.05f);
        player.PickerOf(player.Right).attacher->Attach(&held);
        Wait(5);
        // The tap is a tenth of a second, short enough to mean letting go.
        SetKey("E", true);
        Wait(0.1f);
        SetKey("E", false);
        Until([&] { return !player.PickerOf(player.Right).PickedRigidbody(); },
            3.5f); // He may set it down first.
        Wait(0.8f);
        // Ahead along z, since that is where the W key below pushes him, and 1.1 to 1.5 from the
        // hand, so he has to move for it.
        const Vec3 place = player.Hand() + Vec3{chance.Range(-0.3f, 0.3f), 0, chance.Range(1.1f, 1.5f)};
        // If the spot is taken or too near a wall, everything is played again from the shuffle on.
        if (std::abs(place.x) > 3.4f || std::abs(place.z) > 2.4f || !IsFree({place.x, 0.4f, place.z}, 0.35f))
            return TakeAfterAShortPush();
        Stagehand::Move(meant, {place.x, meant->GetBoundsSafely().extents.y + 0.02f, place.z});
        // The push ends after 0.4 seconds, and the button stays down 0.6 longer. He then has 1.5
        // seconds to finish by himself, and what is in the hand at the end counts.
        SetKey("E", true);
        SetKey("W", true);
        Wait(0.4f);
        SetKey("W", false);
        Wait(0.6f);
        SetKey("E", false);
        Wait(1.5f);
        GameEntity* taken = GameEntity::GetFrom(player.PickerOf(player.Right).PickedRigidbody());
        if (std::getenv("PILOT_TELLS"))
            Say(Strings::Format("takes {0}", taken));
        player.Hands().DropAll();
        Wait(0.5f);
        takesAnother = taken && taken != meant;
        return taken;
    }
    /// A tap drops it, and the same hand goes on: among other things the player just grabs again, as that was
    /// a mistake, or he steers it somewhere where there is nothing.
    bool TakesAgain(bool isSteeredAway)
    {
        // Strew(false) makes the meant thing one that the card doesn't ask for. Whether getting it
        // again is good depends on the caller: yes if the player merely grabs again, no if he
        // steers elsewhere.
        Strew(false);
        // These go to the far corner, across the room from his chest: at x = 1 and z = 1 that is
        // (-3, -2). If he steers away, everything else goes, so that the dropped thing is the one
        // he could take.
        for (const Ref<GameEntity>& thing : LooseThings()) // Else he reaches for that.
            if (thing != meant && (isSteeredAway || IsOfCard(thing)))
                Stagehand::Move(
                    thing, {player.Chest().x > 0 ? -3.0f : 3.0f, 0.3f, player.Chest().z > 0 ? -2.0f : 2.0f});
        Rigidbody& held = Stagehand::Body(meant);
        held.Position(player.Hand() + Vec3::Up * 0.25f);
        Wait(0.05f);
        PlayerObjectPicker& picker = player.PickerOf(player.Right);
        picker.attacher->Attach(&held);
        Wait(5);
        // This tap drops it. From then on the loop waits for an empty hand, and half a second
        // more, before the same button is pressed for real.
        player.Hold(player.Right, 0.1f);
        const auto isFull = [&] { return picker.PickedRigidbody(); };
        Until([&] { return !isFull(); }, 3.5f); // He may set it down first.
        Wait(0.5f);
        player.Press(player.Right);
        constexpr std::array<Vec2, 4> ways{Vec2{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
        if (isSteeredAway)
            player.Steer(ways[chance.Range(0, 4)]);
        // Steered away, the hand gets less time both before and after the button is let go, as
        // here a longer wait would just give it more chances to come back.
        Until(isFull, isSteeredAway ? 1.2f : 1.5f);
        player.Steer({});
        player.Release(player.Right);
        Until(isFull, isSteeredAway ? 0.5f : 1.5f);
        // Compared by its body, so another thing that he may have caught isn't counted.
        const bool hasIt = isFull() == &held;
        player.Hands().DropAll();
        Wait(8); // Until he no longer minds.
        return hasIt;
    }
    /// Both lie within his reach, and the player only taps. Whether the hand takes the farther one.
    bool TakesFarther(GameEntity* nearer, GameEntity* farther)
    {
        // The nearer one is 0.2 to 0.35 straight ahead of the right hand, the farther 0.6 to 0.8
        // and turned 70 degrees aside, so that neither lies in the way of the other. He is laid
        // anew until both places are free.
        Vec3 places[2];
        const auto fits = [](Vec3 place) {
            return std::abs(place.x) < 3.4f && std::abs(place.z) < 2.4f &&
                IsFree({place.x, 0.4f, place.z}, 0.25f);
        };
        do {
            LieDownSomewhere();
            const Vec3 ahead = Man().Walker()->Crawler()->DirForward();
            places[0] = player.Hand() + ahead * chance.Range(0.2f, 0.35f);
            places[1] = player.Hand() + Quat::Euler(0, 70, 0) * ahead * chance.Range(0.6f, 0.8f);
        } while (!std::ranges::all_of(places, fits));
        Stagehand::Move(nearer, {places[0].x, nearer->GetBoundsSafely().extents.y + 0.07f, places[0].z});
        Stagehand::Move(farther, {places[1].x, farther->GetBoundsSafely().extents.y + 0.07f, places[1].z});
        Wait(0.7f);
        // A tap without steering: the choice is his alone. He then has three seconds to take one
        // of the two.
        player.Hold(player.Right, 0.1f);
        const auto taken = [&] {
            return GameEntity::GetFrom(player.PickerOf(player.Right).PickedRigidbody());
        };
        Until(taken, 3);
        const bool isFarther = taken() == farther;
        player.Hands().DropAll();
        Wait(0.5f);
        return isFarther;
    }
    /// It touches his cap, and a stool stands beside it. The player pushes the way on which it lies from his
    /// head, whether he faces it or not.
    GameEntity* TakeFromBesideHisCap(bool isFacingIt)
    {
        // Gives what he took. The card's thing lies 0.33 from his head, closer than his
        // outstretched hand would be, and the stool is the tempting wrong choice beside it.
        meant = Card().KeyAchieverAt(0);
        GameEntity* stool = Prop("1_stool");
        const auto fits = [](Vec3 place, float radius) {
            return std::abs(place.x) < 3.4f && std::abs(place.z) < 2.4f &&
                IsFree({place.x, 0.4f, place.z}, radius);
        };
        const auto turned = [](float angle) { return Quat::Euler(0, angle, 0) * Vec3::Forward; };
        Vec3 way, head, place, beside;
        HisPlayer::Button hand = player.Right;
        do {
            // One of four directions, 90 degrees apart, since keys push along the axes. The hand
            // is drawn as well, and everything sideways is mirrored for the left one.
            const float angle = static_cast<float>(chance.Range(0, 4)) * 90;
            const bool isRight = chance.Range(0, 2);
            hand = isRight ? player.Right : player.Left;
            // If he isn't to face it, he is turned by 90 degrees so that the thing is on the side
            // of the hand. With the right hand and the way at 90 he faces about 0, and the thing
            // is to his right.
            const float facing = angle + (isFacingIt ? 0 : isRight ? -90.0f : 90.0f);
            while (!LieDown({chance.Range(-2.0f, 2.0f), 0, chance.Range(-1.8f, 1.0f)},
                facing + chance.Range(-20.0f, 20.0f)))
                ;
            way = turned(angle);
            const Vec3 side = turned(angle + (isRight ? 90.0f : -90.0f));
            // Where the head really is once he has settled; the places are counted from there.
            // Attempts in which it lies too high, on something, are thrown away.
            head = player.At(Man().Body()->headRigidbody);
            place = head + way * 0.33f + side * chance.Range(-0.1f, 0.05f);
            // The stool is put past the thing and outward, on the side of the hand, so that the
            // hand comes near it on its way.
            beside = place + side * chance.Range(0.2f, 0.35f) + way * chance.Range(0.1f, 0.4f);
        } while (head.y > 0.7f || !fits(place, 0.1f) || !fits(beside, 0.3f));
        Stagehand::Move(stool, {beside.x, stool->GetBoundsSafely().extents.y + 0.02f, beside.z});
        Stagehand::Move(meant, {place.x, meant->GetBoundsSafely().extents.y + 0.02f, place.z});
        Wait(0.3f);
        const auto isFull = [&] { return player.PickerOf(hand).PickedRigidbody(); };
        // The push lasts less than a second. Then the button is let go, and he has 1.5 more to
        // finish what he has begun.
        player.Press(hand);
        player.Steer({way.x, way.z});
        Until(isFull, 0.9f);
        player.Steer({});
        player.Release(hand);
        Until(isFull, 1.5f);
        GameEntity* taken = GameEntity::GetFrom(isFull());
        player.Hands().DropAll();
        Wait(6); // Until what he has refused is forgotten.
        takesAnother = taken && taken != meant;
        return taken;
    }
    /// With one hand, while the other holds what the card is about.
    bool TakeKey(bool isAimedAt)
    {
        // The key keeps one place, and he is laid 0.6 to 1.2 from it in any direction. So the
        // trials differ in how he lies and in which hand is nearer.
        GameEntity* key = Prop("fitting_key");
        const Vec3 place{-2.5f, 0.07f, 1.2f};
        Stagehand::Move(key, place);
        while (!LieDown(ProjectOnPlane(place, Vec3::Up) +
            Quat::Euler(0, chance.Range(0.0f, 360.0f), 0) * Vec3::Forward * chance.Range(0.6f, 1.2f)))
            ;
        // The hand nearer to the key is to take it; the card's thing goes to the other one, so
        // that the one hand's choice is made while the other is full.
        const auto hand = player.HandFor(At(key)()),
                   other = hand == player.Right ? player.Left : player.Right;
        Rigidbody& held = Stagehand::Body(Card().KeyAchieverAt(0));
        held.Position(player.Hand(other) + Vec3::Up * 0.25f);
        Wait(0.05f);
        player.PickerOf(other).attacher->Attach(&held);
        Wait(1);
        // Either the player reaches for the key on purpose, or he just presses the button and the
        // choice is left to the hand.
        if (isAimedAt) {
            player.Reach(hand, &Stagehand::Body(key));
        } else {
            player.Press(hand);
            Until([&] { return player.PickerOf(hand).PickedRigidbody(); }, 3);
            player.Release(hand);
        }
        const GameEntity* taken = GameEntity::GetFrom(player.PickerOf(hand).PickedRigidbody());
        player.Hands().DropAll();
        return taken == key;
    }

    /// It stands on the sink, and he lies before that. The player pushes toward it all the while, first to
    /// crawl and then to grab.
    bool TakeFromSink(float seconds)
    {
        // The cup is put on the top of the sink, 0.25 in from the front edge, and he lies one to
        // two metres before it. The push never pauses between crawling and grabbing, which is the
        // point of the trial.
        meant = Card().KeyAchieverAt(0);
        const Bounds sink = Prop("fixture_sink")->GetBoundsSafely();
        const Vec3 place{chance.Range(sink.Min().x + 0.2f, sink.Max().x - 0.2f), sink.Max().y + 0.15f,
            sink.Min().z + 0.25f};
        while (!LieDown({place.x + chance.Range(-0.5f, 0.5f), 0, sink.Min().z - chance.Range(1.0f, 2.0f)}))
            ;
        Stagehand::Move(meant, place);
        Wait(0.5f);
        const auto seen = [](Vec3 point) { return Camera::Main()->WorldToScreen(point).XY(); };
        // Always from his chest to the thing as the screen shows them; calling it again corrects
        // the direction after he has moved.
        const auto steer = [&] { player.Steer((seen(At(meant)()) - seen(player.Chest())).Normalized()); };
        // One to four half seconds of crawling, so the button is pressed at different distances
        // from the sink.
        for (int i = chance.Range(1, 5); i > 0; --i) {
            steer();
            Wait(0.5f);
        }
        steer();
        player.Press(player.Right);
        const auto taken = [&] {
            return GameEntity::GetFrom(player.PickerOf(player.Right).PickedRigidbody());
        };
        // The direction isn't corrected any more while the hand reaches; the caller says how long
        // that may take.
        Until(taken, seconds);
        const bool hasIt = taken() == meant;
        player.Steer({});
        player.Release(player.Right);
        player.Hands().DropAll();
        Wait(1);
        return hasIt;
    }

    /// Drags a hand to something loose that lies far from him, but in the picture.
    bool TakeFromAfar(bool isHeld)
    {
        // Gathers everything loose that is more than 1.6 from his chest and in view, and draws one
        // of these. If there is nothing from where he lies, he is laid elsewhere, up to 30 times.
        std::vector<GameEntity*> seen;
        for (int tries = 0; tries < 30 && seen.empty(); ++tries) {
            LieDownSomewhere();
            Wait(0.5f);
            for (const Ref<GameEntity>& thing : GameEntityStorage::ActiveAll())
                if (thing && IsLoose(thing) && Distance(player.Chest(), At(thing)()) > 1.6f && IsSeen(thing))
                    seen.push_back(thing);
        }
        meant = seen[chance.Range(0, static_cast<int>(seen.size()))];
        const auto hand = player.HandFor(At(meant)());
        const Vec3 place = At(meant)();
        player.Press(hand);
        // The pointer goes there in four even steps and ends on the thing itself, as a real drag
        // would, and doesn't jump. The last point is taken from the thing anew, because it or the
        // view may have moved.
        const Vec2 start = Input::MousePosition(), goal = Camera::Main()->WorldToScreen(place).XY();
        for (int step = 1; step < 5; ++step)
            player.PointAt(Lerp(start, goal, static_cast<float>(step) / 5));
        player.PointAt(At(meant)());
        // Without isHeld the button is let go as soon as the pointer is there, and he has to carry
        // on alone. Otherwise it stays down for the whole time of up to 14 seconds.
        if (!isHeld)
            player.Release(hand);
        const auto taken = [&] { return GameEntity::GetFrom(player.PickerOf(hand).PickedRigidbody()); };
        Until(taken, 14);
        const GameEntity* got = taken();
        if (std::getenv("PILOT_TELLS"))
            Say(Strings::Format("means {0} at {1:f1} and takes {2}", meant, place, got));
        if (isHeld)
            player.Release(hand);
        player.Hands().DropAll();
        Wait(0.5f);
        return got == meant;
    }

    /// Clicks once on something loose in the picture, or on him where that lies right behind him.
    bool TakeByClick(bool isHidden, bool isByFinger)
    {
        // Two kinds of goal. A plain one is in view and within four metres of him. A hidden one
        // must have him before it: the first thing that the ray hits is a part of him, while a
        // search among ground and loose things finds it behind.
        const auto isSuited = [&](GameEntity* thing) {
            if (!isHidden)
                return IsSeen(thing) && Distance(player.Chest(), At(thing)()) < 4;
            const Ray ray = Camera::Main()->ScreenRay(Camera::Main()->WorldToScreen(At(thing)()).XY());
            const Hit first = Physics::Raycast(ray.origin, ray.direction);
            return first && first.collider->GetAbove<Player>() &&
                GameEntity::GetFrom(FindUnderPointer(groundAndLoose).collider) == thing;
        };
        std::vector<GameEntity*> suited;
        for (int tries = 0; tries < 60 && suited.empty(); ++tries) {
            LieDownSomewhere();
            std::vector<Ref<GameEntity>> things = LooseThings();
            if (isHidden) {
                // From the camera through his chest and on: a place 0.35 to 0.9 beyond him on that
                // line, so that his body covers the thing.
                const Vec3 behind = player.Chest() - Camera::Main()->transform->Position(),
                           place = player.Chest() +
                    ProjectOnPlane(behind, Vec3::Up).Normalized() * chance.Range(0.35f, 0.9f);
                if (std::abs(place.x) > 3.4f || std::abs(place.z) > 2.4f ||
                    !IsFree({place.x, 0.4f, place.z}, 0.3f))
                    continue;
                Stagehand::Move(
                    things[0], {place.x, things[0]->GetBoundsSafely().extents.y + 0.04f, place.z});
                // Only the thing that was just put behind him is a candidate then; the list is
                // shuffled, so it is a different one from time to time.
                things.resize(1);
            }
            Wait(1);
            for (const Ref<GameEntity>& thing : things) {
                // The pointer has to be moved before the question, because the search for a hidden
                // thing goes by where the pointer is.
                player.PointAt(At(thing)());
                if (isSuited(thing))
                    suited.push_back(thing);
            }
        }
        if (suited.empty())
            return false;
        meant = suited[chance.Range(0, static_cast<int>(suited.size()))];
        const Vec3 place = At(meant)(), from = player.Chest();
        // A finger gets a touch at that point of the screen, and the mouse a short click. In both
        // cases nothing is held or steered afterwards.
        if (isByFinger) {
            TouchAt(Camera::Main()->WorldToScreen(place).XY());
        } else {
            player.PointAt(place);
            player.Hold("mouse: 0", 0.1f);
        }
        const float begin = Now();
        const auto isTaken = [&] { return player.Hands().HasPicked(&Stagehand::Body(meant)); };
        // Either hand will do, and he has 15 seconds to crawl there and pick it up.
        const bool hasIt = Until(isTaken, 15);
        if (std::getenv("PILOT_TELLS"))
            Say(Strings::Format("clicks on {0} at {1:f1} from {2:f1}: {3} after {4:f1} s", meant, place, from,
                hasIt ? "has it" : "hasn't", Now() - begin));
        player.Hands().DropAll();
        Wait(0.5f);
        return hasIt;
    }

    /// Drags a hand to the label of what the card is about.
    bool TakeByLabel()
    {
        // The hand is pressed first, and then the pointer goes to the label and not to the thing.
        // If no label is in view, the pointer stays where it was and the try most likely fails.
        GameEntity* thing = Card().KeyAchieverAt(0);
        LieDownSomewhere();
        Wait(0.5f);
        const auto hand = player.HandFor(At(thing)());
        player.Press(hand);
        for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
            if (label && label->IsVisible() && label->TargetGameEntity() == thing)
                player.PointAt(ScreenRectOf(*label->coreUiRectTransform).Center());
        Until([&] { return player.PickerOf(hand).PickedRigidbody(); }, 8);
        player.Release(hand);
        const GameEntity* taken = GameEntity::GetFrom(player.PickerOf(hand).PickedRigidbody());
        player.Hands().DropAll();
        return taken == thing;
    }

    /// Waves an empty hand about, with things all round it. Whether it is still empty.
    bool WavesEmptyHand(bool isLeft)
    {
        // Each push is turned by 110 degrees from the last, so that the hand sweeps back and forth
        // over all sides in twelve steps of 0.3 seconds. The crowd around gives it plenty that it
        // could catch.
        const auto hand = isLeft ? player.Left : player.Right;
        Crowd(false);
        player.Press(hand);
        for (int i = 0; i < 12; ++i) {
            player.Steer((Quat::Euler(0, 0, static_cast<float>(i) * 110) * Vec3::Up).XY());
            Wait(0.3f);
        }
        player.Steer({});
        player.Release(hand);
        const bool isEmpty = !player.PickerOf(hand).PickedRigidbody();
        player.Hands().DropAll();
        return isEmpty;
    }
    // Each button goes down and up once, without a goal.
    void PressHands()
    {
        for (const auto hand : {player.Left, player.Right}) {
            player.Press(hand);
            Wait(0.3f);
            player.Release(hand);
        }
    }

    /// Clicks once on the label of what lies in another room. Whether he leaves for it.
    bool GoesToOtherRoom(const std::string& room, const std::string& thing)
    {
        // The label is clicked from a room in which the thing isn't. True as soon as the room
        // changes, whichever room he comes to, so callers check with GetsTo whether it was the
        // right way.
        RoomStorage::Instance()->StartRoom(room);
        Wait(2);
        LieDownSomewhere();
        Wait(2);
        const int left = RoomNow();
        // What matters is which thing the game itself finds labelled under the pointer, not where
        // the pointer was sent.
        const auto isPointedAt = [&] {
            const GameEntity* labelled = GameEntityHintDisplayer::ThingLabelledAt(Input::MousePosition());
            return labelled && labelled->Name() == thing;
        };
        for (int i = 0; i < 5 && !isPointedAt(); ++i) // While the view turns to him it moves.
            for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
                if (label && label->IsVisible() && label->TargetGameEntity()->Name() == thing)
                    player.PointAt(ScreenRectOf(*label->coreUiRectTransform).Center());
        player.Hold("mouse: 0", 0.1f);
        return Until([&] { return RoomNow() != left; }, 12);
    }
    // Meant to follow a click that is already under way: nothing is pressed here. Near enough is
    // 0.8 from his head to the bounds of the thing; both sides are squared, which spares a root.
    bool GetsTo(const std::string& thing)
    {
        const auto isThere = [&] {
            GameEntity* found = Prop(thing); // None while he is in another room.
            return found && found->GetBoundsSafely().DistanceSquared(Head()) < 0.8f * 0.8f;
        };
        return Until(isThere, 25);
    }

    /// Clicks once on something that twinkles, and on the coin if that doesn't come to him.
    bool EarnCoinByClicks()
    {
        // The count from before is kept, so coins he has already don't matter. A card that is over
        // counts as caught, too, as no more can be asked of it then.
        const HouseTreasureSpawner& treasures = *HouseTreasureSpawner::Instance();
        const int before = treasures.CollectedTreasuresCount();
        const auto hasIt = [&] { return IsOver() || treasures.CollectedTreasuresCount() > before; };
        GameEntity* twinkling = nullptr;
        for (int tries = 0; tries < 30 && !twinkling; ++tries) {
            LieDownSomewhere();
            Wait(0.5f);
            for (const Ref<GameEntity>& thing : GameEntityStorage::ActiveAll())
                if (thing && treasures.TreasureIn(thing) && IsSeen(thing))
                    twinkling = thing;
        }
        if (!twinkling)
            return false;
        // Copied now, because the tale at the end is told after he has slept there, when the thing
        // may be gone.
        const std::string name = twinkling->Name();
        // The first click sends him to the twinkling thing. If a coin then lies about and isn't
        // his yet, 1.5 seconds later a second click goes to the coin.
        PointAtVisible(twinkling);
        player.Hold("mouse: 0", 0.1f);
        const float begin = Now();
        const auto coin = [] { return TestGame::Find("Dream coin (copy)"); };
        Until([&] { return hasIt() || coin(); }, 20);
        const float sleeps = Now() - begin;
        Wait(1.5f);
        if (!hasIt() && coin()) {
            player.PointAt(coin()->transform->Position());
            player.Hold("mouse: 0", 0.1f);
            Until(hasIt, 8);
        }
        if (std::getenv("PILOT_TELLS"))
            Say(Strings::Format("{0}: the coin comes after {1:f1} s, {2}", name, sleeps,
                hasIt() ? "and he has it" : "but he hasn't got it"));
        return hasIt();
    }

    /// Sends him to the thing of a line by one click, from somewhere in its room. Whether the line is full
    /// before he rests.
    bool ClickOn(int lineIndex, std::optional<Vec3> onItsSide = std::nullopt)
    {
        // One click and then no more help. He may take up to 30 seconds, but the try ends early if
        // he lies still before the line is full.
        const Ref<Mission> line = Card().Missions()[lineIndex];
        Ref<GameEntity> thing;
        // Parts of his own body can be objectives as well, and he can't be sent to those, so they
        // are passed over.
        for (const auto& objective : line->Objectives())
            if (!IsHis(objective->AchieverEntity()))
                thing = objective->AchieverEntity();
        // Repeated if he has left the room while he settled, because then a click couldn't hit the
        // thing.
        do {
            if (RoomOf(thing) != RoomNow()) {
                RoomStorage::Instance()->StartRoom(RoomOf(thing));
                Wait(2);
            }
            LieDownSomewhere();
            Wait(2);
        } while (RoomOf(thing) != RoomNow()); // Through the hatch.
        // The side is given in half sizes of the bounds: {-0.4, -0.5, -1} is a bit left of the
        // middle, halfway down, on the face toward smaller z. Without one, any part in view will
        // do.
        if (onItsSide) {
            const Bounds box = thing->GetBoundsSafely();
            player.PointAt(box.center + Scale(*onItsSide, box.extents));
        } else {
            PointAtVisible(thing);
        }
        player.Hold("mouse: 0", 0.1f);
        Vec3 place = Head();
        float restsSince = Now();
        const auto isFull = [&] { return IsOver() || line->Progress() >= 1; };
        // The clock starts again whenever his head is more than 0.1 from where it was last noted,
        // so slow crawling doesn't count as rest. Four seconds within that distance do.
        const auto rests = [&] {
            if (Distance(Head(), place) > 0.1f) {
                place = Head();
                restsSince = Now();
            }
            return Now() - restsSince > 4;
        };
        Until([&] { return isFull() || rests(); }, 30);
        if (std::getenv("PILOT_TELLS"))
            Say(Strings::Format("{0} {1}", isFull() ? "reaches" : "misses", thing));
        return isFull();
    }

    /// Sends him by one click to the ring of a line with its thing in hand, be it onto what already lies
    /// there. Whether it comes to lie in there, too.
    bool BringToRing(int lineIndex, HisPlayer::Button hand, GameEntity* other = nullptr)
    {
        // The thing is in his hand from the start, so the click on the ring has to mean bringing
        // it. With "other" the ring is already covered by that, and the click goes to it and not
        // to the floor.
        const auto line = Card().Missions()[lineIndex]->Get<MissionPlaceObject>();
        GameEntity* thing = line->Objectives()[0]->AchieverEntity();
        const Vec3 ring = line->Destination()->transform->Position();
        // A ray toward the ring has to end within 0.1 of it; otherwise furniture or he himself is
        // in between, and the click would mean something else.
        const auto isSeen = [ring] {
            const Ray ray = Camera::Main()->ScreenRay(Camera::Main()->WorldToScreen(ring).XY());
            return Distance(Physics::Raycast(ray.origin, ray.direction).point, ring) < 0.1f;
        };
        // The first round always lays him down. Then it goes on until he is at least 1.5 away with
        // the ring in view, or gives up after 50.
        for (int tries = 0; tries < 50 && (tries == 0 || Distance(player.Chest(), ring) < 1.5f || !isSeen());
             ++tries)
            LieDownSomewhere();
        if (other)
            Stagehand::Move(other, ring + Vec3::Up * (other->GetBoundsSafely().extents.y + 0.03f));
        Rigidbody& held = Stagehand::Body(thing);
        held.Position(player.Hand(hand) + Vec3::Up * 0.35f);
        Wait(0.05f);
        player.PickerOf(hand).attacher->Attach(&held);
        Wait(1);
        player.PointAt(other ? At(other)() : ring);
        player.Hold("mouse: 0", 0.1f);
        // The full time passes even if the thing is there sooner, so that one which rolls out
        // again is not counted.
        Wait(8);
        player.Hands().DropAll();
        Wait(1);
        constexpr float radius = 0.5f;
        // Judged by the distance along the floor, with the height left out. If another thing lay
        // there first, it must not have been pushed out either.
        return ProjectOnPlane(At(thing)() - ring, Vec3::Up).Length() < radius &&
            (!other || ProjectOnPlane(At(other)() - ring, Vec3::Up).Length() < radius);
    }

    /// The player steers him to the ring of a line with its thing in hand, and stops about there. Whether the
    /// line is done.
    bool StopsAtRing(int lineIndex, HisPlayer::Button hand)
    {
        // No click is needed here: he is steered near and then stops at a random distance of up to
        // 0.8 from the ring. Within five seconds the line has to be done without the player.
        const Ref<Mission> line = Card().Missions()[lineIndex];
        GameEntity* thing = line->Objectives()[0]->AchieverEntity();
        const Vec3 ring = line->As<MissionPlaceObject>()->Destination()->transform->Position();
        do
            LieDownSomewhere();
        while (Distance(player.Chest(), ring) < 1.3f);
        Give(hand, thing);
        CrawlTo(At(ring), chance.Range(0.0f, 0.8f), 10);
        const bool isDone = Until([&] { return line->HasCompleted(); }, 5);
        player.Hands().DropAll();
        Wait(1);
        return isDone;
    }

    /// The player steers him right across the ring in which a line's thing lies. Whether that stays there.
    bool StaysUnderHim(int lineIndex, Vec3 way)
    {
        // He starts 0.9 before the ring and is steered to a point one metre past it, so that all
        // of him passes over the thing.
        const Ref<Mission> line = Card().Missions()[lineIndex];
        GameEntity* thing = line->Objectives()[0]->AchieverEntity();
        const Vec3 ring = line->Destination()->transform->Position();
        Stagehand::Move(thing, ring + Vec3::Up * (thing->GetBoundsSafely().extents.y + 0.03f));
        PutMan(ring - way * 0.9f, way);
        Wait(1.5f);
        // Noted after everything has settled, and so without the small drop with which the thing
        // was laid there.
        const Vec3 place = At(thing)();
        // The product is how far his chest has got along the way, counted from the ring. At 0.7
        // beyond it he has crossed; the limit of six seconds ends a try in which he gets stuck.
        Crawl(
            At(ring + way), [&] { return Dot(player.Chest() - ring, way) > 0.7f; }, 6);
        if (std::getenv("PILOT_TELLS"))
            Say(Strings::Format("{0} is shoved {1:f2} m", thing, Distance(place, At(thing)())));
        // Both are asked: the line still has to be done, and the thing must have moved less than
        // 0.3, as it could be shoved a good way within the ring.
        return line->HasCompleted() && Distance(place, At(thing)()) < 0.3f;
    }

    /// From somewhere in its room, with the thing in that hand.
    bool SendByLabel(GameEntity* place, GameEntity* thing, HisPlayer::Button hand, bool isByFinger = false)
    {
        // True means that the click was made, not that it led to anything; the callers watch for
        // that. False means that no label was in view from any of up to 50 places.
        if (RoomOf(place) != RoomNow()) {
            RoomStorage::Instance()->StartRoom(RoomOf(place));
            Wait(2);
        }
        const GameEntityHintDisplayer* label = nullptr;
        // A place that is loose itself, such as a stool, is stood elsewhere each time. The label
        // counts only if he is more than 1.5 from it, so that he has some way to go. Null for the
        // thing leaves his hands as they are.
        for (int tries = 0; tries < 50 && !label; ++tries) {
            if (IsLoose(place))
                StandUpSomewhere(place);
            LieDownSomewhere();
            if (thing)
                Give(hand, thing);
            if (Distance(player.Chest(), At(place)()) > 1.5f)
                label = LabelOf(place);
        }
        if (!label)
            return false;
        const auto middle = [label] { return ScreenRectOf(*label->coreUiRectTransform).Center(); };
        // As the picture moves, the label's middle is asked for again each time until the game
        // finds the right thing under the pointer.
        for (int i = 0; i < 5 && GameEntityHintDisplayer::ThingLabelledAt(Input::MousePosition()) != place;
             ++i)
            player.PointAt(middle()); // The picture moves.
        if (isByFinger)
            TouchAt(middle());
        else
            player.Hold("mouse: 0", 0.1f);
        return true;
    }
    /// Sends him by one click on its label to where a line wants the thing in his hand. Whether that comes to
    /// lie there, and stays.
    bool BringByLabel(int lineIndex, HisPlayer::Button hand)
    {
        // By these cards' order, the first objective is what he carries and the second where it
        // belongs.
        const Ref<Mission> line = Card().Missions()[lineIndex];
        line->overrideCompleteCountDown.enabled = false; // It may be lost again.
        GameEntity *thing = line->Objectives()[0]->AchieverEntity(),
                   *place = line->Objectives()[1]->AchieverEntity();
        if (!SendByLabel(place, thing, hand))
            return false;
        const float begin = Now();
        float fullSince = begin;
        // As long as the line isn't full, the start is moved up to now. Three seconds without a
        // break are needed, so a thing that touches the place and falls off begins the count
        // again.
        const auto stays = [&] {
            if (line->Progress() < 1)
                fullSince = Now();
            return Now() - fullSince > 3;
        };
        // The 23 seconds are 20 for the way and the three in which it has to stay.
        const bool isThere = Until(stays, 23);
        if (std::getenv("PILOT_TELLS"))
            Say(Strings::Format("{0} on {1}: {2:f1} s", thing, place, isThere ? fullSince - begin : 99));
        player.Hands().DropAll();
        return isThere;
    }
    /// How long it takes him to bump what a line asks for, once he is sent there by its label.
    float BumpByLabel(int lineIndex, HisPlayer::Button hand, bool isByFinger)
    {
        // A try that fails gives this much or a little more, so the caller's limit of 40 rejects
        // it without a separate sign.
        constexpr float longest = 40;
        const Ref<Mission> line = Card().Missions()[lineIndex];
        GameEntity *thing = line->Objectives()[0]->AchieverEntity(),
                   *target = line->Objectives()[1]->AchieverEntity();
        // If he is to bump with a part of himself, there is nothing to put in his hand.
        if (!SendByLabel(target, IsHis(thing) ? nullptr : thing, hand, isByFinger))
            return longest;
        const float begin = Now();
        // The line can be gone once it is done or the card has been won, so a missing one counts
        // as success.
        const bool isDone = Until([&] { return IsOver() || !line || line->Progress() >= 1; }, longest);
        if (std::getenv("PILOT_TELLS"))
            Say(Strings::Format("{0} bumps {1}: {2:f1} s", thing, target, isDone ? Now() - begin : 99));
        return Now() - begin;
    }

    /// He rests beside what a line wants the thing in his hand bumped on, and the player may hold that hand's
    /// button. Whether the line is full before long.
    bool BumpsAtRest(int lineIndex, bool isButtonHeld)
    {
        // He is laid 0.6 before the near side of the target with his head toward it, and nothing
        // is steered. If the player holds the button, the hand is the player's and the line should
        // stay unfilled.
        const Ref<Mission> line = Card().Missions()[lineIndex];
        const Bounds target = line->Objectives()[1]->AchieverEntity()->GetBoundsSafely();
        while (!LieDown({target.center.x + chance.Range(-0.4f, 0.4f), 0, target.Min().z - 0.6f}, 0))
            ;
        // Pressed before the thing is in his hand, since a press that comes later could mean
        // something else, such as letting go.
        if (isButtonHeld)
            player.Press(player.Right);
        Give(player.Right, line->Objectives()[0]->AchieverEntity());
        return Until([&] { return IsOver() || !line || line->Progress() >= 1; }, 12);
    }

    /// Steers him at the stool on which the thing in his hand belongs. Whether that stands in the end.
    bool CrawlsAtStool(bool isLyingFirst)
    {
        // He is steered straight at the stool for about four seconds, well beyond what the way
        // takes, so that he runs into it if he doesn't stop by himself.
        GameEntity *thing = Card().KeyAchieverAt(0),
                   *stool = Card().Missions()[0]->Objectives()[1]->AchieverEntity();
        // Between 1.2 and 2.5 away: far enough to arrive crawling, and near enough to arrive in
        // time.
        do {
            StandUpSomewhere(stool);
            LieDownSomewhere();
        } while (
            Distance(player.Chest(), At(stool)()) < 1.2f || Distance(player.Chest(), At(stool)()) > 2.5f);
        // Tipped on its side at first, the stool has to be stood up on the way for the try to
        // count.
        if (isLyingFirst)
            Stagehand::Turn(stool, Quat::Euler(0, 0, 90));
        Give(player.Right, thing);
        const auto seen = [](Vec3 point) { return Camera::Main()->WorldToScreen(point).XY(); };
        for (int i = 0; i < 14; ++i) {
            player.Steer((seen(At(stool)()) - seen(player.Chest())).Normalized());
            Wait(0.3f);
        }
        player.Steer({});
        // The angle between the stool's own up and the true one. A stool that has merely turned
        // about its axis gives 0, and one on its side 90.
        const float tilt = Angle(Stagehand::Body(stool).Rotation() * Vec3::Up, Vec3::Up);
        player.Hands().DropAll();
        return tilt < 20;
    }

    /// What is to sit on the stool lies beside it, a little farther off than that. Gives what the hand takes.
    GameEntity* TakeFromBesideItsPlace(bool isSteered)
    {
        // The stool is at 0.9 from his chest and the thing at 1.0 to 1.3, turned 35 degrees from
        // each other. By distance alone the hand would choose the stool.
        meant = Card().KeyAchieverAt(0);
        GameEntity* stool = Card().Missions()[0]->Objectives()[1]->AchieverEntity();
        const auto fits = [](Vec3 place, float radius) {
            return std::abs(place.x) < 3.4f && std::abs(place.z) < 2.4f &&
                IsFree({place.x, 0.4f, place.z}, radius);
        };
        Vec3 place, beside;
        do {
            LieDownSomewhere();
            const Vec3 ahead = Man().Walker()->Crawler()->DirForward();
            const float angle = chance.Range(-50.0f, 50.0f), side = chance.Range(0, 2) ? 35.0f : -35.0f;
            place = player.Chest() + Quat::Euler(0, angle, 0) * ahead * chance.Range(1.0f, 1.3f);
            beside = player.Chest() + Quat::Euler(0, angle + side, 0) * ahead * 0.9f;
        } while (!fits(place, 0.25f) || !fits(beside, 0.3f));
        Stagehand::Turn(stool, {});
        Stagehand::Move(stool, {beside.x, stool->GetBoundsSafely().extents.y + 0.02f, beside.z});
        Stagehand::Move(meant, {place.x, meant->GetBoundsSafely().extents.y + 0.02f, place.z});
        Wait(0.7f);
        // The hand for the stool and not for the thing, which makes the wrong choice the easier
        // one.
        const auto hand = player.HandFor(At(stool)());
        const auto seen = [](Vec3 point) { return Camera::Main()->WorldToScreen(point).XY(); };
        const auto taken = [&] { return GameEntity::GetFrom(player.PickerOf(hand).PickedRigidbody()); };
        player.Press(hand);
        // Steered, the push goes toward the thing but up to 20 degrees off, and so sometimes more
        // than halfway to the stool. Otherwise the press alone has to do.
        if (isSteered) {
            const Vec2 way = (seen(At(meant)()) - seen(player.Hand(hand))).Normalized();
            player.Steer((Quat::Euler(0, 0, chance.Range(-20.0f, 20.0f)) * Vec3(way.x, way.y, 0)).XY());
        }
        Until(taken, 4);
        player.Steer({});
        player.Release(hand);
        GameEntity* got = taken();
        player.Hands().DropAll();
        Wait(8); // Until what he has refused is forgotten.
        return got;
    }

private:
    // The doubled braces stand for single ones in the format. The step lets the game see the key
    // before the next one is set, so that a press and a release can't fall into one frame.
    void SetKey(const char* key, bool isDown)
    {
        Play(Strings::Format("- {{frame: 1, key: {0}, state: {1}}}", key, isDown ? "down" : "up"));
        Step();
    }
    /// What glows, as the hand is about to take it.
    GameEntity* MarkedFor(HisPlayer::Button hand) const
    {
        // The first allowed body stands for all. Null if there is no list or it is empty, which
        // callers take as nothing being marked.
        const auto* marked = player.PickerOf(hand).AttachTrigger()->AllowedRigidbodies();
        return marked && !marked->empty() ? GameEntity::GetFrom(marked->front()) : nullptr;
    }
    // Two conditions: its middle lies in the picture with a margin of three percent at each edge,
    // and the first thing a ray from the camera meets there is the thing itself.
    static bool IsSeen(GameEntity* thing)
    {
        const Vec3 point = thing->GetBoundsSafely().center, at = Camera::Main()->WorldToViewport(point);
        const Ray ray = Camera::Main()->ScreenRay(Camera::Main()->WorldToScreen(point).XY());
        return std::abs(at.x - 0.5f) < 0.47f && std::abs(at.y - 0.5f) < 0.47f &&
            GameEntity::GetFrom(Physics::Raycast(ray.origin, ray.direction).collider) == thing;
    }
    /// Shuffled.
    std::vector<Ref<GameEntity>> LooseThings()
    {
        // Each element is swapped with one drawn from those up to and including itself, which
        // makes all orders equally likely. The upper end of the range isn't drawn, hence the + 1.
        std::vector<Ref<GameEntity>> things;
        for (const Ref<GameEntity>& thing : GameEntityStorage::ActiveAll())
            if (thing && IsLoose(thing))
                things.push_back(thing);
        for (size_t i = 1; i < things.size(); ++i)
            std::swap(things[i], things[chance.Range(0, static_cast<int>(i) + 1)]);
        return things;
    }
    /// Somewhere so far from the hand that is for what is meant.
    bool Lay(GameEntity* thing, float least, float most)
    {
        // The meant thing is kept within 100 degrees of ahead, and others may lie anywhere. If
        // false comes back, the thing may still have been moved by one of the tries.
        const float range = thing == meant ? 100 : 180;
        for (int tries = 0; tries < 100; ++tries) {
            const Vec3 place = player.Chest() +
                Quat::Euler(0, chance.Range(-range, range), 0) * Man().Walker()->Crawler()->DirForward() *
                    chance.Range(0.6f, 2.5f);
            // For the meant thing it is the hand nearer to the new place; for all others it is the
            // hand that will go for the meant one, as they are to tempt that one.
            const Vec3 hand = player.Hand(player.HandFor(thing == meant ? place : At(meant)()));
            const float way = ProjectOnPlane(place - hand, Vec3::Up).Length();
            if (way < least || way > most || std::abs(place.x) > 3.4f || std::abs(place.z) > 2.4f ||
                !IsFree({place.x, 0.4f, place.z}, 0.3f))
                continue;
            Stagehand::Move(thing, {place.x, thing->GetBoundsSafely().extents.y + 0.07f, place.z});
            // Bounds are read after the move, so whether it is in the way can be asked only once
            // it lies there. If it is, the next place is tried.
            if (thing == meant || !LiesOnTheWay(thing))
                return true;
        }
        return false;
    }
    /// On the screen, as seen from the hand.
    bool LiesOnTheWay(GameEntity* other) const
    {
        // Directions are compared on the screen, because that is where the player aims. Less than
        // 50 degrees apart and within two metres of the hand, the other thing could be taken for
        // what he means.
        const Vec3 hand = player.Hand(player.HandFor(At(meant)()));
        const auto way = [hand](GameEntity* to) {
            return (Camera::Main()->WorldToScreen(At(to)()) - Camera::Main()->WorldToScreen(hand)).XY();
        };
        return Distance(hand, At(other)()) < 2 && Angle(way(other), way(meant)) < 50;
    }
    /// The nearer one, unless another thing lies right before what the player means.
    std::optional<HisPlayer::Button> FreeHand() const
    {
        // The nearer hand is asked first and the other second. A hand is free if the goal is less
        // than 1.4 from it and nothing is closer within 25 degrees of the way. Things flatter than
        // 0.1 don't count, as a hand passes over them.
        const Vec3 goal = meant->GetBoundsSafely().center;
        const HisPlayer::Button near = player.HandFor(goal);
        for (const auto hand : {near, near == player.Right ? player.Left : player.Right}) {
            const Vec3 palm = player.Hand(hand), way = ProjectOnPlane(goal - palm, Vec3::Up);
            if (way.Length() < 1.4f &&
                std::ranges::none_of(GameEntityStorage::ActiveAll(), [&](const Ref<GameEntity>& thing) {
                    if (!thing || thing == meant || IsHis(thing) || thing->GetBoundsSafely().Size().y < 0.1f)
                        return false;
                    const Vec3 its = ProjectOnPlane(thing->GetBoundsSafely().center - palm, Vec3::Up);
                    return its.Length() < way.Length() && Angle(its, way) < 25;
                }))
                return hand;
        }
        return std::nullopt;
    }
    /// As a person would: at its middle, or else at another part that shows, and where no ring says that a
    /// click would mean his hand or foot.
    void PointAtVisible(GameEntity* thing)
    {
        // Goes from the middle outward: at reach 0 all four ways are the same point, then come 40
        // and 70 percent of the half size. A point has to show the thing, and the mouse there has
        // to mean moving and not a hand or foot. If none is found, the middle is used.
        const auto mouse = Man().GetBelow<PlayerInputActionByMouse>();
        const Bounds box = thing->GetBoundsSafely();
        for (const float reach : {0.0f, 0.4f, 0.7f})
            for (const Vec3 way : {Vec3::Up, Vec3::Left, Vec3::Right, Vec3::Down}) {
                const Vec3 point = box.center + Scale(way, box.extents) * reach;
                const Ray ray = Camera::Main()->ScreenRay(Camera::Main()->WorldToScreen(point).XY());
                if (GameEntity::GetFrom(Physics::Raycast(ray.origin, ray.direction).collider) != thing)
                    continue;
                player.PointAt(point);
                if (mouse->MouseHoverInput() == &mouse->moveInput)
                    return;
            }
        player.PointAt(box.center);
    }
    // The thing has to be an objective's own; what stands beside it or carries it isn't of the
    // card.
    static bool IsOfCard(GameEntity* thing)
    {
        return std::ranges::any_of(Card().Objectives(),
            [thing](const auto& objective) { return objective->AchieverEntity() == thing; });
    }
    static bool IsLoose(GameEntity* thing)
    {
        // Exactly one body that physics moves, no part of him, and less than 0.9 along its longest
        // side. Furniture and things made of several jointed bodies are left out by this.
        const auto bodies = thing->GetAllBelow<Rigidbody>();
        const Rigidbody* body = bodies.size() == 1 ? bodies.front() : nullptr;
        const Vec3 size = thing->GetBoundsSafely().Size();
        return body && !body->Kinematic() && !IsHis(thing) && std::max({size.x, size.y, size.z}) < 0.9f;
    }
    /// But for what is loose there, and will be somewhere else.
    static bool IsFree(Vec3 place, float radius)
    {
        // What belongs to no entity, such as a wall, blocks the place, and so do he himself and
        // whatever isn't loose.
        return std::ranges::none_of(Physics::OverlapSphere(place, radius), [](const Collider* solid) {
            GameEntity* thing = GameEntity::GetFrom(solid);
            return !thing || IsHis(thing) || !IsLoose(thing);
        });
    }
    // Null if there is no such label or it isn't in view at the moment; it can vanish again when
    // he or the view moves.
    static const GameEntityHintDisplayer* LabelOf(GameEntity* thing)
    {
        for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
            if (label && label->IsVisible() && label->TargetGameEntity() == thing)
                return label;
        return nullptr;
    }
    void TouchAt(Vec2 place)
    {
        // A touch that begins and ends at one point with a tenth of a second between, which makes
        // it a tap and not a drag.
        for (const char* phase : {"Began", "Ended"}) {
            Play(Strings::Format(
                "- {{frame: 1, touch: 0, phase: {0}, pos: [{1}, {2}]}}", phase, place.x, place.y));
            Wait(0.1f);
        }
    }
    void Give(HisPlayer::Button hand, GameEntity* thing)
    {
        // Attaching takes a second to settle, so callers can act at once afterwards. Whatever the
        // hand held before isn't dropped here.
        if (thing->OwnerRoom() != RoomStorage::CurrentRoomInScene())
            thing->MoveToRoom(RoomStorage::CurrentRoomInScene());
        Rigidbody& held = Stagehand::Body(thing);
        held.Position(player.Hand(hand) + Vec3::Up * 0.35f);
        Wait(0.05f);
        player.PickerOf(hand).attacher->Attach(&held);
        Wait(1);
    }
    void StandUpSomewhere(GameEntity* thing)
    {
        Vec3 place;
        do
            place = {chance.Range(-3.2f, 3.2f), 0.4f, chance.Range(-2.0f, 2.2f)};
        while (!IsFree(place, 0.35f));
        // Turned first and moved second: its height over the floor comes from its bounds, and
        // those of a stool on its side would be different.
        Stagehand::Turn(thing, {});
        Stagehand::Move(thing, {place.x, thing->GetBoundsSafely().extents.y + 0.02f, place.z});
    }
    void LieDownSomewhere()
    {
        // Goes on until a spot is free, without a limit, so it needs a room with some open floor.
        while (!LieDown({chance.Range(-2.8f, 2.8f), 0, chance.Range(-1.8f, 1.8f)}))
            ;
    }
    bool LieDown(Vec3 place) { return LieDown(place, chance.Range(0.0f, 360.0f)); }
    // Gives false without having touched him if he wouldn't fit. Three spheres along his length
    // are tested, at his chest and 0.4 and 0.8 behind it, as his legs stretch out backward. After
    // a true, 1.5 seconds have passed.
    bool LieDown(Vec3 place, float yaw)
    {
        const Vec3 forward = Quat::Euler(0, yaw, 0) * Vec3::Forward;
        for (const float behind : {0.0f, 0.4f, 0.8f}) // With his legs in the stove he couldn't move.
            if (!IsFree(place - forward * behind + Vec3::Up * 0.45f, 0.4f))
                return false;
        PutMan(place + Vec3::Up * 0.06f, forward);
        Wait(1.5f);
        return true;
    }

    // Layers 0 and 9. His own body is on neither, or a thing hidden behind him could not be found
    // through him.
    static constexpr LayerMask groundAndLoose{1u << 0 | 1u << 9};

    HisPlayer player;
    RandomGenerator chance;
    // Chosen anew by nearly every try. It is a reference that turns empty when the thing is
    // destroyed, so those that run on after a wait ask it first.
    Ref<GameEntity> meant;
    // Belongs to the last try, and is true only if the hand was full with something else; an empty
    // hand leaves it false.
    bool takesAnother = false;
};

}

TEST(GraspDuringCards, TakesWhatTheCardIsAboutOrAnotherThingAsThePlayerMeans)
{
    // The seed with which the whole run was started, or 1 if none was given.
    const int seed = PlayGame::Seeded().seed.value_or(1);
    int ofCard = 0, others = 0;
    // Five cards with two controls and four tries each make 40. Even tries mean the card's thing
    // and odd ones another, so 20 fall to each count.
    for (const auto& [scene, card] : {std::pair{"Morning", "breakfast"}, {"Aunt", "dog"},
             {"Marrow", "coffee"}, {"Attic", "trap"}, {"Aunt", "tidy"}})
        for (const Controls controls : {Controls::Pad, Controls::Keys}) {
            SCOPED_TRACE(card);
            CardRoom room(controls, seed, scene);
            ASSERT_TRUE(room.Begin(card));
            for (int i = 0; i < 4; ++i) {
                room.Strew(i % 2 == 0);
                (i % 2 == 0 ? ofCard : others) += room.Take();
            }
        }
    std::printf("of the card %d, others %d of 20\n", ofCard, others);
    EXPECT_GE(ofCard, 18);
    EXPECT_GE(others, 18);
}

TEST(GraspDuringCards, InTheThickOfOtherThingsHeHardlyEverTakesAWrongOneTwice)
{
    const int seed = PlayGame::Seeded().seed.value_or(1);
    // The limits differ by what is meant: among several things of the card the wrong one is taken
    // more easily.
    struct Row
    {
        bool isCardsMeant;
        Controls controls;
        int leastWithinTwo, mostWrongTwice; ///< Of 20.
    };
    for (const Row& row : {Row{true, Controls::Pad, 16, 2}, {true, Controls::Keys, 16, 2},
             {false, Controls::Pad, 17, 2}, {false, Controls::Keys, 17, 2}})
    {
        int atOnce = 0, atSecond = 0, wrongTwice = 0;
        for (const auto& [scene, card] : {std::pair{"Aunt", "crab"}, {"Morning", "breakfast"},
                 {"Aunt", "dog"}, {"Marrow", "coffee"}, {"Aunt", "tidy"}})
        {
            SCOPED_TRACE(card);
            std::optional<CardRoom> room;
            // "i" counts the tries that are valid, and "games" the games begun, so that a
            // restarted card gets a new seed and doesn't repeat the same play.
            for (int i = 0, games = 0; i < 4; ++i) {
                const auto isOver = [] { return !CardPilot::In(CardPilot::Phase::DoMission)(); };
                if (!room || isOver()) {
                    room.emplace(row.controls, seed + games++, scene);
                    ASSERT_TRUE(room->Begin(card));
                }
                room->Crowd(row.isCardsMeant);
                const std::vector<Ref<GameEntity>> got = room->Grabs(2);
                if (isOver()) { // What he did has won it: that try doesn't count.
                    --i;
                    continue;
                }
                const bool hasIt = got.back() == room->Meant();
                atOnce += hasIt && got.size() == 1;
                atSecond += hasIt && got.size() == 2;
                // Both hands-full results have to be wrong ones: a try that ended with an empty
                // hand is a miss, but no mistake of this kind.
                wrongTwice += !hasIt && got.front() && got.back();
            }
        }
        std::printf("in the thick: at once %d, at the second try %d, wrong twice %d of 20\n", atOnce,
            atSecond, wrongTwice);
        EXPECT_GE(atOnce + atSecond, row.leastWithinTwo) << testing::PrintToString(row.controls);
        EXPECT_LE(wrongTwice, row.mostWrongTwice) << testing::PrintToString(row.controls);
    }
}

TEST(GraspDuringCards, SteeredAtTheStoolBelowItHeGoesForTheCardsThing)
{
    const int seed = PlayGame::Seeded().seed.value_or(1);
    int taken = 0;
    // Ten tries with each control, added up to one count of 20.
    for (const Controls controls : {Controls::Pad, Controls::Keys}) {
        CardRoom room(controls, seed, "Morning");
        ASSERT_TRUE(room.Begin("breakfast"));
        for (int i = 0; i < 10; ++i)
            taken += room.TakeFromStool();
    }
    std::printf("from the stool: %d of 20\n", taken);
    EXPECT_GE(taken, 16) << "now and then it rolls off before he has it";
}

TEST(GraspDuringCards, TakesTheCupFromTheSinkWhileThePlayerGoesOnPushing)
{
    CardRoom room(Controls::Pad, PlayGame::Seeded().seed.value_or(1), "Marrow");
    ASSERT_TRUE(room.Begin("coffee"));
    int taken = 0;
    constexpr int tries = 32;
    for (int i = 0; i < tries; ++i)
        taken += room.TakeFromSink(2.5f);
    std::printf("from the sink: %d of %d\n", taken, tries);
    // In whole numbers two thirds of 32 are 21.
    EXPECT_GE(taken, tries * 2 / 3) << "his hand stops before it";
}

TEST(GraspDuringCards, GoesForWhatTheCardIsAboutBeyondHisReachRatherThanTakeWhatLiesBesideHim)
{
    const int seed = PlayGame::Seeded().seed.value_or(1);
    struct Row
    {
        Controls controls;
        int least, mostOthers; ///< Of 20.
    };
    for (const Row& row : {Row{Controls::Pad, 13, 2}, {Controls::Keys, 14, 4}, {Controls::Mouse, 13, 1}}) {
        int ofCard = 0, others = 0;
        // Twenty tries for each control. The two counts needn't add up to 20, as he may also come
        // back with nothing.
        for (const auto& [scene, card] : {std::pair{"Morning", "breakfast"}, {"Aunt", "dog"},
                 {"Marrow", "coffee"}, {"Attic", "trap"}, {"Aunt", "tidy"}})
        {
            CardRoom room(row.controls, seed, scene);
            ASSERT_TRUE(room.Begin(card));
            for (int i = 0; i < 4; ++i) {
                room.StrewOutOfReach();
                ofCard += room.Take();
                others += room.TakesAnother();
            }
        }
        std::printf("beyond his reach: of the card %d, others %d of 20\n", ofCard, others);
        EXPECT_GE(ofCard, row.least) << testing::PrintToString(row.controls);
        EXPECT_LE(others, row.mostOthers) << testing::PrintToString(row.controls);
    }
}

// Getting the card's thing is wanted, but what is really tested is that the dropped thing is left
// alone. That is why the second limit is strict and the first one is lenient.
TEST(GraspDuringCards, AfterAShortPushItDoesNotTakeAgainWhatItHasJustLetGo)
{
    CardRoom room(Controls::Keys, PlayGame::Seeded().seed.value_or(1), "Morning");
    ASSERT_TRUE(room.Begin("exercise"));
    int ofCard = 0, others = 0;
    for (int i = 0; i < 8; ++i) {
        ofCard += room.TakeAfterAShortPush() == room.Meant();
        others += room.TakesAnother();
    }
    std::printf("after a short push: of the card %d, others %d of 8\n", ofCard, others);
    EXPECT_LE(others, 1);
    EXPECT_GE(ofCard, 2) << "now and then he lets go of the button before the hand has got there";
}

TEST(GraspDuringCards, ByKeysItTakesWhatTouchesHisCapAndNotTheStoolBesideIt)
{
    int ofCard = 0, others = 0;
    // Twelve tries facing it and twelve with it at his side, each in a game of its own.
    for (const bool isFacingIt : {true, false}) {
        CardRoom room(Controls::Keys, PlayGame::Seeded().seed.value_or(1), "Morning");
        ASSERT_TRUE(room.Begin("breakfast"));
        for (int i = 0; i < 12; ++i) {
            ofCard += room.TakeFromBesideHisCap(isFacingIt) == room.Meant();
            others += room.TakesAnother();
        }
    }
    std::printf("at his cap: of the card %d, others %d of 24\n", ofCard, others);
    EXPECT_GE(ofCard, 18);
    EXPECT_LE(others, 5);
}

TEST(GraspDuringCards, OfTwoThingsOfTheCardItTakesTheOneWhoseLineIsOpenAndElseTheNearer)
{
    CardRoom room(Controls::Keys, PlayGame::Seeded().seed.value_or(1), "Aunt");
    ASSERT_TRUE(room.Begin("tea"));
    // The sock is brought over from wherever it is, so that both lie in one room.
    GameEntity *mug = room.Card().KeyAchieverAt(0), *sock = room.Card().KeyAchieverAt(1);
    sock->MoveToRoom(RoomStorage::CurrentRoomInScene());
    int farther[2] = {};
    // The first line is held at no progress, so that what happens by chance doesn't end the card
    // between tries.
    room.Card().Missions()[0]->OverrideProgress(0); // By the sink it would be met, and the card be won.
    for (const bool isDipped : {false, true}) {
        Mission& dip = *room.Card().Missions()[1];
        dip.overrideCompleteCountDown.enabled = false;
        // The flag serves as the progress, 0 or 1. While the dip is open, both things are wanted
        // and the nearer sock should be taken; once it is done, the mug behind it is the one still
        // needed.
        dip.OverrideProgress(isDipped);
        for (int i = 0; i < 8; ++i)
            farther[isDipped] += room.TakesFarther(sock, mug);
    }
    std::printf("the mug behind the sock: %d, once that is dipped %d of 8\n", farther[0], farther[1]);
    EXPECT_LE(farther[0], 2);
    EXPECT_GE(farther[1], 6);
}

TEST(GraspDuringCards, WhatWasDroppedIsHadAgainAtOnceButNotBySteeringAway)
{
    int again[2] = {};
    // Three cards with six tries each make 18 for either way. The first count is to be high and
    // the second near zero.
    for (const bool isSteeredAway : {false, true})
        for (const auto& [scene, card] :
            {std::pair{"Morning", "breakfast"}, {"Aunt", "dog"}, {"Marrow", "coffee"}}) {
            CardRoom room(Controls::Keys, PlayGame::Seeded().seed.value_or(1), scene);
            ASSERT_TRUE(room.Begin(card));
            for (int i = 0; i < 6; ++i)
                again[isSteeredAway] += room.TakesAgain(isSteeredAway);
        }
    std::printf("dropped and had again: %d, steered away from it: %d of 18\n", again[0], again[1]);
    EXPECT_GE(again[0], 10);
    EXPECT_LE(again[1], 2);
}

TEST(GraspDuringCards, TakesTheKeyToWhereTheCardLeadsWithTheCardsThingInTheOtherHand)
{
    const int seed = PlayGame::Seeded().seed.value_or(1);
    for (const Controls controls : {Controls::Pad, Controls::Keys, Controls::Mouse}) {
        CardRoom room(controls, seed, "Attic");
        ASSERT_TRUE(room.Begin("up"));
        // Both ways are tried in the same game, first with the choice left to him.
        for (const bool isAimedAt : {false, true}) {
            int taken = 0;
            for (int i = 0; i < 12; ++i)
                taken += room.TakeKey(isAimedAt);
            std::printf("%s: %d of 12\n", isAimedAt ? "aimed at" : "left to him", taken);
            EXPECT_GE(taken, 10) << testing::PrintToString(controls);
        }
    }
}

TEST(GraspDuringCards, TakesTheThingWhoseLabelHisHandIsDraggedTo)
{
    // By mouse, as it is the pointer that is laid on the label.
    CardRoom room(Controls::Mouse, PlayGame::Seeded().seed.value_or(1), "Morning");
    ASSERT_TRUE(room.Begin("breakfast"));
    int taken = 0;
    for (int i = 0; i < 8; ++i)
        taken += room.TakeByLabel();
    std::printf("by its label %d of 8\n", taken);
    EXPECT_GE(taken, 6);
}

TEST(GraspDuringCards, FromAcrossTheRoomHeGetsWhatHisHandIsDraggedTo)
{
    const int seed = PlayGame::Seeded().seed.value_or(1);
    int taken[2] = {};
    for (const auto& [scene, card] : {std::pair{"Morning", "breakfast"}, {"Aunt", "dog"},
             {"Marrow", "coffee"}, {"Attic", "trap"}, {"Aunt", "tidy"}, {"Aunt", "talk"}})
    {
        SCOPED_TRACE(card);
        CardRoom room(Controls::Mouse, seed, scene);
        ASSERT_TRUE(room.Begin(card));
        for (int i = 0; i < 4; ++i)
            for (const bool isHeld : {false, true})
                taken[isHeld] += room.TakeFromAfar(isHeld);
    }
    std::printf("from across the room: dropped there %d, held there %d of 24\n", taken[0], taken[1]);
    EXPECT_GE(taken[0], 18);
    EXPECT_GE(taken[1], 18);
}

TEST(ClicksDuringCards, OnWhatIsLooseEndWithItInHisHandThoughHeHidesIt)
{
    const int seed = PlayGame::Seeded().seed.value_or(1);
    for (const bool isByFinger : {false, true}) {
        // Index 0 is for things in view, 1 for those he hides. Both are counted afresh for mouse
        // and finger, with 16 tries each.
        int taken[2] = {};
        for (const auto& [scene, card] :
            {std::pair{"Morning", "breakfast"}, {"Aunt", "dog"}, {"Marrow", "coffee"}, {"Attic", "trap"}})
        {
            SCOPED_TRACE(card);
            CardRoom room(Controls::Mouse, seed, scene);
            ASSERT_TRUE(room.Begin(card));
            for (int i = 0; i < 8; ++i)
                taken[i % 2] += room.TakeByClick(i % 2, isByFinger);
        }
        std::printf("clicked: seen %d, hidden by him %d of 16\n", taken[0], taken[1]);
        EXPECT_GE(taken[0], 14) << isByFinger;
        EXPECT_GE(taken[1], 14) << isByFinger;
    }
}

TEST(ClicksDuringCards, OnWhatTwinklesHaveHimNapThereAndCatchTheCoin)
{
    const int seed = PlayGame::Seeded().seed.value_or(1);
    int caught = 0;
    // Two coins are asked of each of the six games, so the second one shows that a treasure can be
    // earned again after the first.
    for (const auto& [scene, card] : {std::pair{"Attic", "snack"}, {"Aunt", "change"}})
        for (int i = 0; i < 3; ++i) {
            SCOPED_TRACE(card);
            CardRoom room(Controls::Mouse, seed + i, scene);
            ASSERT_TRUE(room.Begin(card, false));
            caught += room.EarnCoinByClicks();
            caught += room.EarnCoinByClicks();
        }
    std::printf("caught %d of 12\n", caught);
    EXPECT_GE(caught, 9);
}

TEST(ClicksDuringCards, LeadHimToWhatALineSaysUntilItIsFull)
{
    const int seed = PlayGame::Seeded().seed.value_or(1);
    struct Row
    {
        const char *scene, *card;
        int line, tries;
    };
    // The tries of the rows add up to 25, and one may fail. The line is chosen by its index in the
    // card.
    int full = 0;
    for (const Row& row :
        {Row{"Morning", "alarm", 0, 4}, {"Morning", "dress", 0, 4}, {"Morning", "good", 0, 3},
            {"Aunt", "low", 0, 4}, {"Aunt", "low", 1, 3}, {"Marrow", "tuck", 1, 3}, {"Attic", "good", 0, 4}})
        for (int i = 0; i < row.tries; ++i) {
            SCOPED_TRACE(row.card);
            CardRoom room(Controls::Mouse, seed + i, row.scene);
            ASSERT_TRUE(room.Begin(row.card, false));
            full += room.ClickOn(row.line);
        }
    std::printf("clicks %d of 25\n", full);
    EXPECT_GE(full, 24);
}

TEST(GraspDuringCards, WhereOnlyAnEmptyHandIsLeftToBeWavedItTakesNothing)
{
    for (const Controls controls : {Controls::Pad, Controls::Keys, Controls::Mouse})
        for (const bool isLeft : {false, true}) {
            CardRoom room(controls, PlayGame::Seeded().seed.value_or(1), "Aunt");
            ASSERT_TRUE(room.Begin("talk"));
            // With the line done the card has no more use for a thing in his hand, and a wave
            // through the crowd must not pick one up.
            CardPilot::Card().Missions()[0]->ForceComplete();
            EXPECT_TRUE(room.WavesEmptyHand(isLeft)) << testing::PrintToString(controls) << isLeft;
        }
}

// The presses before the click put his hands into the state of staying empty, and a click on a
// thing has to overrule that.
TEST(ClicksDuringCards, HaveHimTakeAThingThoughHisHandsWereToStayEmpty)
{
    CardRoom room(Controls::Mouse, 2, "Aunt");
    ASSERT_TRUE(room.Begin("talk"));
    CardPilot::Card().Missions()[0]->ForceComplete();
    room.PressHands();
    EXPECT_TRUE(room.TakeByClick(false, false));
}

TEST(ClicksDuringCards, LeadHimAfterTheBiscuitThatHePushesOffTheCounter)
{
    int full = 0;
    // Each try has its own game, because a biscuit that has been eaten ends its line.
    for (int i = 0; i < 8; ++i) {
        CardRoom room(Controls::Mouse, PlayGame::Seeded().seed.value_or(1) + i, "Aunt");
        ASSERT_TRUE(room.Begin("biscuits", false));
        full += room.ClickOn(0);
    }
    std::printf("eaten %d of 8\n", full);
    EXPECT_GE(full, 4);
}

TEST(ClicksDuringCards, OnALabelFromAnotherRoomLeadHimThroughTheDoorAndOn)
{
    int gone = 0, there = 0;
    for (int i = 0; i < 10; ++i) {
        CardRoom room(Controls::Mouse, PlayGame::Seeded().seed.value_or(1) + i, "Aunt");
        ASSERT_TRUE(room.Begin("low", false));
        // By turns from two rooms, so that he is led through different doors. The label is known
        // by the name of the thing, and the lookup after that by the key of the prop.
        gone += room.GoesToOtherRoom(i % 2 ? "Kitchen" : "Bedroom", "Chandelier");
        there += room.GetsTo("fixture_chandelier");
    }
    std::printf("through the door %d of 10, at the chandelier %d\n", gone, there);
    EXPECT_GE(gone, 8);
    EXPECT_GE(there, 7);
}

TEST(ClicksDuringCards, OnTheSideOfTheBedLeadHimIntoIt)
{
    const int seed = PlayGame::Seeded().seed.value_or(1);
    int inBed = 0;
    for (int i = 0; i < 10; ++i) {
        CardRoom room(Controls::Mouse, seed + i, "Morning");
        ASSERT_TRUE(room.Begin("breakfast", false));
        // The ten clicks wander along the bed's side from -0.4 to 0.5 of its half length, at the
        // same height each time.
        inBed += room.ClickOn(1, Vec3{-0.4f + 0.1f * static_cast<float>(i), -0.5f, -1});
    }
    std::printf("in bed %d of 10\n", inBed);
    EXPECT_GE(inBed, 9);
}

TEST(ClicksDuringCards, SentToTheRingWithItsThingInHandHePutsItThere)
{
    CardRoom room(Controls::Mouse, PlayGame::Seeded().seed.value_or(1), "Morning");
    ASSERT_TRUE(room.Begin("exercise", false));
    int there = 0;
    // Both hands by turns. The line's index is 1, whose thing and ring BringToRing looks up
    // itself.
    for (int i = 0; i < 8; ++i)
        there += room.BringToRing(1, i % 2 == 0 ? HisPlayer::Right : HisPlayer::Left);
    std::printf("in the ring %d of 8\n", there);
    EXPECT_GE(there, 5);
}

TEST(GraspDuringCards, OnceHeLiesAtTheRingHePutsTheThingInByHimself)
{
    CardRoom room(Controls::Pad, PlayGame::Seeded().seed.value_or(1), "Morning");
    ASSERT_TRUE(room.Begin("exercise"));
    // The tries share one game, so a line that counted as done for good would make all later ones
    // succeed.
    room.Card().Missions()[1]->overrideCompleteCountDown.enabled = false; // It may be lost again.
    int there = 0;
    for (int i = 0; i < 12; ++i)
        there += room.StopsAtRing(1, i % 2 ? HisPlayer::Left : HisPlayer::Right);
    std::printf("in the ring %d of 12\n", there);
    EXPECT_GE(there, 10);
}

TEST(GraspDuringCards, CrawlingOverTheRingHeLeavesInItWhatHeHasPutThere)
{
    CardRoom room(Controls::Pad, PlayGame::Seeded().seed.value_or(1), "Marrow");
    ASSERT_TRUE(room.Begin("compost"));
    int stays = 0;
    // Eight ways across, 45 degrees apart, so a full circle is covered.
    for (int i = 0; i < 8; ++i)
        stays += room.StaysUnderHim(0, Quat::Euler(0, 45.0f * static_cast<float>(i), 0) * Vec3::Forward);
    std::printf("stays %d of 8\n", stays);
    EXPECT_GE(stays, 7);
}

TEST(GraspDuringCards, WhatWalksInItsRingDoesNotShoveHimAway)
{
    CardRoom room(Controls::Pad, 1, "Marrow");
    ASSERT_TRUE(room.Begin("compost"));
    const Ref<Mission> line = room.Card().Missions()[0];
    const Vec3 ring = line->Destination()->transform->Position();
    GameEntity* stool = room.Prop("1_stool");
    // The stool takes the place of the line's real thing, and then learns to walk, so that it is
    // wanted in the ring and yet wanders.
    line->Objectives()[0]->instance = stool;
    stool->HashtagContainer()->AddHashtag(PropGame::Load<Hashtag>("hashtags/walk"));
    for (int i = 0; i < 6; ++i) {
        const auto way = [i](float angle) {
            return Quat::Euler(0, 60.0f * static_cast<float>(i) + angle, 0) * Vec3::Forward;
        };
        Stagehand::Move(stool, ring + Vec3::Up * (stool->GetBoundsSafely().extents.y + 0.03f));
        // He is laid 0.5 beside the ring and across the line to it. In six rounds of 60 degrees he
        // lies on every side.
        room.PutMan(ring + way(0) * 0.5f, way(90));
        room.Wait(0.7f);
        // Noted after he has settled. In the five seconds after that he gets no push, so if his
        // chest moves, it was the stool.
        const Vec3 before = HisPlayer::Chest();
        room.Wait(5);
        EXPECT_LT(Distance(before, HisPlayer::Chest()), 0.4f);
    }
}

/// What he does may win the card, and then it begins anew.
static bool BeginUnlessInPlay(
    std::optional<CardRoom>& room, Controls controls, const std::string& scene, std::string_view card)
{
    // Kept between calls and raised with each new game, also from one test to the next, so no two
    // games begun here are alike, and what a test plays depends on how many were begun before it.
    static int seed = PlayGame::Seeded().seed.value_or(1);
    if (room && CardPilot::In(CardPilot::Phase::DoMission)())
        return true;
    // The old room is destroyed before the new one is made, so two games are never there at once.
    room.emplace(controls, seed++, scene);
    return room->Begin(card);
}

TEST(ClicksDuringCards, SentToWhatAlreadyLiesInTheRingHePutsTheNextThingBesideIt)
{
    std::optional<CardRoom> room;
    int there = 0;
    for (int i = 0; i < 8; ++i) {
        // An assertion on each round, since the card may have been won by the one before. The
        // things are asked for anew afterwards, as they belong to the new game then.
        ASSERT_TRUE(BeginUnlessInPlay(room, Controls::Mouse, "Marrow", "compost"));
        there += room->BringToRing(1, i % 2 == 0 ? HisPlayer::Right : HisPlayer::Left,
            room->Card().Missions()[0]->Objectives()[0]->AchieverEntity());
    }
    std::printf("both in the ring %d of 8\n", there);
    EXPECT_GE(there, 5);
}

TEST(ClicksDuringCards, SentToWhereItsThingBelongsWithThatInHandHePutsItThere)
{
    // The line is the first one unless a row says otherwise.
    struct Row
    {
        const char *scene, *card;
        int line = 0;
    };
    for (const auto& [scene, card, line] : {Row{"Aunt", "talk"}, {"Morning", "breakfast"}, {"Marrow", "tuck"},
             {"Aunt", "tea"}, {"Attic", "light", 1}})
    {
        SCOPED_TRACE(card);
        std::optional<CardRoom> room;
        int there = 0;
        for (int i = 0; i < 8; ++i) {
            ASSERT_TRUE(BeginUnlessInPlay(room, Controls::Mouse, scene, card));
            there += room->BringByLabel(line, i % 2 == 0 ? HisPlayer::Right : HisPlayer::Left);
        }
        std::printf("%s: there %d of 8\n", card, there);
        EXPECT_GE(there, 6);
    }
}

TEST(ClicksDuringCards, SentToWhatIsToBeBumpedHeGoesOnUntilThatIsDone)
{
    struct Row
    {
        const char *scene, *card;
        int line = 0;
    };
    for (const auto& [scene, card, line] : {Row{"Aunt", "dust", 1}, {"Marrow", "sing"}, {"Marrow", "bad"}}) {
        SCOPED_TRACE(card);
        // Times are collected and sorted, so that the limits can say how many slow tries are
        // allowed.
        std::vector<float> seconds;
        for (int i = 0; i < 8; ++i) {
            CardRoom room(Controls::Mouse, PlayGame::Seeded().seed.value_or(1) + i, scene);
            ASSERT_TRUE(room.Begin(card, false));
            seconds.push_back(
                room.BumpByLabel(line, i % 2 == 0 ? HisPlayer::Right : HisPlayer::Left, i % 4 > 1));
        }
        std::ranges::sort(seconds);
        std::printf("%s: done after %s s\n", card, testing::PrintToString(seconds).c_str());
        // Sorted from the quickest: the sixth of eight has to be below 18, so two may be slower,
        // and the seventh below 40, so at most one may fail altogether.
        EXPECT_LT(seconds[5], 18) << "now and then a table leg catches what he carries on the way";
        EXPECT_LT(seconds[6], 40) << "what leans on the thing has to be drawn back first";
    }
}

TEST(GraspDuringCards, OnceHeRestsBesideWhatIsToBeBumpedHeDoesSoUnlessThePlayerHoldsHisHand)
{
    for (const Controls controls : {Controls::Pad, Controls::Keys})
        for (const bool isButtonHeld : {false, true}) {
            int full = 0;
            for (int i = 0; i < 4; ++i) {
                CardRoom room(controls, PlayGame::Seeded().seed.value_or(1) + i, "Marrow");
                ASSERT_TRUE(room.Begin("sing", false));
                // The room is started here, because Begin was told not to look for a thing of the
                // hands.
                RoomStorage::Instance()->StartRoom("Kitchen");
                room.Wait(2);
                full += room.BumpsAtRest(0, isButtonHeld);
            }
            // Held, not a single one of the four may bump; left alone, three have to.
            EXPECT_TRUE(isButtonHeld ? full == 0 : full >= 3) << full << testing::PrintToString(controls);
        }
}

TEST(GraspDuringCards, TheStoolStandsHoweverHeComesToItWithWhatBelongsThere)
{
    std::optional<CardRoom> room;
    int stands = 0;
    for (int i = 0; i < 12; ++i) {
        ASSERT_TRUE(BeginUnlessInPlay(room, Controls::Pad, "Aunt", "talk"));
        // In every third try, four of the twelve, the stool lies on its side at first.
        stands += room->CrawlsAtStool(i % 3 == 0);
    }
    std::printf("stands %d of 12\n", stands);
    EXPECT_GE(stands, 11);
}

TEST(GraspDuringCards, TakesWhatIsToSitOnTheStoolRatherThanThat)
{
    for (const bool isSteered : {false, true}) {
        int taken = 0, another = 0;
        for (int game = 0; game < 3; ++game) {
            // A new room for each of the three games, so that 36 tries don't hang on one
            // arrangement of furniture; within a game the card is begun again just when it is
            // over.
            std::optional<CardRoom> room;
            for (int i = 0; i < 12; ++i) {
                ASSERT_TRUE(BeginUnlessInPlay(room, Controls::Pad, "Aunt", "talk"));
                const GameEntity* got = room->TakeFromBesideItsPlace(isSteered);
                taken += got == room->Meant();
                // Empty hands count neither as taken nor as another.
                another += got && got != room->Meant();
            }
        }
        std::printf("takes it %d of 36, another %d\n", taken, another);
        EXPECT_GE(taken, isSteered ? 24 : 30) << "steered twenty degrees off, his hand may miss it";
        EXPECT_LE(another, isSteered ? 7 : 2);
    }
}

// He lies there with one thing in each hand, and no button is pressed. Within three seconds he has
// to bring them together himself.
TEST(GraspDuringCards, WhatTheCardWantsTogetherMeetsOnceHeHasBoth)
{
    for (int seed = 1; seed <= 4; ++seed) {
        CardRoom room(Controls::Keys, seed, "Attic");
        ASSERT_TRUE(room.Begin("trap"));
        room.LieDownWith(room.Card().KeyAchieverAt(0), room.Card().KeyAchieverAt(1));
        EXPECT_TRUE(room.Until([&] { return room.Card().Missions()[1]->HasCompleted(); }, 3)) << seed;
    }
}

TEST(GraspDuringCards, WhatIsTurnedAsTheCardWantsStaysSoThoughTheKeyIsStillHeld)
{
    CardRoom room(Controls::Keys, 1, "Attic");
    ASSERT_TRUE(room.Begin("trap"));
    // Just the right hand gets something, the thing that is to be turned.
    room.LieDownWith(room.Card().KeyAchieverAt(1));
    room.Wait(1);
    Mission& turn = *room.Card().Missions()[0];
    turn.overrideCompleteCountDown.enabled = false; // Or it would be done for good.
    // E holds the hand and C, ten frames later, turns what is in it. Neither is let go, so the
    // turn would go on past the goal if nothing stopped it.
    PlayGame::Play("- {frame: 1, key: E, state: down}\n- {frame: 10, key: C, state: down}");
    ASSERT_TRUE(room.Until([&] { return turn.HasCompleted(); }, 8));
    // The wait is hoped to run out: in eight seconds with the key still down the line must not
    // become undone.
    EXPECT_FALSE(room.Until([&] { return !turn.HasCompleted(); }, 8));
    // A new press is a new wish: after C has been up, turning on is allowed and undoes the line.
    PlayGame::Play("- {frame: 1, key: C, state: up}\n- {frame: 10, key: C, state: down}");
    EXPECT_TRUE(room.Until([&] { return !turn.HasCompleted(); }, 8)) << "he may still turn it back";
}

TEST(GraspDuringCards, ATipTellsHowToLetGoOnlyOfWhatTheCardDoesNotWantHeld)
{
    CardRoom room(Controls::Keys, 1, "Attic");
    ASSERT_TRUE(room.Begin("trap"));
    // Puts the thing into his right hand and gives the names of all tips that are available then,
    // one after another. Comparing with a single name thus also says that the two others are not
    // shown.
    const auto told = [&](GameEntity* held) {
        room.LieDownWith(held);
        room.Wait(2);
        std::string names;
        for (const char* name : {"Carry", "Drop", "Turn"})
            names += TestGame::Find(name)->Get<DynamicTip>()->IsAvailable() ? name : "";
        return names;
    };
    // The same teapot is held twice. While its line is open it is to be turned; once that is done,
    // it is merely to be carried.
    GameEntity* teapot = room.Card().KeyAchieverAt(1);
    EXPECT_EQ(told(teapot), "Turn");
    room.Card().Missions()[0]->ForceComplete();
    EXPECT_EQ(told(teapot), "Carry");
    // The roles are changed: the first line is open again, and the second counts as full without
    // being finished for good.
    room.Card().Missions()[0]->OverrideProgress(0);
    room.Card().Missions()[1]->overrideCompleteCountDown.enabled = false;
    room.Card().Missions()[1]->OverrideProgress(1);
    EXPECT_EQ(told(room.Card().KeyAchieverAt(0)), "Carry") << "it has to stay as it is";
    EXPECT_EQ(told(room.AnotherThing()), "Drop");
}
