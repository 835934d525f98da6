// Handles, searches, the tree and copies.
#include "engine/core/RectTransform.h"
#include "tests/support/Recorder.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

// Isn't a component, so a search for it has to recognise a component by its other base.
struct Openable
{
    virtual ~Openable() = default;
    virtual void Open() = 0;
    DESCRIBE(Openable, void, ())
};

// Keeps a handle inside a plain struct, so that copying has to follow handles into lists and
// shared pointers as well.
struct Hinge
{
    float angle = 90;
    Ref<SceneObject> frame;
    DESCRIBE(Hinge, void, (angle, frame))
};

enum class Wood
{
    Pine,
    // The number differs from the position in the list, 1, so reading "Oak" must give the value
    // and not the index.
    Oak = 5
};
DESCRIBE_ENUM(Wood, Pine, Oak)

/// Has a stored field of every shape that copies must get right.
class Door : public Component, public Openable
{
public:
    Ref<SceneObject> handle;
    Ref<Openable> next;
    Wood wood = Wood::Pine;
    std::string label;
    std::vector<Hinge> hinges;
    std::shared_ptr<Hinge> lock;
    BoundEvent<> onOpened;
    // Not described below, so a copy doesn't take it over and starts at 0.
    int timesOpened = 0;

    void Open() override
    {
        ++timesOpened;
        onOpened.Raise();
    }

    // Decides what scene text can fill and what copies carry over; a field left out here keeps its
    // default in both.
    DESCRIBE(Door, Component, (handle, next, wood, label, hinges, lock, onOpened), (Open))
};

// $handle and $gate are used before the objects with these ids appear. The label must arrive as
// the text "no", though YAML readers may take that word for a boolean. The second hinge is given
// by position, so [20] sets its angle.
const char* const house = R"(
- name: House
  children:
  - name: Door
    id: door
    position: [1, 2, 3]
    tag: Exit
    components:
    - Door:
        handle: $handle
        next: $gate
        wood: Oak
        label: no
        hinges: [{angle: 10, frame: $door}, [20]]
        lock: {frame: $gate}
        onOpened: [{target: $gate, call: Open}]
    children:
    - {name: Handle, id: handle}
    - {name: Sleeper, active: false, components: [Recorder]}
- name: Gate
  id: gate
  components: [Door])";

}

TEST(Objects, HandlesReadAsNoneOnceTheThingHasGone)
{
    TestGame game;
    Ref<SceneObject> lamp = SceneObject::Make("lamp"), same = lamp, none;
    // Keyed by a handle that dies later. The order must not depend on whether the thing is alive,
    // or the entry could no longer be found.
    std::map<Ref<SceneObject>, int, Ref<SceneObject>::Order> table{{lamp, 7}};
    Destroy(lamp);
    EXPECT_TRUE(lamp) << "until the end of the frame";
    game.Frames();
    EXPECT_FALSE(lamp);
    // Equality takes a dead handle for none, while Same still tells the two apart.
    EXPECT_TRUE(lamp == none);
    EXPECT_TRUE(Same(lamp, same));
    EXPECT_FALSE(Same(lamp, none));
    // The new object may get the storage of the old one, and the old handle must not come to life
    // through it.
    SceneObject::Make("takes the freed place");
    EXPECT_FALSE(lamp);
    EXPECT_EQ(table.count(lamp), 1u);
    EXPECT_THROW(lamp->Active(false), NoneError);
}

// Caches that outlive a run, as tests and restarts make them, must not take a new thing for their old one.
TEST(Objects, HandlesOfAnEarlierRunStayDead)
{
    std::vector<Ref<SceneObject>> old;
    uint32_t id = 0;
    {
        TestGame game;
        for (int i = 0; i < 50; ++i)
            old.push_back(SceneObject::Make("old"));
        id = old[0]->Id();
    }
    TestGame game;
    EXPECT_EQ(SceneObject::Make("new")->Id(), id) << "a run repeats itself";
    // With the one above this makes 101 objects, more than the 50 of the first run, so the places
    // the old handles point to are filled again.
    for (int i = 0; i < 100; ++i)
        SceneObject::Make("new");
    EXPECT_TRUE(std::none_of(old.begin(), old.end(), [](const auto& ref) { return bool(ref); }));
}

