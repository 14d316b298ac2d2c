#include "app/game/collect/CollectView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/collectRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/entryAnimations.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/CollectConfig.h"
#include "app/constdef/introduceDef.h"
#include "app/game/commonView/boxes/DescriptionView.h"
#include "app/game/commonView/boxes/QuickUnlockTip.h"
#include "app/game/commonView/effects/GlobalAniMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AttributeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CollectCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/mainBars/MainTopView.h"
#include "engine/layout/Alignment.h"
#include "engine/node/Actions.h"

#include <array>

namespace game {

const Screen<CollectView> collectViewScreen{"CollectView"};

namespace {

constexpr const char *presentation = "collectView_collectionProcess";
bool isQuickOpen()
{
	return ctrl<AttributeCtrl>().isUnlock(AttributeTypeEnum::QUICK_COLLECT);
}

} // namespace

CollectView::CollectView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(2, 981011);
	setTopBarResType({ResourceIDEnum::GOLD, ResourceIDEnum::FOOD, ResourceIDEnum::FEAT});
	setIsTopBarSwallowRes(true);
	setIsHidePrePanel(true);

	child<Button>("btnDetail")->setClickCallback([] { showDescription(introduceDef::SystemIntroduceType::COLLECT); });
	child<Button>("btnBouns")->setClickCallback([] { gUIMgr->showBox("CollectBonusShow"); });
	child<Button>("btnBouns")->setActionTarget(Ref<Node>(child("btnBouns")->getParent()));
	UIUtil::labelAutoHeightByFontModel(*child<Label>("labBouns"), i18nt(141088), UIUtil::usualFonts, 110);

	auto btnQuick = child<Button>("btnQuickCollect");
	btnQuick->setClickCallback([this] { onQuick(); }, 1);
	btnQuick->enableClickAction(false);
	btnQuick->setLocalTitleText(i18nt(200048));
	child("nodeQuickUnlockTip")->as<QuickUnlockTip>()->init(i18nt_rich_html(470015), AttributeTypeEnum::QUICK_COLLECT);
	child("nodeCollectNum")->setVisible(false);

	pages_.build(Ref<Node>(&node));
	pages_.setSwitchCallFunc([this](int kind) { switchPage(kind); });
	pages_.setContinualCallFunc([this](bool blocked) { updateQuickCollection(blocked); });
	heroes_.build(node);
	heroes_.setSwitchCallFunc([this](int kind) {
		switchPage(kind);
		heroes_.updateHero(kind);
	});
	updateQuickLock();
}

void CollectView::onMessageListener()
{
	auto hear = [this](const char *message, std::function<void(const Value &)> react) {
		listen(message, [this, react = std::move(react)](const Value &content) {
			if (!isDisconnected_)
				react(content);
		});
	};
	for (const char *message : {"MESSAGE_HERO_OCCUPATION_DISPATCHHERO", "MESSAGE_HERO_OCCUPATION_UNDISPATCH"})
		hear(message, [this](const Value &content) {
			const Value &places = content["occupations"];
			for (const Value &place : (places.isList() ? places : Value::list({places})).items())
				if (int kind = CollectConfig::CollectDispatchType(place.toInt())) {
					heroes_.updateHero(kind);
					pages_.updateAllDispatch();
				}
		});
	hear("MSSSAGE_SERVER_COLLECT_TIMESCHANGE",
		 [this](const Value &content) { present(content["resultData"], content["isQuick"].toBool()); });
	hear("MSSSAGE_SERVER_COLLECT_TIMESREPLY", [this](const Value &content) {
		if (int kind = content["collectType"].toInt(); !shown_.contains(kind)) // else it is being counted down
			pages_.updateTimesForType(kind);
	});
	for (const char *message : {"MESSAGE_KINGDOM_HERO_CHANGE", "MESSAGE_KINGDOM_POWER_CHANGE"})
		hear(message, [this](const Value &) { pages_.updateRewards(); });
	hear("MSSSAGE_SERVER_COLLECT_GUIDE_FAIL", [this](const Value &content) { rollBack(content["resetTypes"]); });
	hear("MESSAGE_ATTRIBUTE_SYSTEM_ATTRIBUTE_CHANGED", [this](const Value &content) {
		refreshLater(CollectConfig::typeOfAttribute(content["attrType"].toInt()));
		updateQuickLock();
	});
	listen("MESSAGE_TRADE_SUBSCRIBE_UPDATE", [this] { updateQuickLock(); });
	listen("MESSAGE_PLAYER_INFO_SYNC", [this] { onRestore(); });
}

