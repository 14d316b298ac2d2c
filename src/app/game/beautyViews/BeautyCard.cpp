/*
 * Fills one partner's card from the static tables and from what the player has with that partner.
 * The constructor wires the tap once, and init may run again for another partner, since it sets
 * each part anew. Whether BeautyCtrl knows the partner decides between the closeness text with
 * full colour and the away text with a dark bust.
 */
#include "app/game/beautyViews/BeautyCard.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/peopleRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/HintDef.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

BeautyCard::BeautyCard(Node &row) : View(row)
{
	auto button = child<Button>("btnBeauty");
	button->passDrags();
	// The id is read at the tap, not at the wiring, so the page that opens fits the partner of the
	// last init.
	button->setClickCallback([this] { gUIMgr->showBox("PartnerHandbookDetail", Value::table({{"partnerID", partnerID_}})); });
}

void BeautyCard::init(const int64_t &partnerID, int)
{
	partnerID_ = partnerID;
	auto &partners = ctrl<BeautyCtrl>();
	// Null when the partner isn't among the player's own; own is tested before each use below.
	auto own = partners.getBeautyInfoByID(partnerID);
	int faction = beautyRead::getBeautyFaction(partnerID);
	child<Sprite>("colorBeauty")->setSpriteFrame(heroRead::getHeroFrameSColor(faction), false);
	child<Sprite>("frameBeauty")->setSpriteFrame(heroRead::getHeroFrameS(faction), false);
	child<Sprite>("imgBeauty")->setSpriteFrame(partners.getBeautyAvatarCfg(partnerID)["halfBody"].toText(), false);
	setLocalString(child<Label>("labName"), i18nt(partners.getPartnerLookCfgData(partnerID, "name")));
	child("nodeStar")->as<heroQualityItem>()->init({.rarity = beautyRead::getBeautyRarity(partnerID), .forceDoLayout = true});
	setLocalString(child<Label>("labIntimate"),
				   own ? i18nt("partner_intimate", {{"lv", own->intimateLv}}) : i18nt("partner_away"));
	child("nodeHint")->setVisible(ctrl<HintCtrl>().hasHint(gHintType::HERO_STORY, partnerID));
	// White leaves the picture's colours as they are, while the dark tint turns it into
	// near-silhouette. The cascade carries the tint to the nodes below the bust.
	child("nodeBust")->setColor(own ? Color{255, 255, 255} : Color{26, 24, 44});
	child("nodeBust")->setCascadeColorEnabledEx(true);
}

} // namespace game
