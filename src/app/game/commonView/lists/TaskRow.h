#pragma once

#include "engine/base/Value.h"
#include "engine/node/View.h"
#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"

namespace game {

// A row of the task hub: what is asked for, what it brings, how far it is, and a button that leads there or claims the reward.
// The layout "taskRow" has its nodes.
class TaskRow : public View {
public:
	explicit TaskRow(Node &row);
	void setScroll(const Ref<ScrollView> &list);             // whose drags are no taps
	void resetBtnReceive() { btnReceive->setEnabled(true); } // after a claim that has failed
	Point barInWorld() const;                                // the middle of its bar

protected:
	struct Look {
		Value title; // deferred
		Value reward;
		int64_t progress = 0, aim = 1;
		int state = 0;       // QuestStateEnum
		int jumpID = 0;      // where it is done; 0: anywhere
		bool unSort = false; // the reward keeps its order
	};
	void show(const Look &look);
	virtual void
	onGo(int jumpID); // opens the page where the task is done and closes the hub; a closed page says why, and the hub stays
	virtual void onReceive() = 0;

	Ref<Button> btnGo = child<Button>("btnGo"), btnReceive = child<Button>("btnReceive");
	std::vector<Ref<Button>> buttons_{btnGo, btnReceive}; // through which the list can be dragged

private:
	int jumpID_ = 0;
};

} // namespace game
