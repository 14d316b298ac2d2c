/*
 * Holds the player's skins by look id and keeps them in step with three pushes: skinSync replaces
 * the whole set, skinChange adds or renews single ones, and skinReplaced notes what came in place
 * of a skin. Questions go through getSkinData, which hides those whose time is up. Reward lists
 * pass through withReplacements, which uses up the noted replacements.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/SkinCtrl.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/ui/msgTip.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "server/ResourceEnum.h"

namespace game {

const Controller<SkinCtrl> skinCtrlEntry{"SkinCtrl", Stage::EARLY};

// "50 crystals, 20,000 gold"
static std::string listOf(const Value &things)
{
	std::string list;
	for (const Value &one : things.items()) {
		ItemInfo thing = ItemInfo::from(one);
		list += (list.empty() ? "" : i18n("list_comma")) +
				i18n("thing_count", Value::table({{"num", ZadaDGetThousandsDivideStr(double(thing.count))},
												  {"name", i18n(ResourceHelper::getName(thing))}}));
	}
	return list;
}

Value SkinCtrl::getSkinData(int64_t lookID) const
{
	auto skin = skins_.find(lookID);
	if (skin == skins_.end())
		return {};
	int64_t end = skin->second["timestamp"].toWhole();
	// An end of 0 means no end; otherwise the skin counts as gone from the very second of its
	// timestamp, even while it is still in skins_. The caller gets a clone and so cannot change
	// the stored record through it.
	return end && end <= ctrl<TimeCtrl>().getServerTime() ? Value() : skin->second.clone();
}

bool SkinCtrl::haveSkin(int64_t lookID) const
{
	return bool(getSkinData(lookID));
}

std::vector<Value> SkinCtrl::getSkins(int type) const
{
	std::vector<Value> found;
	for (auto &[id, skin] : skins_)
		if (skin["type"] == type && haveSkin(id))
			found.push_back(skin.clone());
	return found;
}

void SkinCtrl::reqSkinUnlock(int64_t skinID)
{
	requestAlone("skinUnlock", Value::table({{"skinID", skinID}}), [](const Value &) { send("MESSAGE_SKIN_UNLOCK"); });
}

void SkinCtrl::reqWear(int64_t lookID, bool isOn)
{
	requestAlone("skinWear", Value::table({{"lookID", lookID}, {"isOn", isOn}}));
}

// Each noted replacement stands for one piece and is erased once used. With 3 pieces of skin 7 and
// 2 replacements noted, the result holds the contents of both and then skin 7 with a count of 1. A
// second call finds nothing noted and passes the rewards on as they are.
Value SkinCtrl::withReplacements(const Value &rewards)
{
	Value came = Value::list();
	for (const Value &reward : rewards.items()) {
		ItemInfo thing = ItemInfo::from(reward);
		auto instead = instead_.end();
		int64_t left = thing.count;
		while (thing.type == ResourceTypeEnum::SKIN && left > 0 && (instead = instead_.find(thing.id)) != instead_.end()) {
			// The contents are copied out before the erase, which ends the life of the entry they
			// are read from.
			for (const Value &one : instead->second.items())
				came.push(one);
			instead_.erase(instead);
			left--;
		}
		if (left == thing.count)
			came.push(reward);
		else if (left > 0)
			came.push(Value::list({thing.type, thing.id, left}));
	}
	return came;
}

void SkinCtrl::onMessageRegister()
{
	push("skinSync", [this](const Value &content) {
		// The old set is put aside whole, so skins missing from the new one can be reported as
		// expired once skins_ is complete.
		auto former = std::exchange(skins_, {});
		for (const Value &skin : content["skins"].items())
			skins_[skin["lookID"].toWhole()] = skin;
		send("MESSAGE_SKIN_DATA_SYNC");
		for (auto &[id, skin] : former)
			if (!skins_.contains(id))
				send("MESSAGE_SKIN_EXPIRED", {{"id", id}});
	});
	push("skinChange", [this](const Value &content) {
		for (const Value &skin : content["skins"].items()) {
			int64_t id = skin["lookID"].toWhole();
			// Must be asked before the record is stored, or no skin would ever count as new. A
			// renewed skin that still runs isn't new, but one that had ended is.
			if (!haveSkin(id))
				new_.insert(id);
			skins_[id] = skin;
			send("MESSAGE_SKIN_NEW", {{"id", id}});
		}
	});
	push("skinReplaced", [this](const Value &content) {
		ItemInfo skin{{ResourceTypeEnum::SKIN, content["id"].toWhole(), 1}};
		// A multimap keeps several replacements for the same skin apart. withReplacements finds
		// only those that have arrived before it is called.
		instead_.emplace(skin.id, content["things"]);
		ZadaDShowMsgTip(
			i18nt("skin_replaced", {{"name", i18nt(ResourceHelper::getName(skin))}, {"things", listOf(content["things"])}}));
		send("MESSAGE_SKIN_REPLACE", {{"id", skin.id}});
	});
}

void SkinCtrl::resetData(bool)
{
	skins_.clear();
	new_.clear();
	instead_.clear();
}

} // namespace game
