/*
 * Keeps counts by key in one map and the links between keys in another. A key may stand in just
 * one of them, so a count that isn't found reads as 0. Totals are summed when asked for, so a
 * changed count needs no update further up.
 */
#include "app/common/helpers/redPointMgr.h"

#include "engine/base/Log.h"

namespace game {

redPointMgr &redPointMgr::getInstance()
{
	static redPointMgr instance;
	return instance;
}

void redPointMgr::add(const std::string &key, int num, const std::optional<std::string> &father)
{
	// A new count replaces the old one; it isn't added to it.
	redPointList[key] = num;
	if (!father)
		return;
	redPointRelateList[*father].child.insert(key);
	redPointRelateList[key].father = father;
}

int redPointMgr::own(const std::string &key) const
{
	auto found = redPointList.find(key);
	return found == redPointList.end() ? 0 : found->second;
}

int redPointMgr::total(const std::string &key) const
{
	int sum = own(key);
	if (auto found = redPointRelateList.find(key); found != redPointRelateList.end())
		for (const std::string &child : found->second.child)
			sum += own(child);
	return sum;
}

void redPointMgr::pop(const std::string &key, gRedPointStyle style) const
{
	int base = own(key), all = total(key);
	engine::log("baseNum=" + std::to_string(base));
	engine::log("branchNum=" + std::to_string(all - base));
	engine::log(makeIconByStyle(style, all));
}

std::string redPointMgr::makeIconByStyle(gRedPointStyle style, int num)
{
	switch (style) {
	case gRedPointStyle::redWithOutNum: return "一个红点";
	case gRedPointStyle::redWithNum: return "一个红点=" + std::to_string(num);
	case gRedPointStyle::blueWithOutNum: return "一个蓝点";
	case gRedPointStyle::blueWithNum: return "一个蓝点=" + std::to_string(num);
	}
	return {};
}

void redPointMgr::wipeLeaves(const std::string &key, std::set<std::string> &seen)
{
	auto found = redPointRelateList.find(key);
	if (found == redPointRelateList.end() || !seen.insert(key).second) // badges may stand in a ring
		return;
	// A child with children of its own keeps its count and link, and only leaves go. With b and d
	// under a, and c under b, wiping a removes a, c and d, while b stays.
	for (const std::string &child : std::set<std::string>(found->second.child)) {
		auto below = redPointRelateList.find(child);
		if (below != redPointRelateList.end() && !below->second.child.empty()) {
			wipeLeaves(child, seen);
		} else {
			redPointRelateList.erase(child);
			redPointList.erase(child);
		}
	}
}

void redPointMgr::wipe(const std::string &key)
{
	redPointList.erase(key);
	std::set<std::string> seen;
	wipeLeaves(key, seen);
	auto found = redPointRelateList.find(key);
	if (found == redPointRelateList.end())
		return;
	// The father lists this key among its children, so the name has to leave that set before the
	// key's own relation goes.
	if (auto father = found->second.father)
		if (auto above = redPointRelateList.find(*father); above != redPointRelateList.end())
			above->second.child.erase(key);
	redPointRelateList.erase(key);
}

} // namespace game
