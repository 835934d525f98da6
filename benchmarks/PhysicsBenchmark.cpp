// The speed of a physics step, each beside the same scene in the bare library.
#include "benchmarks/Allocations.h"
#include "engine/data/ProjectSettings.h"
#include "engine/frame/Frame.h"
#include "engine/maths/Random.h"
#include "engine/meshes/Mesh.h"
#include "engine/physics/Collider.h"
#include "engine/system/Files.h"
#include "engine/system/StartUp.h"
#include "tests/engine/physics/Ragdoll.h"
#include <btBulletDynamicsCommon.h>

using namespace engine;

namespace {

// The library takes memory on a way of its own.
const bool countsLibrary = [] {
    // Runs while the globals are set up, before any benchmark. Both functions have to be set
    // together and before the library takes memory, since what malloc gave must go back to free.
    // The library's allocations then add to the same count as the rest.
    btAlignedAllocSetCustom(
        [](size_t size) {
            ++Allocations::count;
            return std::malloc(size);
        },
        std::free);
    return true;
}();

constexpr float step = 0.02f;
// At 0.02 seconds a step, 200 steps are four seconds of falling.
constexpr int boxes = 300, men = 2, stepsOfFall = 200;

Vec3 PlaceOfBox(int i)
{
    // Layers of 5 by 5, so 300 boxes make twelve. The boxes are 0.4 wide and their columns 0.45
    // apart. The last term shifts them by up to 0.06, so that a box doesn't lie exactly above the
    // one below. Box 137 is in column 2, row 2 and layer 5, at x 0, y 2.8 and z 0.04.
    return {(i % 5) * 0.45f - 0.9f, 0.3f + (i / 25) * 0.5f, (i / 5 % 5) * 0.45f - 0.9f + 0.01f * (i % 7)};
}
// The two men start side by side at x -0.5 and 0.5, above the top layer of boxes at 5.8.
Vec3 PlaceOfMan(int i) { return {i * 1.0f - 0.5f, 7, 0}; }

void Begin()
{
    Scenes::End();
    StartUp::Headless().Begin();
    Files::WriteText("scene.yaml", "$type: Scene\nobjects: []");
    Scenes::Begin(Files::Join(Files::DataFolder(), "scene.yaml"));
    // The floor is 1 high and centred at -0.5, so its top is at height 0. BareWorld lays the same
    // floor, given there in half sizes.
    SceneObject* floor = SceneObject::Make("floor");
    floor->transform->Position({0, -0.5f, 0});
    floor->Add<BoxCollider>()->Size({40, 1, 40});
}

void FallingPile(benchmark::State& state)
{
    for (auto _ : state) {
        // A pile can fall only once, so each iteration builds a new one with the clock stopped.
        state.PauseTiming();
        Begin();
        for (int i = 0; i < boxes; ++i) {
            SceneObject* box = SceneObject::Make("box");
            box->transform->Position(PlaceOfBox(i));
            box->Add<BoxCollider>()->Size({0.4f, 0.4f, 0.4f});
            box->Add<Rigidbody>();
        }
        for (int i = 0; i < men; ++i) {
            Ragdoll man;
            // Every limb is moved by the same amount, which keeps the man's pose and his joints
            // together.
            for (Rigidbody* limb : man.bodies)
                limb->transform->Position(limb->transform->Position() + PlaceOfMan(i));
        }
        // One step is taken before the clock runs, so that what a new scene does in its first
        // frame isn't timed.
        FrameLoop::Run(step);
        state.ResumeTiming();
        for (int i = 0; i < stepsOfFall; ++i)
            FrameLoop::Run(step);
    }
    // An item is a step, so the rate shows steps per second.
    state.SetItemsProcessed(state.iterations() * stepsOfFall);
}
BENCHMARK(FallingPile)->Unit(benchmark::kMillisecond);

/// A thing with sixteen corners, as mugs, buckets and stools have.
const std::vector<Vec3> tub = [] {
    std::vector<Vec3> corners;
    // Eight turns by two heights make the sixteen corners. The radius is 0.175 - 0.025 = 0.15 at
    // the bottom and 0.2 at the top, so the tub widens upwards.
    for (int i = 0; i < 8; ++i)
        for (const float height : {-0.2f, 0.2f}) {
            const float turn = float(i) * Pi / 4, radius = 0.175f + height / 8;
            corners.push_back({radius * std::cos(turn), height, radius * std::sin(turn)});
        }
    return corners;
}();

void FallingPileOfHulls(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        Begin();
        Mesh* mesh = Create<Mesh>("tub");
        mesh->Vertices(tub);
        // A convex hull depends only on the corners, so the triangles needn't close the surface.
        // They name all sixteen corners, and the last 0 and 1 fill up the sixth triangle.
        mesh->Triangles({0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 0, 1});
        for (int i = 0; i < boxes; ++i) {
            SceneObject* thing = SceneObject::Make("tub");
            thing->transform->Position(PlaceOfBox(i));
            auto* hull = thing->Add<MeshCollider>();
            hull->Convex(true);
            hull->SharedMesh(mesh);
            thing->Add<Rigidbody>();
        }
        FrameLoop::Run(step);
        state.ResumeTiming();
        for (int i = 0; i < stepsOfFall; ++i)
            FrameLoop::Run(step);
    }
    state.SetItemsProcessed(state.iterations() * stepsOfFall);
}
BENCHMARK(FallingPileOfHulls)->Unit(benchmark::kMillisecond);

