#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace game::developer {

// How many packs of coins of each kind are to be opened so that they cover a need with little to spare.
struct CoinPacks {
	struct Row {
		int ID = 0;
		std::string Name;
		int Coins = 0, Owned = 0; // in one pack; packs
		int Cost = 0;             // packs to open
	};
	std::vector<Row> rows;
	int64_t coinsNeed = 0, coinsAward = 0;
	int method = 1;   // 1 from the largest pack down, 2 exactly, or the next sum that can be made
	std::string time; // that it took

	CoinPacks();
	void add(std::string name, int coins, int owned);
	void calculate();

private:
	void CalculateCoinItemCost_1();
	void CalculateCoinItemCost_2();
	int lastID_ = 0;
};

} // namespace game::developer
