// Where merchandise is found by the name that saves know it by.
#pragma once
#include "game/entities/identity/IdResources.h"

namespace game {

class Merchandise;

class IdMerchandiseResources : public IdResources<Merchandise>
{
public:
    using IdResources::IdResources;

    DESCRIBE(IdMerchandiseResources, IdResources<Merchandise>, ())
};

/// The merchandise of the current story, and then that which all stories share.
class AllMerchandiseStorage
{
public:
    static Merchandise* FindMerchandiseByName(const std::string& name);
};

/// What he keeps from story to story: all below the resources folder "Global Merchandises".
class GlobalMerchandisesStorage
{
public:
    static const std::vector<Ref<Merchandise>>& All();
    static Merchandise* FindMerchandiseByName(std::string_view merchandiseName);
    /// Owned in the current story.
    static int TotalAmount();
};

}
