#pragma once

#include "battle/gem/Gem.h"

#include <array>
#include <map>
#include <memory>
#include <vector>

namespace game {

struct ClientGem : battle::Gem {
	bool needBoomEfx = true; // something else shows its end when this is off
};
using GemPtr = std::shared_ptr<ClientGem>;

// The gem board as the screen shows it. It decides nothing: it takes over, step by step, what the rules have told, so
// that the view can play each step.
//
// Rows count from the bottom, columns from the left. Gems keep their record and id while they live.
class ClientGemBoard {
public:
	static constexpr int numRow = 5, numCol = 7;

	// The board's one lock: while it animates or waits for the rules, it takes no touches, and no hero or item is used.
	bool isOperation = false;
	int combo = 0;

	void initBoardData(const Value &allGemList); // a new board
	GemPtr getGemByRC(int row, int col) const { return checkRCLeagle(row, col) ? gems_[index(row, col)] : nullptr; }
	static bool checkRCLeagle(int row, int col) { return row >= 1 && row <= numRow && col >= 1 && col <= numCol; }
	static bool isSibling(const ClientGem &a, const ClientGem &b);
	Value getAllGemList() const; // as initBoardData takes it
	std::vector<GemPtr> getAllGems() const;

	void setHintGemData(const Value &gem, const Value &gem2) { hint_ = {gem, gem2}; }
	const std::pair<Value, Value> &getGemHintData() const { return hint_; } // swap the two, or tap the only one

	// --- the steps of a move, in this order; the lists are those of the ELIMINATE_ATTACK
	void exchangeGem(ClientGem &a, ClientGem &b);
	std::vector<GemPtr> applyBoomList(const Value &boomList); // the gems that are hit, with their hit points afterwards
	void cleanupAfterBoom();                                  // those below 0 leave the board
	std::vector<GemPtr> createSpecialGems(const Value &specialGems);
	std::vector<GemPtr> gemsDrop();                                            // the others close the gaps upwards; who has moved
	std::map<int, std::vector<GemPtr>> createNewGems(const Value &allGemList); // by column, the upper ones first
	void shuffleBoard(const Value &shuffleMoveList);
	std::vector<GemPtr> changeGems(const Value &changeList); // by an effect; who has changed
	std::vector<GemPtr> follow(const Value &allGemList);     // takes over what is still different; who has changed

private:
	static size_t index(int row, int col) { return static_cast<size_t>((row - 1) * numCol + col - 1); }
	GemPtr place(int row, int col, int64_t packed);

	std::array<GemPtr, numRow * numCol> gems_;
	std::pair<Value, Value> hint_;
	int lastId_ = 0;
};

} // namespace game
