/*
 * Lets a developer lay out the gems that fall first. A tap in the palette sets selectedGemCfgID_,
 * a tap on the board puts that gem into a cell or takes it out, and store() writes the cells as
 * one queue into BattleTestData. The constructor reads that queue back, so a board opened again
 * shows what was stored. Cells are addressed by row and column from 1, with row 1 at the bottom,
 * and cellOf() translates between them and places in the queue.
 */
#include "app/game/developer/workshop/GemQueue.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/gemRead.h"
#include "app/common/ui/msgTip.h"
#include "app/game/developer/workshop/BattleTestData.h"
#include "battle/gem/GemMatchUtils.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"

#include <set>

namespace game::developer {

namespace {

// Those that the game has: each element's plain one and its special ones, kinds of gems, and what the table names besides.
std::set<int> allGems()
{
	// A set, because the sources overlap: an id that several of them give appears once. It also
	// yields the ids in rising order, which the palette follows.
	std::set<int> ids;
	for (int faction = battle::GemFactionTypeEnum::FIRE; faction <= battle::GemFactionTypeEnum::HOLY; faction++) {
		for (int effect = 0; effect <= battle::GemEffectTypeEnum::PENTA_DIAGONAL; effect++)
			ids.insert(battle::EncodeGemConfigID(faction, battle::GemKindTypeEnum::NORMAL, effect));
		for (auto [kind, row] : gConfig->getServerTable("gem_kind").entries())
			ids.insert(battle::EncodeGemConfigID(faction, kind.toInt(), battle::GemEffectTypeEnum::NORMAL));
	}
	for (auto [id, row] : gConfig->getClientTable("gem_config").entries())
		ids.insert(id.toInt());
	return ids;
}

constexpr double cellSize = 82;

} // namespace

Ref<Node> GemQueue::gemNode(int configID, double size)
{
	auto node = make<Node>();
	node->setContentSize(size, size);
	node->setAnchorPoint({0.5, 0.5});
	node->as<GemNode>()->setCellSize({size, size});
	showGem(*node, configID);
	return node;
}

void GemQueue::showGem(Node &gem, int configID)
{
	static int lastId = 0; // gems of tools have numbers of their own
	// An id of 0 or less only hides the node; the gem it showed before stays in it until a new id
	// replaces it.
	gem.setVisible(configID > 0);
	if (configID <= 0)
		return;
	auto [faction, kind, effect] = battle::DecodeGemConfigID(configID);
	auto sample = std::make_shared<GemPtr::element_type>();
	sample->gemId = ++lastId;
	sample->gemFactionType = faction;
	sample->gemKindType = kind;
	sample->gemEffectType = effect;
	// Special kinds take their attributes from their row in gem_kind, while a normal gem has no
	// need of the table and is reset to the plain ones.
	if (kind > battle::GemKindTypeEnum::NORMAL)
		sample->updateAttrByKindCfg(gConfig->getServerConfig("gem_kind", kind));
	else
		sample->resetAttrToNormalKind();
	gem.as<GemNode>()->init(sample);
}

GemQueue::GemQueue(Node &overlay, Point palette, Point board)
	: selectedGemCfgID_(battle::EncodeGemConfigID(battle::GemFactionTypeEnum::FIRE, battle::GemKindTypeEnum::NORMAL,
												  battle::GemEffectTypeEnum::NORMAL))
{
	constexpr double small = 48, gap = 49;
	constexpr int inRow = 13;
	auto list = MovablePanel::add(overlay, palette, {.title = "宝石列表", .contentSize = {2000, 300}, .contentVisible = false});
	int row = 0, col = 0, lastFaction = 0;
	// Returns the gem's node and not the button, since that is what setCell later changes. Callers
	// keep it for board cells and ignore it for the palette.
	auto gemButton = [](Node &to, Point at, double size, int id, const std::string &name, std::function<void()> act) {
		auto button = make<Button>("frame_item_01");
		button->setContentSize(size, size);
		button->setPosition(at);
		button->setCheckReconnect(false);
		button->setClickCallback(std::move(act));
		auto gem = gemNode(id, cellSize); // what lies on a gem is as large as on the board
		auto holder = make<Node>();
		holder->setPosition(size / 2, size / 2);
		// Shrinks the gem with all that lies on it: in the palette by 48 / 82, about 0.59, on the
		// board by 1.
		holder->setScale(size / cellSize);
		holder->addChild(gem, 1, "gem");
		button->addChild(holder, 1);
		to.addChild(button, 1, name);
		return gem;
	};
	for (int id : allGems()) {
		int faction = battle::DecodeGemConfigID(id).faction;
		// lastFaction is 0 before the first gem, which keeps row 0 from being skipped. With 15
		// gems of one faction, 13 fill a row, 2 stand in the next, and the following faction
		// begins a row below.
		if (lastFaction && (faction != lastFaction || col == inRow)) {
			row++;
			col = 0;
		}
		lastFaction = faction;
		// The click handlers here and on the board hold this, so the GemQueue must stay at its
		// address for as long as the panels can be tapped.
		gemButton(*list->nodeContent, {small / 2 + col++ * gap, -small / 2 - row * gap}, small, id,
				  "ToSelect_gem_" + std::to_string(id), [this, id] {
					  selectedGemCfgID_ = id;
					  showGem(*selectedGem_, id);
				  });
	}

	auto panel = MovablePanel::add(overlay, board, {.title = "珠盘配置", .contentSize = {2000, 590}, .contentVisible = false});
	auto container = make<Node>();
	panel->nodeContent->addChild(container, 1, "nodeGemboardContainer");
	selectedGem_ = gemNode(0, cellSize);
	selectedGem_->setPosition(cellSize, -cellSize / 2 - 4);
	container->addChild(selectedGem_);
	constexpr double left = 33, top = cellSize + 10;
	// y falls from the panel's top while r counts from the bottom, hence rows - r: row 5 lies at
	// -133 and row 1 at -461. The nodes must be in cells_ before setCell is called below, which
	// draws into them.
	for (int r = 1; r <= rows; r++)
		for (int c = 1; c <= columns; c++)
			cells_[r - 1][c - 1].gem =
				gemButton(*container, {left + (c - 0.5) * cellSize, -top - (rows - r + 0.5) * cellSize}, cellSize, 0,
						  "boardGemNode_" + std::to_string(r) + "__" + std::to_string(c), [this, r, c] { tapCell(r, c); });
	constexpr double below = -top - rows * cellSize - 40;
	MovablePanel::button(*container, {180, below}, {240, 56}, "设置珠盘生成队列", [this] { store(); });
	MovablePanel::button(*container, {460, below}, {240, 56}, "清除珠盘生成队列", [this] { clear(); }, "btn_red");

	// Only the first list is shown. Entries below 0 count as empty cells.
	Value queue = BattleTestData::current().gemSpawnList.at(1);
	for (int entry = 1; entry <= rows * columns; entry++) {
		// Entry 1 is row 5 of column 1, entry 5 is row 1 of it, and entry 6 begins column 2 at row
		// 5.
		auto [r, c] = cellOf(entry);
		setCell(r, c, std::max(0, queue.at(entry).toInt()));
	}
}

void GemQueue::setCell(int row, int col, int id)
{
	// The id and the picture change together here, so what store() writes is what the board shows.
	Place &place = cells_[row - 1][col - 1];
	place.id = id;
	showGem(*place.gem, id);
}

void GemQueue::tapCell(int row, int col)
{
	// A second tap with the same gem empties the cell; another gem replaces the one that lies
	// there.
	setCell(row, col, cells_[row - 1][col - 1].id == selectedGemCfgID_ ? 0 : selectedGemCfgID_);
}

void GemQueue::store()
{
	Value queue = Value::list();
	std::string told = "\n{\n";
	// All 35 cells are written, empty ones as 0. Leaving those out would move every later gem to
	// another place.
	for (int entry = 1; entry <= rows * columns; entry++) {
		auto [r, c] = cellOf(entry);
		int id = cells_[r - 1][c - 1].id;
		queue.push(id);
		auto [faction, kind, effect] = battle::DecodeGemConfigID(id);
		told += format("    %5s(%s, %s, %s),\n",
					   {std::to_string(id), std::to_string(faction), std::to_string(kind), std::to_string(effect)});
	}
	log(told + "}");
	// Replaces the whole setting, so further lists that it held are gone afterwards.
	BattleTestData::current().gemSpawnList = Value::list({queue});
	ZadaDShowMsgTip("成功设置 珠盘生成队列");
}

void GemQueue::clear()
{
	// Clears the stored setting too and not only the board, so the next battle gets no queue from
	// here.
	BattleTestData::current().gemSpawnList = {};
	for (int r = 1; r <= rows; r++)
		for (int c = 1; c <= columns; c++)
			setCell(r, c, 0);
	ZadaDShowMsgTip("成功清除 珠盘生成队列");
}

std::string GemQueue::convertToSpawnListString(const std::vector<Cell> &boardData)
{
	std::string text;
	for (int row = 1; row <= rows; row++) {
		for (int col = 1; col <= columns; col++) {
			// If a cell is listed twice, the first entry counts. Each cell ends with a comma, the
			// last one of a row as well, which convertToBoardData relies on to count places.
			auto found =
				std::find_if(boardData.begin(), boardData.end(), [&](auto &cell) { return cell.row == row && cell.col == col; });
			text += (found == boardData.end() ? "nil" : std::to_string(found->id)) + ",";
		}
		text += "\n";
	}
	log("\n\n" + text);
	return text;
}

std::vector<GemQueue::Cell> GemQueue::convertToBoardData(std::string_view text)
{
	std::vector<Cell> board;
	std::string piece;
	int at = 0;
	auto end = [&] {
		// exchange() empties piece for the next entry. Pieces without a positive id add no cell
		// but still count as a place, so the gems after them keep theirs: at = 8 is row 2, column
		// 2.
		if (int id = Value(std::exchange(piece, {})).toInt(); id > 0)
			board.push_back({at / columns + 1, at % columns + 1, id});
		at++;
	};
	// White space is dropped, line breaks included, so only the commas decide where a gem lies and
	// the text may be wrapped in any way.
	for (char c : text)
		if (c == ',')
			end();
		else if (!std::isspace(static_cast<unsigned char>(c)))
			piece += c;
	// Takes in a last piece that no comma follows.
	end();
	return board;
}

} // namespace game::developer
