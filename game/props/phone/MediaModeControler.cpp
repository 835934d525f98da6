/*
 * Runs a round of sending likes: once started, it builds buttons at an interval after the warm-up,
 * and raises the win a single time when the likes, the dislikes or, if it is used, the time exceed
 * their limits.
 */
#include "game/props/phone/MediaModeControler.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "game/props/phone/MediaButton.h"

namespace game {

void MediaModeControler::BuildButton()
{
    if (!canBuildButton || !myButtonbuilder)
        return;
    myButtonbuilder->Spawn();
    lastBuildTimePoint = Time::Now();
}

void MediaModeControler::Win()
{
    if (!std::exchange(isWin, true))
        OnModeWin.Raise();
}

void MediaModeControler::GetAllCurrentMeidaButton()
{
    const std::vector<MediaButton*> buttons = GetAllBelow<MediaButton>();
    allCurrentMeidaButton.assign(buttons.begin(), buttons.end());
}

void MediaModeControler::AllBubbleShoot()
{
    // Works on a copy, as a shot may lead to the list being made anew.
    for (MediaButton* button : std::vector(allCurrentMeidaButton))
        if (button)
            button->BubbleShoot();
}

void MediaModeControler::OnFrame()
{
    if (!isModeStart || isWin)
        return;
    timeSpent += Time::Delta();
    if (isKeepBuildButton && timeSpent > needWarmUpTime &&
        Time::Now() > lastBuildTimePoint + buildButtonTimeInterval)
        BuildButton();
    // With a limit of 10 the eleventh like wins.
    if ((useTimeLimit && timeSpent > howLongWillWin) || sentLikeNum > howManyLikeNumWin ||
        sentDissNum > howManyDissNumWin)
        Win();
}

}
