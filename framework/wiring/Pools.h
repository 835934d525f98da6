// Copies of a template that are kept for later instead of being destroyed.
#pragma once
#include "framework/Framework.h"

namespace framework {

/// Toolbox: Lends copies of an object; those that wait are its children, and the last returned goes first.
class SceneObjectPool : public Component
{
public:
    Ref<SceneObject> template_;
    int initialPooledCount = 5;
    int maxPooledCount = 0; ///< 0: no limit.
    bool initializeOnAwake = false;
    bool autoActivate = true; ///< Switches copies on when they go out, and off when they come back.
    bool debug = false;       ///< Shows its numbers on the screen.

    SceneObject* BorrowInstance();
    /// A full pool refuses: the copy stays as it is.
    void ReturnInstance(const Ref<SceneObject>& instance);
    /// Makes the first copies, and as many again at every call.
    void Initialize();
    void ValidateSettings();
    void OnEdited() { ValidateSettings(); }

    using Instances = std::vector<Ref<SceneObject>>;
    const Instances& PooledInstances() const { return pooledInstances; }
    const Instances& ActiveInstances() const { return activeInstances; }
    int PooledCount() const { return static_cast<int>(pooledInstances.size()); }
    bool IsFull() const { return maxPooledCount >= 1 && PooledCount() >= maxPooledCount; }

    void OnStart() override;
    void OnGui() override;

private:
    bool hasInitialized = false;
    Instances pooledInstances, activeInstances;
    int numInstantiateCalls = 0;
    int numPoolPopCalls = 0;

    DESCRIBE(SceneObjectPool, Component,
        (template_, initialPooledCount, maxPooledCount, initializeOnAwake, autoActivate, debug),
        (ReturnInstance, Initialize, OnEdited, PooledCount, IsFull))
};

/// Lends copies of a component's object; the first returned goes first.
template<class T>
class ObjectPool
{
public:
    explicit ObjectPool(T* original) : original(original) {}

    const std::deque<Ref<T>>& Pool() const { return pool; }
    T* GetInstance()
    {
        if (pool.empty())
            return Instantiate(original);
        T* instance = pool.front();
        pool.pop_front();
        return instance;
    }
    T* GetInstanceAndActivate()
    {
        const Ref<T> instance = GetInstance();
        instance->object->Active(true);
        return instance;
    }
    void DisposeObject(T* instance) { pool.push_back(instance); }
    void DisposeObjectAndDeactivate(const Ref<T>& instance)
    {
        DisposeObject(instance);
        instance->object->Active(false);
    }

private:
    Ref<T> original;
    std::deque<Ref<T>> pool;
};

}
