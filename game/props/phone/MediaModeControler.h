#pragma once
#include "game/Game.h"

namespace framework {
class TemplateSpawner;
}

namespace game {

class MediaButton;

/// The screen of likes: it keeps new buttons coming until enough were sent, or enough time has passed.
class MediaModeControler : public Component
{
public:
    bool isModeStart = false;
    float needWarmUpTime = 1.5f;
    Ref<TemplateSpawner> myButtonbuilder;
    float buildButtonTimeInterval = 0.5f;
    bool isKeepBuildButton = true;
    bool canBuildButton = false;
    // It takes more than these.
    int howManyLikeNumWin = 10;
    int howManyDissNumWin = 5;
    bool useTimeLimit = false;
    float howLongWillWin = 30;
    BoundEvent<> OnModeWin;

    void ModeStart() { isModeStart = true; }
    void BuildButton();
    void Win();
    void CountLikeSent() { ++sentLikeNum; }
    void CountDissSent() { ++sentDissNum; }
    /// Lists the buttons for `AllBubbleShoot`.
    void GetAllCurrentMeidaButton();
    void AllBubbleShoot();

    void OnFrame() override;

private:
    int sentLikeNum = 0, sentDissNum = 0;
    float timeSpent = 0, lastBuildTimePoint = -999;
    std::vector<Ref<MediaButton>> allCurrentMeidaButton;
    bool isWin = false;

    DESCRIBE(MediaModeControler, Component,
        (isModeStart, needWarmUpTime, myButtonbuilder, buildButtonTimeInterval, isKeepBuildButton,
            canBuildButton, howManyLikeNumWin, howManyDissNumWin, useTimeLimit, howLongWillWin, OnModeWin),
        (ModeStart, BuildButton, Win, CountLikeSent, CountDissSent, GetAllCurrentMeidaButton, AllBubbleShoot))
};

}
