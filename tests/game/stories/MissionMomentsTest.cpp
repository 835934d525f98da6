#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/life/LifeHashtagFunc.h"
#include "game/missions/kinds/MissionKillLifes.h"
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
    game.Seconds(1.5f);
    EXPECT_FALSE(game.Find("Photograph")->Active());
    apple->TryGetHashtagFunction<LifeHashtagFunc>()->ApplyDamage();
    game.Seconds(0.1f);
    EXPECT_TRUE(game.Find("Photograph")->Active());
}
