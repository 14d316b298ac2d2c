/*
 * Opens a partner's page as a box, for one the player has as well as for one still to be met.
 * onInit keeps the arguments, and show draws the whole page from them, so a sync message can draw
 * it again after closeness or look has changed. The sex in the arguments picks the look for
 * figure, name and description. With hideFavor the page becomes a plain description without
 * closeness, story, family link or choice of sex.
 */
#include "app/common/button/HintButton.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/peopleRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/HintDef.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ProgressBar.h"

namespace game {

// A partner's page: the figure, the family, a few words, and unless hideFavor how close the player has come.
class PartnerHandbookDetail : public touchPanel {
public:
	struct Args {
		int64_t partnerID = 0;
		bool hideFavor = false;
		int sex = 0; // SexEnum; 0: as the player knows them
		static Args from(const Value &data)
		{
			// The id may come under either key: partnerID wins, and itemCfgID serves when it is
			// absent, as with a partner shown as an item.
			return {data["partnerID"].toWhole(data["itemCfgID"].toWhole()), data["hideFavor"].toBool(), data["sex"].toInt()};
		}
	};
	explicit PartnerHandbookDetail(Node &layout) : touchPanel(layout)
	{
		// Wired once, because the id is read from args_ at the tap.
		child<Button>("btnSex")->setClickCallback(
			[this] { gUIMgr->showBox("PlayerSexualChoose", Value::table({{"partnerID", args_.partnerID}})); });
	}
	void onInit(const Args &args)
	{
		// Kept before drawing, since the sync message and the sex button read args_ later.
		args_ = args;
		show(args);
	}

private:
	void onMessageListener() override
	{
		listen("MSSSAGE_SERVER_HAREM_SYNC", [this] { show(args_); });
	}
	void show(const Args &args)
	{
		auto &partners = ctrl<BeautyCtrl>();
		int64_t id = args.partnerID;
		int rarity = beautyRead::getBeautyRarity(id);
		Value clan = beautyRead::getClanCfg(beautyRead::getBeautyClan(id));
		child<Sprite>("colorBeauty")->setSpriteFrame(heroRead::getHeroFrameSColor(beautyRead::getBeautyFaction(id)), false);
		// show runs again on each sync; without clearing, a second figure would be laid over the
		// first.
		child("nodeFigure")->removeAllChildren();
		child("nodeFigure")
			->addChild(gameUnitViewsUtils::createAvatarPalaceView(partners.getBeautyAvatarCfg(id, args.sex)["avatarID"].toInt())
						   ->getNode());
		setLocalString(child<Label>("txtTitle"), i18nt(partners.getPartnerLookCfgData(id, "name", args.sex)));
		child("nodeStar")->as<heroQualityItem>()->init({.rarity = rarity, .forceDoLayout = true});
		child<Sprite>("iconClan")->setSpriteFrame(clan["icon"].toText(), false);
		setLocalString(child<Label>("labClan"), i18nt(clan["name"]));
		child("iconGoClan")->setVisible(!args.hideFavor); // who reads of a reward or an offer isn't led away from it
		child("btnClan")->setVisible(!args.hideFavor);
		// Set on each draw with the id captured by value; the family is looked up at the tap.
		child<Button>("btnClan")->setClickCallback(
			[id] { gUIMgr->show("HaremClanMainView", Value::table({{"clan", beautyRead::getBeautyClan(id)}})); });
		setLocalString(child<Label>("labDesc"), i18nt(partners.getPartnerLookCfgData(id, "introduce", args.sex)));
		// Null for a partner the player doesn't have. Then the bar and the story button are
		// hidden.
		auto own = partners.getBeautyInfoByID(id);
		child("nodeFavor")->setVisible(!args.hideFavor);
		child("barIntimate")->setVisible(bool(own));
		child("btnSex")->setVisible(!args.hideFavor); // else somebody is offered as he or she is
		child("btnStory")->setVisible(own && !args.hideFavor);
		child<Button>("btnStory")->setClickCallback([id] { gUIMgr->showBox("StoryListView", Value::table({{"roleID", id}})); });
		HintButton::extend(child<Button>("btnStory"), gHintType::HERO_STORY).setHintConditionParam(id);
		// Has to stand before the lines below, which read level and experience through own.
		if (!own)
			return setLocalString(child<Label>("labIntimate"), i18nt("partner_meets"));
		int64_t need = beautyRead::getInitialExpNeed(rarity, own->intimateLv);
		setLocalString(child<Label>("labIntimate"), i18nt("partner_intimate", {{"lv", own->intimateLv}}));
		// The bar shows the way through the current level: 30 of 120 gives 25 percent. A need of 0
		// gives a full bar and avoids dividing by zero.
		child<ProgressBar>("barIntimate")->setPercent(need ? 100.0 * double(own->intimateExp) / double(need) : 100);
	}

	Args args_;
};

const Screen<PartnerHandbookDetail> partnerHandbookDetailScreen{"PartnerHandbookDetail"};

} // namespace game
