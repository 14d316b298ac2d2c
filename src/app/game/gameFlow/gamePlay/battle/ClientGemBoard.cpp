#include "app/game/gameFlow/gamePlay/battle/ClientGemBoard.h"

#include "app/common/ConfigManager.h"

namespace game {

bool ClientGemBoard::isSibling(const ClientGem &a, const ClientGem &b)
{
	return std::abs(a.row - b.row) + std::abs(a.col - b.col) == 1;
}

// With the kind comes what belongs to it: whether the gem can be moved, what it withstands, when it goes off.
static void takeKind(ClientGem &gem, int kind)
{
	gem.resetAttrToNormalKind();
	if (kind != battle::GemKindTypeEnum::NORMAL)
		gem.updateAttrByKindCfg(gConfig->getServerConfig("gem_kind", kind, true));
	gem.gemKindType = kind;
}

GemPtr ClientGemBoard::place(int row, int col, int64_t packed)
{
	auto gem = std::make_shared<ClientGem>();
	gem->unpack(packed);
	if (gem->gemKindType != battle::GemKindTypeEnum::NORMAL) {
		int hitPoints = gem->hitPoints, roundPoints = gem->roundPoints;
		takeKind(*gem, gem->gemKindType);
		gem->hitPoints = hitPoints;
		gem->roundPoints = roundPoints;
	}
	gem->gemId = ++lastId_;
	gem->row = gem->lastRow = row;
	gem->col = col;
	return gems_[index(row, col)] = gem;
}

void ClientGemBoard::initBoardData(const Value &allGemList)
{
	for (int row = 1; row <= numRow; row++)
		for (int col = 1; col <= numCol; col++)
			place(row, col, allGemList.at((row - 1) * numCol + col).toWhole());
}

Value ClientGemBoard::getAllGemList() const
{
	Value list = Value::list();
	for (auto &gem : gems_)
		list.push(gem ? gem->pack() : 0);
	return list;
}

std::vector<GemPtr> ClientGemBoard::getAllGems() const
{
	std::vector<GemPtr> all(gems_.begin(), gems_.end());
	std::erase(all, nullptr);
	return all;
}

void ClientGemBoard::exchangeGem(ClientGem &a, ClientGem &b)
{
	std::swap(gems_[index(a.row, a.col)], gems_[index(b.row, b.col)]);
	std::swap(a.row, b.row);
	std::swap(a.col, b.col);
}

std::vector<GemPtr> ClientGemBoard::applyBoomList(const Value &boomList)
{
	std::vector<GemPtr> hit;
	for (const Value &told : boomList.items())
		if (GemPtr gem = getGemByRC(told["row"].toInt(), told["col"].toInt())) {
			gem->hitPoints = told["hitPoints"].toInt();
			hit.push_back(gem);
		}
	return hit;
}

void ClientGemBoard::cleanupAfterBoom()
{
	for (auto &gem : gems_)
		if (gem && gem->hitPoints < 0)
			gem = nullptr;
}

std::vector<GemPtr> ClientGemBoard::createSpecialGems(const Value &specialGems)
{
	std::vector<GemPtr> made;
	for (const Value &told : specialGems.items()) {
		GemPtr gem = place(told["row"].toInt(), told["col"].toInt(), 0);
		gem->gemFactionType = told["gemFactionType"].toInt();
		gem->gemKindType = told["gemKindType"].toInt(battle::GemKindTypeEnum::NORMAL);
		gem->gemEffectType = told["gemEffectType"].toInt();
		made.push_back(gem);
	}
	return made;
}

std::vector<GemPtr> ClientGemBoard::gemsDrop()
{
	std::vector<GemPtr> moved;
	for (int col = 1; col <= numCol; col++) {
		int free = numRow;
		for (int row = numRow; row >= 1; row--)
			if (GemPtr gem = std::exchange(gems_[index(row, col)], nullptr)) {
				gem->lastRow = row;
				gem->row = free;
				gems_[index(free--, col)] = gem;
				if (gem->row != row)
					moved.push_back(gem);
			}
	}
	return moved;
}

std::map<int, std::vector<GemPtr>> ClientGemBoard::createNewGems(const Value &allGemList)
{
	std::map<int, std::vector<GemPtr>> made;
	for (int col = 1; col <= numCol; col++)
		for (int row = numRow; row >= 1; row--)
			if (!gems_[index(row, col)])
				made[col].push_back(place(row, col, allGemList.at((row - 1) * numCol + col).toWhole()));
	return made;
}

// from, to, from, to...: cells as the whole board's list counts them
void ClientGemBoard::shuffleBoard(const Value &shuffleMoveList)
{
	auto before = gems_;
	for (size_t i = 1; i + 1 <= shuffleMoveList.size(); i += 2) {
		int from = shuffleMoveList.at(static_cast<int64_t>(i)).toInt() - 1,
			to = shuffleMoveList.at(static_cast<int64_t>(i + 1)).toInt() - 1;
		if (from < 0 || to < 0 || from >= numRow * numCol || to >= numRow * numCol)
			continue;
		GemPtr gem = before[static_cast<size_t>(from)];
		gems_[static_cast<size_t>(to)] = gem;
		if (gem) {
			gem->row = to / numCol + 1;
			gem->col = to % numCol + 1;
		}
	}
}

std::vector<GemPtr> ClientGemBoard::changeGems(const Value &changeList)
{
	std::vector<GemPtr> changed;
	for (const Value &told : changeList.items())
		if (GemPtr gem = getGemByRC(told["row"].toInt(), told["col"].toInt())) {
			gem->gemFactionType = told["gemFactionType"].toInt(gem->gemFactionType);
			if (int kind = told["gemKindType"].toInt(gem->gemKindType); kind != gem->gemKindType)
				takeKind(*gem, kind);
			gem->gemEffectType = told["gemEffectType"].toInt(gem->gemEffectType);
			if (told["roundPoints"])
				gem->roundPoints = told["roundPoints"].toInt();
			changed.push_back(gem);
		}
	return changed;
}

std::vector<GemPtr> ClientGemBoard::follow(const Value &allGemList)
{
	std::vector<GemPtr> changed;
	if (allGemList.size() != gems_.size())
		return changed;
	for (size_t i = 0; i < gems_.size(); i++)
		if (int64_t packed = allGemList.at(static_cast<int64_t>(i) + 1).toWhole(); gems_[i] && gems_[i]->pack() != packed) {
			gems_[i]->unpack(packed);
			changed.push_back(gems_[i]);
		}
	return changed;
}

} // namespace game
