#include "app/common/Cd/LiveText.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/skinRead.h"
#include "app/common/ui/UIUtil.h"
#include "app/constdef/SystemDef.h"
#include "app/game/TailorSkin/Look.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/SkinCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerDressCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/ResourceEnum.h"

#include <algorithm>

namespace game {

namespace {

// One that can be put on; ticked while it is worn.
class DressCell : public View {
public:
	using Record = int64_t;
	using View::View;
	void init(int64_t lookID, int)
	{
		auto item = child("CommonItemView")->as<CommonItemView>();
		item->init({{ResourceTypeEnum::SKIN, lookID, 1}});
		item->setHideReplaceRes(true);
		int64_t end = ctrl<SkinCtrl>().getSkinData(lookID)["timestamp"].toWhole(); // 0: his for good
		child("nodeItemLimit")->setVisible(end > 0);
		child<Label>("labItemLimit")->as<LiveText>()->show([end] {
			return Value(ZadaDGetRemainTimeString(std::max(0.0, double(end - ctrl<TimeCtrl>().getServerTime()))));
		});
		child("iconWorn")->setVisible(tailor::isWorn(lookID));
	}
};

} // namespace

// Where looks are put on and taken off: those that the player owns, and how the chosen one looks. Opened with {lookID}, or
// nothing.
class DressView : public topBarPanel, public JumpTarget {
public:
	using Args = Value;
	DressView(Node &layout, std::vector<int> kinds, const char *title) : topBarPanel(layout), kinds_(std::move(kinds))
	{
		setTopBarStyle(3, i18nt(title));
		setTopBarResType({ResourceIDEnum::GOLD, ResourceIDEnum::CRYSTAL});
		figure_ = gameUnitViewsUtils::createAvatarPalaceView();
		child("nodeFigure")->addChild(figure_->getNode());
		figure_->enabledClickAnim(true);
		constexpr double seen = 0.5; // it puts on and takes off: the second of two quick taps would undo the first
		child<Button>("btnWear")->setClickCallback([this] { ctrl<SkinCtrl>().reqWear(chosen_, !tailor::isWorn(chosen_)); }, seen);
		child<Button>("btnWay")->setClickCallback([] { ctrl<SystemJumpCtrl>().enterSystem(SystemDef::SystemID::TAILOR); });
	}
	void onInit(const Value &data) { tryOn(data["lookID"].toWhole()); }
	void onJump(const Value &data) override { tryOn(data["lookID"].toWhole()); }

private:
	void onMessageListener() override
	{
		for (const char *changed : {"MESSAGE_DRESS_INFO_SYNC", "MESSAGE_HERO_SKIN_CHANGE", "MSSSAGE_SERVER_HAREM_SYNC",
									"MESSAGE_SKIN_NEW", "MESSAGE_SKIN_DATA_SYNC"})
			listen(changed, [this] { choose(chosen_); });
	}
	void onRestore() override { choose(chosen_); }

	void tryOn(int64_t lookID)
	{
		isTakenOff_ = isWorn_ = false;
		choose(lookID);
	}

	void choose(int64_t lookID)
	{
		std::vector<int64_t> owned;
		for (int kind : kinds_)
			for (const Value &skin : ctrl<SkinCtrl>().getSkins(kind))
				owned.push_back(skin["lookID"].toWhole());
		auto worn = std::ranges::find_if(owned, tailor::isWorn);
		if (!std::ranges::count(owned, lookID)) // it has run out, or none was asked for
			lookID = worn != owned.end() ? *worn : owned.empty() ? 0 : owned.front();
		isTakenOff_ |= isWorn_ && !tailor::isWorn(lookID); // it is seen how it is without
		isWorn_ = tailor::isWorn(lookID);
		isTakenOff_ &= !isWorn_;
		chosen_ = lookID;
		int opens = ctrl<SystemUnlockCtrl>().getLevelToOpen(SystemDef::SystemID::TAILOR);
		setLocalString(child<Label>("labEmpty"), opens ? i18nt("dress_later", {{"lv", opens}}) : i18nt(143030));
		child("btnWay")->setVisible(!opens);
		child("labEmpty")->setVisible(owned.empty());
		child("nodeChosen")->setVisible(lookID);

		auto list = child<ScrollView>("scrollView");
		FillCell<DressCell> fill = [this, list](DressCell &cell, int64_t look, int) {
			auto item = cell.child("CommonItemView")->as<CommonItemView>();
			item->setScroll(list);
			item->setCustomTouchHandler([this, look](const ItemInfo &) { tryOn(look); });
			cell.child("frameSelect")->setVisible(look == chosen_);
		};
		list->as<commonAutoScrollList>()->updateScrollView(cellsOf<DressCell>(child("dressCell"), owned, fill),
														   {.columns = 5, .paddingTop = 6});
		if (lookID)
			return show(tailor::Look::of(lookID));
		child<Sprite>("imgScene")->setSpriteFrame(ctrl<PlayerDressCtr>().getBackgroundImage(), false);
		showFigure(ctrl<PlayerDressCtr>().getMyAvatarID());
	}