btVector3 To(Vec3 v) { return {v.x, v.y, v.z}; }

/// The library as it comes, with one step and ten iterations, in which the joints give way by centimetres.
struct BareWorld
{
    // The order of these members matters. The world takes pointers to the four before it, so they
    // are made first and destroyed after it. Going backwards, joints are destroyed before bodies
    // and bodies before shapes, so nothing outlives what it points to.
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase places;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &places, &solver, &configuration};
    std::vector<std::unique_ptr<btCollisionShape>> shapes;
    std::vector<std::unique_ptr<btRigidBody>> bodies;
    std::vector<std::unique_ptr<btTypedConstraint>> joints;

    BareWorld()
    {
        world.setGravity({0, -9.81f, 0});
        Add(new btBoxShape({20, 0.5f, 20}), 0, {0, -0.5f, 0});
    }
    ~BareWorld()
    {
        // The joints and bodies are destroyed before the world, so they have to be taken out of it
        // first. Otherwise the world would still hold pointers to them while it is torn down.
        // Joints go first, because they refer to the bodies.
        for (auto& joint : joints)
            world.removeConstraint(joint.get());
        for (auto& body : bodies)
            world.removeRigidBody(body.get());
    }

    // Takes over the shape, which must come from new. A mass of 0 makes a fixed body, such as the
    // floor or a wall. The pointer it gives stays valid as the list grows, because the list holds
    // pointers and not the bodies themselves.
    btRigidBody* Add(btCollisionShape* shape, float mass, Vec3 position, Quat q = {})
    {
        shapes.emplace_back(shape);
        btVector3 inertia(0, 0, 0);
        if (mass > 0)
            shape->calculateLocalInertia(mass, inertia);
        bodies.push_back(std::make_unique<btRigidBody>(mass, nullptr, shape, inertia));
        bodies.back()->setWorldTransform(btTransform(btQuaternion(q.x, q.y, q.z, q.w), To(position)));
        bodies.back()->setFriction(0.77f);
        world.addRigidBody(bodies.back().get());
        return bodies.back().get();
    }

    void AddMan(Vec3 place)
    {
        // Holds the limbs of this man in the order of the table, so that a parent's index finds
        // its body. A parent therefore has to stand before its children in the table.
        std::vector<btRigidBody*> own;
        for (const Limb& limb : limbs) {
            // The library's capsule stands along y, and its height is the distance between the
            // centres of its two round ends. So it is placed midway between a and b and turned
            // from up to the direction of the limb.
            own.push_back(Add(new btCapsuleShape(limb.radius, Distance(limb.a, limb.b)), limb.mass,
                (limb.a + limb.b) / 2 + place, Quat::FromTo(Vec3::Up, Normalize(limb.b - limb.a))));
            // The root of the body has no parent, and so no joint.
            if (limb.parent < 0)
                continue;
            btTransform frame(btQuaternion::getIdentity(), To(limb.joint + place));
            // The x axis of the joint's frame carries the twist. This basis turns x to point up, y
            // to point along z, and z along x.
            if (limb.axis == Vec3::Up)
                frame.setBasis(btMatrix3x3(0, 0, 1, 1, 0, 0, 0, 1, 0));
            btRigidBody &a = *own.back(), &b = *own[limb.parent];
            // Both frames come from the same place in the world, each seen from its own body, so
            // the joint starts without any offset.
            auto joint = std::make_unique<btGeneric6DofSpring2Constraint>(
                a, b, a.getWorldTransform().inverse() * frame, b.getWorldTransform().inverse() * frame);
            // Equal lower and upper limits lock an axis, so the limbs can only turn against each
            // other and not slide.
            joint->setLinearLowerLimit({0, 0, 0});
            joint->setLinearUpperLimit({0, 0, 0});
            joint->setAngularLowerLimit(To(Vec3{limb.lowTwist, -limb.swing1, -limb.swing2} * Radians));
            joint->setAngularUpperLimit(To(Vec3{limb.highTwist, limb.swing1, limb.swing2} * Radians));
            // The true keeps the two joined bodies from colliding with each other, as they overlap
            // at the joint.
            world.addConstraint(joint.get(), true);
            joints.push_back(std::move(joint));
        }
    }
};

