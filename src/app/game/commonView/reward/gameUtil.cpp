/*
 * Turns requests to show rewards into sequences of screens and plays them one after the other.
 * commonShowReward() prepares the things, picks a sequence by the request's type and puts it into
 * the queue in RewardCtrl; a single flow under one name empties that queue and calls the waiting
 * handler after each sequence. Inside a sequence a screen is opened and its closing awaited before
 * the next step. The screen being waited for and the handler still owed are kept in RewardCtrl
 * too, where a later request or clearBackHandle() can reach them.
 */
#include "app/game/commonView/reward/gameUtil.h"

#include "app/common/helpers/olderServices.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/characterPlotRead.h"
#include "app/common/read/skinRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/uiDeque.h"
#include "app/game/commonView/items/owned.h"
#include "app/game/commonView/reward/GetHeroView.h"
#include "app/game/commonView/reward/GetItemView.h"
#include "app/game/commonView/reward/GetItemViewNew.h"
#include "app/game/commonView/reward/GetItemWithTextView.h"
#include "app/game/commonView/reward/celebrations.h"
#include "app/game/commonView/reward/levelUp.h"
#include "app/game/commonView/reward/storyFlows.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/RewardCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/SkinCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/VisitCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"

namespace game::gameUtil {

using Context = vandoContext;
using Opened = UIMgr::ViewPtr;

// With merges, entries of the same type and id become one at the place of the first: counts 5 and
// 2 give a single thing with 7. Type and id alone decide, so whatever else the later entry
// carries, such as its tag, is lost.
std::vector<ItemInfo> IntegrationItems(const Value &rewards, bool merges)
{
	std::vector<ItemInfo> items;
	for (const Value &entry : rewards.items()) {
		ItemInfo thing = ItemInfo::from(entry);
		auto same =
			std::find_if(items.begin(), items.end(), [&](auto &one) { return one.type == thing.type && one.id == thing.id; });
		if (merges && same != items.end())
			same->count += thing.count;
		else
			items.push_back(std::move(thing));
	}
	return items;
}

namespace {

// What a sequence works on: the request, and what is in it.
struct ShownReward : Reward {
	std::vector<ItemInfo> items;
	RewardCtrl::Filtered filtered;
};
using Request = std::shared_ptr<const ShownReward>;

// The screen of a step. One that nobody has built yet is passed over: the player has seen the thing in the popup.
Opened open(UIType layer, const char *name, const Value &args)
{
	return Screens::find(name) ? gUIMgr->showBase(layer, name, true, args) : Opened();
}

// Keeping the view in shown lets commonShowReward() find the screen the queue is waiting for and
// close it if it has become invisible.
Tab untilSeen(const Opened &view)
{
	ctrl<RewardCtrl>().shown = view;
	return view->closed();
}

// Things and title come apart from the request, since the judgement of a visit shows another list
// under another title with the same switches.
Opened openBox(const ShownReward &request, const std::vector<ItemInfo> &items, const Value &title)
{
	return gUIMgr->showBox<GetItemViewNew>({.itemList = items,
											.title = title,
											.hideBlurScreenBG = request.hideBlurScreenBG,
											.hideRTRendering = request.hideRTRendering,
											.hidePrePanel = request.hidePrePanel,
											.customCloseAni = request.customCloseAni});
}

template <class Popup> Opened openList(const ShownReward &request)
{
	return gUIMgr->showBox<Popup>({.itemList = request.items,
								   .title = request.title,
								   .unSort = request.unSort,
								   .hideBlurScreenBG = request.hideBlurScreenBG,
								   .hideRTRendering = request.hideRTRendering,
								   .hidePrePanel = request.hidePrePanel});
}

// One screen for each of these, one after the other.
Flow<> tabEach(Context &c, UIType layer, std::vector<std::pair<const char *, Value>> screens)
{
	for (auto &[name, args] : screens)
		if (Opened view = open(layer, name, args))
			co_await c.call("view", untilSeen(view));
}

// Nobody taps while the light of the partner's welcome is made ready, and none is left over when the flow is stopped.
struct LightWait {
	LightWait() { ZadaDShowLoading({.innerDelay = 0.5}); }
	~LightWait()
	{
		ZadaDCloseLoading();
		videoMgr->cleanPreparVideo(partnerLight.name.front());
	}
	LightWait(const LightWait &) = delete;
};

Flow<> tabPartner(Context &c, int64_t partnerID, int sex)
{
	// 0 stands for a sex that wasn't told; the partner's own then decides which chapter is
	// checked.
	int shown = sex ? sex : ctrl<BeautyCtrl>().getPartnerSex(partnerID);
	Value story =
		ctrl<VisitCtrl>().isVisitPartner(partnerID) ? Value() : characterPlotRead::getCfg(partnerID, 1); // a visit has told it
	if (story && gGameGuide->checkCanPlayPlot(story[shown == SexEnum::MALE ? "chapterID1" : "chapterID"]))
		co_await c.call("plot", tabCharacterPlot(story, shown, story["pattern"]));
	// The view outlives the block, the wait doesn't: the screen must open while the prepared light
	// still exists, as the destructor cleans it up, and the loading must be gone before the player
	// is expected to tap. Reaching the limit of 2 seconds isn't an error; the screen makes a light
	// itself if none is ready.
	Opened view;
	{
		constexpr double longest = 2; // a missing file never tells
		LightWait wait;
		co_await g_t::select(videoMgr->tabLoadVideo(partnerLight), longest);
		view = open(UIType::Panel, "PartnerUnlockView", Value::table({{"partnerID", partnerID}, {"sex", sex}}));
	}
	if (view)
		co_await c.call("view", untilSeen(view));
}

Flow<> tabPartners(Context &c, std::vector<ItemInfo> partners)
{
	for (const ItemInfo &partner : partners)
		co_await c.call("partner", tabPartnerUnlock(partner.id, partner.extra.toInt()));
}

Tab tabBeautyStoryListAni(const ShownReward &request)
{
	// The list is copied into the lambda because the flow may run after this call, when the
	// reference to the request needn't be good any more.
	return flow([partners = request.filtered.partners](Context &c) { return tabPartners(c, partners); });
}

Tab tabPrisonShowListAni(const ShownReward &request)
{
	std::vector<std::pair<const char *, Value>> screens;
	for (const ItemInfo &prisoner : request.filtered.prisoners)
		screens.emplace_back("PrisonerCustodyView", Value::table({{"prisonerID", prisoner.id}}));
	return flow([screens](Context &c) { return tabEach(c, UIType::Panel, screens); });
}

const char *getSkinGetName(int skinType)
{
	// These names have to match those registered in celebrations.cpp; a mismatch isn't reported,
	// open() just passes the step over.
	switch (skinType) {
	case SkinTypeEnum::KING_SUIT: return "PlayerDressGet";
	case SkinTypeEnum::KING_BACK_GROUND: return "PlayerSceneGet";
	case SkinTypeEnum::PARTER_SKIN: return "PartnerDressGet";
	case SkinTypeEnum::PARTER_SCENCE: return "PartnerSceneGet";
	case SkinTypeEnum::HERO_SKIN: return "GetHeroSkinView";
	default: return "";
	}
}

Tab tabSkinGet(const ShownReward &request)
{
	std::vector<std::pair<const char *, Value>> screens;
	for (const ItemInfo &skin : request.filtered.skins)
		screens.emplace_back(getSkinGetName(skinRead::getSkinTypeForDecorateID(skin.id)),
							 Value::table({{"decorationID", skin.id}}));
	return flow([screens](Context &c) { return tabEach(c, UIType::Tip, screens); });
}

Flow<> tabGetRewardCommonAni(Context &c, Request request)
{
	// Heroes alone go before the plain popup, so a request with both set gets the hero list.
	// Without a box the sequence ends here and the steps below are left out as well.
	Opened box = request->filtered.isAllHero ? openList<GetHeroView>(*request)
				 : request->isPlain          ? openList<GetItemView>(*request)
											 : openBox(*request, request->items, request->title);
	if (!box)
		co_return;
	co_await c.call("box", untilSeen(box));
	co_await c.call("level", flow(tabPlayerUpgrade));
	co_await c.call("partners", tabBeautyStoryListAni(*request));
	co_await c.call("skins", tabSkinGet(*request));
}

Flow<> tabGetRewardWithTextAni(Context &c, Request request)
{
	Opened box = gUIMgr->showBox<GetItemWithTextView>({request->items, request->title, request->describe});
	if (!box)
		co_return;
	co_await c.call("box", untilSeen(box));
	co_await c.call("partners", tabBeautyStoryListAni(*request));
}

Flow<> tabGetVisitRewardAni(Context &c, Request request)
{
	co_await c.call("partners", tabBeautyStoryListAni(*request));
	co_await c.call("prisoners", tabPrisonShowListAni(*request));
	// The people come before the judgement. The false keeps its entries apart, so two equal things
	// stay two.
	if (!request->judgementList.empty())
		if (Opened box = openBox(*request, IntegrationItems(request->judgementList, false), i18nt(750070)))
			co_await c.call("judgement", untilSeen(box));
}

Flow<> tabGetRoleRewardAni(Context &c, Request request)
{
	// The level screen is preferred and gets the rewards as they came; the popup with the prepared
	// things is the fallback if it can't be opened.
	Value args = Value::table({{"playerLv", request->playerLv}, {"rewards", request->rewards}});
	Opened box = open(UIType::Box, "CoronateResultVIew", args);
	if (!box)
		box = openBox(*request, request->items, request->title);
	if (box)
		co_await c.call("box", untilSeen(box));
	co_await c.call("partners", tabBeautyStoryListAni(*request));
}

constexpr const char *celebrations = "tabGetRewardAni";

// One after the other, and whoever waits for the end of his is called, also when there was nothing to show.
Flow<> tabCelebrations(Context &c)
{
	auto &state = ctrl<RewardCtrl>();
	// The front entry is taken out before it plays, so new requests can join behind it, and the
	// loop also picks up what a handler adds. The handler lies in state meanwhile, where
	// clearBackHandle() can remove it, and is taken out before the call, because it may itself ask
	// for another reward.
	while (!state.waiting.empty()) {
		RewardCtrl::Celebration next = std::move(state.waiting.front());
		state.waiting.pop_front();
		state.backHandle = std::move(next.backHandle);
		co_await c.call("reward", next.sequence);
		if (auto then = std::exchange(state.backHandle, nullptr))
			then();
		if (!state.waiting.empty())
			co_await g_t::delay(0); // what has closed the last one may be about to close all
	}
}

} // namespace

Flow<> tabPlayerUpgrade(Context &c)
{
	auto &player = ctrl<PlayerBaseCtr>();
	if (!player.isUpgrade())
		co_return;
	auto &rewards = ctrl<RewardCtrl>();
	Value args = Value::table(
		{{"playerLv", player.getLevel()}, {"before", rewards.getLevelBefore()}, {"rewards", rewards.takeLevelReward()}});
	if (Opened view = open(UIType::Box, "CoronateResultVIew", args)) {
		player.setUpgradeShown();
		co_await c.call("view", untilSeen(view));
	}
}

void commonShowReward(Reward request)
{
	commonShowReward(ctrl<RewardCtrl>(), std::move(request), {});
}

void commonShowReward(const Owner &owner, Reward request, std::function<void()> backHandle)
{
	using Sequence = Flow<> (*)(Context &, Request);
	// The order follows ViewType from COMMON to ROLE, and the index is showType - 1, so COMMON
	// gives the first entry. A new type needs a place here and a wider check below, which keeps
	// the index inside the array.
	static constexpr Sequence sequences[] = {tabGetRewardCommonAni, tabGetRewardWithTextAni, tabGetVisitRewardAni,
											 tabGetRoleRewardAni};
	bool hasSequence = request.showType >= ViewType::COMMON && request.showType <= ViewType::ROLE;
	// When nothing will be shown the handler is called at once, since whoever waits for it would
	// otherwise never go on.
	if (!hasSequence || isChatInFront()) {
		if (backHandle)
			backHandle();
		return;
	}
	auto shown = std::make_shared<ShownReward>(ShownReward{std::move(request), {}, {}});
	// Replacements come before merging and filtering, so that the partners, prisoners and skins
	// are picked from the things as they will be shown. rewards itself stays as it came, for the
	// level screen.
	shown->items = IntegrationItems(ctrl<SkinCtrl>().withReplacements(shown->rewards), shown->integration);
	shown->filtered = RewardCtrl::filterReward(shown->items);
	Sequence sequence = sequences[shown->showType - 1];
	auto &state = ctrl<RewardCtrl>();
	if (state.shown && !state.shown->isClosed() && !state.shown->node.isVisible())
		gUIMgr->close(state.shown, true); // a page has come over it, on which nobody could end it
	state.waiting.push_back(
		{flow([sequence, shown](Context &c) { return sequence(c, shown); }), owned(owner, std::move(backHandle))});
	// One flow is enough: if it is running, its loop reaches the new entry by itself, and a second
	// would take entries at the same time.
	if (!gUIContext->hasSub(celebrations))
		gUIContext->call(celebrations, flow(tabCelebrations));
}

void showIfAny(const Value &rewards)
{
	if (!rewards.empty())
		commonShowReward({.rewards = rewards});
}

// Before there is a city it would lie below it, unseen.
void showLateReward(const Owner &owner, const Value &rewards)
{
	// Keeps its own copy of the rewards, as the deque may call it after this function has
	// returned.
	auto show = [rewards] { commonShowReward({.rewards = rewards}); };
	if (gUIMgr->getSceneView())
		return show();
	gUiDeque->addDeque(owner, uiDequeType::POP_2 * UIBOXMAX, [show](int id) {
		gUiDeque->closeDeque(id);
		show();
	});
}

bool isChatInFront()
{
	auto top = gUIMgr->getStackTop();
	return top && top->_name == "ChatView";
}

Tab tabPartnerUnlock(int64_t partnerID, int sex)
{
	return flow([partnerID, sex](Context &c) { return tabPartner(c, partnerID, sex); });
}

Tab tabIntimateUpLevelListAni(const Value &changes)
{
	std::vector<std::pair<const char *, Value>> screens;
	for (const Value &change : changes.items())
		screens.emplace_back("LevelStageView", Value::table({{"haremIntimateLvData", change}}));
	return flow([screens](Context &c) { return tabEach(c, UIType::Box, screens); });
}

static Flow<> tabHeroes(Context &c, Value rewards)
{
	// recruitType isn't given and stays 1, a hero, which fits as other things are filtered out. A
	// thing with a tag isn't shown as new.
	HeroShowView::Args heroes;
	for (const Value &entry : rewards.items())
		if (ItemInfo thing = ItemInfo::from(entry); thing.type == ResourceTypeEnum::HERO)
			heroes.dataList.push_back({.recruitID = thing.id, .isNew = !thing.tag});
	if (!heroes.dataList.empty())
		if (auto view = gUIMgr->showBox<HeroShowView>(heroes))
			co_await c.call("heroes", view->closed());
}

void tabShowGetHeroAndAddition(const Value &rewards)
{
	// The heroes come one by one as s2, then the popup with all the rewards, the heroes among
	// them.
	gUIContext->call(
		"tabShowGetHeroAndAddition",
		Tab{{"s1", [rewards](Context &c) { c.call("s2", flow([rewards](Context &in) { return tabHeroes(in, rewards); })); }},
			{"final", [rewards] { showIfAny(rewards); }}}); // also when somebody has stopped it
}

bool isRewardShown()
{
	constexpr const char *views[] = {"GetItemViewNew", "GetItemView",
									 "consolidateServersNotice"}; // the last tells of rewards elsewhere
	return std::ranges::any_of(views, [](const char *view) { return gUIMgr->isVisible(view); });
}

void freeRewardTab()
{
	// Those still waiting go first, and their handlers are dropped uncalled; then the running flow
	// is stopped, if there is a gUIContext to stop it in.
	ctrl<RewardCtrl>().waiting.clear();
	if (gUIContext)
		gUIContext->stop(celebrations);
}

// The running sequence goes on, just nobody is told of its end. Handlers of those still waiting
// aren't touched.
void clearBackHandle()
{
	ctrl<RewardCtrl>().backHandle = nullptr;
}

} // namespace game::gameUtil
