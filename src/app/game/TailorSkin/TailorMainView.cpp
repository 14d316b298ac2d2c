#include "app/common/Cd/LiveText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/CommonDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/TailorSkin/TailorSkinHandbook.h"
#include "app/game/TailorSkin/wardrobe.h"
#include "app/game/commonView/controls/commonTableUI.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/commonView/lists/commonScrollView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/SkinCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/ResourceEnum.h"

namespace game {

using tailor::TailorRead;

namespace {

using CommonDef::AttributeType;

constexpr const char *heroGround = "frame_Tailor_hero_ice_01.png", *kingFrame = "frame_Tailor_king_02.png";
constexpr auto FactionBeautyBgIcons = lookup<int, const char *>({{AttributeType::FIRE, "frame__Harem_Illustrated_fire.png"},
																 {AttributeType::ICE, "frame__Harem_Illustrated_ice.png"},
																 {AttributeType::NATURE, "frame__Harem_Illustrated_nature.png"},
																 {AttributeType::DARK, "frame__Harem_Illustrated_dark.png"},
																 {AttributeType::HOLY, "frame__Harem_Illustrated_holy.png"}});
constexpr auto FactionIcons = lookup<int, const char *>({{AttributeType::FIRE, "frame_Tailor_hero_fire_02.png"},
														 {AttributeType::ICE, "frame_Tailor_hero_ice_02.png"},
														 {AttributeType::NATURE, "frame_Tailor_hero_nature_02.png"},
														 {AttributeType::DARK, "frame_Tailor_hero_dark_02.png"},
														 {AttributeType::HOLY, "frame_Tailor_hero_holy_02.png"}});

// A look in the wardrobe; a tap opens its page.
class avatarItem : public View {
public:
	explicit avatarItem(Node &cell) : View(cell)
	{
		auto button = child<Button>("btnTouch");
		button->passDrags();
		button->setClickCallback([this] { gUIMgr->showBox<TailorSkinHandbook>({kept_.shown(), kept_.look.lookID}); });
	}
	void setScroll(const Ref<ScrollView> &list) { child<Button>("btnTouch")->setCheckScroll(list); }
	void initData(const tailor::Kept &kept)
	{
		kept_ = kept;
		const tailor::Look &look = kept.look;
		bool isKing = !look.ownerID;
		child("bg_herocolor")->setVisible(!isKing);
		child("bgCommon")->setVisible(isKing);
		if (isKing)
			child<Sprite>("bgCommon")->setSpriteFrame(TailorRead::getWardrobeCfg(look.kind)["black"].toText(), false);
		else
			child<Sprite>("bg_herocolor")
				->setSpriteFrame(look.kind == SkinTypeEnum::HERO_SKIN ? heroGround : FactionBeautyBgIcons[look.element], false);
		child<Sprite>("bg_heroavator")->setSpriteFrame(resourceRead::getAvatarMinisterAvatar(look.avatarID), false);
		child<Sprite>("frame_heroavator")->setSpriteFrame(isKing ? kingFrame : FactionIcons[look.element], false);
		child("nodeStar")->setVisible(!isKing);
		if (!isKing)
			child("nodeStar")->as<heroQualityItem>()->init({.rarity = look.rarity, .forceDoLayout = true});
		setLocalString(child<Label>("labHeroName"), look.ownerName);
		setLocalString(child<Label>("labSkinName"), look.name);
		int64_t end = ctrl<SkinCtrl>().getSkinData(look.lookID)["timestamp"].toWhole(); // 0: he has it for good, or not at all
		child<Label>("labDesc")->as<LiveText>()->show([end, id = kept.shown()] {
			return end > 0 ? tailor::getExpiredDesc_skin(double(end - ctrl<TimeCtrl>().getServerTime()))
						   : tailor::getTimeDesc_id(id);
		});
		child("nodeLock")->setVisible(!kept.isOwned);
		child("nodeProduce")->setVisible(end > 0);
	}

private:
	tailor::Kept kept_;
};

// All looks of a kind under its title, three in a row.
class tailorMainListItem : public View {
public:
	using Record = tailor::Section;
	using View::View;

