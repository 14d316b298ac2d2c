#include "app/game/children/ChildBornView.h"

#include "app/common/helpers/videos.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/childRead.h"
#include "app/common/read/guardRead.h"
#include "app/common/read/shieldedWordsRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/entryAnimations.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/scrollColumn.h"
#include "app/constdef/GuardDef.h"
#include "app/constdef/JumpDef.h"
#include "app/game/children/ChildMainView.h"
#include "app/game/children/childLooks.h"
#include "app/game/commonView/items/itemRows.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/draw/Sprite.h"
#include "engine/files/TypedText.h"
#include "engine/layout/Container.h"
#include "engine/node/Actions.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/ScrollView.h"
#include "server/PlayerEnum.h"

namespace game {

const Screen<ChildBornView> childBornViewScreen{"ChildBornView"};

namespace {

class Troop : public View {
public:
	using View::View;
	void init(const Value &row)
	{
		int camp = row["camp"].toInt();
		child<Sprite>("bgGuard")->setSpriteFrame(GuardDef::GuardHeadBgIcon[camp], false);
		child<Sprite>("frameGuard")->setSpriteFrame(GuardDef::GuardHeadFrameIcon[camp], false);
		child<Sprite>("imgGuard")->setSpriteFrame(row["troopIcon"].toText(), false);
	}
};

} // namespace

ChildBornView::ChildBornView(Node &layout) : touchPanel(layout)
{
	setHaveTextField(true);
	child("nodeFigure")->addChild(figure_->getNode());
	child<Button>("btnRandomName")->setClickCallback([this] {
		child<EditBox>("inputName")->setString(childRead::getRandomName(child_.sex));
	});
	child<Button>("btnGo")->setClickCallback([this] { btnGo_onClick(); });
}

void ChildBornView::onInit(const Args &args)
{
	child_ = args.child;
	child<EditBox>("inputName")->setString(child_.name);
	gameUnitViewsUtils::updateAvatarPalaceView(*figure_, childRead::getChildImage(child_.imageID, child_.phase)["image"].toInt());
	figure_->playAnimFullGrow();
	figure_->setExtraScale(0.38);
	setLocalString(child<Label>("labSex"), i18nt(child_.sex == SexEnum::MALE ? 381066 : 381067));
	children::showElement(*this, child_.faction);
	children::showStars(*this, child_.rarity);
	children::showTrait(*this, child_.character);
	child("labAdopted")->setVisible(ctrl<PlayerBaseCtr>().getSex() == child_.partnerSex);
	showTroops();
}

void ChildBornView::onShow(bool first)
{
	soundAux->playName("sound_quarters_baby");
	if (!first)
		return;
	ctrl<ChildCtrl>().setBirthSeen(child_.uniqueID);
	showVideo(*child("nodeLight"), "vfx_ui_child_childLight");
	Ref<Node> figure = child("nodeFigure");
	figure->setScale(0.84);
	figure->run(sequence({delay(0.2), scaleTo(0.21, 1.06), scaleTo(0.06, 1)}));
	UIUtil::fadeInShowNode(figure, {.fadeInTime = 0.21, .delayTime = 0.2});
	for (const char *part : {"rowTrait", "inputName", "btnGo"})
		UIUtil::fadeInShowNode(child(part), {.fadeInTime = 0.24, .delayTime = 0.24});
	Ref<Node> stars = child("nodeStar"); // they come once the child is there
	stars->setVisible(false);
	node.after(0.41, [stars] {
		stars->setVisible(true);
		constexpr double onPaper = 0.33; // light that is made for dark grounds would eat the words there
		UIUtil::showCommonStarsAni(stars, onPaper);
	});
}

void ChildBornView::onMessageListener()
{
	listen("MESSAGE_PRINCE_NAME_CHANGED", [this](const Value &message) {
		if (message["child"])
			goToNursery();
	});
}

void ChildBornView::showTroops()
{
	constexpr int usual = 1102;
	std::vector<Value> troops;
	bool isLow = child_.rarity <= childRead::getLowStar();
	if (isLow)
		troops.push_back(GuardRead::getGuardBaseCfg(child_.troopsID ? child_.troopsID : usual));
	else
		for (const Value &row : childRead::getCommandTroops(child_.rarity))
			troops.push_back(ChildCtrl::getTroopBase(child_, row["troopsType"].toInt()));
	setLocalString(child<Label>("labGuards"), i18nt(isLow ? 381076 : 381070));
	auto row = child<Container>("nodeRewards");
	showRows<Troop>(child("nodeGuardItem"), troops);
	UIUtil::fitRow(*child<ScrollView>("nodeScrollView"), *row);
}

void ChildBornView::btnGo_onClick()
{
	std::string name = engine::withoutBlanks(child<EditBox>("inputName")->getString());
	if (!children::isNameLongEnough(name))
		return;
	if (shieldedWordsRead::isNameShieldWord(name))
		ZadaDShowMsgTip(i18nt(190033));
	else if (shieldedWordsRead::hasShieldedWord(name))
		ZadaDShowMsgTip(i18nt(190034));
	else if (name != child_.name)
		ctrl<ChildCtrl>().reqNameChild(child_.uniqueID, name);
	else
		goToNursery();
}

void ChildBornView::goToNursery()
{
	ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::PRINCE, Value::table({{"child", toRecord(child_)}}));
	if (auto nursery = gUIMgr->get<ChildMainView>()) // it was open already
		nursery->select(child_.uniqueID);
	closePanel();
}

} // namespace game
