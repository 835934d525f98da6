// The events that scenes bind, by what they carry.
#pragma once
#include "framework/Framework.h"

namespace engine {
// Declared only, since the events below carry mere pointers to them; files that bind events are
// thus spared the audio and rendering headers.
class AudioClip;
class Sprite;
class Texture;
}

namespace framework {

// LocalizedTextEvent carries it by reference, so its definition is needed only where the text
// itself is used.
class LocalizedText;

using AudioClipEvent = BoundEvent<AudioClip*>;
using BoolEvent = BoundEvent<bool>;
using ColorEvent = BoundEvent<Color>;
using FloatEvent = BoundEvent<float>;
using SceneObjectEvent = BoundEvent<SceneObject*>;
using IntEvent = BoundEvent<int>;
using LocalizedTextEvent = BoundEvent<const LocalizedText&>;
using ObjectEvent = BoundEvent<EngineObject*>;
using SpriteEvent = BoundEvent<Sprite*>;
using StringEvent = BoundEvent<std::string>;
using TextureEvent = BoundEvent<Texture*>;
using TransformEvent = BoundEvent<Transform*>;
using Vector2Event = BoundEvent<Vec2>;
using Vector3Event = BoundEvent<Vec3>;
/// Whatever a message carries.
using MessageDataEvent = BoundEvent<const AnyValue&>;

}
