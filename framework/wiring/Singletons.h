// Ways for a class to offer its one instance.
#pragma once
#include "engine/system/App.h"
#include "framework/Framework.h"

namespace framework {

/// Toolbox: The one instance of its class in the loaded scenes, made when somebody asks for it. The object of
/// a second one is destroyed.
///     class Leaderboard : public SceneSingletonBehaviour<Leaderboard>
template<class T>
class SceneSingletonBehaviour : public Component
{
public:
    /// None where a new one may not be made.
    static T* Instance()
    {
        if (!instance)
            instance = Scenes::Find<T>();
        if (!instance && CanSpawnNewInstance())
            instance = SceneObject::Make("Singleton [" + TypeOf<T>().name + "]")->template Add<T>();
        return instance;
    }
    /// Not while the program ends, nor right after the last one was destroyed, as its scene may be going too.
    static bool CanSpawnNewInstance()
    {
        return !App::IsQuitting() &&
            (Time::FrameCount() != lastInstanceDestroyTimeFrame ||
                Scenes::Active() != lastInstanceDestroyScene);
    }

    void OnCreate() override
    {
        if (!instance)
            instance = As<T>();
        else if (instance != this)
            Destroy(object);
    }
    void OnDestroy() override
    {
        if (instance != this)
            return;
        instance = nullptr;
        lastInstanceDestroyScene = Scenes::Active();
        lastInstanceDestroyTimeFrame = Time::FrameCount();
    }

private:
    static inline Ref<T> instance;
    static inline int lastInstanceDestroyTimeFrame = -1;
    static inline Scene lastInstanceDestroyScene;

    DESCRIBE(SceneSingletonBehaviour, Component, ())
};

/// The one instance of its class in the program, if somebody made one; without a parent it is kept across
/// scene loads. A second one loses its component.
template<class T>
class GlobalNullableSingletonBehaviour : public Component
{
public:
    static T* Instance() { return instance; }
    static void Instance(T* value) { instance = value; }

    void OnCreate() override
    {
        if (instance && instance != this) {
            Destroy(this);
            Log::Warning(this, "Only one instance is allowed for {0}! Keep {1} (current), destroy {2} (new).",
                TypeOf<T>().name, instance, *this);
            return;
        }
        instance = As<T>();
        if (!object->Parent())
            KeepAcrossLoads(object);
    }

private:
    static inline Ref<T> instance;

    DESCRIBE(GlobalNullableSingletonBehaviour, Component, ())
};

/// The same, made when somebody asks for it.
template<class T>
class GlobalSingletonBehaviour : public GlobalNullableSingletonBehaviour<T>
{
    using Base = GlobalNullableSingletonBehaviour<T>;

public:
    static T* Instance()
    {
        if (!Base::Instance())
            Base::Instance(SceneObject::Make(TypeOf<T>().name)->template Add<T>());
        return Base::Instance();
    }

    DESCRIBE(GlobalSingletonBehaviour, GlobalNullableSingletonBehaviour<T>, ())
};

enum class FindFrequency
{
    OncePerScene = 0, ///< Again after each change of the loaded scenes.
    Always = 1
};

/// Finds the one instance of a class in the loaded scenes, and keeps it:
///     static inline ObjectInstanceFinder<Player> finder{"Player"};
///     static Player* Instance() { return finder.Instance(); }
/// In vain it searches for two frames after each change of the loaded scenes, and then no more.
template<class T>
class ObjectInstanceFinder
{
public:
    explicit ObjectInstanceFinder(
        FindFrequency findFrequency = FindFrequency::OncePerScene, bool logInfo = false)
        : findFrequency(findFrequency), logInfo(logInfo)
    {}
    /// Looks only at objects with that tag.
    explicit ObjectInstanceFinder(
        std::string tag, FindFrequency findFrequency = FindFrequency::OncePerScene, bool logInfo = false)
        : instanceTag(std::move(tag)), findFrequency(findFrequency), logInfo(logInfo)
    {}

    T* Instance()
    {
        if (!instance && CanFind())
            FindInstance();
        return instance;
    }
    void FindInstance()
    {
        instance = nullptr;
        if (instanceTag.empty())
            instance = Scenes::Find<T>();
        else
            for (SceneObject* object : Scenes::WithTag(instanceTag))
                if (!instance)
                    instance = object->Get<T>();
    }
    /// Forgets what was found, and searches at the next question.
    void Refresh()
    {
        instance = nullptr;
        lastFindScene = {};
        lastFindSceneCount = 0;
        lastFindFrameCount = -1;
    }

private:
    bool CanFind()
    {
        if (findFrequency == FindFrequency::Always)
            return true;
        const int frame = Time::FrameCount();
        const bool sceneChanged = Scenes::Active() != lastFindScene || Scenes::Count() != lastFindSceneCount;
        if (sceneChanged) {
            lastFindScene = Scenes::Active();
            lastFindSceneCount = Scenes::Count();
            lastFindFrameCount = frame;
        }
        const bool canFind = sceneChanged || frame - lastFindFrameCount <= 1;
        if (logInfo)
            Log::Info({},
                "canFind = {0}, sceneChanged = {1}, scene = {2}, sceneCount = {3}, "
                "lastFindFrame = {4}, currentFrame = {5}",
                canFind, sceneChanged, lastFindScene.Name(), lastFindSceneCount, lastFindFrameCount, frame);
        return canFind;
    }

    Ref<T> instance;
    std::string instanceTag;
    FindFrequency findFrequency;
    bool logInfo;
    Scene lastFindScene;
    int lastFindSceneCount = 0;
    int lastFindFrameCount = -1;
};

}
