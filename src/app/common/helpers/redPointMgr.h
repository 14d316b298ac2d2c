#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>

namespace game {

enum class gRedPointStyle { redWithOutNum = 1, redWithNum, blueWithOutNum, blueWithNum };

// Counts for badges in a tree: a badge shows its own count and those of its direct children. It tells them to the console;
// what players see comes from HintCtrl.
class redPointMgr {
public:
	static redPointMgr &getInstance();

	void add(const std::string &key, int num,
			 const std::optional<std::string> &father = {}); // stays a child of an earlier father too
	void pop(const std::string &key, gRedPointStyle style) const;
	void wipe(const std::string &key); // and those below it that have none below them
	int total(const std::string &key) const;
	static std::string makeIconByStyle(gRedPointStyle style, int num); // "" for a style that there isn't

private:
	struct Relation {
		std::set<std::string> child;
		std::optional<std::string> father;
	};
	int own(const std::string &key) const;
	void wipeLeaves(const std::string &key, std::set<std::string> &seen);

	std::map<std::string, int> redPointList;
	std::map<std::string, Relation> redPointRelateList;
};

} // namespace game
