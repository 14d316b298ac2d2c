#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/GuardCtrl.h"

#include "app/common/helpers/serviceFunctions.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/guardRead.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"

namespace game {

const Controller<GuardCtrl> guardCtrlEntry{"GuardCtrl", Stage::EARLY};

void GuardCtrl::onMessageRegister()
{
	push("guardSync", [this](const Value &content) {
		troops_.clear();
		take(content);
	});
	push("guardChange", [this](const Value &content) { take(content); });
}

void GuardCtrl::take(const Value &content)
{
	for (const Value &record : content["troops"].items()) {
		auto troop = std::make_shared<const GuardTroop>(fromRecord<GuardTroop>(record));
		troops_[troop->uniqueID] = troop;
	}
	for (const Value &id : content["delIDs"].items())
		troops_.erase(id.toWhole());
	maxNum_ = content["maxNum"].toInt(maxNum_);
	send("MESSAGE_GUARD_TROOPS_SYNC");
}

std::vector<GuardTroopPtr> GuardCtrl::getTroopsList() const
{
	std::vector<GuardTroopPtr> all;
	for (auto &[id, troop] : troops_)
		all.push_back(troop);
	return all;
}

GuardTroopPtr GuardCtrl::getTroopsItemByID(int64_t uniqueID) const
{
	auto found = troops_.find(uniqueID);
	return found == troops_.end() ? nullptr : found->second;
}

int GuardCtrl::getTroopsSpareNum() const
{
	return std::max(0, maxNum_ - int(troops_.size()));
}

void GuardCtrl::reqLevelUpTroopsByMerge(int64_t uniqueID, const std::vector<int64_t> &mergeList)
{
	raise("guardMerge", Value::table({{"uniqueID", uniqueID}, {"mergeList", mergeList}}), "MESSAGE_GUARD_MERGE_LEVEL_UP");
}
void GuardCtrl::reqLevelUpTroopsByItem(int64_t uniqueID, int64_t exp)
{
	raise("guardTrain", Value::table({{"uniqueID", uniqueID}, {"exp", exp}}), "MESSAGE_GUARD_TRAIN_LEVEL_UP");
}
void GuardCtrl::raise(const char *name, const Value &asked, const char *message)
{
	request(name, asked, [message](const Value &answer) {
		Value content = answer["troop"].clone();
		content.set("oldLevel", answer["oldLevel"]);
		send(message, {{"content", content}});
	});
}

constexpr const char *askedToCallIn = "GuardCtrl:showCheckTipTimeForCallIn-integer", // and for whom:
	*askedLevel = "GuardCtrl:showCheckTipLevelForCallIn-integer", *askedRarity = "GuardCtrl:showCheckTipRarityForCallIn-integer";

static int64_t rarityOf(const GuardTroop &troop)
{
	return GuardRead::getGuardBaseCfg(troop.troopsID)["rarity"].toWhole();
}

// Who wants no more questions about a small troop is still asked about a dearer one.
bool GuardCtrl::canShowCheckTipForCallIn(int64_t uniqueID) const
{
	constexpr int rare = 4;
	GuardTroopPtr troop = getTroopsItemByID(uniqueID);
	if (!troop || (troop->level <= 1 && rarityOf(*troop) < rare))
		return false;
	auto kept = [](const char *setting) { return ZadaDConfigGet(setting, {.byUID = true}).toWhole(); };
	return !serviceFunctions::isSameDay(kept(askedToCallIn), serviceFunctions::systemTime()) || troop->level > kept(askedLevel) ||
		   rarityOf(*troop) > kept(askedRarity);
}
void GuardCtrl::setShowCheckTipTimeForCallIn(int64_t uniqueID)
{
	constexpr int64_t any = 1000;
	GuardTroopPtr troop = getTroopsItemByID(uniqueID);
	ZadaDConfigSet(askedToCallIn, serviceFunctions::systemTime(), {.byUID = true});
	ZadaDConfigSet(askedLevel, troop ? troop->level : any, {.byUID = true});
	ZadaDConfigSet(askedRarity, troop ? rarityOf(*troop) : any, {.byUID = true});
}

bool GuardCtrl::onTroopsItemUse(const Owner &owner, int64_t useNum, std::function<void()> callFun) const
{
	if (useNum <= getTroopsSpareNum())
		return false;
	showCommonMsgTip(owner, {.msg = i18nt(381083), .title = i18nt(725002), .callBack = std::move(callFun)});
	return true;
}

void GuardCtrl::resetData(bool)
{
	troops_.clear();
	maxNum_ = 0;
}

} // namespace game
