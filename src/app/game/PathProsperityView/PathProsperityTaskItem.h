#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/tasks/PathProperityCtrl.h"
#include "engine/node/View.h"

namespace game {

// A quest of the path of prosperity, of the day or the season: what it asks for, how far it is and the experience that it brings.
// A button takes that when it is done; the card changes when the screen hands it the new record.
class PathProsperityTaskItem : public View {
public:
	using Quest = PathProperityCtrl::Quest;
	enum Type { daily = 1, season };

	explicit PathProsperityTaskItem(Node &card);
	void setTaskType(Type type);
	void initData(const Quest &quest); // hidden when no table knows it
	void updateState(const Quest &quest);
	int getQuestID() const { return questID_; }

private:
	void finish();
	Type type_ = daily;
	int questID_ = 0;
	int64_t aim_ = 1;
};

} // namespace game
