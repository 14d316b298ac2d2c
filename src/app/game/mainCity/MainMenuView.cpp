#include "app/game/mainCity/MainMenuView.h"

#include "app/common/button/HintButton.h"
#include "app/common/developer.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainUIRead.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/constdef/FunctionDef.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/controls/commonScore.h"
#include "app/game/commonView/effects/lordEffects.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityCenterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/KingdomPowerCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/FunctionUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/sdk/store.h"
#include "app/game/mainBars/mainBtn.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ProgressBar.h"

#include <algorithm>
#include <set>

namespace game {

using SystemDef::SystemID;

const Screen<MainMenuView> mainMenuViewScreen{"MainMenuView"};

constexpr int activityGroup = 3;  // rows that show only while an activity asks for them; they stand in the right column
constexpr size_t alwaysShown = 5; // of a side; the others when it is unfolded
constexpr double cellWidth = 98, cellGap = 7, slideSeconds = 0.25, slideWay = 300;

static bool isOver(int systemID)
{
	auto &rule = MainBtnWay::of(systemID).isOver;
	return lacksStore(systemID) || (rule && rule());
}

MainMenuView::MainMenuView(Node &layout) : basePanel(layout)
{
	setIsHidePrePanel(false);
	setSwallowTouches(false);
	child<Button>("btnHead")->setClickCallback([] { ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::ROLE); });
	child<Button>("btnVip")->setClickCallback([] { ctrl<SystemJumpCtrl>().enterSystem(SystemID::VIP); });
	HintButton::extend(child<Button>("btnVip"), gHintType::VIP_REWARD);
	child<Button>("btnPower")->setClickCallback([] { ctrl<SystemJumpCtrl>().enterSystem(SystemID::KINGDOM_POWER); });
	for (Side *side : {&left_, &right_})
		side->column->find<Button>("btnFold")->setClickCallback([this, side] {
			using FunctionDef::FunctionID;
			int function = side == &left_ ? FunctionID::MainFoldLeft : FunctionID::MainFoldRight;
			if (!ctrl<FunctionUnlockCtrl>().isUnlockFunctionAndShowTip(function))
				return;
			Side &other = side == &left_ ? right_ : left_;
			side->isUnfolded = !side->isUnfolded;
			if (side->isUnfolded && std::exchange(other.isUnfolded, false)) // both would meet in the middle
				fill(other);
			fill(*side);
			TapGuard::screenHasChanged();
		});
}

void MainMenuView::onMessageListener()
{
	std::map<std::string, std::vector<void (MainMenuView::*)()>> news; // one message may change several things
	for (const char *message :
		 {"MESSAGE_PLAYER_INFO_SYNC", "MESSAGE_LEVEL_EXP_UPDATE", "MESSAGE_KINGDOM_POWER_CHANGE", "MESSAGE_RESOURCE_CHANGE_SYNC"})
		news[message].push_back(&MainMenuView::updatePlayer);
	for (const char *message :
		 {"MESSAGE_SYSTEM_UNLOCK_SYNC", "MESSAGE_SYSTEM_UNLOCK", "MESSAGE_LEVEL_EXP_UPDATE", "MESSAGE_MAIN_BTN_LIMIT_SHOW_HIDE",
		  "MESSAGE_ADVERTISEMENT_UPDATE"}) // a button that begins to count is higher
		news[message].push_back(&MainMenuView::fillSides);
	for (const char *message : {"MESSAGE_ACTIVITY_CENTER_INIT_SYNC", "MESSAGE_ACTIVITY_CENTER_SYNC"})
		news[message].push_back(&MainMenuView::updateActivities);
	std::set<std::string> dots;
	for (int group : {left_.group, right_.group, activityGroup})
		for (const Value &row : mainUIRead::getGroup(group))
			for (const char *message : ctrl<HintCtrl>().getMessages(row["hint"].toInt()))
				dots.insert(message);
	for (const std::string &message : dots)
		news[message].push_back(&MainMenuView::updateFoldDots);
	for (auto &[message, changes] : news)
		listen(message, [this, changes = changes] {
			for (auto change : changes)
				(this->*change)();
		});
	listen("MESSAGE_LOCALIZATION_CHANGED", [this] { // another one has other marks in numbers
		showPower();
		updatePlayer();
	});
	listen("MESSAGE_MAIN_BTN_SHOW_HIDE", [this](const Value &message) { onActivityButton(message); });
	showPower();
	updatePlayer();
	fill(left_);
	updateActivities();
}

