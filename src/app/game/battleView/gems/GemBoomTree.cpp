/*
 * Works out which gems each bursting special gem reaches, as trees whose children are the gems
 * reached. grow picks the roots from the triggered cells, then expands them level by level, so
 * that a special gem reached several times spreads only where it comes first.
 */
#include "app/game/battleView/gems/GemBoomTree.h"

#include "battle/gem/GemMatchUtils.h"

#include <cmath>
#include <deque>
#include <numbers>
#include <set>

namespace game {

using battle::GemEffectTypeEnum;

static double angleTo(const ClientGem &gem, const ClientGem &from)
{
	// With col before row, up is 0, right 90, left -90 and straight down 180.
	return std::atan2(gem.col - from.col, gem.row - from.row) * 180 / std::numbers::pi;
}

// All of its element, clockwise from straight down, the nearer ones first.
static std::vector<GemPtr> sameElement(const ClientGem &penta, const std::vector<GemPtr> &boomList)
{
	std::vector<GemPtr> found;
	for (auto &gem : boomList)
		if (gem->gemId != penta.gemId && gem->gemFactionType == penta.gemFactionType)
			found.push_back(gem);
	auto way = [&](const GemPtr &gem) {
		int up = gem->row - penta.row, right = gem->col - penta.col;
		// The squared distance decides between gems at the same angle.
		return std::pair(angleTo(*gem, penta), up * up + right * right);
	};
	std::ranges::stable_sort(found, {}, way);
	return found;
}

static std::vector<GemPtr> reachedBy(const ClientGem &gem, const ClientGemBoard &board, const std::vector<GemPtr> &boomList)
{
	if (!gem.isSpecial() || gem.hitPoints >= 0) // it withstands
		return {};
	if (gem.gemEffectType == GemEffectTypeEnum::PENTA)
		return sameElement(gem, boomList);
	std::vector<GemPtr> found;
	for (auto [row, col] : battle::GetEffectTargetCoordList(gem.row, gem.col, gem.gemEffectType))
		if (GemPtr other = board.getGemByRC(row, col))
			found.push_back(other);
	return found;
}

std::vector<GemBoomTree> GemBoomTree::grow(const ClientGemBoard &board, const std::vector<GemPtr> &boomList,
										   const Value &triggered)
{
	std::vector<GemBoomTree> roots;
	std::set<int> taken, expanded, lightnings;
	for (const Value &told : triggered.items())
		if (GemPtr gem = board.getGemByRC(told["row"].toInt(), told["col"].toInt())) {
			// A gem that an earlier one in the list reaches is no root; it appears as that one's
			// child.
			if (!taken.contains(gem->gemId))
				roots.push_back({.gem = gem});
			for (auto &other : reachedBy(*gem, board, boomList))
				taken.insert(other->gemId);
		}
	// The queue points into the vectors, so roots must be complete by now: growing it could move
	// its elements.
	std::deque<GemBoomTree *> queue;
	for (auto &root : roots)
		queue.push_back(&root);
	for (; !queue.empty(); queue.pop_front()) {
		GemBoomTree &node = *queue.front();
		// The insertion comes last, so only gems that do burst are marked; a second appearance
		// stays a leaf.
		if (!node.gem->isSpecial() || node.gem->hitPoints >= 0 || !expanded.insert(node.gem->gemId).second)
			continue;
		node.isActive = true;
		// Of several such gems of one element, only the first expanded throws lightning.
		node.throwsLightning =
			node.gem->gemEffectType == GemEffectTypeEnum::PENTA && lightnings.insert(node.gem->gemFactionType).second;
		for (auto &other : reachedBy(*node.gem, board, boomList))
			node.reached.push_back(
				{.gem = other, .angle = node.gem->gemEffectType == GemEffectTypeEnum::PENTA ? angleTo(*other, *node.gem) : 0});
		for (auto &child : node.reached) // the list grows no more, so these stay where they are
			queue.push_back(&child);
	}
	return roots;
}

} // namespace game
