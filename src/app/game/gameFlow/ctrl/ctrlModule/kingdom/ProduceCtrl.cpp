/*
 * Keeps the server's latest word on each production queue and answers questions by carrying a copy
 * of that record forward to the present server time. The produceSync push replaces the record, and
 * one countdown per queue then announces each piece as it falls due. Orders go out as requests and
 * leave the record alone; their answers serve only to announce what was fetched. Two reminders
 * read the time left from the same record.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ProduceCtrl.h"

#include "app/common/Cd/CdMgr.h"
#include "app/common/read/academyRead.h"
#include "app/common/read/synthesisRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/DispatchCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/NotifyMgr.h"

namespace game {

using SynthesisDef::State;

const Controller<ProduceCtrl> produceCtrlEntry{"ProduceCtrl", Stage::EARLY};

const ReminderRule trained{LocalNotifyDefine::NOTIFICATION_TRANSITIONING_FULL,
						   [] { return double(ctrl<ProduceCtrl>().getFastestQueueFinishTime(SynthesisTypeEnum::TRAINING)); }};
const ReminderRule made{LocalNotifyDefine::NOTIFICATION_MAKING_FULL,
						[] { return double(ctrl<ProduceCtrl>().getFastestQueueFinishTime(SynthesisTypeEnum::ALCHEMY)); }};

// --- asking

ProduceCtrl::Production ProduceCtrl::getProduceDatas(int queue) const
{
	// The loop takes each house by value, so goOn advances only that copy. The stored record stays
	// as the last push left it, and each question starts from it again.
	for (Production house : data_.queues)
		if (house.queue == queue) {
			house.goOn(serverNow());
			return house;
		}
	return {.queue = queue};
}

int ProduceCtrl::getState(int queue) const
{
	Production house = getProduceDatas(queue);
	// Work under way outranks finished pieces: with 2 pieces still to make and 3 waiting, the
	// state is SYNTHESIS. The COMPLETE states appear only once count is 0 and something is left to
	// fetch.
	if (house.count)
		return house.isResearch ? State::RESEARCH : State::SYNTHESIS;
	return !house.produceOverNum ? State::IDLE : house.isResearch ? State::RESEARCH_COMPLETE : State::SYNTHESIS_COMPLETE;
}

int64_t ProduceCtrl::getPriceToFinish(int queue) const
{
	return server::priceToFinish(getProduceDatas(queue), serverNow(), academyRead::getStudyHourNeed());
}

int64_t ProduceCtrl::getFastestQueueFinishTime(int synthesisType) const
{
	Production house = getProduceDatas(server::houseOf(synthesisType));
	// overTime is the end of the whole order, not of its next piece, so the seconds returned cover
	// everything still in the line.
	return house.count ? house.overTime - serverNow() : 0;
}

bool ProduceCtrl::isKnown(int recipeID) const
{
	// A recipe whose row has no research part needs no learning and counts as known from the
	// start.
	if (!synthesisRead::getRecipe(recipeID)["research"] || std::ranges::count(data_.known, recipeID))
		return true;
	Production house = getProduceDatas(synthesisRead::getHouse(recipeID));
	return house.isResearch && house.recipeID == recipeID && house.produceOverNum; // it comes with the next order
}

// An order under way for this recipe answers with its own seconds, whatever hasExtra says.
// Otherwise the base is the time for one piece if the recipe is known and the learning time if
// not, and the house's dispatch share and the extra are then worked in.
int64_t ProduceCtrl::getSeconds(int recipeID, bool hasExtra) const
{
	Production house = getProduceDatas(synthesisRead::getHouse(recipeID));
	if (house.count && house.recipeID == recipeID) // more pieces take what the order's first ones do
		return house.seconds;
	Value recipe = synthesisRead::getRecipe(recipeID);
	const Value &seconds = isKnown(recipeID) ? recipe["seconds"] : recipe["research"]["seconds"];
	return server::secondsWith(seconds.toWhole(), ctrl<DispatchCtrl>().getHouseShare(synthesisRead::getHouse(recipeID)),
							   hasExtra);
}

// --- what the server tells

void ProduceCtrl::onMessageRegister()
{
	push("produceSync", [this](const Value &content) {
		engine::readRecord(content, data_);
		for (Production &house : data_.queues) { // whatever a server tells
			constexpr int64_t most = 1'000'000'000;
			// The bounds have to be set before waitForNext, which multiplies count by seconds.
			// With seconds at least 1, successive pieces of an order never get the same due time.
			house.count = std::clamp<int64_t>(house.count, 0, Production::lineMax);
			house.seconds = std::clamp<int64_t>(house.seconds, 1, most);
			house.produceOverNum = std::clamp<int64_t>(house.produceOverNum, 0, most);
		}
		for (const Production &house : data_.queues)
			waitForNext(house.queue);
		send("MESSAGE_SERVER_PRODUCE_DATACHANGE");
		// The reminders' times depend on the queues, so both are announced again after the new
		// record is in place.
		for (const char *reminder : {"NOTIFICATION_TRANSITIONING_FULL", "NOTIFICATION_MAKING_FULL"})
			send("MESSAGE_LOCAL_NOTIFY_UPDATE", {{"notifyName", reminder}});
	});
}

static Value pieceOf(int queue)
{
	return "produce" + std::to_string(queue);
}

// A finished piece lights its house's dot without a tap.
void ProduceCtrl::waitForNext(int queue)
{
	// Stopping first keeps the countdown of a former order from running on beside the new one when
	// a further push arrives.
	gCdMgr->stopCd(pieceOf(queue));
	// The next piece is due at the order's end less the time of the pieces behind it: with
	// overTime 1000, 3 pieces left and 100 seconds each, that is 1000 - 2 * 100 = 800. When it
	// fires, the callback asks again; with 2 left the next is due at 900. A count of 0 ends the
	// chain.
	if (Production house = getProduceDatas(queue); house.count)
		gCdMgr->startCd(*this, pieceOf(queue), double(house.overTime - (house.count - 1) * house.seconds), [this, queue] {
			send("MESSAGE_SERVER_PRODUCE_OVER", {{"queue", queue}});
			waitForNext(queue);
		});
}

void ProduceCtrl::resetData(bool)
{
	// The countdowns are named after the queues in data_, so they must be stopped before data_ is
	// emptied.
	for (const Production &house : data_.queues)
		gCdMgr->stopCd(pieceOf(house.queue));
	data_ = {};
}

// --- requests

void ProduceCtrl::order(const char *name, int queue, const Value &asked)
{
	// All requests share this answer: COLLECT is sent only if it brought a reward or a recipe
	// number other than 0. An order that merely starts work stays silent here.
	requestAlone(name, asked, [queue](const Value &content) {
		if (!content["reward"].empty() || content["recipeID"].toInt())
			send("MESSAGE_SERVER_PRODUCE_COLLECT",
				 {{"queue", queue}, {"rewards", content["reward"]}, {"recipeID", content["recipeID"]}});
	});
}

void ProduceCtrl::requestProduceAdd(int queue, int64_t productID, int64_t count, int64_t extraID)
{
	order("produceAdd", queue,
		  Value::table({{"queue", queue}, {"productID", productID}, {"count", count}, {"extraID", extraID}}));
}

void ProduceCtrl::requestProduceResearch(int recipeID)
{
	order("produceResearch", synthesisRead::getHouse(recipeID), Value::table({{"recipeID", recipeID}}));
}

void ProduceCtrl::requestProduceCancel(int queue, int64_t count)
{
	order("produceCancel", queue, Value::table({{"queue", queue}, {"count", count}}));
}

void ProduceCtrl::requestProducePromptlyOver(int queue)
{
	order("producePromptlyOver", queue, Value::table({{"queue", queue}, {"overTime", getProduceDatas(queue).overTime}}));
}

void ProduceCtrl::requestProduceCollect(int queue)
{
	order("produceCollect", queue, Value::table({{"queue", queue}}));
}

} // namespace game
