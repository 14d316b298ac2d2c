#include "app/game/beautyViews/BeautyListView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/peopleRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<BeautyListView> beautyListViewScreen{"BeautyListView"};

// A partner as a card: bust, name, stars, and how close they are.
class BeautyCard : public View {
public:
	using Record = int64_t; // the partner's id
	explicit BeautyCard(Node &row) : View(row)
	{
		auto button = child<Button>("btnBeauty");
		button->passDrags();
		button->setClickCallback([this] { gUIMgr->showBox("PartnerHandbookDetail", Value::table({{"partnerID", partnerID_}})); });
	}
	void init(const int64_t &partnerID, int)
	{
		partnerID_ = partnerID;
		auto &partners = ctrl<BeautyCtrl>();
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
		child("nodeBust")->setColor(own ? Color{255, 255, 255} : Color{26, 24, 44});
		child("nodeBust")->setCascadeColorEnabledEx(true);
	}

private:
	int64_t partnerID_ = 0;
};

BeautyListView::BeautyListView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(3, i18nt("partner_title"));
	child<Button>("btnVisit")->setClickCallback([] { ctrl<SystemJumpCtrl>().enterSystem(SystemDef::SystemID::VISIT_NEW); });
}

void BeautyListView::onMessageListener()
{
	for (const char *changed : {"MSSSAGE_SERVER_HAREM_SYNC", "MESSAGE_STORY_GETREWARD"})
		listen(changed, [this] { showList(); });
}

void BeautyListView::showList()
{
	std::vector<int64_t> partners;
	for (const Beauty &own : ctrl<BeautyCtrl>().getBeautyList())
		partners.push_back(own.partnerID);
	child("txtNone")->setVisible(partners.empty());
	for (const Value &row : beautyRead::getBeautys())
		if (int64_t id = row["partnerID"].toWhole(); !ctrl<BeautyCtrl>().getBeautyInfoByID(id))
			partners.push_back(id);
	child<ScrollView>("scrollViewBeauty")
		->as<commonAutoScrollList>()
		->updateScrollView(cellsOf<BeautyCard>(child("_nodeBeauty"), partners),
						   {.columns = 2, .paddingTop = child("txtNone")->isVisible() ? 132.0 : 6, .paddingBottom = 12});
}

} // namespace game
