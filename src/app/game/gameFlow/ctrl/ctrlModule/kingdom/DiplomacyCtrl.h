#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// The carriages that take tributes abroad, counted from 1. Each travels with a hero, comes back with presents, and rests until
// its next tribute is ready.
class DiplomacyCtrl : public CtrlBase {
public:
	struct DiplomacyStatus {
		enum Number { LOCK = 1, IDLE, READY, DISPATCH, BACK };
	};
	struct Queue {
		int index = 0, tributeID = 0, heroID = 0; // hero 0: none has been sent yet
		int64_t endTimeStamp = 0;                 // when the hero is back; without one: when the tribute is ready
		FIELDS(index, tributeID, heroID, endTimeStamp)
		Value getCfg() const; // the tribute's row
	};
	static constexpr int carriages = 3;

	std::optional<Queue> getDiplomacyQueue(int queueIndex) const; // nothing: it has never been open
	int getDiplomacyQueueStatus(int queueIndex) const;
	bool isTravelling(int heroID) const; // with a carriage, from which nobody can be called back
	int getWaiting() const;              // carriages that have something for the player to do
	static int getPost(int queueIndex);  // where the hero serves who travels with it, and by whose row it opens

	// Each answers with a message, with {result = false} when it is refused.
	void requestDispatchHero(int heroID, int queueIndex); // MESSAGE_DIPLOMACY_DISPATCH_RET
	void requestQuickFinish(int queueIndex);              // MESSAGE_DIPLOMACY_QUICK_FINISH_RET, for crystals
	void requestQueueOpen(int queueIndex);                // MESSAGE_DIPLOMACY_OPEN_RET, with what it brought

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void take(const Value &record);
	void ask(const char *request, int queueIndex, int heroID, const char *answer);

	std::map<int, Queue> queues_;
};

} // namespace game
