#pragma once
#include "engine/system/MainThread.h"
#include "engine/system/Reset.h"
#include "game/Game.h"

namespace game {

/// Base of the few calls by which the game reaches a store or a console. The class itself stands for no
/// platform at all; a build for that platform, or a test, derives from it and sets its own.
template<class T>
class PlatformService
{
public:
    virtual ~PlatformService() = default;

    static T& Instance()
    {
        if (!Current())
            Current() = std::make_shared<T>();
        return *Current();
    }
    /// None brings back the one that stands for no platform.
    static void Instance(std::shared_ptr<T> service) { Current() = std::move(service); }

private:
    static std::shared_ptr<T>& Current()
    {
        static std::shared_ptr<T> current;
        static const ResetAtStart forget{[] { current.reset(); }};
        return current;
    }
};

/// A listener that a platform may call on any thread: it does its work at once on the main thread, and
/// otherwise in the next frame.
template<class Listener>
auto OnMainThread(Listener listener)
{
    return [listener = std::move(listener)](auto... answer) {
        if (MainThread::IsCurrent())
            listener(answer...);
        else
            MainThread::Post([=] { listener(answer...); });
    };
}

/// Scenes ship with the game, so secrets come from the environment of whoever builds or runs it.
inline std::string SecretFromEnvironment(const char* variable)
{
    const char* secret = std::getenv(variable);
    return secret ? secret : "";
}

}
