#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/guardRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/peopleRead.h"
#include "app/common/read/skinRead.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerDressCtr.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/text/Label.h"
#include "server/ResourceEnum.h"

namespace game {

namespace {

struct Looks {
	int rarity = 0, avatarID = 0; // a whole figure, else a picture
	bool isScene = false;         // a wide picture
	Value lasts = {};
};

Looks looksOf(const ItemInfo &thing)
{
	Value row;
	switch (thing.type) {
	case ResourceTypeEnum::HERO: row = heroRead::getTemplateCfg(int(thing.id)); break;
	case ResourceTypeEnum::PARTNER:
		return {.rarity = beautyRead::getBeautyRarity(thing.id),
				.avatarID = ctrl<BeautyCtrl>().getBeautyAvatarCfg(thing.id, thing.extra.toInt())["avatarID"].toInt()};
	case ResourceTypeEnum::ROYALGUARD: row = GuardRead::getGuardBaseCfg(thing.id); break;
	case ResourceTypeEnum::SKIN: {
		int type = skinRead::getSkinTypeForDecorateID(thing.id);
		bool isScene = type == SkinTypeEnum::KING_BACK_GROUND || type == SkinTypeEnum::PARTER_SCENCE;
		int64_t lookID = skinRead::getLookID(thing.id), partnerID = skinRead::getDecorate(thing.id)["partnerID"].toWhole();
		int own = ctrl<PlayerDressCtr>().getMyAvatarIn(lookID);
		return {.avatarID = own ? own : skinRead::getAvatar(lookID, ctrl<BeautyCtrl>().getPartnerSex(partnerID)), // who wears it
				.isScene = isScene,
				.lasts = skinRead::getItemShowTimeDesc(thing.id)};
	}
	default: return {};
	}
	return {.rarity = row["rarity"].toInt(), .avatarID = row["avatar"].toInt()};
}

} // namespace

// Who or what somebody or something is, large: a hero, a partner, a troop, a skin. Their features may have screens that
// tell more; resourceMsgUtil::showResTabView() knows.
class ThingDetailView : public touchPanel {
public:
	struct Args {
		ItemInfo thing;
		static Args from(const Value &entry) { return {ItemInfo::from(entry)}; }
	};
	explicit ThingDetailView(Node &layout) : touchPanel(layout)
	{
		setIsHidePrePanel(false);
		figure_ = gameUnitViewsUtils::createAvatarPalaceView();
		child("nodeFigure")->addChild(figure_->getNode());
		figure_->enabledClickAnim(true);
	}

	void onInit(const Args &args)
	{
		const ItemInfo &thing = args.thing;
		Looks looks = looksOf(thing);
		setLocalString(child<Label>("txtTitle"), i18nt(ResourceHelper::getName(thing)));
		setLocalString(child<Label>("txtDescribe"), i18nt(ResourceHelper::getDesc(thing)));
		child("nodeStar")->setVisible(looks.rarity > 0);
		child("nodeStar")->as<heroQualityItem>()->init({.rarity = looks.rarity, .forceDoLayout = true});
		setLocalString(child<Label>("labOwned"),
					   i18nt(ResourceHelper::haveResource(thing.type, thing.id) ? "thing_owned" : "thing_not_owned"));
		child("labLimit")->setVisible(bool(looks.lasts));
		if (looks.lasts)
			setLocalString(child<Label>("labLimit"), i18nt("thing_lasts", {{"time", looks.lasts}}));

		child("nodeFigure")->setVisible(looks.avatarID > 0);
		if (looks.avatarID)
			showFigure(looks.avatarID);
		auto picture = child<Sprite>("iconThing");
		picture->setVisible(!looks.avatarID);
		picture->setContentSize(looks.isScene ? Size{500, 290} : Size{250, 250});
		if (!looks.avatarID)
			picture->setSpriteFrame(ResourceHelper::GetResourceImg(thing), false);
		forceDoLayout(*child("nodeMain"));
	}

private:
	void showFigure(int avatarID) // from head to foot
	{
		constexpr double height = 286;
		figure_->setExtraScale(1);
		gameUnitViewsUtils::updateAvatarPalaceView(*figure_, avatarID);
		figure_->setExtraScale(height / std::max(1.0, figure_->getViewBoundingBox().height));
	}

	ViewRef<gameUnitBaseView> figure_;
};

const Screen<ThingDetailView> thingDetailViewScreen{"ThingDetailView"};

} // namespace game
