/*
 * Gathers timed marks in memory and writes them as JSON. A Span takes the time when it begins and
 * calls Add when it ends; Start empties the list and switches recording on, and Write switches it
 * off and turns the marks into one text.
 */
#include "engine/system/Trace.h"
#include "engine/system/Files.h"
#include "engine/text/Format.h"
#include <atomic>
#include <chrono>
#include <mutex>
#include <nlohmann/json.hpp>
#include <vector>

namespace engine {

namespace {

struct Mark
{
    std::string name;
    int thread;
    double begin, length;
};
std::vector<Mark> marks;
std::mutex guard; // Saves are written, and sounds played, on threads of their own.

/// Cameras and files are called what their authors like.
std::string Quote(const std::string& name)
{
    // Dumping adds the quotes and escapes; `replace` substitutes broken UTF-8, on which the
    // default would throw.
    return nlohmann::json(name).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

int ThisThread()
{
    static std::atomic<int> last = 0;
    // Threads get 1, 2, 3 in the order of their first marks.
    thread_local const int number = ++last;
    return number;
}

}

double Trace::Now()
{
    using Clock = std::chrono::steady_clock;
    static const Clock::time_point start = Clock::now();
    return std::chrono::duration<double, std::micro>(Clock::now() - start).count();
}

void Trace::Add(const char* name, double begin)
{
    // Taken before the lock, so that waiting for it doesn't lengthen the mark.
    const double end = Now();
    const std::lock_guard lock(guard);
    marks.push_back({name, ThisThread(), begin, end - begin});
}

void Trace::Start()
{
    const std::lock_guard lock(guard);
    marks.clear();
    isOn = true;
}

bool Trace::Write(const std::string& path)
{
    isOn = false;
    const std::lock_guard lock(guard);
    std::string text = "{\"traceEvents\":[";
    for (const Mark& mark : marks)
        text += (&mark == marks.data() ? "\n{" : ",\n{") +
            Strings::Format(R"("name":{0},"ph":"X","pid":1,"tid":{1},"ts":{2:0.0},"dur":{3:0.0})",
                Quote(mark.name), mark.thread, mark.begin, mark.length) +
            "}";
    return bool(Files::WriteText(path, text + "\n]}\n"));
}

}
