// A headless game inside a test: a scene written in the test itself, real frames of a fixed length.
#pragma once
#include "engine/core/Copy.h"
#include "engine/core/Transform.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Watchdog.h"
#include "engine/system/Clock.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"
#include "engine/system/StartUp.h"
#include <gtest/gtest.h>

/// Starts a run that repeats itself, with the objects of the YAML as its first scene.
class TestGame
{
public:
    explicit TestGame(const std::string& objects = "", engine::StartUp startUp = engine::StartUp::Headless())
    {
        engine::Watchdog::Start(true);
        engine::Scenes::End();
        startUp.Begin();
        hasBegun = engine::Scenes::Begin(Write("first", objects));
    }
    ~TestGame() { engine::FrameLoop::Quit(); }

    /// Makes a scene file, and gives the path by which it can be loaded.
    static std::string Write(const std::string& name, const std::string& objects)
    {
        const std::string path = engine::Files::Join(engine::Files::DataFolder(), name + ".yaml");
        engine::Files::WriteText(
            path, "$type: Scene\nobjects:" + (objects.empty() ? " []\n" : "\n" + objects));
        return path;
    }

    void Frames(int count = 1)
    {
        for (int i = 0; i < count; ++i)
            engine::FrameLoop::Run(engine::StartUp::Current().frameDelta);
    }

    /// The object of that name, wherever it is, active or not.
    static engine::SceneObject* Find(std::string_view name)
    {
        for (engine::Scene scene : {engine::Scenes::Active(), engine::Scenes::Kept()})
            for (engine::SceneObject* root : scene.Roots())
                if (engine::SceneObject* found = FindBelow(root, name))
                    return found;
        return nullptr;
    }
    template<class T>
    static T* Get(std::string_view name)
    {
        engine::SceneObject* object = Find(name);
        return object ? object->Get<T>().Get() : nullptr;
    }

    bool hasBegun;

private:
    static engine::SceneObject* FindBelow(engine::SceneObject* object, std::string_view name)
    {
        if (object->Name() == name)
            return object;
        for (int i = 0; i < object->ChildCount(); ++i)
            if (engine::SceneObject* found = FindBelow(object->Child(i), name))
                return found;
        return nullptr;
    }
};
