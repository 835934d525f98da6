#pragma once
#include "framework/saves/SavableAssets.h"
#include "framework/wiring/SerializableDictionary.h"
#include "game/Game.h"

namespace game {

/// Chooses an asset by what has been saved: that of the first key that reads true. A field names it by a
/// class of its own:
///     struct Covers : ObjectBySavableDictionary<Texture> { DESCRIBE(Covers, ObjectBySavableDictionary, ())
///     };
template<class T>
class ObjectBySavableDictionary : public SerializableDictionary<Ref<SavableIntAsset>, Ref<T>>
{
    using Base = SerializableDictionary<Ref<SavableIntAsset>, Ref<T>>;

public:
    T* ActiveObject() const
    {
        for (const auto& [key, value] : *this)
            if (key && key->ValueAsBool())
                return value;
        return nullptr;
    }

    /// The handler hears whatever may change the choice, with the savable and its value before.
    template<class Receiver, class Handler>
    void AddSavableValueChanged(Receiver* receiver, Handler handler) const
    {
        for (const SavableIntAsset* key : this->keys)
            if (key)
                key->Savable().ValueChanged.Add(receiver, handler);
    }
    template<class Receiver, class Handler>
    void RemoveSavableValueChanged(Receiver* receiver, Handler handler) const
    {
        for (const SavableIntAsset* key : this->keys)
            if (key)
                key->Savable().ValueChanged.Remove(receiver, handler);
    }

    DESCRIBE(ObjectBySavableDictionary, Base, ())
};

}
