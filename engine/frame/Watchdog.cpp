#include "engine/frame/Watchdog.h"
#include "engine/system/Log.h"
#include <condition_variable>
#include <mutex>
#include <thread>

namespace engine {

namespace {

constexpr auto patience = std::chrono::seconds(5);
constexpr auto glance = std::chrono::milliseconds(250);

/// Joins the watching thread when the program ends.
struct Watcher
{
    std::mutex mutex;
    std::condition_variable_any wake;
    std::jthread thread;
};

}

void Watchdog::Start(bool abort)
{
    static Watcher watcher;
    if (watcher.thread.joinable())
        return;
    watcher.thread = std::jthread([abort](std::stop_token stop) {
        using Clock = std::chrono::steady_clock;
        auto now = [] { return std::pair(beat.load(), running.load()); };
        auto seen = now();
        Clock::time_point since = Clock::now();
        bool wasTold = false;
        std::unique_lock lock(watcher.mutex);
        while (!stop.stop_requested()) {
            watcher.wake.wait_for(lock, stop, glance, [] { return false; });
            if (const auto current = now(); current != seen) {
                seen = current;
                since = Clock::now();
                wasTold = false;
            }
            if (!seen.second || wasTold || Clock::now() - since < patience)
                continue;
            wasTold = true;
            Log::Error("a hook or routine of " + seen.second->Type().name +
                " has been running for more than 5 seconds");
            if (abort)
                std::abort();
        }
    });
}

}
