#pragma once
#include "game/props/sensing/SenseGameEntity.h"

namespace game {

/// Whether a line of the card in play is about it.
bool IsNamedByCard(const GameEntity* thing);
/// Whether such a line isn't done for good.
bool IsStillNamedByCard(const GameEntity* thing);
/// Whether such a line isn't done yet.
bool IsInOpenLine(const GameEntity* thing);
/// Whether his hands should go for it first: the card in play names it, or it unlocks the way to what the
/// card still asks for, or he has to fetch it in his daydream.
bool IsNeededForCard(const SenseGameEntity::DistanceInfo& thing);
/// Whether a line that isn't done yet asks to pick it up again and again.
bool CardCountsPicksOf(const GameEntity* thing);
/// Whether a line that isn't done for good is about it and asks for more than to take it again and again, so
/// that he had better keep hold.
bool CardWantsHeld(const GameEntity* thing);
/// Whether it is over what such a line wants it to lie on, so that he had better let go.
bool CardWantsLaidDown(const GameEntity* thing);
/// Whether such a line is done, and soon for good, if it only stays where it is.
bool CardCountsDownFor(const GameEntity* thing);
/// Whether a line that isn't done yet asks to turn it over.
bool CardWantsTurned(const GameEntity* thing);
/// How well it is turned for such a line: from 1 on that counts as done, and more is better. None: there is
/// no such line.
std::optional<float> HowWellTurned(GameEntity* thing);
/// Whether all that is left to do with his hands is to wave one, in which nothing may be.
bool CardWantsEmptyHands();
/// Whether a line that isn't done yet asks to bring the thing there, or to put it on top.
bool CardWantsItAt(const GameEntity* thing, const GameEntity* place);
/// Calls `visit` for what lies where a line wants it, and for what that is to be at, while either may still
/// get lost again.
void EachInItsPlace(const std::function<void(GameEntity&)>& visit);
/// On what a line that isn't full yet asks to bump the thing again and again, or his hand once it has begun.
GameEntity* ToBeBumpedBy(const GameEntity* thing);
/// Whose life in his room a line asks him to end with the thing, as long as any is left.
GameEntity* VictimOf(const GameEntity* thing);
/// The middle of the ring in which a line wants the thing that isn't done for good; none: no ring is here.
std::optional<Vec3> RingFor(const GameEntity* thing);
/// Whether a line of the card that isn't done yet asks him himself to go to it, to lay his head on it, or to
/// hit it with what he holds.
bool CardSendsHimTo(const GameEntity* thing);
/// Whether it is one of the things that his daydream is about.
bool IsDreamtOf(const GameEntity* thing);
/// Whether it is one that stays where he lets go of it, to be piled up.
bool IsToBePiled(GameEntity* thing);
/// Whether his daydream wants him to take it, though it is fixed: what he has piled up he climbs.
bool DreamOffers(GameEntity& thing);
/// Whether it is fixed, and no daydream wants him to take it all the same.
bool IsToStayFixed(const SenseGameEntity::DistanceInfo& thing);
/// Whether it would be no use to take it: the card wants another thing on top of it, or a line that isn't
/// done yet asks him to touch, kick or hit it, or to nap on it.
bool CardWantsItLeft(const GameEntity* thing);

}
