/*
 * Runs small games with particle systems written as text and checks what the systems hold and
 * report after a number of frames. Systems are looked up by name; the expected counts fit sixty
 * frames a second.
 */
#include "engine/rendering/particles/ParticleSystem.h"
#include "tests/support/TestGame.h"

namespace engine {
namespace {

TEST(Particles, LeaveTheGamesChanceAlone)
{
    auto draw = [](const char* objects) {
        TestGame game(objects);
        game.Frames(30);
        return Random::Save();
    };
    // Equal states mean that the particles took nothing from the shared generator.
    EXPECT_EQ(draw(""), draw("- {name: Sparks, components: [ParticleSystem: {shape: {kind: Sphere}}]}\n"));
}

TEST(Particles, LiveOnAfterTheStop)
{
    TestGame game("- {name: Sparks, components: [ParticleSystem: {lifetime: [2, 2]}]}\n");
    auto* sparks = TestGame::Get<ParticleSystem>("Sparks");
    game.Frames(60);
    EXPECT_TRUE(sparks->IsPlaying());
    EXPECT_NEAR(static_cast<double>(sparks->Particles().size()), 10, 1);
    sparks->Emit(5);
    sparks->Stop();
    EXPECT_FALSE(sparks->IsPlaying());
    // The five were born at 1 second and live for 2: they are there at 2.9 and gone at 3.1.
    game.Frames(114);
    EXPECT_TRUE(sparks->IsAlive());
    EXPECT_FALSE(sparks->IsStopped());
    game.Frames(12);
    EXPECT_FALSE(sparks->IsAlive());
    EXPECT_TRUE(sparks->IsStopped());
}

TEST(Particles, BurstsAndSingleRuns)
{
    TestGame game(R"(
- name: Puff
  components:
  - ParticleSystem:
      duration: 0.5
      loop: false
      lifetime: [0.15, 0.15]
      emission: {overTime: [0, 0], bursts: [{time: 0.12, lowest: 7, highest: 7, cycles: 2, interval: 0.3}]}
)");
    auto* puff = TestGame::Get<ParticleSystem>("Puff");
    std::vector<size_t> counts;
    for (int i = 0; i < 8; ++i) {
        game.Frames(6);
        counts.push_back(puff->Particles().size());
    }
    // Samples are 0.1 seconds apart. The bursts at 0.12 and 0.42 live until 0.27 and 0.57, so the
    // second and fifth sample find them.
    EXPECT_EQ(counts, (std::vector<size_t>{0, 7, 0, 0, 7, 0, 0, 0}));
    EXPECT_TRUE(puff->IsStopped());
    puff->Play();
    game.Frames(12);
    EXPECT_EQ(puff->Particles().size(), 7u);
    puff->object->Active(false);
    EXPECT_TRUE(puff->IsStopped());
    puff->object->Active(true);
    EXPECT_TRUE(puff->IsPlaying());
}

TEST(Particles, MultiplierScalesBothEnds)
{
    ParticleRange range(2, 4);
    // The high end becomes 2 and the low one keeps its ratio: 2 * 2 / 4 = 1.
    range.Multiplier(2);
    EXPECT_EQ(range.low, 1);
    range.Multiplier(0);
    // After 0 there is no ratio left to keep, so both ends become 3.
    range.Multiplier(3);
    EXPECT_EQ(range.low, 3);
    EXPECT_EQ(range.high, 3);
}

}
}
