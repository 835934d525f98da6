/*
 * Carries a log line from any thread to recorders, stderr and subscribers. Write builds the line,
 * then under one lock adds it to the recorders and prints it, so that their order agrees.
 * Subscribers come last and without the lock: on the main thread Deliver calls them at once, while
 * lines of other threads wait in pending for DeliverPending. Recorders and subscriptions sit in
 * shared lists until their owner or token ends.
 */
#include "engine/system/Log.h"

#include "engine/system/MainThread.h"
#include "engine/system/Reset.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <execinfo.h>
#include <mutex>
#include <unordered_map>

namespace engine {

struct LogRecorder::Record
{
    bool isQuiet;
    std::vector<LogLine> lines;
};

namespace {

struct Listeners
{
    // Guards the three lists below and the lines inside each Record. It is not recursive, so
    // nothing that logs may run while it is held.
    std::mutex lock;
    std::vector<std::shared_ptr<Log::Subscriber>> subscribers;
    std::vector<LogLine> pending;
    std::vector<std::shared_ptr<void>> recorders;
};

std::atomic<bool> isEnabled = true;
// Set per thread while subscribers run; what they log then stops at recorders and stderr instead
// of calling them again without end.
thread_local bool isDelivering = false;

// Never destroyed, as destructors of other statics may still log.
Listeners& All()
{
    static Listeners& listeners = *new Listeners;
    return listeners;
}

ResetAtStart reset{[] {
    isEnabled = true;
    std::lock_guard guard(All().lock);
    All().pending.clear();
}};

std::string Stack()
{
    void* frames[32];
    int count = backtrace(frames, 32);
    char** names = backtrace_symbols(frames, count);
    std::string stack;
    // Leaves out the three innermost frames: of 10 frames, 3 to 9 remain. The names are one block,
    // hence the single free, and null on failure, which gives an empty stack.
    for (int i = 3; names && i < count; i++)
        stack += std::string(names[i]) + "\n";
    std::free(names);
    return stack;
}

std::string Printed(const LogLine& line)
{
    // Indexed by LogKind, so both must keep the same order.
    static constexpr const char* names[] = {"Info", "Warning", "Error", "Exception", "Assertion failed"};
    std::string text = std::string(names[int(line.kind)]) + ": " + line.message;
    if (!line.context.empty())
        text += " [" + line.context + "]";
    return text + "\n";
}

/// A hook that fails does so in every frame: its line is printed once, and again after a second without it.
bool GoesOn(const std::string& exception)
{
    using Clock = std::chrono::steady_clock;
    constexpr size_t most = 1000; // Each may tell another number.
    static auto& lastTimes = *new std::unordered_map<std::string, Clock::time_point>;
    if (lastTimes.size() > most)
        lastTimes.clear();
    const Clock::time_point now = Clock::now();
    const auto [last, isNew] = lastTimes.try_emplace(exception, now);
    // Storing the time at each call makes the second count from the last occurrence, not the last
    // print: of calls at 0, 0.6, 1.2 and 2.5 s the first and last are printed. A new entry has a
    // difference of zero, so isNew must let it through.
    return now - std::exchange(last->second, now) < std::chrono::seconds(1) && !isNew;
}

void Deliver(const LogLine& line)
{
    std::vector<std::shared_ptr<Log::Subscriber>> subscribers;
    {
        std::lock_guard guard(All().lock);
        // The copy keeps each subscriber alive through the loop even if its token ends meanwhile.
        subscribers = All().subscribers;
    }
    isDelivering = true;
    for (const auto& subscriber : subscribers) {
        try {
            (*subscriber)(line);
        } catch (...) {
            Log::CaughtException(LogContext("Log"));
        }
    }
    isDelivering = false;
}

} // namespace

std::string LogContext::ToString() const
{
    if (object)
        return Log::describeContext ? Log::describeContext(*object) : "object";
    return std::string(text);
}

bool Log::Enabled() { return isEnabled; }

void Log::Enabled(bool value) { isEnabled = value; }

void Log::Write(LogKind kind, const LogContext& about, std::string_view text)
{
    if (!isEnabled)
        return;
    LogLine line{std::string(text), {}, kind, about.ToString()};
    Listeners& all = All();
    {
        std::lock_guard guard(all.lock);
        // The stack isn't printed, so it is gathered just for subscribers; with recorders alone it
        // stays empty.
        if (kind >= LogKind::Error && !all.subscribers.empty())
            line.stack = Stack();

        bool isQuiet = false;
        for (const auto& recorder : all.recorders) {
            auto& record = *static_cast<LogRecorder::Record*>(recorder.get());
            record.lines.push_back(line);
            isQuiet |= record.isQuiet;
        }
        if (!isQuiet) {
            std::string printed = Printed(line);
            if (kind != LogKind::Exception || !GoesOn(printed))
                std::fwrite(printed.data(), 1, printed.size(), stderr);
        }

        // Without subscribers a line isn't queued, so one who joins later never gets it.
        if (isDelivering || all.subscribers.empty())
            return;
        if (!MainThread::IsCurrent()) {
            all.pending.push_back(std::move(line));
            return;
        }
    }
    Deliver(line);
}

void Log::CaughtException(LogContext about)
{
    try {
        // Needs an exception in handling; without one the rethrow ends the program.
        throw;
    } catch (const std::exception& error) {
        Write(LogKind::Exception, about, error.what());
    } catch (...) {
        Write(LogKind::Exception, about, "Unknown error");
    }
}

std::shared_ptr<void> Log::Subscribe(Subscriber subscriber)
{
    auto kept = std::make_shared<Subscriber>(std::move(subscriber));
    std::lock_guard guard(All().lock);
    All().subscribers.push_back(kept);
    return std::shared_ptr<void>(kept.get(), [](void* ended) {
        std::shared_ptr<Subscriber> last;
        std::lock_guard guard(All().lock);
        auto& subscribers = All().subscribers;
        auto found = std::ranges::find(subscribers, ended, [](const auto& one) { return (void*)one.get(); });
        // Destroyed after the guard, as last is declared before it: what the subscriber captured
        // may log or end another token, which would block on the lock.
        last = std::move(*found);
        subscribers.erase(found);
    });
}

void Log::DeliverPending()
{
    std::vector<LogLine> lines;
    {
        std::lock_guard guard(All().lock);
        lines.swap(All().pending);
    }
    for (const LogLine& line : lines)
        Deliver(line);
}

LogRecorder::LogRecorder(Output output) : record(std::make_shared<Record>(output == Quiet))
{
    std::lock_guard guard(All().lock);
    All().recorders.push_back(record);
}

LogRecorder::~LogRecorder()
{
    std::lock_guard guard(All().lock);
    std::erase(All().recorders, record);
}

std::vector<LogLine> LogRecorder::Lines() const
{
    std::lock_guard guard(All().lock);
    return record->lines;
}

int LogRecorder::Count(LogKind kind) const { return int(std::ranges::count(Lines(), kind, &LogLine::kind)); }

bool LogRecorder::Contains(std::string_view text) const
{
    // An empty text is found in any line, but not when there are no lines.
    return std::ranges::any_of(Lines(), [&](const LogLine& line) {
        return line.message.find(text) != std::string::npos || line.context.find(text) != std::string::npos;
    });
}

void LogRecorder::Clear()
{
    std::lock_guard guard(All().lock);
    record->lines.clear();
}

} // namespace engine
