#pragma once
#include "game/Game.h"
#include "game/player/face/PlayerFaceController.h"
#include "game/stories/StorySkin.h"
#include "game/stories/play/EnumIdMelodyDict.h"

namespace game {

/// The little performance that ends a mission or a story: a face, a melody and a noise of his.
class EndingShow
{
public:
    PlayerFaceController::EyesType playerEyesType{};
    PlayerFaceController::MouthType playerMouthType{};
    Ref<AudioClipSettingAsset> melody; ///< None: that of `melodyId`.
    EnumIdMelodyDict::Id melodyId{};
    StoryCharacterSkin::VoiceType voiceType{};

    AudioClipSettingAsset* Melody() const;
    /// As the current story's character says it.
    AudioClipSettingAsset* PlayerVoice() const;

    DESCRIBE(EndingShow, void, (playerEyesType, playerMouthType, melody, melodyId, voiceType), (PlayerVoice))
};

}