void MainMenuView::updatePlayer()
{
	auto &player = ctrl<PlayerBaseCtr>();
	child<Label>("txtPlayerName")->setString(player.getPlayerName());
	child<Label>("txtLevel")->setString(std::to_string(player.getLevel()));
	child<ProgressBar>("barExp")->setPercent(player.getExpPercent());
	child("btnPower")->setVisible(ctrl<SystemUnlockCtrl>().isUnlock(SystemID::KINGDOM_POWER));
	child("btnVip")->setVisible(player.getVIPLevel() > 0 || SystemUnlockCtrl::isBuilt(SystemID::VIP)); // else it leads nowhere
	setLocalString(child<Label>("txtVip"), i18nt(100694, {{"vip", player.getVIPLevel()}}));
	UIUtil::updateMyHeadNode(*child("nodeFace"));
	tellChangesSoon();
}

static double toldPower()
{
	auto &data = ctrl<KingdomPowerCtrl>();
	return double(data.shownLord ? data.shownLord->power : data.getTotalPower());
}

// As the player knows it: it rolls to what it is now.
void MainMenuView::showPower()
{
	double power = toldPower();
	ZadaDCreateScoreLabel(child<Label>("txtPower"), true)->runScoreAnimation(power, power, 0);
}

static KingdomPowerCtrl::Lord lordNow()
{
	auto &player = ctrl<PlayerBaseCtr>();
	int64_t exp = player.getExp();
	for (int level = 1; level < player.getLevel(); level++)
		exp += PlayerBaseCtr::getPlayerLevelCfg(level)["levelUpExp"].toWhole();
	return {ctrl<KingdomPowerCtrl>().getTotalPower(), exp, ctrl<PlayerResourceCtr>().getPVENum()};
}

static bool isMainScreenSeen() // without anything over it
{
	return gUIMgr->getStackTop() == gUIMgr->getSceneView();
}

void MainMenuView::tellChangesSoon()
{
	constexpr double settles = 0.4; // the screen, and what comes in several messages
	node.unschedule(changes_);
	changes_ = node.after(settles, [this] {
		if (isMainScreenSeen() && !gIsReconnecting) // else half of it may be missing
			tellChanges();
		else
			tellChangesSoon();
	});
}

// Stamina, power and experience that have come or gone since the player was here.
void MainMenuView::tellChanges()
{
	auto &shown = ctrl<KingdomPowerCtrl>().shownLord;
	if (!shown) // since a login
		showPower();
	const KingdomPowerCtrl::Lord now = lordNow(), before = std::exchange(shown, now).value_or(now);
	lordEffects::PowerPlace power{child("iconPower"), child("txtPower"), double(before.power), double(now.power), toldPower};
	if (gGameGuide->hasGuide()) { // whoever is led has enough to look at
		if (now.power != before.power)
			lordEffects::pulsePower(power, 0.3);
		return;
	}
	if (now.stamina < before.stamina)
		lordEffects::showStaminaSpent(before.stamina - now.stamina);
	else if (now.stamina > before.stamina + 1) // one comes back by itself every few minutes
		lordEffects::showStaminaFilled();
	constexpr double untilSpent = 1.4;
	node.after(now.stamina < before.stamina ? untilSpent : 0, [power, exp = now.exp - before.exp] {
		auto gain = int64_t(power.now - power.before);
		if (!isMainScreenSeen())
			lordEffects::pulsePower(power);
		else if (gain > 0 && exp > 0)
			lordEffects::showPowerAndExp(gain, exp, power);
		else if (gain)
			lordEffects::showPower(power);
		else if (exp > 0)
			lordEffects::showExp(exp);
	});
}

