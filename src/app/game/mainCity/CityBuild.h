#pragma once

#include "app/common/ui/baseView.h"

#include <vector>

namespace game {

// A building of the city: its picture, its name, a lock while its system is closed, and a red dot while something
// waits there. A tap goes in, or tells what is missing. Without a store the market is a house like others.
//
// What it is stands in city_build.json, under the name of its node.
class CityBuild : public baseView {
public:
	explicit CityBuild(Node &layout);
	void enter(); // as a tap does

	// The red dots of all buildings in "mainCity" or "outerCity", and whether one of them belongs to a house that is open.
	static std::vector<int> hintsIn(const char *city);
	static bool isOpenFor(const char *city, int hint);

	std::function<void(CityBuild &)> onEnterBuild; // before it opens
	Ref<Node> smoke;                               // over its chimney

private:
	void onMessageListener() override;
	bool hasSign() const;
	void updateUnlock();
	void updateHint();

	Value row_;
	int systemID_ = 0;
	Ref<Node> frameBuildName = child("frameBuildName");
};

} // namespace game
