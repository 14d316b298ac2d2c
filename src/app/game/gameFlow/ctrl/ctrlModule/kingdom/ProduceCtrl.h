#pragma once

#include "app/constdef/SynthesisDef.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "app/game/gameFlow/ctrl/OneAtATime.h"
#include "server/Production.h"

namespace game {

// The workshop and the training camp, each known by its system. A house does one thing at a time, makes pieces or learns a
// recipe, also while nobody looks; what is done waits to be fetched.
//
// MESSAGE_SERVER_PRODUCE_DATACHANGE: the server has told something new. _OVER {queue}: a piece has just been finished. _COLLECT
// {queue, rewards, recipeID}: that has been fetched, and this recipe is known now (0: none).
class ProduceCtrl : public OneAtATime<CtrlBase> {
public:
	using Production = server::Production;
	static constexpr int64_t lineMax = Production::lineMax;

	Production getProduceDatas(int queue) const;                                            // as it is now
	Production getOverTime(int queue) const { return getProduceDatas(queue); }              // overTime 0: it rests
	int64_t getCanProduceCount(int queue) const { return getProduceDatas(queue).count; }    // that are under way
	int getState(int queue) const;                                                          // SynthesisDef::State
	int64_t getDoneCount(int queue) const { return getProduceDatas(queue).produceOverNum; } // that wait
	int64_t getPriceToFinish(int queue) const;                                              // crystals
	int64_t getFastestQueueFinishTime(int synthesisType) const;                             // in so many seconds; 0: it rests
	bool isKnown(int recipeID) const;                                                       // it needs no research any more
	int64_t getSeconds(int recipeID, bool hasExtra = false) const;                          // for one piece, or to learn it

	// Tells what is known: the server says by itself what is new.
	void requestProduceGetShowInfo() { send("MESSAGE_SERVER_PRODUCE_DATACHANGE"); }
	// What is done in a house that rests comes with the answer. An extra makes the order faster, and is for such a house.
	void requestProduceAdd(int queue, int64_t productID, int64_t count, int64_t extraID = 0);
	void requestProduceResearch(int recipeID);
	void requestProduceCancel(int queue, int64_t count);
	void requestProducePromptlyOver(int queue);
	void requestProduceCollect(int queue = 0); // 0: both houses

	void onMessageRegister() override;
	void resetData(bool) override;

private:
	void order(const char *request, int queue, const Value &asked);
	void waitForNext(int queue);

	struct Data {
		std::vector<Production> queues;
		std::vector<int> known;
		FIELDS(queues, known)
	} data_;
};

} // namespace game
