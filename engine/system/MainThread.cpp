/*
 * Keeps calls in a locked queue that any thread can fill and RunPosted empties in one batch.
 */
#include "engine/system/MainThread.h"

#include "engine/system/Log.h"
#include "engine/system/Reset.h"

#include <mutex>
#include <unistd.h>

namespace engine {

static std::mutex lock;
static std::vector<std::function<void()>> posted;

static ResetAtStart reset{[] {
    std::lock_guard guard(lock);
    posted.clear();
}};

void MainThread::Post(std::function<void()> call)
{
    std::lock_guard guard(lock);
    posted.push_back(std::move(call));
}

void MainThread::RunPosted()
{
    std::vector<std::function<void()>> calls;
    {
        std::lock_guard guard(lock);
        // The calls run without the lock, so they may post; what they post waits for the next
        // RunPosted.
        calls.swap(posted);
    }
    for (const std::function<void()>& call : calls) {
        try {
            call();
        } catch (...) {
            Log::CaughtException(LogContext("MainThread"));
        }
    }
}

bool MainThread::IsCurrent()
{
    // On Linux the first thread's id equals the process id.
    static thread_local const bool isMain = gettid() == getpid();
    return isMain;
}

} // namespace engine