	void show(const tailor::Look &look)
	{
		auto &own = ctrl<PlayerDressCtr>();
		bool isScene = look.kind == SkinTypeEnum::KING_BACK_GROUND && !isTakenOff_;
		child<Sprite>("imgScene")
			->setSpriteFrame(isScene ? skinRead::getDecorate(look.lookID)["icon"].toText() : tailor::getSceneOf(look), false);
		int usual = look.kind == SkinTypeEnum::HERO_SKIN ? ctrl<heroCtrl>().getHeroAvatarID(int(look.ownerID))
					: look.kind == SkinTypeEnum::PARTER_SKIN
						? ctrl<BeautyCtrl>().getBeautyAvatarCfg(look.ownerID)["avatarID"].toInt()
						: own.getMyAvatarID();
		showFigure(look.avatarID && !isTakenOff_ ? look.avatarID : usual);
		setLocalString(child<Label>("labName"), look.name);
		setLocalString(child<Label>("labOwner"), look.ownerName);
		setLocalString(child<Label>("labBonus"), look.bonus ? look.bonus : Value(""));
		child<Button>("btnWear")->setTitleText(i18n(tailor::isWorn(look.lookID) ? "look_take_off" : "look_put_on"));
		showHead(look);
	}

	void showFigure(int avatarID)
	{
		if (avatarID != figure_->getAvatarID())
			gameUnitViewsUtils::updateAvatarPalaceView(*figure_, avatarID);
	}

	// How other lords would see the player with it.
	void showHead(const tailor::Look &look)
	{
		static constexpr std::pair<int, const char *> parts[] = {{SkinTypeEnum::KING_SUIT, "suitID"},
																 {SkinTypeEnum::KING_HEAD, "headID"},
																 {SkinTypeEnum::KING_HEAD_FRAME, "headFrameID"}};
		child("nodeHead")->setVisible(!look.ownerID);
		Value dress = ctrl<PlayerBaseCtr>().getDress().clone();
		for (auto [kind, part] : parts)
			if (kind == look.kind && !isTakenOff_)
				dress.set(part, look.lookID);
		UIUtil::updateHeadNode(*child("nodeHead"), dress);
	}

	std::vector<int> kinds_;
	ViewRef<gameUnitBaseView> figure_;
	int64_t chosen_ = 0;
	bool isWorn_ = false, isTakenOff_ = false; // the chosen one
};

struct PlayerDressView : DressView {
	explicit PlayerDressView(Node &layout)
		: DressView(
			  layout,
			  {SkinTypeEnum::KING_SUIT, SkinTypeEnum::KING_HEAD, SkinTypeEnum::KING_HEAD_FRAME, SkinTypeEnum::KING_BACK_GROUND},
			  "dress_own")
	{
	}
};
struct PartnerDressUpView : DressView {
	explicit PartnerDressUpView(Node &layout) : DressView(layout, {SkinTypeEnum::PARTER_SKIN}, "dress_partners") {}
};
struct HeroSkinShow : DressView {
	explicit HeroSkinShow(Node &layout) : DressView(layout, {SkinTypeEnum::HERO_SKIN}, "dress_heroes") {}
};

const Screen<PlayerDressView> own{"PlayerDressView", "DressView"};
const Screen<PartnerDressUpView> partners{"PartnerDressUpView", "DressView"};
const Screen<HeroSkinShow> heroes{"HeroSkinShow", "DressView"};

} // namespace game
