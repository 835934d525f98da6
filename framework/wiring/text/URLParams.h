#pragma once
#include "framework/Framework.h"

namespace framework {

/// Reads what follows the question mark of a web address.
class URLParams
{
public:
    /// As it stands there, without decoding; empty if there is none. The end of a longer name counts too, and
    /// the last place wins.
    static std::string_view GetURLParam(std::string_view name, std::string_view url)
    {
        if (name.empty())
            return {};
        const size_t found = url.rfind(std::string(name) + "=");
        if (found == std::string_view::npos)
            return {};
        url.remove_prefix(found + name.size() + 1);
        return url.substr(0, url.find('&'));
    }
};

}
