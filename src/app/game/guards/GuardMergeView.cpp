/*
 * Runs the two screens that raise a troop, one by annexing other troops and one by spending feats.
 * Both take a choice from the player, show its effect through the base's preview and send a
 * request to GuardCtrl. Nothing grows on the screen until the level-up message arrives: then light
 * flies to the troop, and after that celebrate, setTroop and refill run in this order. refill
 * reads troop_, so setTroop has to come before it, on opening as well.
 */
#include "app/game/guards/GuardRaiseView.h"

#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/guardRead.h"
#include "app/common/ui/entryAnimations.h"
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/boxes/CommonCheckTip.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/items/CommonResUseView.h"
#include "app/game/commonView/items/countChooser.h"
#include "app/game/commonView/items/itemRows.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/text/Label.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<GuardMergeView> merge{"GuardMergeView"};
const Screen<GuardResourceView> resource{"GuardResourceView"};

namespace {

constexpr int cardsPerRow = 4;

class CostCell : public View {
public:
	using View::View;
	void init(const Value &price)
	{
		ItemInfo cost = ItemInfo::from(price);
		child<Sprite>("iconCost")->setSpriteFrame(ResourceHelper::GetResourceImg(cost), false);
		child<Label>("labCost")->setString(ZadaDGetThousandsDivideStr(cost.count));
		// The colour tells whether the player holds enough of this one thing; showPick runs again
		// on each resource message to keep it true.
		child<Label>("labCost")->setTextColor(getResourceOrItemNum(cost.id) >= cost.count ? paperPrice : paperUnaffordable);
	}
};

} // namespace

// --- annexing others

GuardMergeView::GuardMergeView(Node &layout) : GuardRaiseView(layout)
{
	child<Button>("btnMerge")->setClickCallback([this] { onMerge(); });
}

void GuardMergeView::onInit(const Args &args)
{
	// Picks belong to one troop and one visit, so they go before the list is drawn, which would
	// tick them again.
	picked_.clear();
	setTroop(args.troop);
	refill();
	UIUtil::playScrollTileAction(child<ScrollView>("guardScrollView")->as<commonAutoScrollList>()->getChildrenByUse(),
								 {.colNum = cardsPerRow});
}

void GuardMergeView::onMessageListener()
{
	listen("MESSAGE_RESOURCE_CHANGE_SYNC", [this] { showPick(); });
	listen("MESSAGE_GUARD_MERGE_LEVEL_UP", [this](const Value &message) {
		playAnnexed();
		// The timer fires after this handler has returned, so the content is kept in the closure.
		// refill comes last, as it needs the new level to work out the room and drops the picks
		// that are gone.
		node.after(flies, [this, content = message["content"]] {
			celebrate(content, "sound_guard_expFull");
			setTroop(fromRecord<GuardTroop>(content));
			refill();
		});
	});
}

// Those who are in sight go up in light, which flies to the troop.
void GuardMergeView::playAnnexed()
{
	// flyToTroop shows this too, but it isn't called when none of the picked cards is among the
	// cells in use.
	child("btnBlock")->setVisible(true);
	soundAux->playName("sound_guard_particleFly");
	for (const Ref<Node> &cell : child<ScrollView>("guardScrollView")->as<commonAutoScrollList>()->getChildrenByUse()) {
		GuardTroopsItem &card = *cell->as<GuardTroopsItem>();
		if (!std::count(picked_.begin(), picked_.end(), card.troop()->uniqueID))
			continue;
		card.runSwallowedAni();
		flyToTroop(*card.child("nodeTroopAni"));
	}
}

void GuardMergeView::refill()
{
	std::erase_if(picked_, [](int64_t id) { return !ctrl<GuardCtrl>().getTroopsItemByID(id); }); // they have been annexed
	updateAnnexationList();
}

void GuardMergeView::updateAnnexationList()
{
	// Only troops of the same camp are offered, and the one that is to grow is taken out on the
	// next line.
	auto cards = guardCards(GuardRead::getGuardBaseCfg(troop_.troopsID)["camp"].toInt());
	std::erase_if(cards, [this](auto &card) { return card.troop->uniqueID == troop_.uniqueID; });
	// Free troops come first here, since false sorts before true; the barracks do it the other way
	// round. Then higher rarity, troopsType and level lead, and the unique id settles ties.
	auto rank = [](const GuardTroopsItem::Record &card) {
		Value row = GuardRead::getGuardBaseCfg(card.troop->troopsID);
		return std::tuple(bool(card.parties), -row["rarity"].toInt(), -row["troopsType"].toInt(), -card.troop->level,
						  card.troop->uniqueID);
	};
	std::sort(cards.begin(), cards.end(), [rank](auto &a, auto &b) { return rank(a) < rank(b); });
	child("txtNobody")->setVisible(cards.empty());
	auto list = child<ScrollView>("guardScrollView");
	auto cells =
		cellsOf<GuardTroopsItem>(child("guardItem"), std::move(cards), [this, list](GuardTroopsItem &card, auto &record, int) {
			card.setScroll(list);
			// The tick is read from picked_ rather than kept in the card, so it outlives a rebuild
			// of the list.
			card.showAsMaterial(std::count(picked_.begin(), picked_.end(), record.troop->uniqueID));
			card.setTapped([this](const GuardTroopsItem::Record &tapped) { pick(tapped); });
		});
	list->as<commonAutoScrollList>()->updateScrollView(
		std::move(cells), {.columns = cardsPerRow, .cellSize = Size{138, 204}, .paddingTop = 6, .paddingBottom = 6});
	showPick();
}

