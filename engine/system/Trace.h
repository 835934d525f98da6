#pragma once
#include <string>

namespace engine {

/// Marks for a profiler: how long the pieces of each frame take, written in the trace event format, which
/// browsers (about:tracing) and Perfetto open.
///     const Trace::Span span("Find contacts");
class Trace
{
public:
    /// Notes the time until its scope ends; what lasts within lies below it. Costs next to nothing while
    /// nobody traces.
    class Span
    {
    public:
        explicit Span(const char* name) : name(isOn ? name : nullptr), begin(isOn ? Now() : 0) {}
        ~Span()
        {
            if (name)
                Add(name, begin);
        }
        Span(const Span&) = delete;

    private:
        const char* name;
        double begin;
    };

    static void Start();
    /// Writes all that was noted since the start. False if the file can't be written.
    static bool Write(const std::string& path);

private:
    static double Now(); ///< In microseconds.
    static void Add(const char* name, double begin);

    static inline bool isOn = false;
};

}
