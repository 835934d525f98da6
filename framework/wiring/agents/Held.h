#pragma once
#include "framework/Framework.h"

namespace framework {

template<class T>
struct HeldAs
{
    using Type = Ref<T>;
};
template<class T>
struct HeldAs<std::shared_ptr<T>>
{
    using Type = std::shared_ptr<T>;
};
/// How a thing of the game is held and handed on: weakly, unless it is a shared record.
template<class T>
using Held = typename HeldAs<T>::Type;

/// The very same thing, also when it has gone meanwhile.
template<class T>
bool IsSame(const Ref<T>& a, const Ref<T>& b)
{
    return Same(a, b);
}
template<class T>
bool IsSame(const std::shared_ptr<T>& a, const std::shared_ptr<T>& b)
{
    return a == b;
}

}