	static constexpr double itemW = 616, bgMinH = 380, itemMinH = 300, singleH = 300, spacingY = 12, title = 56;
	static double extra(const Record &section) { return std::max(0, section.rows() - 1) * (singleH + spacingY); }
	static Size measureSize(const Record &section) { return {itemW, bgMinH + extra(section)}; }

	void init(const Record &section, int)
	{
		Size size = measureSize(section);
		node.setContentSize(size);
		Ref<Node> grid = child("layoutItem");
		grid->setContentSize(grid->getContentSize().width, itemMinH + extra(section));
		child("nodeTitle")->setPosition(size.width / 2, size.height);
		grid->setPosition(size.width / 2, size.height - title);
		Value row = TailorRead::getWardrobeCfg(section.kind);
		child<Sprite>("icon_Tailor_03")->setSpriteFrame(row["titleImage"].toText(), false);
		setLocalString(child<Label>("labTitle"), i18nt(row["typeName"]));
		forceDoLayout(*child("layOutTitle"));

		Ref<Node> first = child("nodeItem");
		while (grid->getChildren().size() < section.looks.size())
			grid->addChild(first->clone());
		for (size_t i = 0; i < grid->getChildren().size(); i++) {
			Ref<Node> cell = grid->getChildren()[i];
			cell->setVisible(i < section.looks.size());
			if (i < section.looks.size())
				cell->as<avatarItem>()->initData(section.looks[i]);
		}
		forceDoLayout(*grid);
	}
	void setScroll(const Ref<ScrollView> &list)
	{
		for (auto &cell : child("layoutItem")->getChildren())
			cell->as<avatarItem>()->setScroll(list);
	}
};

} // namespace

// The tailor's wardrobe: every look there is, kind by kind, those that the player owns first.
class TailorMainView : public topBarPanel {
public:
	explicit TailorMainView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(3, i18nt(981055));
		setTopBarResType({ResourceIDEnum::GOLD, ResourceIDEnum::CRYSTAL});
		setTopBarDetail(introduceDef::SystemIntroduceType::TAILOR);
		list_->init({}, {.paddingTop = 10});
	}

	void onInit()
	{
		std::vector<std::string> icons{"word_all_01.png"};
		for (int kind : kinds)
			if (kind)
				icons.push_back(TailorRead::getWardrobeCfg(kind)["titleImage"].toText());
		tabs_.init({.parent = child("campTab"),
					.selectedIndex = 1,
					.tableChangleCallback =
						[this](int index, auto) {
							kind_ = kinds[index - 1];
							update();
							child<ScrollView>("scrollView")->jumpToTop();
						},
					.frameChooseItem = child("imgCampSelect"),
					.icons = icons,
					.iconTarget = "spriteType"});
	}

private:
	static constexpr int kinds[] = {0, SkinTypeEnum::KING_SUIT, SkinTypeEnum::PARTER_SKIN, SkinTypeEnum::HERO_SKIN}; // 0: all

	void onMessageListener() override
	{
		for (const char *changed : {"MESSAGE_SKIN_UNLOCK", "MESSAGE_SKIN_EXPIRED", "MESSAGE_SKIN_DATA_SYNC"})
			listen(changed, [this] { update(); });
	}
	void onRestore() override { update(); }

	void update()
	{
		auto scroll = child<ScrollView>("scrollView");
		FillCell<tailorMainListItem> fill = [scroll](tailorMainListItem &cell, auto &, int) { cell.setScroll(scroll); };
		list_->refreshList(cellsOf<tailorMainListItem>(child("nodeListItem"), tailor::getSections(kind_), fill));
	}

	ViewRef<commonScrollView> list_ = child("scrollView")->as<commonScrollView>();
	commonTableUI tabs_;
	int kind_ = 0;
};

const Screen<TailorMainView> tailorMainViewScreen{"TailorMainView"};

} // namespace game
