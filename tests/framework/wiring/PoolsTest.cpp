/*
 * Checks two pools that lend out copies of a template and take them back, and that differ in whom
 * they lend next. SceneObjectPool hands out the object returned last; ObjectPool, which deals in
 * components, hands out the one returned first. The former also keeps count of what is lent, has a
 * greatest size and can switch objects on and off by itself.
 */
#include "framework/wiring/Pools.h"

using namespace framework;

TEST(Pools, LendTheLastReturnedFirst)
{
    TestGame game(R"(
- {name: coin, id: coin}
- {name: pool, position: [5, 0, 0], components: [SceneObjectPool: {template: $coin, initialPooledCount: 2}]})");
    auto* pool = game.Get<SceneObjectPool>("pool");
    SceneObject* first = pool->BorrowInstance();
    EXPECT_TRUE(first->Active());
    EXPECT_EQ(first->Parent(), pool->object);
    SceneObject* second = pool->BorrowInstance();
    // The two instances prepared in advance are lent already, so this one is newly made and has no
    // parent.
    SceneObject* made = pool->BorrowInstance();
    EXPECT_EQ(made->Parent(), nullptr) << "the pool was empty";
    EXPECT_EQ(pool->ActiveInstances().size(), 3u);
    pool->ReturnInstance(first);
    pool->ReturnInstance(made);
    EXPECT_FALSE(made->Active());
    // On its return the extra object is switched off and brought to the pool's own place.
    EXPECT_EQ(made->transform->Position(), Vec3(5, 0, 0));
    // Made came back after first, so it is lent before it.
    EXPECT_EQ(pool->BorrowInstance(), made);
    EXPECT_EQ(pool->BorrowInstance(), first);
    EXPECT_NE(first, second);
}

TEST(Pools, RefuseWhatIsTooMuch)
{
    TestGame game(R"(
- {name: coin, id: coin}
- {name: pool, components: [SceneObjectPool: {template: $coin, initialPooledCount: 2, maxPooledCount: 1,
    initializeOnAwake: true, autoActivate: false}]})");
    auto* pool = game.Get<SceneObjectPool>("pool");
    game.Frames();
    EXPECT_EQ(pool->PooledCount(), 2);
    // A maximum of 1 below the initial count of 2 is raised to 2 instead of cutting the prepared
    // instances down.
    EXPECT_EQ(pool->maxPooledCount, 2);
    EXPECT_FALSE(pool->PooledInstances()[0]->Active());
    SceneObject* lent = pool->BorrowInstance();
    EXPECT_FALSE(lent->Active());
    // Switched on by hand because autoActivate is false. Only so can the refusal below be seen to
    // leave the object as it was.
    lent->Active(true);
    // An object the pool never lent is accepted too. It takes the place that lent has left, and
    // the pool is at 2 of 2 again.
    pool->ReturnInstance(SceneObject::Make("another"));
    LogRecorder log;
    pool->ReturnInstance(lent);
    EXPECT_TRUE(log.Contains("pool pool is full"));
    EXPECT_TRUE(lent->Active());
    // What was refused still counts as lent.
    EXPECT_EQ(pool->ActiveInstances().size(), 1u);
}

TEST(Pools, OfComponentsLendTheFirstReturnedFirst)
{
    TestGame game("- {name: coin}");
    ObjectPool<Transform> pool(game.Find("coin")->transform);
    Transform* a = pool.GetInstance();
    Transform* b = pool.GetInstance();
    EXPECT_NE(a, b);
    // Returned as b, then a, and lent in the same order below. DisposeObject alone does not switch
    // the object off.
    pool.DisposeObjectAndDeactivate(b);
    pool.DisposeObject(a);
    EXPECT_FALSE(b->object->Active());
    EXPECT_EQ(pool.GetInstanceAndActivate(), b);
    EXPECT_TRUE(b->object->Active());
    EXPECT_EQ(pool.GetInstance(), a);
}
