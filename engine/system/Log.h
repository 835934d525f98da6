#pragma once
#include "engine/text/Format.h"
#include <concepts>
#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class EngineObject;

/// Names the thing that a log line is about: an engine object or a plain text.
class LogContext
{
public:
    LogContext() = default;
    explicit LogContext(std::string_view text) : text(text) {}

    /// Takes a pointer to any engine object, or a handle that turns into one.
    template<std::convertible_to<const EngineObject*> T>
    requires(!std::same_as<T, std::nullptr_t>) LogContext(const T& object) : object(object) {}

    std::string ToString() const;

private:
    std::string_view text;
    const EngineObject* object = nullptr;
};

enum class LogKind
{
    Info,
    Warning,
    Error,
    Exception,
    Assertion
};

struct LogLine
{
    std::string message;
    std::string stack;
    LogKind kind = LogKind::Info;
    std::string context;
};

/// The program's log. Every thread may write; a line reaches stderr before the call returns.
///
///     Log::Warning(this, "{0} is too heavy for {1}", prop, hand);
///
/// names the thing that it is about first, or `{}`. A text without values is written as it is.
class Log
{
public:
    static void Info(std::string_view text) { Write(LogKind::Info, {}, text); }
    static void Warning(std::string_view text) { Write(LogKind::Warning, {}, text); }
    static void Error(std::string_view text) { Write(LogKind::Error, {}, text); }

    template<class... T>
    static void Info(LogContext about, std::string_view pattern, const T&... values)
    {
        Write(LogKind::Info, about, pattern, values...);
    }
    template<class... T>
    static void Warning(LogContext about, std::string_view pattern, const T&... values)
    {
        Write(LogKind::Warning, about, pattern, values...);
    }
    template<class... T>
    static void Error(LogContext about, std::string_view pattern, const T&... values)
    {
        Write(LogKind::Error, about, pattern, values...);
    }

    /// Logs whatever is being handled: `catch (...) { Log::CaughtException(this); }`.
    static void CaughtException(LogContext about = {});

    /// Off: no line is written anywhere.
    static bool Enabled();
    static void Enabled(bool value);

    /// Subscribers run on the main thread: at once for its own lines, at the next frame start for those of
    /// other threads. What they log themselves reaches no subscriber. The subscription ends with the token.
    using Subscriber = std::function<void(const LogLine&)>;
    [[nodiscard]] static std::shared_ptr<void> Subscribe(Subscriber subscriber);

    /// Hands out the lines of other threads; the frame loop calls it at the start of each frame.
    static void DeliverPending();

    /// Gives an object's "name (Type)"; set by those who know what an object is.
    static inline std::string (*describeContext)(const EngineObject&) = nullptr;

private:
    static void Write(LogKind kind, const LogContext& about, std::string_view text);
    template<class First, class... T>
    static void Write(LogKind kind, const LogContext& about, std::string_view pattern, const First& first,
        const T&... values)
    {
        Write(kind, about, Strings::Format(pattern, first, values...));
    }
};

/// Collects every log line while it lives, and can keep them off stderr.
class LogRecorder
{
public:
    enum Output
    {
        Quiet,
        Loud
    };

    explicit LogRecorder(Output output = Quiet);
    ~LogRecorder();
    LogRecorder(const LogRecorder&) = delete;
    LogRecorder& operator=(const LogRecorder&) = delete;

    std::vector<LogLine> Lines() const;
    int Count(LogKind kind) const;
    /// Whether a line holds the text in its message or context.
    bool Contains(std::string_view text) const;
    void Clear();

private:
    friend class Log;
    struct Record;
    std::shared_ptr<Record> record;
};

} // namespace engine
