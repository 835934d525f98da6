#pragma once
#include "tests/pilots/StoryPilot.h"
#include <random>

namespace game {

/// A pilot who reads the lines of any card and does what they say, with the gamepad alone. With PICTURES set
/// to a folder he leaves pictures of each card's start, play, result, photograph and close-ups there; with
/// PILOT_TELLS he prints how things stand before each deed.
class CardPilot : public StoryPilot
{
public:
    enum class House
    {
        LivedIn,
        BadNight,
        MovingDay
    };
    enum Rooms
    {
        Bedroom,
        Lounge,
        Kitchen,
        Attic
    };

    explicit CardPilot(const std::string& scene, StartUp startUp = Seeded());
    ~CardPilot() override;

    static Story& Tale() { return *TempGameData::CurrentStory(); }
    static StoryMission& Card() { return *GameMissionController::MissionInScene(); }
    /// What is written on the screen and still has a gap in it.
    static std::string Blanks();

    /// Its warnings and errors, but for those with which a boss tells of a full count, and a crawler of many
    /// corners at once.
    static std::string Complaints(const LogRecorder& log);

    /// Whether the focus is on the object of that name, or on something below it.
    static bool IsFocusIn(std::string_view name);

    /// From the title or the shelf to the box of a story's scene.
    bool LookAtBox(std::string_view scene);
    /// From the title or the shelf into a story's scene, such as "Aunt".
    bool OpenBox(std::string_view scene);
    /// From a story's opening to its first shop, or to the cards if there is nothing to buy.
    bool MoveIn(House house);
    /// From the shop or the cards to the play.
    virtual bool Choose(std::string_view card);
    /// Until the card is won or its daydream begins; what is left to do is told by `Lines`.
    bool Solve(float seconds);

    /// Back to the shop, from a card or its daydream.
    bool GiveUp();
    /// All of it, with two more tries if he gets into a fix. A card must not be won before he has moved, and
    /// must leave no gap in what it tells.
    testing::AssertionResult Plays(std::string_view card);
    static std::string Lines();
    /// By the pause menu.
    bool LeaveForHome();
    /// Takes a frame, whether a picture is wanted or not.
    void Picture(std::string_view moment);

protected:
    void Step() override;

    using Thing = Ref<GameEntity>;

    /// One line of the card, with the things that it names.
    struct Errand
    {
        Ref<Mission> mission;
        Thing first, second;
        Condition isMet;  ///< For the moment.
        Condition isKept; ///< For long enough to turn to the next line.
    };

    // The steps that all deeds are made of. Each gives up after a while, as the deed will be tried again.
    virtual bool GoTo(int room);
    virtual bool Travel(const Place& place, const Condition& isThere, float seconds = 40);
    virtual bool Take(Thing prop);
    /// Keeps it there until the errand is kept, and may still hold it then.
    virtual void Bring(Thing prop, int room, const Place& place, const Errand& errand);
    virtual void Bump(const Errand& errand);
    virtual void Upend(const Errand& errand);
    virtual void Kick(const Errand& errand);

    int Roll(int sides) { return static_cast<int>(dice() % sides); }
    static bool IsOver() { return !In(Phase::DoMission)() || Card().HasCompleted(); }
    static int RoomOf(GameEntity* thing);
    static int RoomNow();
    static bool IsHis(GameEntity* thing) { return thing->GetAbove<Player>(); }
    static float Gap(Vec3 point, GameEntity* thing);
    static Place Top(Thing thing, float above = 0);
    bool Snatch(Thing prop);
    void LetGo();
    void Flail(const Condition& isDone, float seconds);

private:
    void Do(Mission& child);
    testing::AssertionResult ReadResult();
    std::string PathOf(std::string_view moment) const;

    static PadButton HandWith(GameEntity* prop);
    static bool HoldsPartnerOf(GameEntity* prop);

    static int NextRoomToward(int room);
    bool Haul(Thing prop, int room);
    bool ThroughDoorTo(int room);
    bool Visit(Thing thing, const Condition& isThere);
    void Offer(Thing prop, const Place& place, const Condition& isDone, float seconds);
    void Edge(Thing prop, const Place& place, const Condition& isDone);

    void Laps(const Condition& isDone);
    void Doze(const Condition& isDone, float seconds);
    void Stay(const Errand& errand);

    void Pick(const Errand& errand);
    void Pat(const Errand& errand);
    void Put(const Errand& errand);
    void Join(const Errand& errand);
    void Stack(const Errand& errand);
    void Part(const Errand& errand);
    void Climb(const Errand& errand);
    void Press(const Errand& errand);
    void Remove(const Errand& errand);
    void Look(const Errand& errand);
    void Darken(const Errand& errand);
    void Show(const Errand& errand);
    void Carry(const Errand& errand);
    void Brandish(const Errand& errand);
    void Fall(const Errand& errand);
    void Wave(const Errand& errand);
    void Thrash(const Errand& errand);
    void Dream(const Errand& errand);

    std::string cardName;
    int picturesOfPlay = 0;
    float nextOfPlay = 0;
    std::minstd_rand dice; ///< Makes each try a little different.
};

}
