#pragma once

#include "app/common/ItemInfo.h"
#include "engine/node/View.h"

#include <functional>

namespace game {

// Signs that a map can have besides its stages. testMapSigns shows them; no player's map places them.

// A stage that is there for what it yields: its name, and light around it while it can be fought.
class ResSectionItem : public View {
public:
	explicit ResSectionItem(Node &layout);
	void setSectionID(int sectionID);
	void setClickCallback(std::function<void()> clicked);
	void setBattleEnabled(bool isEnabled) { isEnabled ? playAnimation() : stopAnimation(); }
	void playAnimation();
	void stopAnimation();
};

// A bubble with the item that a stage gives. A tap tells what it is.
class SectionRewardItem : public View {
public:
	enum BubbleShowType { NORMAL_REWARD = 1, GOLDEN_REWARD };
	explicit SectionRewardItem(Node &layout);
	void init(const std::vector<ItemInfo> &rewards); // the first item among them
	void setBubbleShowType(BubbleShowType type);
	void playAnimation(); // it wants to be looked at
	void stopAnimation();

private:
	ItemInfo shown_;
};

// The way into a system: its name, a lock, and what is new there or waits. The handler ends with the cell.
class outerCityEnterItem : public View {
public:
	struct Data {
		int sysID = 0;
		std::function<void(outerCityEnterItem &)> handler = {};
		Value title = {};
	};
	explicit outerCityEnterItem(Node &layout);
	void init(Data data);
	void updateUnlock(bool isUnlock);
	void updateTips(int tipsNum, bool isNew = false);

private:
	Data data_;
	bool isUnlock_ = true;
};

} // namespace game
