#pragma once
#include "engine/physics/Rigidbody.h"
#include "game/props/sensing/SenseGameEntityScreenDirSelector.h"

namespace game {

/// Chooses what a hand is to take by how the player steers it. Each push points at it, from the hand or from
/// the man, wherever they were then; and what he has just let go of at once he didn't mean.
class HandAim : public SenseGameEntityScreenDirSelector
{
public:
    /// One way in which he has pushed.
    struct Push
    {
        Vec2 onScreen;
        Vec3 alongGround, hand, chest, head;
        Ref<GameEntity> marked; ///< He saw that the hand would go for it, and then pushed like that.
    };
    using Pushes = std::vector<Push>;

    Ref<Transform> chest;
    Ref<Rigidbody> head;
    float keysDirAngle = 22;   ///< Keys know eight directions only: each means all that lies so far off it.
    float widestDirAngle = 45; ///< What lies farther off isn't meant.
    // What speaks for or against a thing counts like an angle by which it lies off the way.
    float metreAngle = 15, neededAngle = -5, fixedAngle = 15, refusedAngle = 60;
    /// So little between two things leaves a doubt. Then the hand grabs only after so long, in which the
    /// player sees what is marked and can correct his push.
    float doubtAngle = 15, doubtTime = 0.45f;

    /// Where the direction leads in the room, along ground of that normal: what lies there is meant as well.
    void WorldDirInput(Vec3 value, Vec3 groundNormal)
    {
        worldDirInput = value;
        up = groundNormal;
    }
    /// In every frame, also while he doesn't push.
    void NoteWhereTheHandIs();
    void SelectGameEntity() override;
    /// It may grab.
    bool IsSure() const;
    /// He didn't mean it when he pushed like that. For some seconds other things go first.
    void Refuse(GameEntity& thing, const Pushes& ways);
    bool HasRefused(const GameEntity* thing) const;
    /// For some seconds who steers from there doesn't want it back, unless the card is about it.
    void LetGo(GameEntity& thing);
    bool HasLetGo(const GameEntity* thing) const;
    const Pushes& LastPushes() const { return pushes; }
    static bool LiesOn(GameEntity& thing, GameEntity& ground);

    void OnEnable() override
    {
        startTime = Time::Now();
        SenseGameEntityScreenDirSelector::OnEnable();
    }

private:
    struct Place
    {
        float time = 0;
        Vec3 hand, chest, head;
    };
    struct Refusal
    {
        Ref<GameEntity> thing;
        Pushes pushes;
        float end = 0;

        bool Counts() const { return thing && Time::Now() < end; }
    };

    Place PlaceNow() const;
    /// Whether he pushes another way than before.
    bool NotePush();
    bool MayStillTake(GameEntity* thing) const;
    GameEntity* WhatLiesOn(GameEntity* ground) const;
    bool IsAtHisHead(const Bounds& box) const;
    /// By how much the thing lies off the way, as seen from the hand, the chest or the head.
    float AngleTo(Vec3 target, const Push& way, Vec3 Push::*from) const;
    float AngleTo(Vec3 target, const Pushes& ways, Vec3 Push::*from) const;
    float AngleTo(Vec3 target, const Pushes& ways) const;
    /// By how much he has turned away from it since it was marked.
    float AngleTurnedFrom(const GameEntity& thing, Vec3 middle) const;
    /// The less the better; unlimited for what isn't meant.
    float Misfit(const SenseGameEntity::DistanceInfo& info) const;

    Vec3 worldDirInput, up = Vec3::Up;
    std::vector<Place> places; ///< Of the last moment.
    Pushes pushes;
    std::vector<Refusal> refusals;
    Ref<GameEntity> dropped;
    float dropTime = 0;
    float startTime = 0, pushTime = 0, turnTime = 0, selectTime = 0;
    bool isClear = true;
    Ref<GameEntity> onGround, ground; ///< The last thing that was meant and lay on another.
    float onGroundTime = 0;

    DESCRIBE(HandAim, SenseGameEntityScreenDirSelector,
        (chest, head, keysDirAngle, widestDirAngle, metreAngle, neededAngle, fixedAngle, refusedAngle,
            doubtAngle, doubtTime))
};

}
