#include "app/game/mainCity/CityBuild.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainUIRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/SystemDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintDoor.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/sdk/store.h"
#include "app/game/mainCity/ActivityChapterCustomHint.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

#include <set>

namespace game {

// Something waits in one of the city's buildings.
const HintSum castle{gHintType::CASTLE, [] { return CityBuild::hintsIn("mainCity"); }};
const HintDoor houses{gHintType::CASTLE, [](int hint) { return CityBuild::isOpenFor("mainCity", hint); }};

std::vector<int> CityBuild::hintsIn(const char *city)
{
	std::vector<int> all;
	for (const Value &build : gConfig->getClientTable("city_build").items())
		if (build[city])
			for (const Value &hint : build["hints"].items())
				all.push_back(hint.toInt());
	return all;
}

bool CityBuild::isOpenFor(const char *city, int hint)
{
	for (const Value &build : gConfig->getClientTable("city_build").items())
		for (const Value &one : build["hints"].items())
			if (build[city] && one == hint && ctrl<SystemUnlockCtrl>().isUnlock(build["systemID"].toInt()))
				return true;
	return false;
}

CityBuild::CityBuild(Node &layout)
	: baseView(layout), row_(gConfig->getClientTable("city_build")[Value(layout.getName())]), systemID_(row_["systemID"].toInt())
{
	for (const char *part : {"btn", "btnName"}) {
		auto button = child<Button>(part);
		button->setActionTarget(Ref<Node>(&node));
		button->setClickCallback([this] { enter(); });
	}
	setLocalString(child<Label>("txtName"), row_["name"] ? i18nt(row_["name"]) : mainUIRead::getBtnName(systemID_));
}

// One behind which there is nothing for him is a house like others.
bool CityBuild::hasSign() const
{
	return !systemID_ || (SystemUnlockCtrl::isBuilt(systemID_) && !lacksStore(systemID_));
}

void CityBuild::enter()
{
	if (onEnterBuild)
		onEnterBuild(*this);
	if (!hasSign())
		return ZadaDShowMsgTip(i18nt("house_without_sign"));
	if (std::string view = row_["view"].toText(); !view.empty()) {
		if (!systemID_ || ctrl<SystemUnlockCtrl>().isUnlockAndShowTip(systemID_))
			gUIMgr->show(view);
	} else if (int jumpID = row_["jumpID"].toInt())
		ctrl<SystemJumpCtrl>().JumpTo(jumpID);
	else if (systemID_)
		ctrl<SystemJumpCtrl>().enterSystem(systemID_);
}

void CityBuild::onMessageListener()
{
	std::set<std::string> opens{"MESSAGE_SYSTEM_UNLOCK_SYNC", "MESSAGE_SYSTEM_UNLOCK", "MESSAGE_LEVEL_EXP_UPDATE"}, dots;
	for (const Value &hint : row_["hints"].items())
		for (const char *message : ctrl<HintCtrl>().getMessages(hint.toInt()))
			if (!opens.contains(message)) // those look at the dots as well
				dots.insert(message);
	for (const std::string &message : opens)
		listen(message, [this] { updateUnlock(); });
	for (const std::string &message : dots)
		listen(message, [this] { updateHint(); });
	updateUnlock();
}

void CityBuild::updateUnlock()
{
	auto &unlock = ctrl<SystemUnlockCtrl>();
	bool isOpen = !systemID_ || unlock.isUnlock(systemID_); // without a system it only stands there
	node.setVisible(!systemID_ || unlock.isShow(systemID_));
	if (smoke)
		smoke->setVisible(node.isVisible());
	frameBuildName->setVisible(hasSign());
	frameBuildName->find("iconLock")->setVisible(!isOpen);
	int level = isOpen || !hasSign() ? 0 : unlock.getLevelToOpen(systemID_);
	child("nodeOpens")->setVisible(level > 0);
	setLocalString(child<Label>("txtOpens"), i18nt(332003, {{"lv", level}}));
	child<Sprite>("bgName")->setSpriteFrame(isOpen ? "bg_cityname_01" : "bg_cityname_02", false);
	updateHint();
}

void CityBuild::updateHint()
{
	bool waits = systemID_ && ctrl<SystemUnlockCtrl>().isNewSystem(systemID_);
	for (const Value &hint : row_["hints"].items())
		waits |= ctrl<HintCtrl>().hasHint(hint.toInt());
	waits = waits && hasSign() && ctrl<SystemUnlockCtrl>().isUnlock(systemID_);
	child("nodeHint")->setVisible(waits);
	if (Ref<Node> latest = node.find("ActivityChapterCustomHint"))
		latest->as<ActivityChapterCustomHint>()->setItemVisible(waits);
}

} // namespace game
