/*
 * Shows won things in two sections, rare ones above usual ones, each under its title, and can send
 * resources flying to the top bar on closing. onInit() unfolds the tags and calls fillList(),
 * which sizes the band and lets addSection() place and time the cells. Those cells stay in cells_,
 * because flyHome() later starts from their places. onDestroy() either finishes at once or lets
 * the flight and a fade run before it reports the closing.
 */
#include "app/game/commonView/reward/GetItemViewNew.h"

#include "app/common/gameMessageManager.h"
#include "app/common/helpers/direction.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/things.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/items/CommonItemBase.h"
#include "app/game/commonView/reward/rewardGlow.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/RewardCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/mainBars/MainTopView.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "server/ResourceEnum.h"

#include <cmath>

namespace game {

const Screen<GetItemViewNew> getItemViewNewScreen{"GetItemViewNew"};

namespace {

constexpr size_t cellsPerRow = 5;
constexpr double cellWidth = 107, rowHeight = 116, headerHeight = 40, padding = 10;
constexpr double freeAfter = 0.4, secondsACell = 0.03;

// Rounds up: 5 things need one row, 6 need two, none need no row.
size_t rowsOf(size_t things)
{
	return (things + cellsPerRow - 1) / cellsPerRow;
}
// An empty section takes no room, not even for its title. Six things take 40 + 2 * 116 = 272.
double heightOf(size_t things)
{
	return things ? headerHeight + rowHeight * static_cast<double>(rowsOf(things)) : 0;
}

} // namespace

GetItemViewNew::Args GetItemViewNew::Args::from(const Value &data)
{
	return {.itemList = thingsOf(data["itemList"]), .title = data["title"]};
}

GetItemViewNew::GetItemViewNew(Node &layout) : basePanel(layout, true)
{
	setCache(true, UIMgr::TIME_FOREVER);
	setPlayOpenSound("sound_common_reward");
	setPlayCloseSound("sound_politics_button_click");
}

void GetItemViewNew::onInit(const Args &args)
{
	setIsHidePrePanel(args.hidePrePanel);
	setBlurBGEnable(!args.hideBlurScreenBG);
	// The veil stands in where the blurred background is switched off.
	child("veil")->setVisible(args.hideBlurScreenBG);
	setBlurBGRTRendering(!args.hideRTRendering && !gUIMgr->isWeakDevice);
	setCustomCloseAniFlag(args.customCloseAni);
	// Kept for onDestroy(), which doesn't get the arguments.
	flies_ = args.customCloseAni;
	setAutoClose(false); // no hasty tap passes it by
	setCantNavigateBack(true);
	// Closing is free after 0.4 seconds, even if cells are still to appear.
	node.after(freeAfter, [this] {
		setAutoClose(true);
		setCantNavigateBack(false);
	});

	nodeMain->stopAllActions();
	nodeMain->setOpacity(255);
	showBanner(*this, args.title ? args.title : i18nt(100031));

	std::vector<ItemInfo> things;
	for (const ItemInfo &thing : args.itemList) {
		things.push_back(thing);
		if (thing.tag)
			things.push_back(ItemInfo::from(thing.tag));
	}
	fillList(things);
}

// Splits the things without changing their order within a section. The scroll view gets the height
// of its content, up to that of "placeList": 2 rare and 7 usual things need 156 + 272 + 20 = 448.
void GetItemViewNew::fillList(const std::vector<ItemInfo> &things)
{
	std::vector<ItemInfo> rare, usual;
	for (const ItemInfo &thing : things)
		(RewardCtrl::checkIsRareItem(thing) ? rare : usual).push_back(thing);

	// one row stands in a low band, more in a high one that scrolls
	double content = heightOf(rare.size()) + heightOf(usual.size()) + 2 * padding;
	double room = std::min(content, child("placeList")->getContentSize().height);
	Size size{scrollView->getContentSize().width, std::max(content, room)};
	scrollView->removeAllChildren();
	scrollView->setContentSize(size.width, room);
	scrollView->setInnerContainerSize(size);
	// Content that fits whole can't be dragged.
	scrollView->setTouchEnabled(content > room);
	scrollView->setVisible(!things.empty());
	Ref<Node> bgList = child("bgList");
	bgList->setContentSize(bgList->getContentSize().width, room + 2 * padding);
	bgList->stopAllActions();
	// The band starts nearly flat and unfolds to its full height in a quarter of a second.
	bgList->setScaleY(0.05);
	bgList->run(eased(scaleTo(0.25, 1, 1), "EaseSineOut"));

	cells_.clear();
	// The usual section waits for the rare one. Ten rare things are out after 0.4 + 10 * 0.03 =
	// 0.7 seconds, so the next title comes at 0.8 and its things begin after 1.0. Without rare
	// ones the title comes at 0.2.
	double shown = rare.empty() ? 0.1 : 0.4 + secondsACell * static_cast<double>(rare.size()); // when the rare ones are
	// Positions run down from the upper end, and the value returned carries the place on to the
	// usual section.
	double top = addSection(rare, true, size.height - padding, 0.1, 0.4);
	addSection(usual, false, top, shown + 0.1, shown + 0.3);
	scrollView->jumpToTop();

	nodeBottomTips->setOpacity(0);
	nodeBottomTips->setCascadeOpacityEnabledEx(true);
	// The wait grows with the list: 20 things put the tips off by 1.15 seconds.
	if (!things.empty())
		reveal(*nodeBottomTips, 0.05 * static_cast<double>(things.size()) + 0.15);
}

// Its title comes first, then thing after thing. Gives where the next section begins.
double GetItemViewNew::addSection(const std::vector<ItemInfo> &things, bool isRare, double top, double titleAt, double thingsAt)
{
	// Leaves the place as it was, so the other section moves up into it.
	if (things.empty())
		return top;
	double width = scrollView->getContentSize().width;
	Ref<Node> header = loadLayout("GetItemRewardType");
	setLocalString(childOf<Label>(*header, "labDesc"), i18nt(isRare ? 190159 : 190160));
	forceDoLayout(*header);
	header->setAnchorPoint({0.5, 0.5});
	header->setPosition(width / 2, top - headerHeight / 2);
	scrollView->addChild(header);
	header->setCascadeOpacityEnabledEx(true);
	// reveal() only fades in, so the title has to be transparent beforehand.
	header->setOpacity(0);
	reveal(*header, titleAt);
	top -= headerHeight;

	// A section of fewer than five is centred as a row: three things in a width of 640 start at
	// (640 - 321) / 2 = 159.5. In longer ones the last row begins where the full rows do.
	double columns = static_cast<double>(std::min(things.size(), cellsPerRow)), left = (width - columns * cellWidth) / 2;
	for (size_t i = 0; i < things.size(); i++) {
		auto cell = CommonItemBase::create();
		cell->refreshData(
			{.tItemInfo = things[i], .bSwallowTouches = true, .nodeScroll = scrollView, .isHideReplaceRes = !things[i].tag});
		cell->node.setAnchorPoint({0.5, 0.5});
		double x = left + (static_cast<double>(i % cellsPerRow) + 0.5) * cellWidth;
		cell->node.setPosition(VellDFPosX(width - x, width), top - rowHeight * (static_cast<double>(i / cellsPerRow) + 0.5));
		scrollView->addChild(Ref<Node>(&cell->node));
		cell->prepareAppearAni();
		// Each cell waits 0.03 seconds longer than the one before it, counted from the start of
		// its section.
		cell->node.after(thingsAt + secondsACell * static_cast<double>(i + 1), [cell = cell.get(), isRare] {
			cell->showAppearAni(isRare ? CommonItemBase::Appear::rare : CommonItemBase::Appear::usual);
		});
		cells_.push_back(cell);
	}
	// A row begun counts in full, in keeping with heightOf(), so the sections don't overlap.
	return top - rowHeight * static_cast<double>(rowsOf(things.size()));
}

// Stops earlier actions first, so that a fade left from before doesn't mix with this one.
void GetItemViewNew::reveal(Node &hidden, double after)
{
	hidden.stopAllActions();
	hidden.run(sequence({delay(after), fadeIn(0.25)}));
}

// Closing has two ways. Without the flight, or on an exit or cleanup, it reports at once;
// otherwise the message and the handler wait until the panel has faded.
void GetItemViewNew::onDestroy(bool cleanup, bool byExit)
{
	// The handler is emptied before the call, so it serves one opening and may set a new one
	// itself. The lambda is copied into the action below, as this function has returned by then.
	auto done = [this] {
		send("MESSAGE_UI_ITEM_GETITEMVIEW_PANELCLOSE");
		if (auto then = std::exchange(closed_, nullptr))
			then();
	};
	if (!flies_ || byExit || cleanup) {
		done();
		// A panel with its own closing animation takes its node out of the scene itself, here as
		// well as after the fade.
		if (flies_ && !byExit)
			node.removeFromParent();
		return;
	}
	constexpr double flight = 0.6; // it stays until all have gone home
	bool flew = flyHome();
	nodeMain->stopAllActions();
	node.setCascadeOpacityEnabledEx(true);
	// If nothing flew, the fade begins at once. Otherwise it starts after 0.6 seconds and ends at
	// 0.8, just after the last piece has landed at 0.79.
	node.run(sequence({delay(flew ? flight : 0), fadeTo(0.2, 0), call([this, done] {
						   done();
						   node.removeFromParent();
					   })}));
}

// Resources leap from their cells to where the top bar shows them, which takes them in. Gives whether there were any.
bool GetItemViewNew::flyHome()
{
	auto bar = gUIMgr->get<MainTopView>();
	constexpr int pieces = 8, aboveAll = 1 << 20;
	constexpr double leap = 0.18, apart = 0.03, flight = 0.4;
	Node &sky = *gUIMgr->getRoot();
	bool flew = false;
	for (auto &cell : cells_) {
		const ItemInfo &thing = cell->getItemInfo();
		// Items have no place in the bar, nor has a resource for which it gives no position;
		// without the bar nothing flies.
		auto to = bar && thing.type != ResourceTypeEnum::ITEM ? bar->getResIconPosition(thing.id) : std::nullopt;
		if (!to)
			continue;
		flew = true;
		Size size = cell->node.getContentSize();
		// Both ends are turned into the root's coordinates, since the pieces are its children and
		// not the panel's. They fly on while the panel fades.
		Point from = sky.toNode(cell->node.toWorld({size.width / 2, size.height / 2})), end = sky.toNode(*to);
		for (int i = 0; i < pieces; i++) {
			auto piece = make<Sprite>(ResourceHelper::GetResourceImg(thing), Size{46, 46});
			piece->setPosition(from);
			sky.addChild(piece, aboveAll);
			// Eight pieces spread in a ring at steps of 45 degrees, each 62 from the cell's
			// middle.
			double angle = 2 * M_PI * i / pieces;
			// Each piece waits 0.03 seconds longer than the one before: the first lands after 0.18
			// + 0.4 = 0.58 seconds, the eighth 0.21 later. Then it removes itself.
			piece->run(sequence({eased(moveBy(leap, {std::cos(angle) * 62, std::sin(angle) * 62}), "EaseSineOut"),
								 delay(apart * i), eased(moveTo(flight, end), "EaseSineIn"), removeSelf()}));
		}
		// Timed for the landing of the first piece. The timer sits on the bar's node, apart from
		// the closing panel, and the amount is read when it fires, not when the flight begins.
		bar->node.after(leap + flight,
						[bar, id = thing.id] { bar->startResBtnSwallowAni(id, ctrl<PlayerResourceCtr>().getResource(id)); });
	}
	return flew;
}

} // namespace game
