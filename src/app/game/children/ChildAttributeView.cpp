#include "app/game/children/ChildAttributeView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/peopleRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/children/childLooks.h"
#include "engine/draw/Sprite.h"
#include "engine/files/TypedText.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"
#include "server/PlayerEnum.h"

namespace game {

const Screen<ChildAttributeView> childAttributeViewScreen{"ChildAttributeView"};

ChildAttributeView::ChildAttributeView(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	setHaveTextField(true);
	child<Button>("btnReName")->setClickCallback([this] { btnReName_onClick(); });
	child<Button>("btnMotherTip")->setClickCallback([this] {
		gUIMgr->showBox("StoryListView", Value::table({{"roleID", child_.partnerID}}));
	});
	child<Button>("btnMotherTip")->setActionTarget(child("nodePartnerHead"));
}

void ChildAttributeView::onInit(const Args &args)
{
	child_ = args.child;
	children::showElement(*this, child_.faction);
	children::showStars(*this, child_.rarity);
	children::showTrait(*this, child_.character);
	setLocalString(child<Label>("labPartnerTitle"), i18nt(child_.partnerSex == SexEnum::MALE ? 843004 : 381038));
	setLocalString(child<Label>("labPartner"), i18nt(beautyRead::getBeautyName(child_.partnerID, child_.partnerSex)));
	child<Sprite>("spFactionBg")->setSpriteFrame(heroRead::getHeroFrameSColor(child_.faction), false);
	child<Sprite>("spFactionFrame")->setSpriteFrame(heroRead::getHeroFrameS(child_.faction), false);
	child<Sprite>("imgPartner")
		->setSpriteFrame(beautyRead::getBeautyAvatarCfg(child_.partnerID, child_.partnerSex)["headL"].toText(), false);
	showName(child_.name);
}

void ChildAttributeView::onMessageListener()
{
	listen("MESSAGE_PRINCE_NAME_CHANGED", [this](const Value &message) {
		if (!message["child"])
			return;
		showName(message["child"]["name"].toText());
		child<EditBox>("inputName")->setString(child_.name);
		ZadaDShowMsgTip(i18nt(381041));
	});
}

void ChildAttributeView::showName(const std::string &name)
{
	child_.name = name;
	setLocalString(child<Label>("labCurName"), i18nt(381055, {{"name", name}}));
}

void ChildAttributeView::btnReName_onClick()
{
	std::string name = engine::withoutBlanks(child<EditBox>("inputName")->getString());
	if (!children::isNameLongEnough(name))
		return;
	if (name == child_.name)
		ZadaDShowMsgTip(i18nt(381040));
	else
		ctrl<ChildCtrl>().reqNameChild(child_.uniqueID, name);
}

} // namespace game
