#include "app/game/mainBars/mainBtn.h"

#include "app/common/Cd/TimeText.h"
#include "app/common/button/HintButton.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainUIRead.h"
#include "app/game/commonView/effects/EntryEffect.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/SourceMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/text/Label.h"

#include <map>

namespace game {

static std::map<int, MainBtnWay::Rule> &rules()
{
	static std::map<int, MainBtnWay::Rule> all;
	return all;
}
MainBtnWay::MainBtnWay(int systemID, Rule rule)
{
	rules()[systemID] = std::move(rule);
}
const MainBtnWay::Rule &MainBtnWay::of(int systemID)
{
	static const Rule none;
	auto found = rules().find(systemID);
	return found == rules().end() ? none : found->second;
}

mainBtn::mainBtn(Node &layout) : baseView(layout)
{
	auto btn = child<Button>("btn");
	btn->setActionTarget(Ref<Node>(&node));
	btn->setClickCallback([this] { enter(); });
}

void mainBtn::initData(const Value &row)
{
	row_ = row;
	child<Sprite>("icon")->setSpriteFrame(row["icon"].toText(), false);
	if (!skin().empty())
		EntryEffect::dress(child(EntryEffect::isAround(skin()) ? "nodeAround" : "nodeSkin"), skin());
	setLocalString(child<Label>("txtName"), mainUIRead::getBtnName(row["systemID"].toInt()));
	fitPlate();
	HintButton::extend(child<Button>("btn"), 0).setHintConditionParam(row["hintParam"]);
	if (node.isRunning()) // it has entered the scene before it knew its row
		listenToWay();
	update();
}

std::string mainBtn::skin() const
{
	auto &own = MainBtnWay::of(row_["systemID"].toInt()).skin;
	std::string name = own ? own() : "";
	return name.empty() ? row_["skin"].toText() : name;
}

void mainBtn::initActivity(const Value &activity)
{
	activity_ = activity;
	showTime(activity["time"].toReal());
}

void mainBtn::showTime(double end)
{
	auto nodeTime = child("nodeTime");
	auto count = child<Label>("txtTime")->as<TimeText>();
	nodeTime->setVisible(end > 0 && !child("nodeOpens")->isVisible()); // first one has to get there
	fitPlate();
	if (end <= 0)
		return count->stop();
	count->setInfo([label = child<Label>("txtTime"), isAnnounced = activity_["isAnnounced"].toBool()](double seconds) {
		constexpr double hour = 3600, day = 24 * hour;
		bool isHours = isAnnounced && seconds > hour && seconds < day; // the words around them leave no room for minutes
		double roundedUp = seconds + hour - 1;                         // who comes back then finds it open
		std::string left = seconds <= 0 ? "" : isHours ? GetTimeText(roundedUp) : ZadaDGetRemainTimeString(seconds);
		setLocalString(label, isAnnounced && seconds > 0 ? i18nt("button_begins_in", {{"time", left}}) : Value(left));
	});
	count->setTimeEndCallback([this, nodeTime] {
		nodeTime->setVisible(false);
		fitPlate();
	});
	count->startTimestamp(end);
}

// A long name has two lines; beside a time there is room for one.
void mainBtn::fitPlate()
{
	constexpr double line = 22;
	auto txtName = child<Label>("txtName");
	double width = txtName->getDimensions().width;
	bool hasRoom = !child("nodeTime")->isVisible() && !child("nodeOpens")->isVisible();
	txtName->setDimensions(width, hasRoom ? 2 * line - 4 : line);
	if (hasRoom && txtName->getLineCount() < 2) // one long word gets smaller instead
		txtName->setDimensions(width, line);
	forceDoLayout(*child("plate"));
}

double mainBtn::getHeight() const
{
	return node.getContentSize().height - child("plate")->box().y;
}

void mainBtn::setIsLock(bool locked)
{
	child("iconLock")->setVisible(locked);
	for (const char *dressing : {"nodeSkin", "nodeAround"})
		child(dressing)->setVisible(!locked);
	child("icon")->setVisible(locked || skin().empty() || EntryEffect::isAround(skin()));
	child("icon")->setOpacity(locked ? 150 : 255);
}

void mainBtn::onMessageListener()
{
	for (const char *changed : {"MESSAGE_SYSTEM_UNLOCK_SYNC", "MESSAGE_SYSTEM_UNLOCK", "MESSAGE_LEVEL_EXP_UPDATE"})
		listen(changed, [this] { update(); });
	listenToWay();
	update();
}

void mainBtn::listenToWay()
{
	for (const char *changed : MainBtnWay::of(row_["systemID"].toInt()).changes)
		listen(changed, [this] { update(); });
}

void mainBtn::update()
{
	int systemID = row_["systemID"].toInt(), level = ctrl<SystemUnlockCtrl>().getLevelToOpen(systemID);
	bool isOpen = ctrl<SystemUnlockCtrl>().isUnlock(systemID);
	setIsLock(!isOpen);
	child("btn")->as<HintButton>()->setFunctionType(isOpen ? row_["hint"].toInt() : 0); // what waits behind a lock calls nobody
	child("nodeOpens")->setVisible(level > 0);
	setLocalString(child<Label>("txtOpens"), i18nt(332003, {{"lv", level}}));
	auto &until = MainBtnWay::of(systemID).until;
	showTime(until ? double(until()) : activity_["time"].toReal());
}

void mainBtn::enter()
{
	ctrl<SourceMgr>().setSource(SourceMgr::SourceType::MainSide);
	if (activity_["clickHandler"].isFunction())
		activity_["clickHandler"].call();
	else if (auto &enter = MainBtnWay::of(row_["systemID"].toInt()).enter)
		enter();
	else
		ctrl<SystemJumpCtrl>().enterSystem(row_["systemID"].toInt());
}

} // namespace game
