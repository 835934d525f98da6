/*
 * Lends copies of a template and takes them back onto a stack. A borrow pops the newest waiting
 * copy, or makes one when none waits, and notes it in the active list; a return moves it to the
 * waiting list. The first borrow fills the pool if nothing has done so before.
 */
#include "framework/wiring/Pools.h"
#include "engine/ui/Gui.h"

namespace framework {

void SceneObjectPool::ValidateSettings()
{
    initialPooledCount = std::max(initialPooledCount, 0);
    // A limit below 1 becomes 0, and a real one is raised to the initial count: 5 first copies
    // with a limit of 3 give 5, else two would be made and refused.
    maxPooledCount = maxPooledCount < 1 ? 0 : std::max(maxPooledCount, initialPooledCount);
}

void SceneObjectPool::Initialize()
{
    ValidateSettings();
    for (int i = 0; i < initialPooledCount; ++i)
        ReturnInstance(Instantiate(template_));
    // Set last, as ReturnInstance switches copies off even without autoActivate until then.
    hasInitialized = true;
}

SceneObject* SceneObjectPool::BorrowInstance()
{
    if (!hasInitialized)
        Initialize();
    Ref<SceneObject> instance;
    if (pooledInstances.empty()) {
        instance = Instantiate(template_);
        ++numInstantiateCalls;
    } else {
        instance = pooledInstances.back();
        pooledInstances.pop_back();
        if (autoActivate)
            instance->Active(true);
        ++numPoolPopCalls;
    }
    activeInstances.push_back(instance);
    return instance;
}

void SceneObjectPool::ReturnInstance(const Ref<SceneObject>& instance)
{
    // Lent copies don't count towards the limit; a refused one stays in the active list.
    if (IsFull()) {
        Log::Warning(this,
            "The pool {0} is full and takes no more than {1} instances. Increase maxPooledCount, "
            "or set it to 0 for no limit.",
            Name(), maxPooledCount);
        return;
    }
    if (autoActivate || !hasInitialized)
        instance->Active(false);
    instance->SetParent(object, Keep::LocalValues);
    pooledInstances.push_back(instance);
    const auto lent = std::find(activeInstances.begin(), activeInstances.end(), instance);
    if (lent != activeInstances.end())
        activeInstances.erase(lent);
}

void SceneObjectPool::OnStart()
{
    if (initializeOnAwake && !hasInitialized)
        Initialize();
}

void SceneObjectPool::OnGui()
{
    if (debug)
        Gui::Box({300, 100, 300, 150},
            Strings::Format("Instantiate calls:{0}\nPop calls:{1}\nPooled count:{2}/{3}", numInstantiateCalls,
                numPoolPopCalls, pooledInstances.size(), pooledInstances.size() + activeInstances.size()));
}

}
