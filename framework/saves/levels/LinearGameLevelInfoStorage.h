/*
 * Loads the levels from the resources when first asked, keeps those that are active in a sorted
 * list and answers all questions from it. Every query goes through `Infos`, which renews the list
 * when needed. Neighbours are found by position, so the order of the list is the order of play.
 */
#pragma once
#include "framework/saves/levels/GameLevelInfo.h"

namespace framework {

/// The levels of a game that are played one after another, in the order of their names.
template<class T>
class LinearGameLevelInfoStorage
{
public:
    virtual ~LinearGameLevelInfoStorage() = default;

    const std::vector<Ref<T>>& Infos()
    {
        // A reference that became null means that a level was unloaded, so the list is fetched
        // again. A list that is merely empty isn't, thanks to `isLoaded`.
        if (!isLoaded || std::find(infos.begin(), infos.end(), nullptr) != infos.end())
            ReloadLevelInfos();
        return infos;
    }
    void ReloadLevelInfos()
    {
        isLoaded = true;
        infos = Resources::LoadAll<T>(InfosResourcesPath());
        // A level's `active` is read only here; a change shows after the next reload.
        std::erase_if(infos, [](const Ref<T>& info) { return !info->Active(); });
        std::sort(infos.begin(), infos.end(),
            [](const Ref<T>& a, const Ref<T>& b) { return Strings::CompareNames(a->Name(), b->Name()) < 0; });
    }

    // `Infos()` must be called first, as it may fill `infos`, whose last element is then read.
    T* FinalLevelInfo() { return Infos().empty() ? nullptr : infos.back(); }
    bool AllLevelsCompleted()
    {
        // Looks for one that isn't completed, so a game without levels counts as completed.
        return !Find([](T& info) { return !info.IsCompleted(); });
    }
    T* FindLevelInfoBySceneName(std::string_view sceneName)
    {
        return Find([&](T& info) { return info.SceneName() == sceneName; });
    }
    T* GetLevelInfo(int worldNumber, int levelNumber)
    {
        return Find(
            [&](T& info) { return info.WorldNumber() == worldNumber && info.LevelNumber() == levelNumber; });
    }
    std::vector<Ref<T>> GetLevelInfosOfWorld(int worldNumber)
    {
        // A copy, so that dropping the other worlds leaves the kept list whole.
        std::vector<Ref<T>> found = Infos();
        std::erase_if(found, [&](const Ref<T>& info) { return info->WorldNumber() != worldNumber; });
        return found;
    }
    T* GetPrevLevelInfo(const T* levelInfo) { return Beside(levelInfo, -1); }
    T* GetNextLevelInfo(const T* levelInfo) { return Beside(levelInfo, 1); }

    virtual void CompleteAllLevels()
    {
        for (const Ref<T>& info : Infos())
            info->IsCompleted(true);
    }
    void DeleteAllSaveData()
    {
        for (const Ref<T>& info : Infos())
            info->DeleteSaveData();
    }

protected:
    virtual std::string InfosResourcesPath() const = 0;

private:
    template<class Test>
    T* Find(const Test& test)
    {
        for (const Ref<T>& info : Infos())
            if (test(*info))
                return info;
        return nullptr;
    }
    T* Beside(const T* levelInfo, int step)
    {
        const std::vector<Ref<T>>& all = Infos();
        const auto found = std::find(all.begin(), all.end(), levelInfo);
        // With four levels, one step on from index 3 gives 4 and one back from 0 gives -1, both
        // null. The test for `end` is needed as well: for a level not in the list, a step back
        // would give 3 and wrongly name the last one.
        const auto place = found - all.begin() + step;
        return found == all.end() || place < 0 || place >= std::ssize(all) ? nullptr : all[place];
    }

    std::vector<Ref<T>> infos;
    bool isLoaded = false;
};

}
