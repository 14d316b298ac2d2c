/*
 * Puts a yes-or-no question about a hero or monster, with a hero's portrait where one can be had.
 * onInit keeps the arguments, and each button hands answer a pointer to the callback member that
 * it should run before the box closes.
 */
#include "app/game/guards/GuardChangeView.h"

#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/monsterStateRead.h"
#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/PlayerHeroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<GuardChangeView> guardChangeViewScreen{"GuardChangeView"};

using heroPartyDef::UnitCfgType, heroPartyDef::UnitInfoType;

GuardChangeView::GuardChangeView(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	ZadaDChangeTextToHtml(child<Label>("labDescribe"));
	child<Button>("btnDefine")->setClickCallback([this] { answer(&Args::callBack); });
	child<Button>("btnCancel")->setClickCallback([this] { answer(&Args::cancelHandler); });
}

void GuardChangeView::onInit(const Args &args)
{
	args_ = args;
	// Hidden first and shown again only once a hero is found; id 0 leaves it hidden and the text
	// untouched.
	child("nodeHero")->setVisible(false);
	if (!args.heroID)
		return;
	bool isOther = args.infoType == UnitInfoType::OtherPlayer;
	HeroPtr hero = isOther ? ctrl<PlayerHeroCtrl>().getHeroInfo(args.heroID) : ctrl<heroCtrl>().getHeroInfoByID(args.heroID);
	// A hero whom the player doesn't own is built from his id alone. Another player's hero that
	// isn't found, or a monster, goes without a portrait but still gets his name in the text.
	if (!hero && !isOther && args.cfgType != UnitCfgType::Monster)
		hero = std::make_shared<const Hero>(Hero::of(args.heroID)); // the stage lends him
	if (hero) {
		child("nodeHero")->setVisible(true);
		child("nodeHero")->as<heroAvatarItem>()->init(hero);
	}
	Value name =
		args.cfgType == UnitCfgType::Monster ? monsterStateRead::getName(args.heroID) : Value(heroRead::getHeroName(args.heroID));
	setLocalString(child<Label>("labDescribe"), i18nt_rich_html(140287, Value::table({{"name", i18n(name)}})));
}

void GuardChangeView::answer(OwnedCall<> Args::*callback)
{
	(args_.*callback)();
	closePanel();
}

} // namespace game
