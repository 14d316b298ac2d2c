#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// One production queue, for the developers' tester: no screen of the game makes anything yet. The server's side are commands.
class ProduceCtrl : public CtrlBase {
public:
	static constexpr int lineMax = 10;
	int64_t getOverTime() const { return data_["overTime"].toWhole(); }             // server seconds; 0: nothing is under way
	int64_t getCanProduceCount() const { return data_["count"].toWhole(); }         // that are under way
	int64_t getProduceOverNum() const { return data_["produceOverNum"].toWhole(); } // that wait to be fetched

	void requestProduceGetShowInfo() { order("produceGetShowInfo"); }
	void requestProduceAdd() { order("produceAdd"); }
	void requestProduceCancel() { order("produceCancel"); }
	void requestProducePromptlyOver() { order("producePromptlyOver"); }
	void requestProduceCollect() { order("produceCollect"); }

	void onMessageRegister() override;
	void resetData(bool) override { data_ = {}; }

private:
	static void order(const char *command);
	Value data_; // the latest produceSync
};

} // namespace game
