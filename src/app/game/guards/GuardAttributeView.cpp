/*
 * Shows a troop's level, experience, attributes and leader in a box; a second form of the box adds
 * two ways to a higher level. The base's onInit fills the layout and keeps the troop in troop_,
 * and the derived onInit calls it first, then changes what differs for the player's own troop. A
 * tap on one of the ways goes to raise, which checks for room, closes the box and sends the troop
 * on in a message.
 */
#include "app/game/guards/GuardAttributeView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/childRead.h"
#include "app/common/read/guardRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/GuardDef.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/guards/guardLooks.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<GuardAttributeDetail> detail{"GuardAttributeDetail"};
const Screen<GuardAttributeView> own{"GuardAttributeView"};

GuardAttributeDetail::GuardAttributeDetail(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
}

void GuardAttributeDetail::onInit(const Args &args)
{
	// Blur and bare background exclude each other: exactly one of them is on.
	setBlurBGEnable(!args.isBare);
	child("bgBare")->setVisible(args.isBare);
	// Has to be set before showCaptain, which takes no argument and reads the troop from here.
	troop_ = args.troop;
	Value row = GuardRead::getGuardBaseCfg(troop_.troopsID);
	setLocalString(child<Label>("txtTitle"), i18nt(row["troopName"]));
	guards::showTroop(*this, troop_.troopsID);
	guards::showLevel(*this, troop_.troopsID, troop_.level);
	guards::showExp(*this, troop_.troopsID, {troop_.level, troop_.levelExp});
	guards::showAttributes(*this, troop_.troopsID, troop_.level);
	UIUtil::createSpriteResourceTip(child("nodeStar"), {}, {.title = 790049, .desc = 790050});
	UIUtil::createSpriteResourceTip(child("expProgressBar"), {}, {.title = 790051, .desc = 790052});
	child("labSpecialDesc")->setVisible(row["attributeType"] == GuardDef::GuardAttributeType::Exp);
	showCaptain();
}

// A child leads the troop if it has a sirName and isn't a recruit; otherwise the mercenary's name
// and the head for the troop's camp are shown.
void GuardAttributeDetail::showCaptain()
{
	constexpr int grown = 4; // a child's last phase
	int camp = GuardRead::getGuardBaseCfg(troop_.troopsID)["camp"].toInt();
	bool isChild = !troop_.sirName.empty() && !troop_.isRecruit;
	child("labTitle")->setVisible(isChild);
	setLocalString(child<Label>("labChildName"), isChild ? Value(troop_.sirName) : i18nt(GuardRead::getMercenaryName()));
	Value look = isChild ? childRead::getChildImage(troop_.imageID, grown) : Value();
	// An empty look, be it for want of a child or of an image, falls back to the mercenary's head.
	child<Sprite>("imgChild")
		->setSpriteFrame(look ? resourceRead::getAvatarHeadL(look["image"].toInt()) : GuardRead::getMercenaryHeadIcon(camp),
						 false);
	child<Sprite>("spFactionBg")->setSpriteFrame(heroRead::getHeroFrameSColor(camp), false);
	child<Sprite>("spFactionFrame")->setSpriteFrame(heroRead::getHeroFrameS(camp), false);
}

GuardAttributeView::GuardAttributeView(Node &layout) : GuardAttributeDetail(layout)
{
	for (auto [name, tag] :
		 {std::pair("btnMerge", GuardDef::guardTagType::Annexation), {"btnResourceUpgrade", GuardDef::guardTagType::Train}}) {
		auto button = child<Button>(name);
		// raise plays the sound itself, as it depends on whether there is room; the button's own
		// would come on top of it.
		button->enableClickSound(false);
		button->setClickCallback([this, tag = int(tag)] { raise(tag); });
	}
}

void GuardAttributeView::onInit(const Args &args)
{
	GuardAttributeDetail::onInit(args);
	for (const char *way : {"btnMerge", "btnResourceUpgrade"})
		child(way)->setVisible(!args.isDetailView);
	// The mercenary's name that the base has set stays.
	if (args.troop.sirName.empty() || args.troop.isRecruit) // nobody's child leads it
		return;
	// One line with the name put into it replaces the title and bare name set by showCaptain.
	child("labTitle")->setVisible(false);
	setLocalString(child<Label>("labChildName"), i18nt(383000, {{"name", args.troop.sirName}}));
}

void GuardAttributeView::raise(int tag)
{
	// A troop without room for more keeps the box open; the player hears the error sound and gets
	// a message.
	if (!guards::roomFor(troop_.troopsID, {troop_.level, troop_.levelExp})) {
		soundAux->playClickError();
		ZadaDShowMsgTip(i18nt(383021));
		return;
	}
	soundAux->playClick();
	// Copied out before the box closes, so the message doesn't depend on the box's state
	// afterwards.
	Value content = toRecord(troop_);
	closePanel();
	send("MESSAGE_GUARD_OPEN_MERGE_VIEW", {{"initTag", tag}, {"content", content}});
}

} // namespace game
