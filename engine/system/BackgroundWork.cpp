/*
 * Runs jobs on other threads, one after another, and reports their results in the order they were
 * started. Start makes each job wait for the one before it, while Report and Finish call the done
 * functions on the caller's thread. The queue has no lock, so these calls must not overlap.
 */
#include "engine/system/BackgroundWork.h"

#include "engine/system/Log.h"
#include "engine/system/Reset.h"
#include "engine/system/Trace.h"

#include <cstdlib>
#include <deque>
#include <future>

namespace engine {

namespace {

struct Job
{
    std::shared_future<bool> success;
    std::function<void(bool)> done;
};
std::deque<Job> jobs;

// Waits for all work but drops the results without calling done.
void FinishAndClear()
{
    for (const Job& job : jobs)
        job.success.wait();
    jobs.clear();
}
// Before the data folder that a job writes to is forgotten.
ResetAtStart reset{FinishAndClear, ResetAtStart::Early};

void ReportFirst()
{
    // The job leaves the queue before done runs, so done may start new work.
    const Job job = std::move(jobs.front());
    jobs.pop_front();
    try {
        job.done(job.success.get());
    } catch (...) {
        Log::CaughtException(LogContext("BackgroundWork"));
    }
}

}

void BackgroundWork::Start(std::function<bool()> work, std::function<void(bool)> done)
{
    // Registered after the queue was built, this runs before the queue is destroyed.
    [[maybe_unused]] static const int beforeStaticsEnd = std::atexit(FinishAndClear);
    auto inTurn = [before = jobs.empty() ? std::shared_future<bool>() : jobs.back().success,
                      work = std::move(work)]() mutable {
        // Letting go of the earlier result keeps finished jobs from holding on to a growing chain.
        if (before.valid())
            std::exchange(before, {}).wait();
        const Trace::Span span("Background work");
        try {
            return work();
        } catch (...) {
            Log::CaughtException(LogContext("BackgroundWork"));
            return false;
        }
    };
    std::shared_future<bool> success;
    try {
        success = std::async(std::launch::async, inTurn);
    } catch (const std::system_error&) { // No thread can be had.
        success = std::async(std::launch::deferred, inTurn);
        // Deferred work runs here, on the caller's thread; without the wait, Report would never
        // find it ready.
        success.wait();
    }
    jobs.push_back({success, std::move(done)});
}

void BackgroundWork::Report()
{
    while (
        !jobs.empty() && jobs.front().success.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
        ReportFirst();
}

void BackgroundWork::Finish()
{
    while (!jobs.empty())
        ReportFirst();
}

}
