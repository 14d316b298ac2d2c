#pragma once

#include "engine/node/View.h"

namespace game {

// An enemy's head in the colours of its element. A tap tells its name and what it can do.
//
// It lives on the layout of its name, which popups place in rows.
class monsterHeadItem : public View {
public:
	struct Record {
		int monster = 0;     // its row in monster_state or boss_state
		bool isBoss = false; // drawn larger
		int sectionID = 0;   // the stage, by whose strength its blows are told
	};
	explicit monsterHeadItem(Node &layout);
	void init(const Record &record, int index = 0);

private:
	void showTip();
	Record shown_;
};

} // namespace game
