#pragma once
// How packs of one kind compare: what each gives for its money.

#include "store/StoreCard.h"

// What a pack of this id costs, in the player's currency; 0 while that is unknown.
using PriceOf = std::function<double(const std::string& packId)>;

std::vector<PackRank> RankPacks(const std::vector<PackInfo>& packs, const PriceOf& priceOf);
