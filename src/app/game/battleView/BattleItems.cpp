#include "app/game/battleView/BattleItems.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/itemRead.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/SystemDef.h"
#include "app/game/battleView/BattleCasting.h"
#include "app/game/battleView/BattleGuide.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/BattleBaseCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/gamePlay/battle/gemClient.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/base/Random.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"

namespace game {

using BattleDef::BattleSide, BattleDef::HeroTargetType;

static Value effectOf(int itemID) // its row of "skill_effect"
{
	Value skill = gConfig->getServerConfig("battle_item_skill", itemRead::getItemBase(itemID)["parameter"], true);
	return gConfig->getServerConfig("skill_effect", skill["skillEffect"].at(1).at(1), true);
}

BattleItems::BattleItems(BattleView &view)
	: view_(view), useItemView_(view.child("useItemView")), marks_(view.child("useItemMarks"))
{
	useItemView_->setVisible(false);
	view.child<Button>("useItemBack")->setClickCallback([this] { hideUseItemView(); });
	view.child<Button>("btnUse")->setClickCallback([this] {
		reqUse({});
		hideUseItemView();
	});
}

void BattleItems::loadItems()
{
	Ref<Node> row = view_.child("battleItemContainer");
	row->setVisible(ctrl<SystemUnlockCtrl>().isUnlock(SystemDef::SystemID::TEAM_BATTTLE_ITEM) &&
					!gBattleMgr->getIsBattleItemBan());
	for (const Value &item : gBattleMgr->getItemInfos().items()) {
		if (slots_.size() == 4)
			break;
		Ref<Node> node = loadLayout("battleItem");
		row->addChild(node);
		slots_.push_back({.data = item, .node = node});
		int itemID = item["itemID"].toInt();
		View::childOf<Sprite>(*node, "iconItem")->setSpriteFrame(itemRead::getItemIcon(itemID), false);
		View::childOf<Button>(*node, "itemBtn")->setClickCallback([this, itemID] { onClick_itemBtn(itemID); });
		View::childOf<Button>(*node, "itemBtn")->enableClickSound(false);
		constexpr int givenByBattle = 2;
		View::childOf<Node>(*node, "imgFreeItemMark")->setVisible(item["infoType"] == givenByBattle);
		updateItem(itemID);
	}
}

BattleItems::Slot *BattleItems::slotOf(int itemID)
{
	auto slot = std::ranges::find_if(slots_, [&](const Slot &one) { return one.data["itemID"] == itemID; });
	return slot == slots_.end() ? nullptr : &*slot;
}

void BattleItems::updateItem(int itemID)
{
	Slot *slot = slotOf(itemID);
	if (!slot)
		return;
	int count = slot->data["num"].toInt();
	slot->node->setVisible(count > 0);
	View::childOf<Label>(*slot->node, "txtNum")->setString("x" + std::to_string(count));
	View::childOf<Node>(*slot->node, "onItsWay")->setVisible(slot->isOnItsWay);
}

void BattleItems::onTaken(int itemID)
{
	if (Slot *slot = slotOf(itemID)) {
		slot->data.set("num", slot->data["num"].toInt() - 1);
		slot->isOnItsWay = true;
		updateItem(itemID);
	}
	if (!gBattleMgr->getIsLocalBattle())
		ctrl<BattleBaseCtrl>().reqUseBattleItem(itemID);
}

void BattleItems::onRefused(int itemID)
{
	onShown(itemID);
	ZadaDShowMsgTip(i18nt("item_useless_here"));
}

void BattleItems::onShown(int itemID)
{
	if (Slot *slot = slotOf(itemID)) {
		slot->isOnItsWay = false;
		updateItem(itemID);
	}
}

// In either side's turn and in automatic battles too: the rules are ahead of the pictures and wait for the player.
bool BattleItems::canUse() const
{
	auto heroes = view_.getLivingUnits(BattleSide::ATTACKER);
	return !gBattleMgr->getIsGameOver() && !gBattleMgr->battleState.getBattleCountEnd(view_.battleCount) &&
		   std::any_of(heroes.begin(), heroes.end(), [](auto &hero) { return !hero->isLogicDead; });
}

void BattleItems::onClick_itemBtn(int itemID)
{
	soundAux->playName("sound_battle_UseItem");
	const Slot &slot = *slotOf(itemID);
	if (canUse() && !GameBattle::current()->gemClient->gemBoard.isOperation && slot.data["num"].toInt() > 0 && !slot.isOnItsWay)
		showUseItemView(itemID);
}

// --- whom to use it on

// Those whom the rules name, as far as they are seen: the next wave may have begun, and is still to come.
std::vector<ViewRef<BattleChar>> BattleItems::targets(int itemID) const
{
	std::vector<ViewRef<BattleChar>> units;
	for (const Value &target : GameBattle::current()->getTargetsOfItem(itemID).items())
		if (auto unit = view_.getCharNodeByInfo(target); unit && unit->node.isVisible())
			if (unit->getBattleSide() == BattleSide::ATTACKER || unit->data.waveRound == gBattleMgr->battleState.getBattleCount())
				units.push_back(unit);
	return units;
}

void BattleItems::showUseItemView(int itemID)
{
	view_.guide->hideFinger(); // it points to who can cast
	itemID_ = itemID;
	Value item = itemRead::getItemBase(itemID);
	view_.child<Sprite>("iconUseItem")->setSpriteFrame(itemRead::getItemIcon(itemID), false);
	view_.child<Sprite>("frameUseItem")->setSpriteFrame(itemRead::getItemFrame(itemID), false);
	setLocalString(view_.child<Label>("txtUseName"), i18nt(item["itemName"]));
	setLocalString(view_.child<Label>("txtUseDesc"), i18nt(item["itemDesc"]));
	marks_->removeAllChildren();
	auto units = targets(itemID_);
	for (auto &unit : view_.getUnits()) // below those whom it is for: they stand close together
		if (unit && unit->node.isVisible() && std::find(units.begin(), units.end(), unit) == units.end())
			addTarget(*unit, false);
	for (auto &unit : units)
		addTarget(*unit, true);
	view_.child("useBlack")->setVisible(!units.empty());
	Value use =
		effectOf(itemID)["target"]["pick"] == "all" ? Value(120026) : Value("item_for_anyone"); // chance finds one of them
	view_.child<Button>("btnUse")->setLocalTitleText(i18nt(units.empty() ? Value(120027) : use));
	view_.child<Button>("btnUse")->setBright(!units.empty());
	useItemView_->setVisible(true);
}

static std::string markOf(const BattleChar &unit)
{
	return "mark_" + unit.getBattleSide() + std::to_string(unit.getUnitUniqueID());
}

// Whom it isn't for has no mark, and a tap on him is answered, too.
void BattleItems::addTarget(BattleChar &unit, bool isFit)
{
	unit.setUseTarget(isFit);
	Ref<Node> sign = loadLayout(isFit ? "useItemMark" : "useItemOther");
	marks_->addChild(sign, 0, markOf(unit));
	Rect place = unit.getCharacterRect();
	auto at = [&](Point point) { return marks_->toNode(unit.node.toWorld(point)); };
	Point low = at({place.x, place.y}), high = at({place.right(), place.top()});
	sign->setAnchorPoint({0.5, 0.5});
	sign->setContentSize(high.x - low.x, high.y - low.y);
	sign->setPosition((low.x + high.x) / 2, (low.y + high.y) / 2);
	if (Ref<Node> arrow = sign->find("arrow"))
		arrow->run(forever(sequence({eased(moveBy(0.4, {0, -12}), "inOutSine"), eased(moveBy(0.4, {0, 12}), "inOutSine")})));
	View::childOf<Button>(*sign, isFit ? "btnTarget" : "btnOther")->setClickCallback([this, chosen = ViewRef<BattleChar>(&unit)] {
		reqUse(chosen);
		hideUseItemView();
	});
}

Ref<Node> BattleItems::getItemButtonByID(int itemID) const
{
	for (const Slot &slot : slots_)
		if (slot.data["itemID"] == itemID && slot.data["num"].toInt() > 0)
			return slot.node->find("itemBtn");
	return {};
}

const BattleItems::Slot *BattleItems::healingSlot() const
{
	auto heals = [](const Slot &slot) {
		return slot.data["num"].toInt() > 0 && effectOf(slot.data["itemID"].toInt())["effects"].at(1)["type"] == "HP_PER_CHANGE";
	};
	auto slot = std::ranges::find_if(slots_, heals);
	return slot == slots_.end() ? nullptr : &*slot;
}

Ref<Node> BattleItems::getHealingButton() const
{
	const Slot *slot = healingSlot();
	return slot ? slot->node->find("itemBtn") : nullptr;
}

std::vector<ViewRef<BattleChar>> BattleItems::getHealingTargets() const
{
	const Slot *slot = healingSlot();
	return slot ? targets(slot->data["itemID"].toInt()) : std::vector<ViewRef<BattleChar>>();
}

Ref<Node> BattleItems::getBtnUseTarget(const BattleChar &unit) const
{
	auto sign = marks_->childByName(markOf(unit));
	return sign ? sign->find("btnTarget") : nullptr;
}

void BattleItems::hideUseItemView()
{
	useItemView_->setVisible(false);
	marks_->removeAllChildren();
	for (auto &unit : view_.getUnits())
		unit->setUseTarget(false);
	updateItem(itemID_);
}

static Value whyNotOn(const BattleChar &unit, int itemID)
{
	Value effect = effectOf(itemID), type = effect["effects"].at(1)["type"];
	std::string side = unit.getBattleSide();
	if (side == BattleSide::DEFENDER && effect["target"]["side"] == "enemy" &&
		unit.battleView->casting->checkIsCharProtected(side, unit.uniqueID))
		return 991108;
	if (!unit.isLogicDead && type == "HP_PER_CHANGE" && unit.getProperty("unCure") > 0)
		return "buff_festering_desc";
	if (!unit.isLogicDead && type == "DIRECT_MANA" && unit.getProperty("unMana") > 0)
		return "buff_drained_desc";
	return "item_useless_here";
}

void BattleItems::reqUse(ViewRef<BattleChar> unit)
{
	Slot *slot = slotOf(itemID_);
	if (!slot || slot->isOnItsWay) // by another finger
		return;
	auto units = canUse() ? targets(itemID_) : std::vector<ViewRef<BattleChar>>();
	if (unit && std::find(units.begin(), units.end(), unit) == units.end()) // or he fell while the player thought
		return ZadaDShowMsgTip(i18nt(whyNotOn(*unit, itemID_)));
	if (units.empty())
		return ZadaDShowMsgTip(i18nt(120027));
	if (!unit)
		unit = units[size_t(randomReal() * double(units.size()))];
	slot->isOnItsWay = true;
	int side = unit->getBattleSide() == BattleSide::ATTACKER ? int(HeroTargetType::ATTACKER) : int(HeroTargetType::DEFENDER);
	Value target =
		Value::table({{"uniqueID", unit->uniqueID}, {"targetType", int(BattleDef::TargetType::HERO)}, {"targetParam", side}});
	GameBattle::current()->sendOperation(BattleDef::OpType::USE_ITEM, Value::table({{"target", target}, {"itemID", itemID_}}));
}

} // namespace game
