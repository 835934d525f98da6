/*
 * Keeps the loaded scenes, a separate scene for objects that outlive them, and a pointer to the
 * active one. Loads and unloads asked for at any time are only queued; CarryOutLoads takes the
 * queue and hands each entry to Drop or, once its file is read, to Activate. Handles hold a
 * number, not a pointer, and are looked up here on each use. Begin runs the registered start-up
 * work around the first load, and End takes everything down. The free functions at the bottom
 * check what may be destroyed and leave the work to Activation or Routines.
 */
#include "engine/core/SceneData.h"
#include "engine/core/Transform.h"
#include "engine/data/ProjectSettings.h"
#include "engine/data/SceneFile.h"
#include "engine/frame/Activation.h"
#include "engine/frame/Pass.h"
#include "engine/frame/Routines.h"
#include "engine/system/Clock.h"
#include "engine/system/Reset.h"
#include "engine/system/Trace.h"

namespace engine {

namespace {

// Held by pointer, so a scene stays where it is while the list grows; active and the scene
// pointers of the roots rely on that.
std::vector<std::unique_ptr<SceneData>> loaded;
std::unique_ptr<SceneData> kept;
SceneData* active = nullptr;
// Not set back by End, so an old handle finds nothing rather than a newer scene.
uint32_t lastNumber = 0;

/// A load, or the scene to unload.
struct Request
{
    // Null marks the request as an unload.
    std::shared_ptr<SceneLoad> load;
    Scene unload;
};
std::vector<Request> requests;

struct StartWork
{
    StartUpWork::When when;
    void (*work)();
};
std::vector<StartWork>& StartWorks()
{
    // Built on first use, since StartUpWork objects may be constructed as statics before this
    // file's own variables are.
    static std::vector<StartWork> works;
    return works;
}

void DoStartWork(StartUpWork::When when)
{
    for (const StartWork& work : StartWorks())
        if (work.when == when)
            try {
                // Caught one by one, so work that throws doesn't keep the rest from running.
                work.work();
            } catch (...) {
                Log::CaughtException();
            }
}

ResetAtStart reset{[] {
    requests.clear();
    Scenes::ActiveSceneChanged.Clear();
    Scenes::SceneLoaded.Clear();
}};

}

StartUpWork::StartUpWork(When when, void (*work)()) { StartWorks().push_back({when, work}); }

SceneData::SceneData(std::string name, int index) : name(std::move(name)), index(index), number(++lastNumber)
{}

SceneData* Scene::Data() const
{
    // The kept scene is not in the loaded list, so it is tried separately.
    if (kept && kept->number == number)
        return kept.get();
    for (const auto& scene : loaded)
        if (scene->number == number)
            return scene.get();
    return nullptr;
}

std::string Scene::Name() const { return Data() ? Data()->name : std::string(); }
// The kept scene answers -1 as well, not just a handle whose scene is gone.
int Scene::Index() const { return Data() ? Data()->index : -1; }
std::vector<SceneObject*> Scene::Roots() const
{
    return Data() ? Data()->roots : std::vector<SceneObject*>();
}

SceneData* Scenes::KeptData()
{
    // Made on first demand, so elsewhere kept has to be tested for null.
    if (!kept)
        kept = std::make_unique<SceneData>("Kept", -1);
    return kept.get();
}

// Without a loaded scene the kept one stands in here, while Active gives an empty handle.
SceneData* Scenes::ActiveData() { return active ? active : KeptData(); }
Scene Scenes::Active() { return active ? active->Handle() : Scene(); }
Scene Scenes::Kept() { return KeptData()->Handle(); }
int Scenes::Count() { return static_cast<int>(loaded.size()); }

Scene Scenes::ByName(std::string_view name)
{
    for (const auto& scene : loaded)
        if (scene->name == name)
            return scene->Handle();
    return {};
}

std::shared_ptr<SceneLoad> Scenes::LoadAsync(std::string_view name, LoadMode mode)
{
    auto load = std::make_shared<SceneLoad>();
    load->name = name;
    load->mode = mode;
    requests.push_back({load, {}});
    return load;
}

std::shared_ptr<SceneLoad> Scenes::LoadAsync(int index, LoadMode mode)
{
    const auto& scenes = ProjectSettings::Current().scenes;
    // An index out of range becomes a name, 7 giving "7", so a failure shows up in Activate as
    // with any other name.
    return LoadAsync(
        index >= 0 && index < static_cast<int>(scenes.size()) ? scenes[index] : std::to_string(index), mode);
}

// With no active scene an offset of 1 gives -1 + 1 = 0, the first scene of the settings.
void Scenes::LoadOffset(int offset, LoadMode mode) { Load((active ? active->index : -1) + offset, mode); }
void Scenes::Unload(Scene scene) { requests.push_back({nullptr, scene}); }

void SceneLoad::Waiting::await_suspend(Routine::Handle waiting) const
{
    // Activate resumes the routines in this list when the load ends, failed or not.
    load->waiting.push_back(Routines::HandleOf(waiting));
    Wait{Wait::Until::Other}.await_suspend(waiting);
}

void Scenes::CarryOutLoads()
{
    // The queue is taken out whole, because hooks and held-back loads add to it during the loop.
    // What they add waits for the next call.
    for (const Request& request : std::exchange(requests, {})) {
        if (!request.load) {
            Drop(request.unload);
            continue;
        }
        SceneLoad& load = *request.load;
        // A load that is held back comes through here again with its file already read. It stays
        // at 0.9 until Activate sets 1.
        if (!load.file) {
            const Trace::Span span("Read scene");
            load.file = SceneFile::Read(load.name);
            load.progress = 0.9f;
        }
        // A file that couldn't be read goes on even when activation is held back, so that its
        // waiters learn of the failure.
        if (load.file && !load.allowActivation)
            requests.push_back(request);
        else
            Activate(load);
    }
}

void Scenes::Drop(Scene scene)
{
    SceneData* data = scene.Data();
    if (!data || data == kept.get())
        return;
    // The roots go while the scene is still listed, so its handle still works in their hooks.
    DestroyRoots(*data);
    if (active == data)
        active = nullptr;
    std::erase_if(loaded, [data](const auto& other) { return other.get() == data; });
    // The scene loaded longest ago takes over. When none is left, no event is raised.
    if (!active && !loaded.empty()) {
        active = loaded.front().get();
        ActiveSceneChanged.Raise(active->Handle());
    }
}

void Scenes::DestroyRoots(SceneData& scene)
{
    while (!scene.roots.empty()) // Hooks may make new ones here.
        Activation::DestroyTrees(scene.roots);
}

void Scenes::Activate(SceneLoad& load)
{
    const Trace::Span span("Begin scene");
    load.failed = !load.file;
    if (load.file) {
        // Noted before a single load clears active, so MoveUnkept runs only if there really was no
        // scene, not at each change of scene.
        const bool wasNone = !active;
        if (load.mode == LoadMode::Single) {
            // Destroying the roots of one scene can make new ones in another that was already
            // emptied, so all are gone through until none has any.
            while (std::any_of(
                loaded.begin(), loaded.end(), [](const auto& scene) { return !scene->roots.empty(); }))
                for (size_t i = 0; i < loaded.size(); ++i)
                    DestroyRoots(*loaded[i]);
            active = nullptr;
            loaded.clear();
            Time::SceneLoaded();
        }
        // True after a single load too, as active was just cleared.
        const bool isFirst = !active;
        SceneData& scene = *loaded.emplace_back(
            std::make_unique<SceneData>(load.name, ProjectSettings::Current().IndexOf(load.name)));
        if (!active)
            active = &scene;
        if (wasNone && kept)
            MoveUnkept(scene);
        const Scene handle = scene.Handle();
        for (SceneObject* root : load.file->Take()) {
            root->SetScene(&scene);
            scene.roots.push_back(root);
        }
        // Runs once all roots are in place, so hooks see the whole scene. It gets a copy of the
        // list, as hooks may change the original.
        Activation::Update(std::vector(scene.roots));
        if (isFirst)
            ActiveSceneChanged.Raise(handle);
        SceneLoaded.Raise(handle, load.mode);
    } else {
        Log::Error({}, "the scene {0} can't be loaded", load.name);
    }
    // Set on failure as well, and before the waiting routines resume, so they find the load
    // finished.
    load.progress = 1;
    load.isDone = true;
    load.file.reset();
    for (const RoutineHandle& routine : std::exchange(load.waiting, {}))
        Routines::Resume(routine);
}

// What was made before there was any scene, and isn't meant to outlive it.
void Scenes::MoveUnkept(SceneData& scene)
{
    // Goes through a copy, as the loop erases from the original.
    for (SceneObject* root : std::vector(kept->roots))
        if (!root->isKept) {
            std::erase(kept->roots, root);
            root->SetScene(&scene);
            scene.roots.push_back(root);
        }
}

bool Scenes::Begin(std::string_view firstScene)
{
    // Loads asked for by this work stand in the queue before the first scene.
    DoStartWork(StartUpWork::BeforeFirstScene);
    auto first = LoadAsync(firstScene);
    CarryOutLoads();
    DoStartWork(StartUpWork::AfterFirstScene);
    // Carries out what hooks and the work just done have asked for.
    CarryOutLoads();
    return !first->Failed();
}

void Scenes::End()
{
    // Kept objects go last in each round. Their hooks may put new objects into the active scene,
    // which calls for another round.
    do {
        for (size_t i = 0; i < loaded.size(); ++i)
            DestroyRoots(*loaded[i]);
        if (kept)
            DestroyRoots(*kept);
    } while (active && !active->roots.empty()); // What the kept ones made as they went.
    // Comes before the scenes are freed, as objects still waiting may point to theirs.
    Activation::DestroyWaiting();
    active = nullptr;
    loaded.clear();
    kept.reset();
    requests.clear();
}

std::vector<SceneObject*> Scenes::WithTag(std::string_view tag)
{
    std::vector<SceneObject*> found;
    const int number = Tags::Find(tag);
    // A negative number means the tag is unknown, which gives an empty list.
    if (number >= 0)
        for (SceneObject* object : Census::WithTag(number))
            if (object->ActiveInHierarchy())
                found.push_back(object);
    return found;
}

SceneObject* Scenes::FirstWithTag(std::string_view tag)
{
    const int number = Tags::Find(tag);
    if (number >= 0)
        for (SceneObject* object : Census::WithTag(number))
            if (object->ActiveInHierarchy())
                return object;
    return nullptr;
}

void KeepAcrossLoads(SceneObject* object)
{
    if (!object || object->isKept || !object->scene)
        return;
    // Set before the parent is looked at, so a second call returns early and the warning comes
    // once.
    object->isKept = true;
    if (object->parent) {
        Log::Warning(
            object, "lies under another object and goes with that one's scene, though it is to be kept");
        return;
    }
    SceneData* keptScene = Scenes::KeptData();
    // An object made before the first scene may lie here already; the flag alone then keeps
    // MoveUnkept from taking it.
    if (object->scene == keptScene)
        return;
    std::erase(object->scene->roots, object);
    object->SetScene(keptScene);
    keptScene->roots.push_back(object);
}

static bool IsTemplate(EngineObject& thing)
{
    // A template is an object with neither scene nor parent. Components are no SceneObject and
    // pass.
    const SceneObject* object = thing.As<SceneObject>();
    if (!object || object->Scene() || object->Parent())
        return false;
    Log::Error(&thing, "a template is not destroyed; its copies are");
    return true;
}

void Destroy(EngineObject* thing)
{
    if (!thing || !thing->IsAlive())
        return;
    if (thing->As<Transform>()) {
        Log::Error(thing, "a transform can't be destroyed without its object");
        return;
    }
    if (!IsTemplate(*thing))
        Activation::DestroyAtFrameEnd(*thing);
}

void Destroy(EngineObject* thing, float seconds)
{
    // Null and times of zero or less go to the plain Destroy, which ignores null.
    if (thing && seconds > 0)
        Routines::DestroyLater(*thing, seconds);
    else
        Destroy(thing);
}

void DestroyNow(EngineObject* thing)
{
    if (thing && !IsTemplate(*thing))
        Activation::DestroyNow(*thing);
}

void Discard(SceneObject* object)
{
    if (!object || !object->IsAlive())
        return;
    // Destroy lets the object live until the frame's end, so it is put to sleep and detached from
    // its parent right away.
    object->Active(false);
    object->SetParent(nullptr);
    Destroy(object);
}

}
