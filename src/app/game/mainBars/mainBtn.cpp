#include "app/game/mainBars/mainBtn.h"

#include "app/common/Cd/TimeText.h"
#include "app/common/button/HintButton.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainUIRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/text/Label.h"

namespace game {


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
	setLocalString(child<Label>("txtName"), mainUIRead::getBtnName(row["systemID"].toInt()));
	fitPlate();
	HintButton::extend(child<Button>("btn"), row["hint"].toInt());
	update();
}

void mainBtn::initActivity(const Value &activity)
{
	activity_ = activity;
	auto txtTime = child<Label>("txtTime");
	double end = activity["time"].toReal();
	child("nodeTime")->setVisible(end > 0);
	if (end > 0)
		txtTime->as<TimeText>()->startTimestamp(end);
	fitPlate();
}

// A long name has two lines; beside a time there is room for one.
void mainBtn::fitPlate()
{
	constexpr double line = 22;
	auto txtName = child<Label>("txtName");
	TextDefinition free = txtName->getDefinition();
	free.dimensions = {};
	free.overflow = Overflow::none;
	double width = txtName->getDimensions().width;
	bool isLong = measure(txtName->getString(), free).width > width && !child("nodeTime")->isVisible();
	txtName->setDimensions(width, isLong ? 2 * line - 4 : line);
	forceDoLayout(*child("plate"));
}

void mainBtn::setIsLock(bool locked)
{
	child("iconLock")->setVisible(locked);
	child("icon")->setOpacity(locked ? 150 : 255);
}

void mainBtn::onMessageListener()
{
	for (const char *changed : {"MESSAGE_SYSTEM_UNLOCK_SYNC", "MESSAGE_SYSTEM_UNLOCK", "MESSAGE_LEVEL_EXP_UPDATE"})
		listen(changed, [this] { update(); });
	update();
}

void mainBtn::update()
{
	int systemID = row_["systemID"].toInt(), level = ctrl<SystemUnlockCtrl>().getLevelToOpen(systemID);
	setIsLock(!ctrl<SystemUnlockCtrl>().isUnlock(systemID));
	child("txtOpens")->setVisible(level > 0);
	setLocalString(child<Label>("txtOpens"), i18nt(332003, {{"lv", level}}));
}

void mainBtn::enter()
{
	if (activity_["clickHandler"].isFunction())
		activity_["clickHandler"].call();
	else
		ctrl<SystemJumpCtrl>().enterSystem(row_["systemID"].toInt());
}

} // namespace game
