#include "app/game/commonView/boxes/TipsMainViews.h"

#include "app/common/Cd/LiveText.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/itemRead.h"
#include "app/common/read/publicResourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/ItemDef.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/itemRows.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "engine/layout/Container.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<TipsMainViews> tipsMainViewsScreen{"TipsMainViews"};

namespace {

ItemInfo thingOf(int64_t id, int64_t count = 0)
{
	bool isItem = bool(itemRead::getItemBase(id));
	return {{isItem ? ResourceTypeEnum::ITEM : 0, id, count}};
}

// How much of it there is; of stamina also when there will be enough, or all of it.
Value ownedText(int64_t id, int64_t owned, int64_t needed)
{
	Value text =
		needed ? i18nt("shortage_needed", {{"num", owned}, {"need", needed}}) : i18nt("shortage_owned", {{"num", owned}});
	if (id != ResourceIDEnum::PVE_STA)
		return text;
	bool isShort = owned < needed;
	auto &campaign = ctrl<ChapterBattleCtrl>();
	double left = isShort ? campaign.getRestoreTime(needed) : campaign.getRestoreMaxTime();
	if (left <= 0)
		return text;
	Value when = i18nt(isShort ? Value("shortage_enough") : Value(120044), {{"time", ZadaDGetRemainTimeString(left)}});
	return i18nt("shortage_recovers", {{"owned", text}, {"when", when}});
}

// A thing of the bag that holds what is short.
class ShortageItem : public View {
public:
	explicit ShortageItem(Node &row) : View(row)
	{
		child<Button>("btnUse")->setClickCallback(
			[this] { gUIMgr->showBox("BagPopUpView", Value::table({{"itemCfgID", id_}})); });
	}
	void init(const Value &entry) // {itemCfgID, num, holds}
	{
		id_ = entry["itemCfgID"].toWhole();
		child("CommonItemView")->as<CommonItemView>()->init(thingOf(id_, entry["num"].toWhole()));
		setLocalString(child<Label>("labName"), i18nt(itemRead::getItemBase(id_)["itemName"]));
		setLocalString(child<Label>("labHolds"), i18nt("shortage_holds", {{"num", entry["holds"]}}));
	}

private:
	int64_t id_ = 0;
};

} // namespace

TipsMainViews::TipsMainViews(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
}

void TipsMainViews::onMessageListener()
{
	for (const char *message : {"MESSAGE_SERVER_ITEM_NUM_CHANGE", "MESSAGE_RESOURCE_CHANGE_SYNC"})
		listen(message, [this] { fill(); });
}

void TipsMainViews::onInit(const Args &args)
{
	args_ = args;
	fill();
}

void TipsMainViews::fill()
{
	auto &tips = ctrl<InsufficientTipsCtrl>();
	int64_t id = tips.getThingID(args_.nTipsID), owned = getResourceOrItemNum(id);
	child("itemShort")->as<CommonItemView>()->init(thingOf(id));
	bool isEnough = owned > 0 && owned >= args_.minCost;
	constexpr Color plain{67, 42, 26}, lacking{179, 38, 30};
	child<Label>("txtOwned")->setTextColor(isEnough ? plain : lacking);
	setLocalString(child<Label>("txtTitle"), isEnough ? i18nt("more_of_it") : i18nt(375020));
	setLocalString(child<Label>("txtName"), i18nt(ResourceHelper::getName(thingOf(id))));
	// While the link is lost nobody knows how much there is, and the text stays.
	child<Label>("txtOwned")->as<LiveText>()->show([id, owned, needed = args_.minCost] {
		return getResourceOrItemNum(id) == owned ? ownedText(id, owned, needed) : Value();
	});
	std::vector<Value> things = helpfulThings(), ways = waysToMore(tips.getJumps(args_.nTipsID), id);
	child("nodeBag")->setVisible(!things.empty());
	showRows<ShortageItem>(child("bagItem"), things);
	child("nodeAccess")->setVisible(!ways.empty());
	showRows<bagDesJumpItem>(child("jumpItem"), ways,
							 [this](bagDesJumpItem &row) { row.setJumpCallback([this] { closePanel(); }); });
	child("txtNothing")->setVisible(things.empty() && ways.empty());
	Value whence = publicResourceRead::getResourceCfg(id)["desc"]; // where a resource comes from is told there
	setLocalString(child<Label>("txtNothing"), i18nt(whence ? whence : Value(375022)));
	forceDoLayout(*child("nodeMain"));
}

std::vector<Value> TipsMainViews::helpfulThings() const
{
	constexpr size_t most = 4;
	int64_t wanted = ctrl<InsufficientTipsCtrl>().getThingID(args_.nTipsID);
	std::vector<Value> things;
	for (const Value &owned : ctrl<PlayerBagCtrl>().filterItem(ItemDef::BagCategory::All)) {
		int64_t id = owned["itemCfgID"].toWhole();
		if (things.size() == most || std::count(args_.skipUseIDs.begin(), args_.skipUseIDs.end(), id))
			continue;
		Value row = itemRead::getItemBase(id);
		if (row["logic"]) // what it holds isn't settled
			continue;
		for (const Value &holds : row["parameter"].items())
			if (holds.at(2) == wanted) {
				things.push_back(Value::table({{"itemCfgID", id}, {"num", owned["num"]}, {"holds", holds.at(3)}}));
				break;
			}
	}
	return things;
}

} // namespace game