TEST(Objects, SearchesFindClassesAndInterfaces)
{
    TestGame game(house);
    SceneObject* root = game.Find("House");
    EXPECT_EQ(root->GetBelow<Openable>(), game.Get<Door>("Door"));
    // The only Recorder sits on the inactive Sleeper, so it is found only when inactive objects
    // are asked for.
    EXPECT_FALSE(root->GetBelow<Recorder>());
    EXPECT_TRUE(root->GetBelow<Recorder>(true));
    root->Active(false);
    EXPECT_TRUE(root->GetBelow<Openable>()) << "only the flags below the root count";
    // Searches through the scenes go by what is really active: with House off, Gate's door is the
    // one left.
    EXPECT_EQ(Scenes::FindAll<Openable>().size(), 1u);
    EXPECT_FALSE(Scenes::FirstWithTag("Exit"));
    root->Active(true);
    EXPECT_EQ(Scenes::FindAll<Openable>().size(), 2u);
    EXPECT_EQ(Scenes::Find<Door>(), game.Get<Door>("Door"));
    EXPECT_EQ(Scenes::FirstWithTag("Exit"), game.Find("Door"));
    EXPECT_EQ(game.Find("Handle")->GetAbove<Door>(), game.Get<Door>("Door"));
    // The search upwards begins at the object itself, so Handle finds its own transform and not
    // its parent's.
    EXPECT_EQ(game.Find("Handle")->GetAbove<Transform>(), game.Find("Handle")->transform);
}

TEST(Objects, CopiesPointIntoThemselvesAndBeginAfresh)
{
    Recorder::Begin();
    TestGame game(house);
    Door* source = game.Get<Door>("Door");
    // Opens the source once and, through onOpened, the gate once. Both counts are 1 before the
    // copy is made.
    source->Open();
    Recorder::Take();

    Door* copy = Instantiate(source);
    EXPECT_EQ(copy->Name(), "Door (copy)");
    EXPECT_EQ(copy->transform->Position(), source->transform->Position());
    // A handle to something within the copied tree now points to its counterpart in the copy; one
    // that leads outside, as next does, stays as it was.
    EXPECT_EQ(copy->handle->Parent(), copy->object);
    EXPECT_EQ(copy->next, source->next);
    EXPECT_EQ(copy->wood, Wood::Oak);
    EXPECT_EQ(copy->label, "no");
    ASSERT_EQ(copy->hinges.size(), 2u);
    EXPECT_EQ(copy->hinges[0].frame, copy->object);
    EXPECT_EQ(copy->hinges[1].angle, 20);
    // The copy has a Hinge of its own; sharing it would let a change in one door show in the
    // other.
    EXPECT_NE(copy->lock, source->lock);
    EXPECT_EQ(copy->lock->frame, game.Find("Gate"));
    EXPECT_EQ(copy->timesOpened, 0);
    EXPECT_EQ(Recorder::Take(), "") << "what is inactive sleeps in the copy too";

    copy->Open();
    // Once by the source and once by the copy, whose event still leads to the same gate.
    EXPECT_EQ(game.Get<Door>("Gate")->timesOpened, 2);
    Door* below = Instantiate(source, game.Find("Gate"));
    EXPECT_EQ(below->transform->LocalPosition(), Vec3(1, 2, 3));
    EXPECT_FALSE(Instantiate(static_cast<Door*>(nullptr)));
}