template<class Fill>
void MeasureFallInBareLibrary(benchmark::State& state, const Fill& fill)
{
    for (auto _ : state) {
        state.PauseTiming();
        {
            // The inner block ends the life of the world while the clock is stopped, so neither
            // building it nor tearing it down is timed. The clock runs again before the next
            // iteration, since the loop expects it to.
            BareWorld bare;
            fill(bare);
            state.ResumeTiming();
            // With 0 substeps the library takes exactly one step of the given length, without
            // splitting it up or saving up the rest.
            for (int i = 0; i < stepsOfFall; ++i)
                bare.world.stepSimulation(step, 0);
            state.PauseTiming();
        }
        state.ResumeTiming();
    }
    state.SetItemsProcessed(state.iterations() * stepsOfFall);
}

void FallingPileInBareLibrary(benchmark::State& state)
{
    MeasureFallInBareLibrary(state, [](BareWorld& bare) {
        // The library takes half sizes, so 0.2 here is the box of 0.4 in FallingPile.
        for (int i = 0; i < boxes; ++i)
            bare.Add(new btBoxShape({0.2f, 0.2f, 0.2f}), 1, PlaceOfBox(i));
        for (int i = 0; i < men; ++i)
            bare.AddMan(PlaceOfMan(i));
    });
}
BENCHMARK(FallingPileInBareLibrary)->Unit(benchmark::kMillisecond);

void FallingPileOfHullsInBareLibrary(benchmark::State& state)
{
    MeasureFallInBareLibrary(state, [](BareWorld& bare) {
        // The hull reads the corners straight from the vector, with the size of a Vec3 as the
        // stride, so x, y and z have to lie one after another at its start.
        for (int i = 0; i < boxes; ++i)
            bare.Add(new btConvexHullShape(&tub[0].x, int(tub.size()), sizeof(Vec3)), 1, PlaceOfBox(i));
    });
}
BENCHMARK(FallingPileOfHullsInBareLibrary)->Unit(benchmark::kMillisecond);

constexpr int props = 300;
// Twenty columns and fifteen rows. Prop 47 is in column 7 and row 2, at x -2.4 and z -4.4. The
// height of 0.1 is half of a part, so the props start out lying on the floor.
Vec3 PlaceOfProp(int i) { return {(i % 20) * 0.8f - 8, 0.1f, (i / 20) * 0.8f - 6}; }
// The four parts sit at the corners of a square: part 0 at (-, -), 1 at (+, -), 2 at (-, +) and 3
// at (+, +). A prop is then 0.5 wide, which leaves 0.3 between neighbours in RestingProps.
Vec3 PlaceOfPart(int part) { return {0.15f * (part % 2 ? 1 : -1), 0, 0.15f * (part / 2 ? 1 : -1)}; }

Rigidbody* AddProp(Vec3 place)
{
    SceneObject* prop = SceneObject::Make("prop");
    prop->transform->Position(place);
    for (int part = 0; part < 4; ++part) {
        auto* box = prop->Add<BoxCollider>();
        box->Size({0.2f, 0.2f, 0.2f});
        box->Centre(PlaceOfPart(part));
    }
    return prop->Add<Rigidbody>();
}

