/*
 * Plays the gem board: finds lines of three, bursts them, fills the gaps and looks whether a move
 * is left. The cells lie in one array, row 1 first, and a set of cells is a 64-bit mask over it.
 * Beyond the swap itself, an accepted move only plans: it fills the boom list and the list of
 * special gems to come. Applying them has a fixed order: take off hit points, empty cells, put
 * special gems, close gaps, bring in new gems, then look for matches or moves.
 */
#include "battle/gem/GemBoard.h"

#include <bit>

#include "battle/NRand.h"
#include "battle/gem/GemMatchUtils.h"

using engine::Value;

namespace battle {

static constexpr int factions = GemFactionTypeEnum::EXTRA + 1;
static constexpr int longCombo = 20; // from here on new gems bring no more matches, so that every move ends

void GemBoard::Weights::read(const Value &list)
{
	rows.clear();
	for (const Value &row : list.items())
		if (int faction = row.at(1).toInt(); faction > 0 && faction < factions)
			rows.push_back({faction, row.at(2).toInt(), row.at(3).toInt(), row.at(4).toInt(), row.at(5).toInt()});
}

void GemBoard::setSize(int rows, int columns)
{
	// Eight by eight at most, so that each cell has its bit in the 64-bit masks. Row and column
	// stay with the cell, whatever gem comes to lie in it.
	rows_ = std::clamp(rows, 1, 8);
	cols_ = std::clamp(columns, 1, 8);
	cells_.assign(rows_ * cols_, {});
	for (int i = 0; i < rows_ * cols_; i++) {
		cells_[i].row = i / cols_ + 1;
		cells_[i].col = i % cols_ + 1;
	}
}

void GemBoard::init(const Params &params)
{
	params_ = params;
	const Value &cfg = params.eliminateWeightCfg;
	const Value &running = cfg.isList() ? cfg : cfg["weightConfig"];
	weights_.read(running);
	const Value &initial = params.initWeightCfg ? params.initWeightCfg : cfg["weightConfigInit"];
	initWeights_.read(initial.isList() && !initial.empty() ? initial : running);
	std::fill(std::begin(heroNum_), std::end(heroNum_), 0);
	std::fill(std::begin(sinceLast_), std::end(sinceLast_), 0);
	for (int faction = 1; faction < factions; faction++)
		heroNum_[faction] = params.heroNumList.at(faction).toInt();
	spawn_.clear();
	spawned_ = 0;
	// Nested lists are flattened: [[a, b], c] gives a, b, c. The start board uses up the first
	// entries, 35 of them at five rows of seven, and later gems go on from there.
	for (const Value &entry : params.gemSpawnList.items()) {
		if (entry.isList())
			for (const Value &id : entry.items())
				spawn_.push_back(id.toWhole());
		else
			spawn_.push_back(entry.toWhole());
	}
	createBoard();
}

void GemBoard::recycleAllGem()
{
	for (Gem &gem : cells_) {
		int row = gem.row, col = gem.col;
		gem.reset();
		gem.row = gem.lastRow = row;
		gem.col = col;
	}
	boomList_.clear();
	triggerBoomSList_.clear();
	specialGems_.clear();
	swapped_[0] = swapped_[1] = -1;
	combo = 0;
}

void GemBoard::createBoard()
{
	recycleAllGem();
	// createNewGems() reads weights_, so the start weights take that place for one call.
	std::swap(weights_, initWeights_);
	createNewGems();
	std::swap(weights_, initWeights_);
	for (size_t i = 0; i < std::min(cells_.size(), params_.boardData.size()); i++)
		load(i, params_.boardData.at(i + 1).toWhole());
	removeAutoEliminations();
	Value moves;
	// A shuffle may end with matches on the board, and replacing these may take the last move
	// away; hence the loop and its bound.
	for (int tries = 0; tries < 20 && needShuffle().needShuffle; tries++) {
		shuffleBoard(moves);
		removeAutoEliminations();
	}
}

bool GemBoard::load(size_t index, int64_t packed)
{
	Gem &gem = cells_[index];
	if (!gem.unpack(packed))
		return false;
	if (gem.gemKindType != GemKindTypeEnum::NORMAL) {
		// The kind's row would put its own points in place of the packed ones: a gem sent with 1
		// hit point left of 3 has to stay at 1.
		int hitPoints = gem.hitPoints, roundPoints = gem.roundPoints;
		setupGemKindType(gem, gem.gemKindType);
		gem.hitPoints = hitPoints;
		gem.roundPoints = roundPoints;
	}
	return true;
}

void GemBoard::initBoardData(const Value &allGemList, const Value &gemKindCfgs)
{
	if (gemKindCfgs)
		params_.gemKindCfgs = gemKindCfgs;
	recycleAllGem();
	// The cells are empty here and get an id only when the number is a gem, so refused entries
	// stay gaps.
	for (size_t i = 0; i < std::min(cells_.size(), allGemList.size()); i++)
		if (load(i, allGemList.at(i + 1).toWhole()))
			cells_[i].gemId = ++nextId_;
}

void GemBoard::removeAutoEliminations()
{
	for (int index = 0; index < int(cells_.size()); index++)
		if (runs(ofFaction(cells_[index].gemFactionType)) & bit(index)) {
			if (debug_allGems_dealAutoEliminateOnInit)
				debug_allGems_dealAutoEliminateOnInit->push_back(cells_);
			avoidMatch(index);
		}
}

void GemBoard::avoidMatch(int index)
{
	Gem &gem = cells_[index];
	if (!(runs(ofFaction(gem.gemFactionType)) & bit(index)))
		return;
	// Starts from a weighted draw and goes round the five: a draw of 4 tries 4, 5, 1, 2, 3.
	int first = drawFaction(initWeights_, index) - 1;
	for (int step = 0; step < 5; step++) { // its four neighbours can rule out four factions at most
		gem.gemFactionType = (first + step) % 5 + 1;
		if (!(runs(ofFaction(gem.gemFactionType)) & bit(index)))
			return;
	}
}

// The pointer names a cell rather than a gem: once cells are swapped or gaps closed, another gem
// may stand behind it.
Gem *GemBoard::getGemByRC(int row, int col)
{
	if (row < 1 || row > rows_ || col < 1 || col > cols_)
		return nullptr;
	Gem &gem = cells_[(row - 1) * cols_ + col - 1];
	return gem.gemId ? &gem : nullptr;
}

std::vector<Gem *> GemBoard::gems()
{
	std::vector<Gem *> all;
	for (Gem &gem : cells_)
		if (gem.gemId)
			all.push_back(&gem);
	return all;
}

bool GemBoard::isSibling(const Gem &a, const Gem &b) const
{
	return std::abs(a.row - b.row) + std::abs(a.col - b.col) == 1;
}

Value GemBoard::packAllGemList() const
{
	engine::ValueList list;
	list.reserve(cells_.size());
	for (const Gem &gem : cells_)
		list.emplace_back(gem.pack());
	return list;
}

int GemBoard::count(int faction) const
{
	return std::popcount(ofFaction(faction, false));
}

// --- matches: a set of cells is a bit a cell, so that whole lines are compared at once

GemBoard::Cells GemBoard::ofFaction(int faction, bool onlyMatchable) const
{
	Cells cells = 0;
	for (size_t i = 0; i < cells_.size(); i++)
		if (const Gem &gem = cells_[i]; gem.gemId && gem.gemFactionType == faction && (gem.matchable || !onlyMatchable))
			cells |= bit(i);
	return cells;
}

// A start is a cell with two more of the set to its right; spread over three cells, the starts
// give back the whole run. With seven columns, cells in columns 3 to 6 give starts 3 and 4, which
// cover 3 to 6. The mask leaves out the last two columns, since three bits from there would run on
// into the next row.
GemBoard::Cells GemBoard::horizontalRuns(Cells cells) const
{
	if (cols_ < 3)
		return 0;
	Cells starts = 0;
	for (int row = 0; row < rows_; row++)
		starts |= ((Cells(1) << (cols_ - 2)) - 1) << (row * cols_); // columns from which three fit
	starts &= cells & (cells >> 1) & (cells >> 2);
	return starts | starts << 1 | starts << 2;
}

GemBoard::Cells GemBoard::verticalRuns(Cells cells) const
{
	// No mask is needed: a shift by whole rows keeps the column, and above the top row there are
	// no bits.
	Cells starts = cells & (cells >> cols_) & (cells >> 2 * cols_);
	return starts | starts << cols_ | starts << 2 * cols_;
}

GemBoard::Cells GemBoard::runs(Cells cells) const
{
	return horizontalRuns(cells) | verticalRuns(cells);
}

GemBoard::Cells GemBoard::group(Cells from, Cells within) const
{
	Cells firstColumn = 0;
	for (int row = 0; row < rows_; row++)
		firstColumn |= bit(row * cols_);
	Cells lastColumn = firstColumn << (cols_ - 1);
	// Grows by a cell in four directions until nothing is added. Steps to the right leave out the
	// last column and steps to the left the first, as they would land in another row.
	for (Cells grown = from;; from = grown) {
		grown |= ((from & ~lastColumn) << 1 | (from & ~firstColumn) >> 1 | from << cols_ | from >> cols_) & within;
		if (grown == from)
			return from;
	}
}

int GemBoard::longestRun(Cells cells) const
{
	int longest = 0;
	for (int row = 0; row < rows_; row++)
		for (int col = 0, length = 0; col < cols_; col++)
			longest = std::max(longest, length = cells & bit(row * cols_ + col) ? length + 1 : 0);
	for (int col = 0; col < cols_; col++)
		for (int row = 0, length = 0; row < rows_; row++)
			longest = std::max(longest, length = cells & bit(row * cols_ + col) ? length + 1 : 0);
	return longest;
}

// Looks right and up from each cell, so a pair is tried once, and plays the swap on masks without
// touching the board. A swap that makes a line is preferred; else the last special gem found
// serves as a tap. Matches already standing can pass for the result of a swap, so the answer is
// about moves only on a settled board.
GemBoard::Check GemBoard::needShuffle() const
{
	Cells of[factions] = {};
	for (size_t i = 0; i < cells_.size(); i++)
		if (const Gem &gem = cells_[i]; gem.gemId && gem.matchable)
			of[gem.gemFactionType % factions] |= bit(i);
	const Gem *special = nullptr;
	for (int i = 0; i < int(cells_.size()); i++) {
		const Gem &gem = cells_[i];
		if (!gem.gemId)
			continue;
		if (gem.isSpecial())
			special = &gem;
		for (int other : {gem.col < cols_ ? i + 1 : -1, gem.row < rows_ ? i + cols_ : -1}) {
			if (other < 0 || !cells_[other].gemId || !gem.isManualMovable() || !cells_[other].isManualMovable() ||
				cells_[other].gemFactionType == gem.gemFactionType)
				continue;
			// Flipping both bits moves the gem within its mask: 0011 with bits 1 and 2 flipped
			// becomes 0101. That needs its own bit set and the other clear, hence the tests for
			// matchable and for different factions.
			Cells both = bit(i) | bit(other);
			Cells mine = of[gem.gemFactionType % factions], its = of[cells_[other].gemFactionType % factions];
			if ((gem.matchable && runs(mine ^ both)) || (cells_[other].matchable && runs(its ^ both)))
				return {false, &gem, &cells_[other]};
		}
	}
	return {special == nullptr, special, nullptr};
}

// --- moves

void GemBoard::swapCells(int a, int b)
{
	// The gems change places and the coordinates are swapped back, so row and col go on naming the
	// cell; lastRow travels with the gem.
	std::swap(cells_[a], cells_[b]);
	std::swap(cells_[a].row, cells_[b].row);
	std::swap(cells_[a].col, cells_[b].col);
}

bool GemBoard::exchangeGem(Gem *gem, Gem *gem2)
{
	if (!gem || !gem2 || !gem->gemId || !gem2->gemId || !isSibling(*gem, *gem2) || !gem->isManualMovable() ||
		!gem2->isManualMovable())
		return false;
	int a = indexOf(*gem), b = indexOf(*gem2), before = combo;
	swapCells(a, b);
	swapped_[0] = b;
	swapped_[1] = a;
	combo = 0;
	bool matched = allBoom();
	swapped_[0] = swapped_[1] = -1;
	// allBoom() touches no list when it finds no match, so swapping back and restoring the combo
	// undo the attempt.
	if (!matched) {
		swapCells(a, b);
		combo = before;
	}
	return matched;
}

GemBoard GemBoard::lookAhead() const
{
	GemBoard copy = *this;
	// Without a generator the copy can't use up numbers of the battle's sequence; a faction is
	// then drawn as the first with a weight above 0.
	copy.params_.nRand = nullptr;
	return copy;
}

void GemBoard::takeBack(Gem *gem, Gem *gem2)
{
	// Only the cells go back; combo, matches and boom list stay as the try left them.
	swapCells(indexOf(*gem), indexOf(*gem2));
}

bool GemBoard::useGem(Gem *gem)
{
	if (!gem || !gem->gemId || !gem->isSpecial())
		return false;
	// A tap leaves no special gem behind and counts as one match of length 1. A gem with hit
	// points left takes the hit without going off.
	specialGems_.clear();
	matches_.assign(1, {1, gem->gemFactionType});
	combo = 1;
	expandBoom(bit(indexOf(*gem)));
	return true;
}

bool GemBoard::destruct(const Gem &gem)
{
	if (!gem.gemId)
		return false;
	specialGems_.clear();
	triggerBoomSList_.clear();
	boomList_.assign(1, gem);
	// -1 overrides any hit points, and expandBoom() is passed by, so a special gem bursts without
	// setting off others.
	boomList_[0].hitPoints = -1;
	return true;
}

bool GemBoard::allBoom(bool ask)
{
	Cells matched[factions] = {}, hit = 0;
	for (int faction = 1; faction < factions; faction++)
		hit |= matched[faction] = runs(ofFaction(faction));
	if (ask || !hit)
		return hit != 0;
	specialGems_.clear();
	matches_.clear();
	for (int faction = 1; faction < factions; faction++)
		while (matched[faction]) {
			// x & -x is the lowest cell set. A connected group is one match: two separate triples
			// of one faction raise the combo by 2, an L of five cells by 1.
			Cells cells = group(matched[faction] & -matched[faction], matched[faction]);
			matched[faction] &= ~cells;
			combo++;
			planSpecial(faction, cells);
		}
	expandBoom(hit);
	return true;
}

// Four in a line leave a quad gem behind, five a penta gem, crossing lines a penta-diagonal one.
void GemBoard::planSpecial(int faction, Cells cells)
{
	int length = longestRun(cells);
	matches_.push_back({length, faction});
	Cells crossing = horizontalRuns(cells) & verticalRuns(cells);
	// The order decides: five in a line win over a crossing, and a crossing is asked for before
	// short lines are dismissed, since an L of two threes has a longest run of only 3. Four side
	// by side give QUAD, four in a column QUAD_DIAGONAL.
	int effect = length >= 5             ? GemEffectTypeEnum::PENTA
				 : crossing              ? GemEffectTypeEnum::PENTA_DIAGONAL
				 : length < 4            ? GemEffectTypeEnum::NORMAL
				 : horizontalRuns(cells) ? GemEffectTypeEnum::QUAD
										 : GemEffectTypeEnum::QUAD_DIAGONAL;
	if (!effect)
		return;
	const Value &rates = params_.eliminateWeightCfg[length >= 5 || crossing ? "rateMatch5" : "rateMatch4"];
	if (!rates.empty() && params_.nRand) { // [[effect, weight]]
		int total = 0;
		for (const Value &rate : rates.items())
			total += std::max(0, rate.at(2).toInt());
		// With weights 1 and 3, a draw of 1 takes the first row and 2 to 4 the second. When the
		// weights sum to 0 no row is taken and the effect of the shape stays.
		int drawn = params_.nRand->RandomInt(1, total);
		for (const Value &rate : rates.items())
			if (int weight = std::max(0, rate.at(2).toInt()); weight > 0 && (drawn -= weight) <= 0) {
				effect = std::clamp(rate.at(1).toInt(), 0, int(GemEffectTypeEnum::PENTA_DIAGONAL));
				break;
			}
		if (!effect)
			return;
	}
	// where the player moved to, else where the lines cross, else in the middle
	int place = -1;
	for (int swapped : swapped_)
		if (swapped >= 0 && place < 0 && cells & bit(swapped))
			place = swapped;
	if (place < 0) {
		Cells among = crossing ? crossing : cells;
		// Drops the lower half of the cells by index: of four as of five, the third is taken.
		for (int skip = std::popcount(among) / 2; skip > 0; skip--)
			among &= among - 1;
		place = std::countr_zero(among);
	}
	specialGems_.push_back({place, faction, effect});
}

// The gems hit, and all that the special ones among them set off.
void GemBoard::expandBoom(Cells hit)
{
	boomList_.clear();
	triggerBoomSList_.clear();
	std::vector<int> queue;
	for (Cells left = hit; left; left &= left - 1)
		queue.push_back(std::countr_zero(left));
	// The queue grows while it is read, so a special gem that is reached sets off its own targets
	// in turn. Hits are counted on copies; the cells keep their points, which lets takeBack() undo
	// a try.
	for (size_t next = 0; next < queue.size(); next++) {
		Gem gem = cells_[queue[next]];
		gem.hitPoints--;
		boomList_.push_back(gem);
		// A hit takes one point: from 0 to -1 the gem bursts, from 1 to 0 it stays, and a special
		// one then doesn't go off.
		if (!gem.isSpecial() || gem.hitPoints >= 0)
			continue;
		triggerBoomSList_.push_back(gem);
		Cells reached = 0;
		if (gem.gemEffectType == GemEffectTypeEnum::PENTA)
			reached = ofFaction(gem.gemFactionType, false);
		else
			for (auto [row, col] : GetEffectTargetCoordList(gem.row, gem.col, gem.gemEffectType))
				if (getGemByRC(row, col))
					reached |= bit((row - 1) * cols_ + col - 1);
		// Cells already in the mask aren't queued again, so a cell is hit once per call and chains
		// of special gems come to an end.
		for (Cells left = reached & ~hit; left; left &= left - 1)
			queue.push_back(std::countr_zero(left));
		hit |= reached;
	}
}

// --- what follows a move

void GemBoard::applyBoomList()
{
	// Finds the cells by the places noted in the copies, so this has to come before the gaps
	// close.
	for (const Gem &hit : boomList_)
		cells_[indexOf(hit)].hitPoints = hit.hitPoints;
}

void GemBoard::cleanupAfterBoom()
{
	for (Gem &gem : cells_)
		if (gem.gemId && gem.hitPoints < 0) {
			int row = gem.row, col = gem.col;
			gem.reset();
			gem.row = row;
			gem.col = col;
		}
}

// Needs the cells emptied by cleanupAfterBoom() but not yet moved by gemsDrop(), because the
// planned indices are those of the match.
std::vector<Gem> GemBoard::createSpecialGems()
{
	std::vector<Gem> made;
	for (const Special &special : specialGems_)
		if (!cells_[special.index].gemId) { // a gem that withstood the match keeps its place
			put(special.index, special.faction);
			cells_[special.index].gemEffectType = special.effect;
			made.push_back(cells_[special.index]);
		}
	specialGems_.clear();
	return made;
}

// Goes down each column from the top row, with free as the next cell to fill. With row 5 empty and
// gems in rows 4 and 3, these move to 5 and 4 and keep their order. lastRow is noted before the
// swap so that it goes along with the gem.
void GemBoard::gemsDrop()
{
	for (int col = 0; col < cols_; col++)
		for (int row = rows_ - 1, free = row; row >= 0; row--) {
			int from = row * cols_ + col, to = free * cols_ + col;
			if (!cells_[from].gemId)
				continue;
			cells_[from].lastRow = row + 1;
			if (from != to)
				swapCells(from, to);
			free--;
		}
}

void GemBoard::put(int index, int faction)
{
	Gem &gem = cells_[index];
	int row = gem.row, col = gem.col;
	gem.reset();
	gem.row = gem.lastRow = row;
	gem.col = col;
	gem.gemId = ++nextId_;
	gem.gemFactionType = faction;
}

void GemBoard::createNewGems()
{
	for (int col = 0; col < cols_; col++)
		for (int row = rows_ - 1; row >= 0; row--) {
			int index = row * cols_ + col;
			if (cells_[index].gemId)
				continue;
			// The spawn list is used up column by column, from the top row down; an entry that is
			// no gem leaves the choice to the weights.
			int64_t wanted = spawned_ < spawn_.size() ? spawn_[spawned_++] : GEM_CONFIG_ID_NONE;
			put(index, GemFactionTypeEnum::NONE);
			if (cells_[index].unpack(wanted)) {
				if (int kind = cells_[index].gemKindType; kind != GemKindTypeEnum::NORMAL)
					setupGemKindType(cells_[index], kind);
			} else {
				cells_[index].gemFactionType = drawFaction(weights_, index);
				drawKind(cells_[index]);
				if (combo > longCombo)
					avoidMatch(index);
			}
		}
}

int GemBoard::drawFaction(const Weights &weights, int index)
{
	static const Weights even = {{{1, 1}, {2, 1}, {3, 1}, {4, 1}, {5, 1}}};
	const auto &rows = weights.rows.empty() ? even.rows : weights.rows;
	int weight[factions] = {}, total = 0;
	for (const auto &row : rows) {
		int inLine = 0;
		if (row.lines)
			for (const Gem &gem : cells_)
				inLine += gem.gemId && gem.gemFactionType == row.faction &&
						  (gem.row == cells_[index].row || gem.col == cells_[index].col);
		weight[row.faction] = std::clamp(row.base + row.lines * inLine + row.accumulated * sinceLast_[row.faction] +
											 row.heroCount * heroNum_[row.faction],
										 0, 1'000'000);
		total += weight[row.faction];
	}
	int drawn = params_.nRand ? params_.nRand->RandomInt(1, std::max(1, total)) : 1;
	int chosen = rows.front().faction;
	for (const auto &row : rows)
		if (weight[row.faction] > 0 && (drawn -= weight[row.faction]) <= 0) {
			chosen = row.faction;
			break;
		}
	// Draws made for avoidMatch() count here too, even where it settles on another faction.
	for (const auto &row : rows)
		sinceLast_[row.faction] = row.faction == chosen ? 0 : sinceLast_[row.faction] + 1;
	return chosen;
}

// Some of the new gems are of a special kind: rateKind [[kind, ten-thousandths]], kindCountLimit [[kind, most on the board]].
void GemBoard::drawKind(Gem &gem)
{
	if (params_.eliminateWeightCfg.isList() || !params_.nRand)
		return;
	for (const Value &rate : params_.eliminateWeightCfg["rateKind"].items()) {
		int kind = rate.at(1).toInt(), limit = 3, count = 0;
		for (const Value &most : params_.eliminateWeightCfg["kindCountLimit"].items())
			if (most.at(1).toInt() == kind)
				limit = most.at(2).toInt();
		for (const Gem &other : cells_)
			count += other.gemId && other.gemKindType == kind;
		// The first kind that succeeds ends the search, so later rows have less chance: with 1000
		// and 1000 the second comes in 900 of 10,000 cases. A kind at its limit draws no number.
		if (count < limit && params_.nRand->chance(rate.at(2).toInt()))
			return setupGemKindType(gem, kind);
	}
}

void GemBoard::setupGemKindType(Gem &gem, int kind)
{
	// Faction, effect and id stay. The reset comes first so that nothing of an earlier kind, such
	// as its ice, remains.
	gem.resetAttrToNormalKind();
	if (kind == GemKindTypeEnum::NORMAL)
		return;
	const Value &byNumber = params_.gemKindCfgs[kind];
	gem.updateAttrByKindCfg(byNumber ? byNumber : params_.gemKindCfgs[std::string_view(std::to_string(kind))]);
	gem.gemKindType = kind;
}

GemBoard::Check GemBoard::shuffleBoard(Value &moveList)
{
	int size = static_cast<int>(cells_.size());
	std::vector<int> from(size); // the cell that each cell's gem came from
	for (int i = 0; i < size; i++)
		from[i] = i;
	Check check{true};
	for (int tries = 0; tries < 100 && check.needShuffle; tries++) {
		for (int i = size - 1; i > 0; i--)
			if (int other = params_.nRand ? params_.nRand->RandomInt(0, i) : (i * 7 + tries) % (i + 1); other != i) {
				swapCells(i, other);
				std::swap(from[i], from[other]);
			}
		// For the first 90 tries an order that holds a match is refused; the last ten accept one,
		// since bursting it changes the board as well.
		if (tries < 90 && allBoom(true))
			continue;
		check = needShuffle();
		check.needShuffle = check.needShuffle && !allBoom(true);
	}
	// A gem that went from index 4 to index 9 is told as 5, 10.
	for (int i = 0; i < size; i++)
		if (from[i] != i && cells_[i].gemId) {
			moveList.push(from[i] + 1);
			moveList.push(i + 1);
		}
	if (check.needShuffle) { // too few gems that can match: no order helps, so one becomes special
		for (Gem &gem : cells_)
			if (gem.gemId && !gem.hitPoints) {
				gem.gemEffectType = GemEffectTypeEnum::QUAD;
				return {false, &gem, nullptr};
			}
	}
	return check;
}

// --- one step as a record

static Value hintRecord(const Gem &gem)
{
	return Value::table({{"row", gem.row},
						 {"col", gem.col},
						 {"gemFactionType", gem.gemFactionType},
						 {"gemKindType", gem.gemKindType},
						 {"gemEffectType", gem.gemEffectType}});
}

void GemBoard::addHint(Value &step, const Check &check) const
{
	if (check.gem)
		step.set("gem", hintRecord(*check.gem));
	if (check.gem2)
		step.set("gem2", hintRecord(*check.gem2));
}

static Value records(const std::vector<Gem> &gems)
{
	engine::ValueList list;
	list.reserve(gems.size());
	for (const Gem &gem : gems) {
		list.push_back(gem.record());
		// A burst gem thus carries -1, while one that was hit down to 0 has no such field.
		if (gem.hitPoints)
			list.back().set("hitPoints", gem.hitPoints);
	}
	return list;
}

void GemBoard::settle(Value &step)
{
	// This only asks and leaves the boom list unfilled: allBoom() has to be called before the next
	// eliminate().
	bool nextBoom = allBoom(true);
	step.set("nextBoom", nextBoom);
	step.set("allGemList", packAllGemList());
	if (nextBoom)
		return;
	Check check = needShuffle();
	if (check.needShuffle) {
		Value moves = Value::list();
		check = shuffleBoard(moves);
		bool matched = allBoom(true);
		step.set("bShuffle", true);
		step.set("shuffleMoveList", moves);
		// allGemList holds the board before the shuffle, this one the board after it, with the gem
		// that may have become special.
		step.set("newGemList", packAllGemList());
		step.set("nextBoomAfterShuffle", matched);
		if (matched)
			return;
	}
	addHint(step, check);
}

// The boom list is still there afterwards, so a second call without a new one would hit the same
// cells again.
Value GemBoard::eliminate()
{
	Value step =
		Value::table({{"combo", combo}, {"boomList", records(boomList_)}, {"triggerBoomSList", records(triggerBoomSList_)}});
	applyBoomList();
	cleanupAfterBoom();
	step.set("specialGems", records(createSpecialGems()));
	gemsDrop();
	createNewGems();
	settle(step);
	return step;
}

Value GemBoard::refused()
{
	Value step = Value::table({{"allGemList", packAllGemList()}});
	addHint(step, needShuffle());
	return step;
}

} // namespace battle