// --- coming and going

void CollectView::onEnterPanel()
{
	switchPage(CollectConfig::UiType[0]);
	node.schedule([this](double) { settle(); }, 0.5);
}

void CollectView::onExitPanel()
{
	ZadaDRemoveCustomMsgTip();
	ctrl<CollectCtrl>().reqContinualCollect(); // what hasn't been sent yet
	isBlocked_ = false;
}

void CollectView::onDestroy(bool cleanup, bool byExit)
{
	pages_.stopCollectResAni();
	topBarPanel::onDestroy(cleanup, byExit);
}

void CollectView::onRestore()
{
	isDisconnected_ = isBlocked_ = false;
	shown_.clear();
	pages_.updateUI();
	pages_.stopCollectResAni();
	updateQuickLock();
}

void CollectView::onLocalChanged()
{
	node.after(0, [this] { heroes_.setDispatchEffect(); });
}

Ref<Node> CollectView::gameGuide_getTarget(const std::string &item)
{
	if (item != "banner")
		return topBarPanel::gameGuide_getTarget(item);
	auto &collect = ctrl<CollectCtrl>();
	for (int kind : CollectConfig::UiType)
		if (collect.isUnlockByType(kind).isOpen && collect.getState(kind) != CollectDef::StateTextType::NOTENOUGH)
			return getBtnPaper(kind);
	return {};
}

void CollectView::switchPage(int kind)
{
	if (kind == collectType_)
		return;
	bool isFirst = !std::exchange(collectType_, kind);
	if (isFirst)
		heroes_.updateHero(kind);
	pages_.switchPage(kind);
	if (isFirst)
		playEntry();
}

void CollectView::playEntry()
{
	constexpr double seconds = 0.3;
	for (const char *part : {"btnQuickCollect", "nodeQuickUnlockTip", "btnDetail", "nodeDispatchEffect"}) {
		child(part)->setCascadeOpacityEnabledEx(true);
		child(part)->setOpacity(0);
		child(part)->run(fadeIn(seconds));
	}
	Ref<Node> ground = child("bgCollectView");
	node.after(0, [ground] { // once it has its size
		double scale = ground->getScale();
		ground->setScale(scale * 1.025);
		ground->run(
			sequence({eased(scaleTo(0.35, scale), "EaseCubicActionInOut"), call([ground] { ground->as<Aligned>()->align(); })}));
	});
	heroes_.showHeroViewAni();
	child("bgCollectPage")->setOpacity(76.5);
	child("bgCollectPage")->run(fadeIn(seconds));
	UIUtil::playScrollViewAction(pages_.getImgPaperList());
}

// --- what has been collected

void CollectView::present(const Value &pages, bool isQuick)
{
	if (isQuick)
		readTimes();
	std::vector<Value> sorted;
	for (const Value &page : pages.items())
		if (std::ranges::count(CollectConfig::UiType, page["collectionType"].toInt())) // whatever a server tells
			sorted.push_back(page);
	std::ranges::stable_sort(sorted, {}, [](const Value &page) { return page["collectionType"].toInt(); });
	if (!isQuick) { // a tap: its banner shows what the controller knows again
		for (const Value &page : sorted)
			shown_.erase(page["collectionType"].toInt());
		if (!sorted.empty())
			c().call(presentation, flow(this, &CollectView::tabPresent, sorted, false));
		return;
	}
	for (const Value &page : sorted) // the controller has subtracted them already
		shown_[page["collectionType"].toInt()].hasTime += int64_t(page["result"].size());
	for (auto &[kind, times] : shown_)
		pages_.setTimes(kind, times.hasTime, times.totleTime);
	for (size_t i = 0; i < std::min<size_t>(sorted.size(), 3); i++)
		c().call(presentation + ("_" + std::to_string(i + 1)),
				 flow(this, &CollectView::tabPresent, std::vector{sorted[i]}, true));
}

