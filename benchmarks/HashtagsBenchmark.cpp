// A room with 20 walking props, 10 magnets and 8 lights among 200 props, without drawing, and the same props
// at rest.
#include "benchmarks/Allocations.h"
#include "engine/frame/Frame.h"
#include "engine/system/Files.h"
#include "engine/system/StartUp.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/shop/merchandise/Merchandise.h"

using namespace game;

namespace {

constexpr double frame = 1.0 / 60;

bool BeginRoom()
{
    Scenes::End();
    StartUp::Headless().Begin();
    // The room is written out as a file first, since Scenes::Begin is given its path. The floor's
    // top lies at height 0, because its box is 1 high and centred at -0.5.
    const std::string path = Files::Join(Files::DataFolder(), "room.yaml");
    Files::WriteText(path, R"($type: Scene
objects:
- {template: flow/resources}
- {template: player/man, position: [0, 0, -5.5]}
- {name: Floor, position: [0, -0.5, 0], components: [BoxCollider: {size: [20, 1, 16], material: common/surfaces/wood}]}
- {name: Back, position: [0, 2, 6.5], components: [BoxCollider: {size: [20, 4, 1]}]}
- {name: Front, position: [0, 2, -7.5], components: [BoxCollider: {size: [20, 4, 1]}]}
- {name: Left, position: [-8.5, 2, 0], components: [BoxCollider: {size: [1, 4, 16]}]}
- {name: Right, position: [8.5, 2, 0], components: [BoxCollider: {size: [1, 4, 16]}]}
- {name: Picture, tag: CameraFocusBounds, position: [0, 2, 0], scale: [16, 4, 12], components: [MeshHolder: {mesh: common/shapes/cube}, MeshRenderer]}
)");
    return Scenes::Begin(path);
}

/// The props stand in rows of twenty.
void Put(int place, float spacing, const std::vector<std::string>& hashtags)
{
    // The kinds take turns by place: place 9 gives 9 % 7 = 2, a can.
    constexpr const char* kinds[] = {"block_red", "apple", "can", "mug", "duck", "bottle", "block_blue"};
    const std::string path = std::string("props/small/") + kinds[place % std::size(kinds)];
    GameEntity* prop =
        Assets::Find(path, TypeOf<GameEntity>())->As<GameEntity>()->Merchandise()->InstantiateTemplate();
    // The box is measured before the prop is moved. Its half height becomes the height of the
    // spot, so that the prop stands on the floor. With a spacing of 0.75, place 0 lies at x -7.125
    // and z -3.375, and place 199 at x 7.125 and z 3.375, inside the walls.
    const Bounds box = prop->GetBoundsSafely();
    const Vec3 spot{
        (float(place % 20) - 9.5f) * spacing, box.extents.y, (float(place / 20) - 4.5f) * spacing};
    // Taking off the box's centre puts the middle of the prop on the spot, even where its own
    // origin lies elsewhere, such as at its foot.
    prop->transform->Position(spot - box.center);
    prop->Initialize();
    for (const std::string& name : hashtags)
        prop->HashtagContainer()->AddHashtag(
            Assets::Find("hashtags/" + name, TypeOf<Hashtag>())->As<Hashtag>());
}

void Measure(benchmark::State& state)
{
    // Ten seconds of game time let the props settle. The count of allocations begins only after
    // them, so that making the room isn't part of it.
    for (int i = 0; i < 10 * 60; ++i)
        FrameLoop::Run(frame);
    const Allocations allocations;
    for (auto _ : state)
        FrameLoop::Run(frame);
    allocations.Report(state);
}

void BusyRoom(benchmark::State& state)
{
    if (!BeginRoom())
        return state.SkipWithError("the room can't be played");
    for (int i = 0; i < 200; ++i) {
        std::vector<std::string> hashtags;
        // True for 3, 13, 23 and so on up to 193, which makes 20 props.
        if (i % 10 == 3)
            hashtags.push_back("walk");
        // True for 5, 26, 47 and so on up to 194, which makes 10 props. Odd places attract and
        // even ones repel, five of each. Place 173 also walks, so a prop can carry more than one
        // hashtag.
        if (i % 21 == 5)
            hashtags.push_back(i % 2 ? "attract" : "repel");
        // True for 7, 32, 57 and so on up to 182, which makes 8 props.
        if (i % 25 == 7)
            hashtags.push_back("light");
        Put(i, 0.75f, hashtags);
    }
    Measure(state);
}
BENCHMARK(BusyRoom)->Unit(benchmark::kMillisecond)->Iterations(20 * 60);

void TaggedPropsAtRest(benchmark::State& state)
{
    if (!BeginRoom())
        return state.SkipWithError("the room can't be played");
    // The nineteen names fit into the first row of twenty. Each prop gets "fixed" before its own
    // hashtag.
    int place = 0;
    for (const char* name :
        {"ceiling", "wallhang", "glue", "attract", "button", "remote", "light", "hum", "honk", "walk",
            "edible", "swattable", "ticklish", "bigger", "gold", "eyes", "hearts", "lines/hm", "zoom"})
        Put(place++, 0.8f, {"fixed", name});
    Measure(state);
}
BENCHMARK(TaggedPropsAtRest)->Unit(benchmark::kMillisecond)->Iterations(10 * 60);

}
