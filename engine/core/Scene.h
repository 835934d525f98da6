#pragma once
#include "engine/core/Census.h"
#include "engine/frame/Routine.h"
#include "engine/types/Event.h"

namespace engine {

class SceneData;
class SceneObject;
class Transform;

/// A loaded scene. Every load makes a new one, unequal to all earlier ones, also for the same file.
class Scene
{
public:
    Scene() = default;
    explicit operator bool() const { return number != 0; }
    bool operator==(const Scene&) const = default;

    bool IsLoaded() const { return Data(); }
    std::string Name() const;
    /// Its place in the project's list of scenes, or -1.
    int Index() const;
    std::vector<SceneObject*> Roots() const;

private:
    friend class SceneData;
    friend class Scenes;
    explicit Scene(uint32_t number) : number(number) {}
    SceneData* Data() const;
    uint32_t number = 0;
};

enum class LoadMode
{
    Single = 0,
    Additive = 1
};

/// A load on its way; it outlives who asked for it, and routines can await it.
class SceneLoad
{
public:
    float Progress() const { return progress; }
    /// Off: the scene waits at progress 0.9 until this is switched on.
    bool AllowActivation() const { return allowActivation; }
    void AllowActivation(bool value) { allowActivation = value; }
    bool IsDone() const { return isDone; }
    bool Failed() const { return failed; }

    struct Waiting
    {
        std::shared_ptr<SceneLoad> load;
        bool await_ready() const { return load->isDone; }
        void await_suspend(Routine::Handle waiting) const;
        bool await_resume() const { return !load->failed; }
    };

private:
    friend class Scenes;
    std::string name;
    LoadMode mode = LoadMode::Single;
    float progress = 0;
    bool allowActivation = true;
    bool isDone = false;
    bool failed = false;
    std::shared_ptr<class SceneFile> file;
    std::vector<RoutineHandle> waiting;
};
/// Goes on as soon as the scene is there, before any `OnStart` in it.
inline SceneLoad::Waiting operator co_await(std::shared_ptr<SceneLoad> load) { return {std::move(load)}; }

/// Loads, unloads and searches scenes. Asked-for loads happen at the start of the next frame, in order.
class Scenes
{
public:
    static Scene Active();
    /// The loaded scenes, without the kept objects.
    static int Count();
    static Scene ByName(std::string_view name);
    static bool IsLoaded(std::string_view name) { return bool(ByName(name)); }
    /// The scene of the objects that outlive loads; it equals no loaded one.
    static Scene Kept();

    static inline Event<Scene> ActiveSceneChanged;
    static inline Event<Scene, LoadMode> SceneLoaded;

    static void Load(std::string_view name, LoadMode mode = LoadMode::Single) { LoadAsync(name, mode); }
    static void Load(int index, LoadMode mode = LoadMode::Single) { LoadAsync(index, mode); }
    /// So many places further in the project's list of scenes than the active one.
    static void LoadOffset(int offset, LoadMode mode = LoadMode::Single);
    static std::shared_ptr<SceneLoad> LoadAsync(std::string_view name, LoadMode mode = LoadMode::Single);
    static std::shared_ptr<SceneLoad> LoadAsync(int index, LoadMode mode = LoadMode::Single);
    static void Unload(Scene scene);

    // On objects that are active in their hierarchy, in all running scenes, oldest first.
    template<class T>
    static Ref<T> Find();
    template<class T>
    static std::vector<T*> FindAll();
    static std::vector<SceneObject*> WithTag(std::string_view tag);
    static SceneObject* FirstWithTag(std::string_view tag);

    // For the engine itself.
    /// Runs the start-up work and loads the first scene.
    static bool Begin(std::string_view firstScene);
    static void CarryOutLoads();
    static void End();
    static SceneData* ActiveData();
    static SceneData* KeptData();

private:
    static void Activate(SceneLoad& load);
    static void Drop(Scene scene);
    static void DestroyRoots(SceneData& scene);
    static void MoveUnkept(SceneData& scene);
    template<class T>
    static inline std::vector<Census::Kin> known;
};

/// Work that is done once, around the making of the first scene.
struct StartUpWork
{
    enum When
    {
        BeforeFirstScene,
        AfterFirstScene
    };
    StartUpWork(When when, void (*work)());
};

/// Lets an object outlive scene loads while it is a root; it and all below it live in the kept set.
void KeepAcrossLoads(SceneObject* object);

/// Destroys an object with all below it, or one component, at the end of the frame.
void Destroy(EngineObject* thing);
/// After scaled seconds, whatever becomes of who asked.
void Destroy(EngineObject* thing, float seconds);
/// Destroys inside the call: for assets made in memory, and what must not last a moment longer.
void DestroyNow(EngineObject* thing);
/// Switches an object off, takes it out of its parent and destroys it: the parent has a child less at once.
void Discard(SceneObject* object);

}
