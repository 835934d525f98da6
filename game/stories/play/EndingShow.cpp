/*
 * Works out the sounds of an ending show: its own melody comes before the dictionary's, and the
 * voice is the current story's.
 */
#include "game/stories/play/EndingShow.h"
#include "framework/motion/sounds/AudioClipSetting.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"

namespace game {

AudioClipSettingAsset* EndingShow::Melody() const
{
    const EnumIdMelodyDict* melodies = EnumIdMelodyDict::Instance();
    return melody || !melodies ? melody : melodies->Find(melodyId);
}

AudioClipSettingAsset* EndingShow::PlayerVoice() const
{
    return TempGameData::CurrentStory()->Skin().character.GetVoice(voiceType);
}

}