TEST(Objects, ACopyBelowItsSourceHasWhatWasThereBefore)
{
    TestGame game("- name: Tree\n  children: [{name: Twig, children: [{name: Leaf}]}]\n");
    SceneObject *tree = game.Find("Tree"), *twig = game.Find("Twig");
    // Only Leaf is copied: the copy becomes a child of its source, but must not contain itself.
    EXPECT_EQ(Instantiate(twig, twig)->ChildCount(), 1);
    EXPECT_EQ(twig->ChildCount(), 2);
    // Twig has Leaf and the first copy by now, so the copied twig has two children, and the new
    // tree becomes the third under the real one.
    const SceneObject* copy = Instantiate(tree, twig);
    EXPECT_EQ(copy->Child(0)->ChildCount(), 2);
    EXPECT_EQ(twig->Child(2), copy);
}

TEST(Objects, KeepTheirPlaceUnderAnotherParent)
{
    TestGame game(R"(
- name: Turned
  position: [1, 0, 0]
  rotation: [0, 90, 0]
  scale: [2, 2, 2]
- name: Flat
  scale: [1, 0, 1]
- name: Ball
  position: [3, 1, 0]
  children: [{name: Dot, position: [0, 1, 0]}])");
    SceneObject* ball = game.Find("Ball");
    Transform* dot = game.Find("Dot")->transform;
    EXPECT_EQ(dot->Position(), Vec3(3, 2, 0));
    // By default the place in the world is kept, so the parent's scale of 2 is made up for by a
    // local scale of 0.5.
    ball->SetParent(game.Find("Turned"));
    EXPECT_EQ(dot->Position(), Vec3(3, 2, 0));
    EXPECT_EQ(ball->transform->LocalScale(), Vec3(0.5f, 0.5f, 0.5f));
    EXPECT_EQ(ball->transform->WorldScale(), Vec3::One);
    ball->SetParent(nullptr, Keep::LocalValues);
    // From Turned the ball lay at (2, 1, 0); with the quarter turn undone and halved for the scale
    // that is (0, 0.5, 1). Keep::LocalValues leaves these numbers alone, and without a parent they
    // are the world position.
    EXPECT_EQ(ball->transform->Position(), Vec3(0, 0.5f, 1));
    // Flat has no height, so keeping the place would mean dividing by a scale of 0; the results
    // must be finite even so.
    ball->SetParent(game.Find("Flat"));
    EXPECT_TRUE(IsFinite(ball->transform->LocalPosition()) && IsFinite(ball->transform->LocalScale()));
    LogRecorder log;
    // Dot lies below Ball, and Ball below Flat, so this would close a ring. It is refused with one
    // error.
    game.Find("Flat")->SetParent(game.Find("Dot"));
    EXPECT_EQ(log.Count(LogKind::Error), 1) << "nothing lies below itself";
    dot->Position({NAN, 0, 0});
    EXPECT_TRUE(IsFinite(dot->Position()));
}

TEST(Objects, TransformsTurnIntoRectanglesInPlace)
{
    TestGame game;
    SceneObject* panel = SceneObject::Make("panel");
    SceneObject* label = SceneObject::Make("label", panel);
    // Taken before the change. Handles to the old transform must lead to the rectangle that takes
    // its place.
    Ref<Transform> before = panel->transform;
    panel->BecomeRect()->SizeDelta({200, 100});
    EXPECT_EQ(before, panel->Get<RectTransform>());

    RectTransform* rect = label->BecomeRect();
    rect->AnchorMin({0, 0});
    rect->AnchorMax({1, 0.5f});
    rect->OffsetMin({10, 5});
    rect->OffsetMax({-10, -5});
    // The anchors span 200 by 50 of the panel. The offsets take 10 from both sides and 5 from top
    // and bottom, which leaves 180 by 40, centred 25 below the panel's middle.
    EXPECT_EQ(rect->Size(), Vec2(180, 40));
    EXPECT_EQ(rect->LocalPosition(), Vec3(0, -25, 0));
    panel->BecomeRect()->SizeDelta({400, 100});
    EXPECT_EQ(rect->Size(), Vec2(380, 40));
    rect->Position({50, 0, 0});
    // Counted from the middle of the anchors at (0, -25), so a position of (50, 0) reads as (50,
    // 25).
    EXPECT_EQ(rect->AnchoredPosition(), Vec2(50, 25));
}