void MainMenuView::fill(Side &side)
{
	Ref<Node> buttons = side.column->find("buttons");
	node.unschedule(side.later);
	if (std::ranges::any_of(buttons->getChildren(),
							[](const Ref<Node> &made) { return made->find<Button>("btn")->isPressed(); })) {
		side.later = node.after(0, [this, &side] { fill(side); }); // else his tap would be lost with the button
		return;
	}
	std::vector<Value> rows;
	for (const Value &row : mainUIRead::getGroup(side.group))
		if (int id = row["systemID"].toInt(); SystemUnlockCtrl::isBuilt(id) && ctrl<SystemUnlockCtrl>().isShow(id) && !isOver(id))
			rows.push_back(row);
	if (&side == &right_) {
		std::vector<Value> events = mainUIRead::getGroup(activityGroup);
		std::erase_if(events, [this](const Value &row) { return !activities_.contains(row["systemID"].toInt()); });
		std::stable_partition(events.begin(), events.end(),
							  [this](const Value &row) { return !activities_[row["systemID"].toInt()]["isShow"]; });
		for (const Value &row : events) // those that have asked for it come last here and so stand first
			if (int id = row["systemID"].toInt(); ctrl<SystemUnlockCtrl>().isShow(id) && !isOver(id))
				rows.insert(rows.begin() + (rows.empty() ? 0 : 1), row); // the first button leads to all of them
	}

	std::stable_partition( // the first places are for doors that are open
		rows.begin(), rows.end(), [](const Value &row) { return ctrl<SystemUnlockCtrl>().isUnlock(row["systemID"].toInt()); });

	buttons->removeAllChildren();
	size_t folded = developer::isOn("isTestFold") ? 1 : alwaysShown,
		   count = side.isUnfolded ? rows.size() : std::min(rows.size(), folded);
	double upper = 0, lowest = 0; // edges of the cells, which are as high as their names and times need
	for (size_t i = 0; i < count; i++) {
		int id = rows[i]["systemID"].toInt();
		Ref<Node> made = loadLayout("mainBtn");
		made->setAnchorPoint({0.5, 0.5});
		buttons->addChild(made, 0, "btnSystem" + std::to_string(id));
		auto button = made->as<mainBtn>();
		button->initData(rows[i]);
		if (auto activity = activities_.find(id); activity != activities_.end())
			button->initActivity(activity->second);
		if (i % alwaysShown == 0)
			upper = made->getContentSize().height / 2;
		made->setPosition(side.direction * double(i / alwaysShown) * cellWidth, upper - made->getContentSize().height / 2);
		upper -= button->getHeight() + cellGap;
		lowest = std::min(lowest, upper);
	}
	auto btnFold = side.column->find<Button>("btnFold");
	btnFold->setVisible(rows.size() > folded);
	side.folded.clear(); // something waits behind it
	for (size_t i = count; i < rows.size(); i++)
		if (ctrl<SystemUnlockCtrl>().isUnlock(rows[i]["systemID"].toInt()))
			side.folded.push_back(rows[i]);
	updateFoldDot(side);
	btnFold->setPositionY(lowest - btnFold->getContentSize().height / 2);
	btnFold->setLocalTitleText(i18nt(side.isUnfolded ? 100692 : 100691));
}

Ref<Node> MainMenuView::gameGuide_getTarget(const std::string &item)
{
	for (const Side *side : {&left_, &right_})
		for (const Value &row : side->folded)
			if (item == "btnSystem" + row["systemID"].toText())
				return side->column->find("btnFold");
	return basePanel::gameGuide_getTarget(item);
}

void MainMenuView::fillSides()
{
	fill(left_);
	fill(right_);
}

void MainMenuView::updateFoldDots()
{
	updateFoldDot(left_);
	updateFoldDot(right_);
}

void MainMenuView::updateFoldDot(Side &side)
{
	auto btnFold = side.column->find<Button>("btnFold");
	btnFold->find("nodeHint")->setVisible(std::any_of(side.folded.begin(), side.folded.end(), [](const Value &row) {
		return ctrl<HintCtrl>().hasHint(row["hint"].toInt(), row["hintParam"]);
	}));
}

// An event has its button as long as it is on.
void MainMenuView::updateActivities()
{
	for (const Value &row : mainUIRead::getGroup(activityGroup)) {
		int id = row["systemID"].toInt();
		Activity activity;
		for (int event : mainUIRead::getActivities(row))
			if (activity.isEnd())
				activity = ctrl<ActivityCenterCtrl>().getTimed(event);
		if (!row["activityID"] || !ctrl<SystemJumpCtrl>().hasScreen(id))
			continue;
		if (activity.isEnd()) {
			activities_.erase(id);
			continue;
		}
		Value &shown = activities_[id]; // who has asked for the button keeps his own way in
		shown.set("time", isFoughtOut(activity) ? 0 : activity.getNextTimestamp());
		shown.set("isAnnounced", getBeginOfAnnounced(activity).has_value());
	}
	fill(right_);
}

void MainMenuView::onActivityButton(const Value &message)
{
	int id = mainUIRead::getCfg(message["activityID"].toInt())["systemID"].toInt();
	if (message["isShow"].toBool())
		activities_[id] = message;
	else
		activities_.erase(id);
	fill(right_);
}

void MainMenuView::playSideAction(bool in)
{
	for (Side *side : {&left_, &right_}) {
		Ref<Node> slide = side->column->find("nodeSlide"); // the column itself stays at the window's edge
		double away = -side->direction * slideWay;
		slide->stopAllActions();
		slide->setPositionX(in ? away : 0);
		slide->run(eased(moveTo(slideSeconds, {in ? 0 : away, slide->getPositionY()}), in ? "EaseSineOut" : "EaseSineIn"));
	}
	if (!in)
		node.run(sequence({delay(slideSeconds), call([this] { closePanel(); })}));
}

} // namespace game
