#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AlliancePresentCtrl.h"

#include "app/common/helpers/timers.h"
#include "app/common/read/allianceRead.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"

#include <algorithm>

namespace game {

const Controller<AlliancePresentCtrl> alliancePresentCtrlEntry{"AlliancePresentCtrl", Stage::EARLY};

const AlliancePresentCtrl::Present *AlliancePresentCtrl::getPresentByPresentID(int64_t presentID) const
{
	auto found = std::find_if(presents_.begin(), presents_.end(), [&](auto &one) { return one.presentID == presentID; });
	return found == presents_.end() ? nullptr : &*found;
}

int AlliancePresentCtrl::getState(const Present &present) const
{
	return present.isReward                                    ? PresentState::Finish
		   : present.end() <= ctrl<TimeCtrl>().getServerTime() ? PresentState::Over
															   : PresentState::CanGet;
}

int64_t AlliancePresentCtrl::getOpenTime() const
{
	int64_t joined = ctrl<AllianceCtrl>().getJoinTime();
	return joined ? joined + allianceRead::getLimitTime() : 0;
}

bool AlliancePresentCtrl::isOpen() const
{
	int64_t open = getOpenTime();
	return open && open <= ctrl<TimeCtrl>().getServerTime();
}

int AlliancePresentCtrl::getRewardCount() const
{
	return int(
		std::count_if(presents_.begin(), presents_.end(), [this](auto &one) { return getState(one) == PresentState::CanGet; }));
}

void AlliancePresentCtrl::sortPresentList()
{
	std::sort(presents_.begin(), presents_.end(), [this](auto &a, auto &b) {
		int first = getState(a), second = getState(b);
		return first != second ? first < second : a.presentID > b.presentID;
	});
}

void AlliancePresentCtrl::onMessageRegister()
{
	push("alliancePresentNew", [this](const Value &content) {
		presents_.insert(presents_.begin(), fromRecord<Present>(content["present"]));
		waitForNextEnd();
		send("MESSAGE_ALLIANCE_GIFT_NEW");
	});
}

void AlliancePresentCtrl::resetData(bool)
{
	ZadaDManagerRemoveTimer(*this, std::exchange(timer_, 0));
	presents_.clear();
}

void AlliancePresentCtrl::requestAlliancePresentListUIFirst()
{
	ask(0);
}

void AlliancePresentCtrl::requestAlliancePresentList()
{
	auto oldest =
		std::min_element(presents_.begin(), presents_.end(), [](auto &a, auto &b) { return a.presentID < b.presentID; });
	ask(oldest == presents_.end() ? 0 : oldest->presentID);
}

void AlliancePresentCtrl::ask(int64_t startID)
{
	request("alliancePresentList", Value::table({{"startID", startID}}), [this, startID](const Value &content) {
		auto next = fromRecord<std::vector<Present>>(content["presentList"]);
		if (!startID)
			presents_.clear();
		for (const Present &one : next)
			if (!getPresentByPresentID(one.presentID))
				presents_.push_back(one);
		if (!startID)
			sortPresentList();
		waitForNextEnd();
		if (!startID || !next.empty())
			send("MESSAGE_ALLIANCE_GIFT_LIST");
	});
}

void AlliancePresentCtrl::receive(const std::vector<int64_t> &presentIDs)
{
	request("alliancePresentRecv", Value::table({{"presentIDs", Value(presentIDs)}}), [this, presentIDs](const Value &content) {
		for (const Value &id : content["presentIDs"].items())
			for (Present &one : presents_)
				one.isReward |= id == one.presentID;
		gameUtil::commonShowReward({.rewards = content["reward"]});
		send("MESSAGE_ALLIANCE_GIFT_REWARD",
			 {{"recvAll", presentIDs.empty()}, {"presentID", presentIDs.empty() ? Value() : Value(presentIDs.front())}});
	});
}

void AlliancePresentCtrl::waitForNextEnd()
{
	ZadaDManagerRemoveTimer(*this, std::exchange(timer_, 0));
	const Present *next = nullptr;
	for (const Present &one : presents_)
		if (getState(one) == PresentState::CanGet && (!next || one.end() < next->end()))
			next = &one;
	if (!next)
		return;
	double seconds = double(next->end() - ctrl<TimeCtrl>().getServerTime());
	timer_ = ZadaDCreateDelayTimer(
		*this,
		[this, id = next->presentID] {
			timer_ = 0;
			waitForNextEnd();
			send("MESSAGE_ALLIANCE_GIFT_CDTIMEOVER", {{"recvAll", false}, {"presentID", id}});
		},
		seconds);
}

} // namespace game
