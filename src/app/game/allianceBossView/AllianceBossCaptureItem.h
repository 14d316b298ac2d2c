#pragma once

#include "app/common/ItemInfo.h"
#include "engine/node/View.h"
#include "engine/widget/ScrollView.h"

#include <vector>

namespace game {

// A row of a list of chests: what one grade brings, each thing in a chest of its own, or the one rare thing by itself. The layout
// AllianceBossCaptureItem.
class AllianceBossCaptureItem : public View {
public:
	struct Chest {
		ItemInfo thing;
		bool isRare = false;
	};
	struct Record {
		bool isRare = false;   // of the whole row, which then has one chest
		std::string rank = {}; // the grade's picture
		std::vector<Chest> reward = {};
	};
	using View::View;
	static Size measureSize(const Record &data);
	void init(const Record &data, int);
	void setScroll(const Ref<ScrollView> &list) { list_ = list; } // before init(): chests outside its box can't be tapped

private:
	void updateChestView(Node &chest, const Chest &shown);
	Ref<ScrollView> list_;
};

} // namespace game