btRigidBody* AddProp(BareWorld& bare, Vec3 place)
{
    auto* whole = new btCompoundShape();
    for (int part = 0; part < 4; ++part) {
        // A compound shape doesn't own its children, so they are kept in the world's list. Only
        // the whole goes through Add, which makes one body of the four boxes.
        bare.shapes.emplace_back(new btBoxShape({0.1f, 0.1f, 0.1f}));
        whole->addChildShape(
            btTransform(btQuaternion::getIdentity(), To(PlaceOfPart(part))), bare.shapes.back().get());
    }
    return bare.Add(whole, 1, place);
}

void RestingProps(benchmark::State& state)
{
    Begin();
    for (int i = 0; i < props; ++i)
        AddProp(PlaceOfProp(i));
    Ragdoll man; // Somebody is always awake.
    // The props reach to about x 7.5, so he lies well clear of them.
    for (Rigidbody* limb : man.bodies)
        limb->transform->Position(limb->transform->Position() + Vec3{14, 0, 0});
    for (int i = 0; i < 100; ++i)
        FrameLoop::Run(step);
    const Allocations allocations;
    for (auto _ : state) {
        // With an argument of 1 he gets a small push in every step, and with 0 he is left to come
        // to rest like the props.
        if (state.range(0))
            man.bodies[0]->AddForce({0, 1, 0});
        FrameLoop::Run(step);
    }
    allocations.Report(state);
}
BENCHMARK(RestingProps)->ArgName("manAwake")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

void RestingPropsInBareLibrary(benchmark::State& state)
{
    BareWorld bare;
    for (int i = 0; i < props; ++i)
        AddProp(bare, PlaceOfProp(i));
    // Six seconds, longer than the two that the library by default waits before it lets a still
    // body sleep.
    for (int i = 0; i < 300; ++i)
        bare.world.stepSimulation(step, 0);
    for (auto _ : state)
        bare.world.stepSimulation(step, 0);
}
BENCHMARK(RestingPropsInBareLibrary)->Unit(benchmark::kMicrosecond);

// Props in a room of 8 by 4 metres, of which each is tossed up once a second.
constexpr int stirredProps = 200, stepsBetweenTosses = 50, stepsOfStirring = 300;
// Each pair is a centre and a full size. The walls are 1 thick, so their inner faces lie at x -4
// and 4 and at z -2 and 2.
const std::pair<Vec3, Vec3> roomWalls[] = {{{-4.5f, 3, 0}, {1, 6, 6}}, {{4.5f, 3, 0}, {1, 6, 6}},
    {{0, 3, -2.5f}, {10, 6, 1}}, {{0, 3, 2.5f}, {10, 6, 1}}};
Vec3 PlaceInRoom(int i)
{
    // Twelve columns and six rows make a layer of 72, so 200 props lie in three layers. Prop 100
    // is in column 4, row 2 and layer 1, at x -0.92, y 0.55 and z -0.31.
    return {(i % 12) * 0.62f - 3.4f, 0.15f + (i / 72) * 0.4f, (i / 12 % 6) * 0.62f - 1.55f};
}

template<class Toss, class Step>
void Stir(benchmark::State& state, const Toss& toss, const Step& takeStep)
{
    // The same seed starts the engine and the bare library from the same random numbers, so that
    // their tosses can be compared.
    Random::Seed(1);
    int number = 0;
    const auto stir = [&] {
        // Step 7 tosses props 7, 57, 107 and 157, and step 57 the same four again. So four are
        // tossed in each step, and the work is spread evenly. The upward speed of 4 outweighs the
        // random part of at most 3, so a toss goes up every time.
        for (int i = number++ % stepsBetweenTosses; i < stirredProps; i += stepsBetweenTosses)
            toss(i, Vec3::Up * 4 + Random::InsideUnitSphere() * 3, Random::InsideUnitSphere() * 6);
        takeStep();
    };
    // Two full rounds of tosses before the count begins, so that the neat starting layers are
    // already broken up.
    for (int i = 0; i < 2 * stepsBetweenTosses; ++i)
        stir();
    const Allocations allocations;
    for (auto _ : state)
        stir();
    allocations.Report(state);
}