void GuardMergeView::pick(const GuardTroopsItem::Record &card)
{
	// A second tap takes the pick back, and this is tested before any refusal so that a full or
	// sufficient choice can still be undone.
	int64_t id = card.troop->uniqueID;
	if (std::count(picked_.begin(), picked_.end(), id))
		return pickNow(id);
	// The first reason that holds is told: in a party, limit reached, or enough experience
	// already. The last looks at what is picked so far, not at the new card: with room for 100 and
	// 90 picked, a card worth 50 is still accepted, and preview then counts 100 of the 140.
	int refusal = card.parties                                            ? 383019
				  : int(picked_.size()) >= GuardRead::getGuardFeedLimit() ? 383023
				  : exp_ >= room()                                        ? 383020
																		  : 0;
	if (refusal)
		return ZadaDShowMsgTip(i18nt(refusal));
	// Some troops need a confirmation first. Ticking its box stores that for this id, while the
	// pick itself follows in either case.
	if (!ctrl<GuardCtrl>().canShowCheckTipForCallIn(id))
		return pickNow(id);
	showCommonCheckTip(*this, {.describe = i18nt(383033),
							   .toggleTxt = i18nt(460097),
							   .cancelTxt = i18nt(160004),
							   .callBack = [this, id](bool isTicked) {
								   if (isTicked)
									   ctrl<GuardCtrl>().setShowCheckTipTimeForCallIn(id);
								   pickNow(id);
							   }});
}

void GuardMergeView::pickNow(int64_t uniqueID)
{
	// std::erase returns how many it removed: 1 means the troop was picked and now isn't, 0 means
	// it has to be added. Hence one call serves as a toggle.
	bool isSelected = !std::erase(picked_, uniqueID);
	if (isSelected)
		picked_.push_back(uniqueID);
	child<ScrollView>("guardScrollView")->as<commonAutoScrollList>()->renderAgain();
	showPick();
	send("MESSAGE_GUARD_ANNEXATION_SELECT", {{"isSelected", isSelected}, {"uniqueID", uniqueID}});
}

void GuardMergeView::showPick()
{
	// Both sums are built from nothing each time, so taking back a pick needs no subtraction and
	// nothing is counted twice.
	exp_ = 0;
	cost_.clear();
	for (int64_t id : picked_)
		if (GuardTroopPtr troop = ctrl<GuardCtrl>().getTroopsItemByID(id)) {
			Value worth = GuardRead::getGuardMergeCost(troop->troopsID, troop->level);
			exp_ += worth["exp"].toWhole();
			for (const ItemInfo &one : resItemFactory::thingsOf(worth["needResource"])) {
				// Prices of the same thing are joined into one row: picks that cost 100 and 50 of
				// it show 150. onMerge relies on this when it compares each price with the stock.
				auto same = std::find_if(cost_.begin(), cost_.end(), [&](auto &other) { return other.id == one.id; });
				if (same == cost_.end())
					cost_.push_back(one);
				else
					same->count += one.count;
			}
		}
	// Sorting by id keeps the rows in the same order however the troops were picked.
	std::sort(cost_.begin(), cost_.end(), [](auto &a, auto &b) { return a.id < b.id; });
	setLocalString(child<Label>("labPicked"),
				   i18nt(383027, {{"num1", picked_.size()}, {"num2", GuardRead::getGuardFeedLimit()}}));
	preview(exp_, true);
	std::vector<Value> prices;
	for (const ItemInfo &price : cost_)
		prices.push_back(price.toValue());
	showRows<CostCell>(child("cost1"), prices);
	forceDoLayout(*child("nodeCost"));
}

void GuardMergeView::onMerge()
{
	if (!canGrow())
		return;
	if (picked_.empty()) {
		soundAux->playClickError();
		return ZadaDShowMsgTip(i18nt(383032));
	}
	// The first price that can't be paid ends the attempt, so one shortage is shown at a time. The
	// general hint appears only if showResourceTopUp returns false.
	for (const ItemInfo &price : cost_) {
		if (getResourceOrItemNum(price.id) >= price.count)
			continue;
		if (!showResourceTopUp(*this, price, [this] { sendMerge(); })) // packs of the bag may pay
			ctrl<InsufficientTipsCtrl>().showInsufficientTips(
				{.nTipsID = ctrl<InsufficientTipsCtrl>().getTipsID(price.id), .minCost = price.count});
		return;
	}
	sendMerge();
}

