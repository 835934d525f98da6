// The two kinds of lines that components write to the log.
#pragma once
#include "framework/Framework.h"

namespace framework {

/// A line for whoever has switched on the `logInfo` of the thing.
template<class Thing, class... Arguments>
void LogDetail(const Thing* thing, std::string_view pattern, const Arguments&... arguments)
{
    if (thing->logInfo)
        Log::Info(Strings::Format(pattern, arguments...), thing);
}

template<class... Arguments>
void LogWarning(LogContext about, std::string_view pattern, const Arguments&... arguments)
{
    Log::Warning(Strings::Format(pattern, arguments...), about);
}

}