void StirredProps(benchmark::State& state)
{
    Begin();
    for (const auto& [place, size] : roomWalls) {
        SceneObject* wall = SceneObject::Make("wall");
        wall->transform->Position(place);
        wall->Add<BoxCollider>()->Size(size);
    }
    std::vector<Rigidbody*> bodies;
    for (int i = 0; i < stirredProps; ++i)
        bodies.push_back(AddProp(PlaceInRoom(i)));
    const auto toss = [&](int i, Vec3 velocity, Vec3 spin) {
        bodies[i]->Velocity(velocity);
        bodies[i]->AngularVelocity(spin);
    };
    Stir(state, toss, [] { FrameLoop::Run(step); });
}
// The 300 steps are six rounds, so each prop is tossed six times while measured.
BENCHMARK(StirredProps)->Unit(benchmark::kMillisecond)->Iterations(stepsOfStirring);

void StirredPropsInBareLibrary(benchmark::State& state)
{
    BareWorld bare;
    // The walls are kept as full sizes for the engine, so they are halved for the library.
    for (const auto& [place, size] : roomWalls)
        bare.Add(new btBoxShape(To(size / 2)), 0, place);
    std::vector<btRigidBody*> bodies;
    for (int i = 0; i < stirredProps; ++i)
        bodies.push_back(AddProp(bare, PlaceInRoom(i)));
    const auto toss = [&](int i, Vec3 velocity, Vec3 spin) {
        // Setting a velocity doesn't wake a sleeping body in the library, so it has to be
        // activated first or it would stay where it is.
        bodies[i]->activate();
        bodies[i]->setLinearVelocity(To(velocity));
        bodies[i]->setAngularVelocity(To(spin));
    };
    Stir(state, toss, [&] { bare.world.stepSimulation(step, 0); });
}
BENCHMARK(StirredPropsInBareLibrary)->Unit(benchmark::kMillisecond)->Iterations(stepsOfStirring);

// Balls in a cup, each with a wider trigger that waits only for the player. They jump once a second.
void BallsWithTriggers(benchmark::State& state)
{
    Begin();
    // The walls are cubes of 4 whose centres are 3.5 from the middle, so they leave a cup of 3 by
    // 3 between them.
    for (const Vec3 side : {Vec3::Left, Vec3::Right, Vec3::Back, Vec3::Forward}) {
        SceneObject* wall = SceneObject::Make("wall");
        wall->transform->Position(side * 3.5f + Vec3::Up * 2);
        wall->Add<BoxCollider>()->Size(Vec3::One * 4);
    }
    std::vector<Rigidbody*> balls;
    // Layers of 8 by 8, so 250 balls lie in four. They are 0.3 wide and 0.33 apart.
    for (int i = 0; i < 250; ++i) {
        SceneObject* ball = SceneObject::Make("ball");
        ball->transform->Position(
            {(i % 8) * 0.33f - 1.2f, 0.2f + (i / 64) * 0.33f, (i / 8 % 8) * 0.33f - 1.2f});
        ball->Add<SphereCollider>()->Radius(0.15f);
        balls.push_back(ball->Add<Rigidbody>());
        SceneObject* touch = SceneObject::Make("touch", ball);
        touch->Layer(ProjectSettings::Current().Layer("Player Trigger"));
        auto* trigger = touch->Add<SphereCollider>();
        // Twice the radius of the ball, so a trigger reaches into the neighbouring balls and the
        // engine has many overlaps to sort out that are of no interest.
        trigger->Radius(0.3f);
        trigger->IsTrigger(true);
    }
    Random::Seed(1);
    int number = 0;
    for (auto _ : state) {
        // Unlike in Stir, all the balls jump in the same step, at 0, 50, 100 and so on, which
        // makes six jumps in 300 steps.
        if (number++ % stepsBetweenTosses == 0)
            for (Rigidbody* ball : balls)
                ball->Velocity(Vec3::Up + Random::InsideUnitSphere());
        FrameLoop::Run(step);
    }
}
BENCHMARK(BallsWithTriggers)->Unit(benchmark::kMillisecond)->Iterations(stepsOfStirring);

}
