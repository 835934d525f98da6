#pragma once
#include "framework/Framework.h"

namespace framework {

/// What the field names; else what is beside its owner, which gets one if need be. The field then keeps it.
template<class Added, class T>
T& GetOrAdd(Ref<T>& field, const Component& owner)
{
    if (!field)
        field = owner.Get<T>();
    if (!field)
        field = owner.object->Add<Added>();
    return *field;
}

}