Flow<> CollectView::tabPresent(vandoContext &, std::vector<Value> pages, bool isQuick)
{
	constexpr double turns = 0.4, next = 0.15;
	for (const Value &page : pages) {
		int kind = page["collectionType"].toInt();
		if (kind != collectType_) {
			switchPage(kind);
			double wait = isQuick ? 0 : turns;
			co_await g_t::delay(wait);
		}
		Value results = page["result"];
		for (size_t i = 1; i <= results.size(); i++) {
			Value once = results.at(int64_t(i));
			int miracle = once["miracleType"].toInt();
			if (miracle > 0)
				GlobalAniMgr::showMiracleAni(miracle);
			if (auto times = shown_.find(kind); isQuick && i == results.size() && times != shown_.end())
				times->second.hasTime = ctrl<CollectCtrl>().getHasTimes(kind) + 1;
			playCollectEffect(kind, once["collectValue"].toWhole(), miracle, isQuick);
			co_await g_t::delay(next);
		}
	}
}

void CollectView::playCollectEffect(int kind, int64_t value, int, bool isQuick)
{
	Value resource = collectRead::getCollectResource(kind);
	ZadaDShowCustomMsgTip({ItemInfo{{resource.at(1).toInt(), resource.at(2).toWhole(), value}}},
						  {.parent = child("nodeCollectEffect")});
	pages_.playCollectEffect(kind);
	auto shown = shown_.find(kind);
	if (!isQuick || shown == shown_.end())
		return;
	Times &times = shown->second;
	times.hasTime = std::max<int64_t>(0, times.hasTime - 1);
	pages_.setTimes(kind, times.hasTime, times.totleTime);
}

// The server has refused what was shown already.
void CollectView::rollBack(const Value &types)
{
	pages_.stopCollectResAni();
	auto bar = gUIMgr->get<MainTopView>();
	for (const Value &one : types.items()) {
		pages_.updateTimesForType(one.toInt());
		int64_t id = collectRead::getResourceID(one.toInt());
		if (bar)
			bar->updateResouce(id, ctrl<PlayerResourceCtr>().getResource(id));
	}
}

bool CollectView::isPresenting()
{
	return std::ranges::any_of(std::array{"", "_1", "_2", "_3"},
							   [this](const char *part) { return c().hasSub(presentation + std::string(part)); });
}

// When all has been counted and nothing flies any more, banners and bar show what the player has, whatever has been foreseen.
void CollectView::settle()
{
	auto &collect = ctrl<CollectCtrl>();
	if (isPresenting() || collect.isQuickUnderWay())
		return;
	for (auto &[kind, times] : std::exchange(shown_, {}))
		pages_.updateTimesForType(kind);
	auto bar = gUIMgr->get<MainTopView>();
	if (!bar || !isFront() || !pages_.isQuiet() || !collect.isSettled())
		return;
	for (int kind : CollectConfig::UiType) {
		int64_t id = collectRead::getResourceID(kind);
		bar->updateResouce(id, ctrl<PlayerResourceCtr>().getResource(id));
	}
}

// Changes that come together are shown once.
void CollectView::refreshLater(int kind)
{
	if (!kind)
		return;
	toRefresh_.insert(kind);
	node.unschedule(refresh_);
	refresh_ = node.after(0.1, [this] {
		for (int one : std::exchange(toRefresh_, {}))
			if (ctrl<CollectCtrl>().isUnlockByType(one).isOpen)
				pages_.updateRewardForType(one);
	});
}

// --- all at once

void CollectView::updateQuickLock()
{
	child("btnQuickCollect")->setVisible(isQuickOpen());
	child("nodeQuickUnlockTip")->as<QuickUnlockTip>()->updataTipShow();
}

void CollectView::readTimes()
{
	shown_.clear();
	auto &collect = ctrl<CollectCtrl>();
	for (int kind : CollectConfig::UiType)
		if (collect.isUnlockByType(kind).isOpen)
			shown_[kind] = {collect.getHasTimes(kind), collect.getTotleTimes(kind)};
}

void CollectView::onQuick()
{
	auto &collect = ctrl<CollectCtrl>();
	if (isBlocked_ || collect.isQuickUnderWay())
		return;
	if (!isQuickOpen())
		return ZadaDShowMsgTip(i18nt(470015));
	readTimes();
	if (std::ranges::none_of(shown_, [](auto &one) { return one.second.hasTime > 0; }))
		return ZadaDShowMsgTip(i18nt(200044));
	pages_.setStopPlayingCollectEffect(false);
	collect.requestRequireQuickCollection();
}

} // namespace game
