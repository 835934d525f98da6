/*
 * Starts a thread that compares, at short intervals, the pair of running component and counter
 * that `Scope` sets on the main thread. If the pair stands still too long while a component is
 * set, the thread logs its class or ends the program.
 */
#include "engine/frame/Watchdog.h"
#include "engine/system/Log.h"
#include "engine/text/Format.h"
#include <condition_variable>
#include <mutex>
#include <thread>

namespace engine {

namespace {

constexpr auto glance = std::chrono::milliseconds(250);

/// Joins the watching thread when the program ends.
struct Watcher
{
    std::mutex mutex;
    std::condition_variable_any wake;
    // Declared last, so it is destroyed first: its destructor asks for a stop and joins while the
    // mutex and the condition still exist.
    std::jthread thread;
};

}

void Watchdog::Start(bool abort)
{
    static Watcher watcher;
    if (watcher.thread.joinable())
        return;
    // A machine that is busy with tests holds up even a short hook.
    const auto patience = std::chrono::seconds(abort ? 30 : 5);
    watcher.thread = std::jthread([abort, patience](std::stop_token stop) {
        using Clock = std::chrono::steady_clock;
        // The counter tells a second run of the same component from one long run.
        auto now = [] { return std::pair(beat.load(), running.load()); };
        auto seen = now();
        Clock::time_point since = Clock::now();
        bool wasTold = false;
        std::unique_lock lock(watcher.mutex);
        while (!stop.stop_requested()) {
            // The condition is never true, so only the time or a stop request ends the wait.
            watcher.wake.wait_for(lock, stop, glance, [] { return false; });
            if (const auto current = now(); current != seen) {
                seen = current;
                since = Clock::now();
                wasTold = false;
            }
            if (!seen.second || wasTold || Clock::now() - since < patience)
                continue;
            // One report for each hang; the next change of the pair arms it again.
            wasTold = true;
            const std::string fault =
                Strings::Format("a hook or routine of {0} has been running for more than {1} seconds",
                    seen.second->Type().name, patience.count());
            if (abort) { // Not by the log, which a test may keep to itself.
                std::fprintf(stderr, "%s\n", fault.c_str());
                std::abort();
            }
            Log::Error(fault);
        }
    });
}

}
