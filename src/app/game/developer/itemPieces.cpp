/*
 * One screen builds small views of items and heroes from fixed sample data, some in places that
 * the layout has ready, others created and added to it. Buttons then act on them: count_ drives
 * both rows of stars, and showList opens a list whose two handlers share one set of ticked ids.
 */
#include "app/game/commonView/items/itemPieces.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/items/CommonItemListView.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/ItemNewQuickLookTipView.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/developer/testPanel.h"
#include "engine/layout/Container.h"
#include "server/ResourceEnum.h"

// Small pieces about things and people: rows of stars, buttons, bubbles, tips. ./dev run --open testItemPieces
namespace game::developer {

class testItemPieces : public testPanel {
public:
	explicit testItemPieces(Node &layout) : testPanel(layout)
	{
		quality_->init({.startInfo = {.rarity = 4, .forceDoLayout = true},
						.interval = 2,
						.starWidth = 28,
						.starHeight = 26,
						.title = i18nt("introduce_academy"),
						.desc = i18nt("introduce_academy_1")});
		on("btnStars", [this] { quality_->delayShowStarAni(); });
		showStars();
		on("btnMore", [this] {
			// Goes 3, 4, 5, 6 and then 0, so the case without stars is seen too.
			count_ = count_ == 6 ? 0 : count_ + 1;
			showStars();
		});

		const ItemInfo things[] = {{{ResourceTypeEnum::GOLD, ResourceIDEnum::GOLD, 1200}},
								   {{ResourceTypeEnum::ITEM, 226080001, 3}}};
		for (const ItemInfo &thing : things) {
			auto piece = commonResourceItem::create();
			piece->init(thing);
			child("rowThings")->addChild(Ref<Node>(&piece->node));
		}
		resItemFactory::createItem(things[1], {.parent = child("rowThings")});
		// Comes after all three pieces are in the row, so that the layout reckons with each of
		// them.
		forceDoLayout(*child("rowThings"));

		auto bubble = nodeHeadTip::create();
		bubble->initData(heroRead::getHeroHeadL(200100001));
		child("nodeBubble")->addChild(Ref<Node>(&bubble->node));

		on("btnTip", [this] {
			if (auto tip = gUIMgr->showTip<ItemNewQuickLookTipView>({{{ResourceTypeEnum::ITEM, 226080001, 1}}}))
				tip->adjustTips(*child("btnTip"), {40, 0});
		});
		on("btnList", [this] { showList(); });
	}

private:
	void showStars()
	{
		child("rowStars")->as<heroStarItem>()->init({.starNum = count_, .forceDoLayout = true});
		child("ownStars")->as<commonHeroStar>()->initView({.starNum = count_});
	}
	// Each tap ticks a thing off.
	void showList()
	{
		// Shared by both handlers, which are still needed after showList has returned. Each
		// opening makes a new set, so earlier ticks are forgotten.
		auto taken = std::make_shared<std::set<int64_t>>();
		auto list = gUIMgr->showTip<CommonItemListView>(
			{.rewards = {{{ResourceTypeEnum::ITEM, 226080001, 3}}, {{ResourceTypeEnum::ITEM, 227010001, 12}}},
			 .touchHandler = {*this,
							  [taken](const ItemInfo &thing) {
								  // Ticks go by id, and a second tap on the same thing adds
								  // nothing. The list is looked up by name, since this handler is
								  // made before showTip returns the list.
								  taken->insert(thing.id);
								  if (auto open = gUIMgr->getByName("CommonItemListView"))
									  static_cast<CommonItemListView &>(*open).updateAllItem();
							  }},
			 .itemUpdateHandler = {*this, [taken](CommonItemView &cell, const ItemInfo &thing) {
									   bool isTaken = taken->contains(thing.id);
									   // Mark::none is set explicitly, so a cell that is given
									   // another thing doesn't keep the tick of the former one.
									   resItemFactory::markItem(Ref<Node>(&cell.node), isTaken ? resItemFactory::Mark::taken
																							   : resItemFactory::Mark::none);
								   }}});
		if (list)
			list->adjustTips(*child("btnList"));
	}

	heroClickQualityItem *quality_ = child("quality")->as<heroClickQualityItem>();
	int count_ = 3;
};

const Screen<testItemPieces> testItemPiecesScreen{"testItemPieces"};

} // namespace game::developer
