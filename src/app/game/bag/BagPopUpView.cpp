/*
 * Shows one thing of the bag and carries out what the player decides to do with it. onInit() loads
 * the thing and the number owned, then showOperations() picks an Offer by the row's activeUse and
 * sets the buttons and the chooser by it. The buttons take their count from the chooser, even when
 * it is hidden, and pass requests to the controllers. Some ways close the box at once and others
 * wait for a message. If the number owned changes meanwhile, onInit() runs again with the stored
 * args_.
 */
#include "app/game/bag/BagPopUpView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/itemRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/ItemDef.h"
#include "app/game/bag/ItemChooseView.h"
#include "app/game/bag/ItemSellView.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/items/ItemResBarNode.h"
#include "app/game/commonView/items/itemSimpleTip.h"
#include "app/game/commonView/items/owned.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/ItemExchangeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/RecoverCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/SubscribeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/GuardCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/base/Log.h"
#include "engine/layout/Container.h"
#include "server/ResourceEnum.h"

namespace game {

using ItemDef::CountChooseType;
using ItemDef::ItemActiveUse;

const Screen<BagPopUpView> bagPopUpViewScreen{"BagPopUpView"};

namespace {

// What some things do instead of being used up at once: their row's logic.
constexpr int optionalPack = 10013, jumpToPage = 10014;

// What each use offers.
struct Offer {
	// The key by which offerOf() looks an Offer up; the flags after it decide which buttons and
	// whether a chooser are shown.
	int activeUse;
	bool canUse, canSell, canSynthesize, hasChooser;
	int useText = 190025;
};
constexpr Offer offers[] = {
	{ItemActiveUse::Use, true, false, false, true},          {ItemActiveUse::UseSell, true, true, false, true},
	{ItemActiveUse::Call, true, false, false, true, 120010}, {ItemActiveUse::Sell, false, true, false, true},
	{ItemActiveUse::Synthesis, false, false, true, true},    {ItemActiveUse::OnlyUse, true, false, false, false}};

const Offer *offerOf(const Value &row)
{
	auto offer =
		std::find_if(std::begin(offers), std::end(offers), [&](auto &one) { return one.activeUse == row["activeUse"].toInt(); });
	if (offer != std::end(offers))
		return &*offer;
	// None and LimitSell are known to offer nothing and pass quietly. Another value that isn't in
	// the table is reported, and it too ends in nullptr, which hides the operations.
	if (int use = row["activeUse"].toInt(); use != ItemActiveUse::None && use != ItemActiveUse::LimitSell)
		reportOnce("activeUse " + std::to_string(use), "Invalid activeUse " + std::to_string(use));
	return nullptr;
}

} // namespace

BagPopUpView::Args BagPopUpView::Args::from(const Value &data)
{
	// The first name that is present wins, so itemCfgID goes before id and itemID. With none of
	// them the id stays 0.
	for (const char *name : {"itemCfgID", "id", "itemID"})
		if (data[name])
			return {data[name].toWhole()};
	return {};
}

BagPopUpView::BagPopUpView(Node &layout) : itemPanel(layout)
{
	btnUse->setClickCallback([this] { onUse(); }, "sound_common_confirmed");
	btnSell->setClickCallback([this] { onSell(); });
	btnSynthesis->setClickCallback([this] { onSynthesis(); });
	child<Button>("btnExplain")->setClickCallback([this] {
		if (auto tip = gUIMgr->showTip<itemSimpleTip>({productID()}))
			tip->adjustTips(*child("btnExplain"));
	});
	chooser_->setChangeCallback([this](int64_t count) { onCountChange(count); });
}

void BagPopUpView::onMessageListener()
{
	listen("MESSAGE_SERVER_ITEM_OPTIONAL", [this](const Value &answer) {
		// A refused choice leaves the box open, so the player can try again.
		if (answer["isSuccess"].toBool())
			closePanel();
	});
	listen("MESSAGE_ITEM_EXCHANGE_RESULT", [this] { closePanel(); });
	listen("MESSAGE_SERVER_ITEM_NUM_CHANGE", [this] { // while the player was elsewhere
		if (closeLock || ctrl<PlayerBagCtrl>().getItemNum(itemID()) == itemInfo["num"].toWhole())
			return;
		// Saved before onInit(), which resets both the chooser and first_. If the box opened at 1
		// and the player went to 4, then 4 is put back with the new maximum; if he hadn't moved
		// it, the fresh initial number stands.
		int64_t chosen = chooser_->getCount();
		bool isHis = chosen != first_;
		onInit(args_);
		if (isHis)
			chooser_->init(selectedItemMaxNum(), chosen);
	});
}

void BagPopUpView::onInit(const Args &args)
{
	auto &bag = ctrl<PlayerBagCtrl>();
	bag.setIsItemCheck(args.itemCfgID, false);
	// args may be args_ itself, when the message handler calls this again, so args_ mustn't be
	// cleared before it is read.
	args_ = args;
	showItem(args.itemCfgID);
	itemInfo = bag.getItemByID(args.itemCfgID);
	// Has to be known before showOperations(), which uses it as the chooser's unit and to tell
	// whether there is enough to craft.
	composeNum = itemRead::getComposeCfg(itemBaseData()["composeID"].toInt())["compositionFormula"].at(1).at(3).toWhole();
	showOperations();
	forceDoLayout(*child("nodeMain"));
}

// --- how many

int64_t BagPopUpView::selectedItemMaxNum() const
{
	// The most that can be chosen at once. A positive maxUse caps it, so 25 owned with a maxUse of
	// 5 give 5, and this goes before the rule for selling singly. Heroes to call are worked out
	// apart and don't heed maxUse.
	int64_t owned = itemInfo["num"].toWhole(), most = itemBaseData()["maxUse"].toWhole();
	int use = itemBaseData()["activeUse"].toInt();
	if (use == ItemActiveUse::Call) { // whole heroes, not shards
		int64_t each = itemRead::getItemSynthesisOfItem(itemBaseData()["parameter"])["synthesisCount"].toWhole();
		// 25 shards at 10 for a hero make 2. A missing price gives 0 instead of a division by
		// zero.
		return each > 0 ? owned / each : 0;
	}
	if (most > 0)
		return std::min(owned, most);
	// What can be sold but not in batches goes one at a time, and owning none still gives 0.
	return use == ItemActiveUse::Sell && !itemBaseData()["batch"].toBool() ? std::min<int64_t>(owned, 1) : owned;
}

int64_t BagPopUpView::initialNum(int64_t most) const
{
	switch (itemBaseData()["countChoose"].toInt()) {
	case CountChooseType::Max: return most;
	case CountChooseType::Zero: return 0; // too precious for a hasty tap
	default: return 1;
	}
}

void BagPopUpView::showOperations()
{
	static constexpr Offer useOne{ItemActiveUse::OnlyUse, true, false, false, false};
	// Nothing is offered when none is owned or the thing is only being looked at. A handler from
	// outside goes before the table and gets a single use without a chooser.
	const Offer *offer = !itemInfo || args_.isOtherView ? nullptr : args_.useHandler ? &useOne : offerOf(itemBaseData());
	int64_t most = selectedItemMaxNum();
	// Less than one full set can't be crafted: if 5 are needed and 4 can be chosen, the operations
	// are hidden.
	if (offer && offer->canSynthesize && (!composeNum || most < composeNum))
		offer = nullptr; // too few for anything
	child("nodeItemOperate")->setVisible(offer);
	if (!offer)
		return;
	// This is the id of the resource and not an amount; 0 keeps the bar hidden.
	int64_t restored = offer->canUse ? limitedResource() : 0;
	child("resBar")->setVisible(restored);
	if (restored)
		child("resBar")->as<ItemResBarNode>()->init(restored);
	btnUse->setVisible(offer->canUse);
	btnUse->setLocalTitleText(i18nt(offer->useText));
	btnSell->setVisible(offer->canSell);
	btnSynthesis->setVisible(offer->canSynthesize);
	child("nodeSynthesis")->setVisible(offer->canSynthesize);
	chooser_->node.setVisible(offer->hasChooser);
	// The unit is set before init(), so that the numbers given there are taken in the right unit.
	chooser_->setUnit(offer->canSynthesize ? composeNum : 1);
	// Without a chooser the count is 1, and onUse() still reads it from here.
	chooser_->init(most, offer->hasChooser ? initialNum(most) : 1);
	// Read back from the chooser and not taken from initialNum(), as the chooser may have settled
	// on another number. The message handler compares with it to see whether the player has moved
	// it.
	first_ = chooser_->getCount();
}

void BagPopUpView::onCountChange(int64_t count)
{
	// At 0 the three buttons look dim, but only selling stops taking taps. Using and crafting keep
	// theirs, since a tap there can still be answered with a tip.
	for (auto &button : {btnUse, btnSell, btnSynthesis})
		button->setBright(count > 0);
	btnSell->setTouchEnabled(count > 0);
	if (composeNum) {
		// The chooser counts ingredients and the label products: 15 chosen at 5 for one read as 3.
		setLocalString(
			child<Label>("labSynthesis"),
			i18nt(120063, {{"num", count / composeNum}, {"name", i18nt(itemRead::getItemBase(productID())["itemName"])}}));
		forceDoLayout(*child("nodeSynthesis"));
	}
}

int64_t BagPopUpView::productID() const
{
	return itemRead::getComposeCfg(itemBaseData()["composeID"].toInt())["itemCfgID"].toWhole();
}

// --- what can be done with it

void BagPopUpView::onUse()
{
	// A handler from outside takes exactly one and skips the checks below, which belong to the
	// bag's own use. It is copied first, so the call doesn't depend on args_ staying as it is.
	if (auto use = args_.useHandler) {
		use(itemID(), 1);
		closePanel();
		closeShortage();
		return;
	}
	if (itemBaseData()["repeatHeroLimit"].toInt() > 0 && !ctrl<RecoverCtrl>().isEnoughtBag()) {
		ZadaDShowMsgTip(i18n(813070));
		return;
	}
	int64_t count = chooser_->getCount();
	auto end = ctrl<PlayerBagCtrl>().getItemExpiredTime(itemID());
	// A thing without an expiry passes. One that ends at this very second counts as expired.
	if (end && *end <= ctrl<TimeCtrl>().getServerTime()) {
		ZadaDShowMsgTip(i18n(120073));
	} else if (itemBaseData()["activeUse"] == ItemActiveUse::Call) {
		if (count <= 0) {
			ZadaDShowMsgTip(i18n(120016));
			return;
		}
		// The count is in heroes, not shards, as selectedItemMaxNum() has already divided.
		ctrl<PlayerBagCtrl>().item_synthesis_req(itemID(), count);
		closePanel();
	} else if (count <= 0 || isResourceFull()) {
		// isResourceFull() gives its own tip. It isn't asked at a count of 0, so that case ends
		// without one.
		return;
	} else if (itemBaseData()["logic"] == optionalPack && itemBaseData()["logicUI"] == 1) {
		gUIMgr->showBox("PlayerHeadChoose", Value::table({{"itemID", itemID()}, {"dressType", int(SkinTypeEnum::KING_HEAD)}}));
	} else if (itemBaseData()["logic"] == optionalPack) {
		// This box stays open beneath the choice and closes when MESSAGE_SERVER_ITEM_OPTIONAL
		// reports success.
		gUIMgr->showBox<ItemChooseView>({itemID(), count});
	} else if (itemBaseData()["logic"] == jumpToPage) {
		Value toMinisters = Value::table({{"isOpenOverView", true}}); // who read the tomes
		// If the jump isn't made, the box stays where it is.
		if (ctrl<SystemJumpCtrl>().JumpTo(itemBaseData()["parameter"].toInt(), toMinisters))
			closeAfterJump();
	} else if (itemBaseData()["days"] && ctrl<SubscribeCtrl>().isSubscribeForever()) {
		// A player who is subscribed forever would gain little from more days, so he is asked
		// first. The count is the one from the tap, whatever the chooser shows later.
		showCommonMsgTip(*this, {.msg = i18nt(512076), .title = i18nt(140081), .callBack = [this, count] { use(count); }});
	} else if (itemBaseData()["itemType"] != ItemDef::ItemType::GUARD_TROOPS ||
			   !ctrl<GuardCtrl>().onTroopsItemUse(*this, count, [this, count] { use(count); })) {
		// Reached by ordinary things, and by guard troops when GuardCtrl returns false. When it
		// returns true, the callback it was given is the way to use(), so using them here as well
		// would spend them twice.
		use(count);
	}
}

void BagPopUpView::use(int64_t count)
{
	// The box closes as soon as the request is sent, without waiting for an answer.
	ctrl<PlayerBagCtrl>().item_use_req(itemID(), count);
	closePanel();
	closeShortage();
}

// What it restores, where that has a limit, as stamina has.
int64_t BagPopUpView::limitedResource() const
{
	// The first content that is not an item and has a maximum decides; further ones aren't looked
	// at.
	for (const ItemInfo &thing : itemRead::getContents(itemID()))
		if (thing.type != ResourceTypeEnum::ITEM && ctrl<PlayerResourceCtr>().getResourceMax(thing.id))
			return thing.id;
	return 0;
}

// Stamina that is full already would be wasted.
bool BagPopUpView::isResourceFull() const
{
	auto &resources = ctrl<PlayerResourceCtr>();
	int64_t id = limitedResource();
	// The maximum can be dereferenced because limitedResource() returns only ids that have one.
	// With a maximum of 100, holding 100 or more is full and 99 isn't, however much the thing
	// would restore.
	if (!id || *resources.getResourceMax(id) > resources.getResource(id))
		return false;
	ZadaDShowMsgTip(i18n(id == ResourceIDEnum::PVP_STA ? 517217 : id == ResourceIDEnum::BOSS_STA ? 517219 : 517220));
	return true;
}

void BagPopUpView::onSell()
{
	int64_t count = chooser_->getCount();
	if (count <= 0)
		return;
	// Runs when the sale is confirmed in the next box. The count is copied at the tap, so the sale
	// is for the number shown there.
	auto sell = [this, count] {
		soundAux->playName("sound_bag_item_sell");
		ctrl<PlayerBagCtrl>().item_sell_req(itemID(), count);
		closePanel();
	};
	gUIMgr->showBox<ItemSellView>({.itemCfgID = itemID(), .num = count, .confirmHandler = {*this, sell}});
}

void BagPopUpView::onSynthesis()
{
	// Whole sets only: 17 chosen at 5 for one make 3. A composeNum of 0 gives 0 and the tip, not a
	// division by zero. After a request the box waits for MESSAGE_ITEM_EXCHANGE_RESULT to close.
	int64_t composes = composeNum ? chooser_->getCount() / composeNum : 0;
	if (composes > 0)
		ctrl<ItemExchangeCtrl>().reqItemExchange(itemBaseData()["composeID"].toInt(), composes);
	else
		ZadaDShowMsgTip(i18n(460093));
}

} // namespace game
