/*
 * Checks when MissionMoments raises onMoment, made visible by an inactive photograph that the
 * event switches on. One test damages an apple that a kill mission counts; the other overrides the
 * progress of two dummy missions under one card. Both let game time pass before they look.
 */
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/life/LifeHashtagFunc.h"
#include "game/missions/kinds/MissionDummy.h"
#include "game/missions/kinds/MissionKillLifes.h"
#include "game/stories/play/StoryMission.h"
#include "tests/support/PropGame.h"

using namespace game;

TEST(MissionMoments, ABiteIsWorthAPhotographWhileSomethingIsLeft)
{
    PropGame game(R"(
- {name: Photograph, id: photograph, active: false}
- {name: Card, id: card, components: [StoryMission], children: [{name: Eat, components: [MissionKillLifes]}]}
- name: Moments
  components: [MissionMoments: {actor: $card/StoryMission, onMoment: [{target: $photograph, call: Active, value: true}]}]
)");
    GameEntity* apple = game.Prop("apple");
    for (int bites = 0; bites < 3; ++bites)
        apple->HashtagContainer()->AddHashtag(game.Load<Hashtag>("hashtags/edible"));
    game.Get<MissionKillLifes>("Eat")->LifeEntities({apple});
    game.Get<MissionKillLifes>("Eat")->RefreshObjectives();
    // Setting up the mission is no moment, even after 1.5 seconds; the bite is one within 0.1.
    game.Seconds(1.5f);
    EXPECT_FALSE(game.Find("Photograph")->Active());
    apple->TryGetHashtagFunction<LifeHashtagFunc>()->ApplyDamage();
    game.Seconds(0.1f);
    EXPECT_TRUE(game.Find("Photograph")->Active());
}

TEST(MissionMoments, WhatTheCardBeforeHasLeftToDoIsNone)
{
    PropGame game(R"(
- {name: Photograph, id: photograph, active: false}
- {name: Card, id: card, components: [StoryMission], children: [{name: Own, components: [MissionDummy: {dummyProgress: 0}]}, {name: Left over, components: [MissionDummy: {dummyProgress: 0}]}]}
- name: Moments
  components: [MissionMoments: {onMoment: [{target: $photograph, call: Active, value: true}]}]
)");
    auto* card = game.Get<StoryMission>("Card");
    game.Get<MissionDummy>("Left over")->dummyObjectives = {std::make_shared<GameEntityObjective>()};
    game.Get<Mission>("Left over")->RefreshObjectives();
    card->SetMissionToLowPriority(game.Get<Mission>("Left over"), true);
    game.Get<AgentBehaviour<StoryMission>>("Moments")->Actor(card);
    // The order matters. Once switched on the photograph stays on, so the leftover mission, which
    // has low priority on the card, must come first and leave it off.
    for (const char* line : {"Left over", "Own"}) {
        game.Get<Mission>(line)->OverrideProgress(1);
        game.Seconds(1.5f);
        // Compared as std::string, since two const char* would compare addresses.
        EXPECT_EQ(game.Find("Photograph")->Active(), line == std::string("Own")) << line;
    }
}