void GuardMergeView::sendMerge()
{
	soundAux->playName("sound_quarters_merger");
	// picked_ stays as it is until the reply, because playAnnexed looks there for the cards to
	// dissolve.
	ctrl<GuardCtrl>().reqLevelUpTroopsByMerge(troop_.uniqueID, picked_);
}

// --- training

GuardResourceView::GuardResourceView(Node &layout) : GuardRaiseView(layout)
{
	// The chooser starts at what just reaches the next level, and with this set such a choice is
	// drawn as a full bar instead of an empty one.
	showsFilled_ = true;
	child<Button>("btnGuardTrain")->setClickCallback([this] { onTrain(); });
	UIUtil::createSpriteResourceTip(child("iconFeats"), {child("labFeats")},
									{.resTab = ItemInfo{{ResourceTypeEnum::FEAT, ResourceIDEnum::FEAT, 1}}});
	// The chooser counts feats, not experience, in steps of what one point costs. At a cost of 10,
	// a choice of 250 feats is previewed as 25 experience.
	child("chooser")->as<countChooser>()->setUnit(GuardRead::getGuardFeatCost());
	child("chooser")->as<countChooser>()->setTakesMost(true);
	child("chooser")->as<countChooser>()->setChangeCallback([this](int64_t feats) {
		preview(feats / GuardRead::getGuardFeatCost());
		child<Label>("labCost")->setString(ZadaDGetThousandsDivideStr(feats));
	});
}

void GuardResourceView::onInit(const Args &args)
{
	setTroop(args.troop);
	refill();
}

void GuardResourceView::onMessageListener()
{
	listen("MESSAGE_GUARD_TRAIN_LEVEL_UP", [this](const Value &message) {
		ZadaDPlayCreatorAnim(*this,
							 {.layout = "effect_ui_guard_arrowChange", .addToObj = child("nodeFeatsAni"), .isAutoRemove = true});
		flyToTroop(*child("nodeFeatsAni"));
		node.after(flies, [this, content = message["content"]] {
			celebrate(content);
			setTroop(fromRecord<GuardTroop>(content));
			refill();
		});
	});
	listen("MESSAGE_RESOURCE_CHANGE_SYNC", [this] { // won elsewhere: what he has chosen stays
		// Less or equal merit is passed over, such as after paying for a training: the level-up
		// message refills the screen once its light has landed.
		if (ctrl<PlayerResourceCtr>().getResource(ResourceIDEnum::FEAT) <= feats_)
			return;
		int64_t chosen = child("chooser")->as<countChooser>()->getCount();
		// An untouched choice is passed as 0, so that it is worked out again from the new stock;
		// one the player has set is kept.
		fill(chosen == first_ ? 0 : chosen);
	});
}

void GuardResourceView::fill(int64_t chosen)
{
	int64_t feats = ctrl<PlayerResourceCtr>().getResource(ResourceIDEnum::FEAT), cost = GuardRead::getGuardFeatCost();
	feats_ = feats;
	// Whole points only, and no more than the troop can take. With 2057 feats at 10 a point and
	// room for 500, most is 205. If the level needs 300 and 180 are there, next is 120, so the
	// chooser ranges to 2050 and starts at 1200.
	int64_t most = std::min(room(), feats / cost);
	int64_t next = GuardRead::getGuardLevelUpSingleCfg(troop_.troopsID, troop_.level)["expNeed"].toWhole() - troop_.levelExp;
	child<Label>("labFeats")->setString(ZadaDGetThousandsDivideStr(feats));
	child<Label>("labFeats")->setTextColor(feats >= cost ? paperPrice : paperUnaffordable);
	first_ = std::min(most, next) * cost;
	child("chooser")->as<countChooser>()->init(most * cost, chosen ? chosen : first_);
}

void GuardResourceView::onTrain()
{
	if (!canGrow())
		return;
	int64_t exp = child("chooser")->as<countChooser>()->getCount() / GuardRead::getGuardFeatCost();
	auto &tips = ctrl<InsufficientTipsCtrl>();
	// Fewer feats than one point costs can't train. After a top-up the screen is only refilled,
	// unlike in the merge, because the player has yet to choose how much to spend.
	if (exp < 1) { // chronicles of the bag hold some
		ItemInfo price{{ResourceTypeEnum::FEAT, ResourceIDEnum::FEAT, GuardRead::getGuardFeatCost()}};
		if (!showResourceTopUp(*this, price, [this] { refill(); }))
			tips.showInsufficientTips({.nTipsID = tips.getTipsID(price.id), .minCost = price.count});
		return;
	}
	soundAux->playName("sound_quarters_training");
	ctrl<GuardCtrl>().reqLevelUpTroopsByItem(troop_.uniqueID, exp);
}

} // namespace game
