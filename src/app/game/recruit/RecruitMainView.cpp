#include "app/common/ConfigManager.h"
#include "app/common/Hero.h"
#include "app/common/button/HintButton.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/HintDef.h"
#include "app/game/commonView/controls/commonTagNode.h"
#include "app/game/commonView/controls/goalBar.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/SummonCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "server/ResourceEnum.h"

namespace game {

// The tavern: two tables of heroes who are still missing. In the middle stands who can come at once, else who is wished for;
// below are all of the table, and the calls.
class RecruitMainView : public topBarPanel, public JumpTarget {
public:
	struct Args {
		int poolID = 0; // 0: where a hero waits to be let in, else the first table where somebody is missing
		static Args from(const Value &data) { return {ctrl<SummonCtrl>().getPoolWith(data["thing"].toWhole())}; }
	};
	explicit RecruitMainView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(3, i18nt(100609));
		setTopBarResType({ctrl<SummonCtrl>().getPrice().id});
		figure_->setIsFadeInShowAvatar(true);
		figure_->setExtraScale(0.66);
		child("nodeFigure")->addChild(figure_->getNode());
		std::vector<commonTagNode::Tag> tags;
		for (auto [poolID, row] : gConfig->getServerTable("recruit_pool").entries())
			tags.push_back({poolID, i18nt(row["name"]), gHintType::RECRUIT_POOL, poolID});
		child("nodeTagParent")
			->as<commonTagNode>()
			->initTagData({.tagList = tags,
						   .tagCallBack =
							   [this](const Value &poolID) {
								   poolID_ = poolID.toInt();
								   fill();
							   },
						   .iconWidth = 270,
						   .isAdaptWidth = false,
						   .isCenter = true});
		for (const auto &button : {btnCall, btnCallMore})
			button->as<Pays>();
		btnCall->setClickCallback([this] { call(1); });
		btnCallMore->setClickCallback([this] { call(ctrl<SummonCtrl>().getAffordable()); });
		btnWelcome->setClickCallback([this] {
			btnWelcome->setTouchEnabled(false); // until fill(): he comes once
			ctrl<PlayerBagCtrl>().item_synthesis_req(shown_.shardID, 1);
		});
		child<Button>("btnHero")->setClickCallback([this] { showHero(shown_.heroID); });
		child<Button>("btnOdds")->setClickCallback([] { gUIMgr->showBox("TavernOddsView"); });
	}
	void onInit(const Args &args)
	{
		int first = args.poolID ? args.poolID : ctrl<SummonCtrl>().getPoolToOpen();
		child("nodeTagParent")->as<commonTagNode>()->changeCurrentTag(first ? first : 1);
	}
	void onJump(const Value &param) override { onInit(Args::from(param)); }
	Ref<Node> gameGuide_getTarget(const std::string &item) override // "head": somebody for whom he can wish
	{
		if (item != "head")
			return topBarPanel::gameGuide_getTarget(item);
		std::vector<HeroShards> heroes = ctrl<SummonCtrl>().getHeroes(poolID_);
		int wished = ctrl<SummonCtrl>().getWished(poolID_).heroID; // who stands in the middle may be another, who is complete
		auto other =
			std::ranges::find_if(heroes, [wished](const HeroShards &one) { return one.isMissing() && one.heroID != wished; });
		return other == heroes.end() ? nullptr : child("rowHeads")->getChildren()[size_t(other - heroes.begin())];
	}

private:
	void onMessageListener() override
	{
		for (const char *changed : {"MESSAGE_SUMMON_FREE_TIMES_SYNC", "MESSAGE_SUMMON_WISH_HERO_CHANGE",
									"MESSAGE_SERVER_ITEM_NUM_CHANGE", "MESSAGE_NEW_HERO_SYNC"})
			listen(changed, [this] { fill(); });
		listen("MESSAGE_SUMMON_CARD_RES_SYNC", [this](const Value &brought) {
			fill();
			gUIMgr->showBox("SummonDrawingView", brought);
		});
	}
	void onRestore() override { fill(); }

	void fill()
	{
		auto &tavern = ctrl<SummonCtrl>();
		HeroShards complete = tavern.getComplete(poolID_);
		shown_ = complete.heroID ? complete : tavern.getWished(poolID_);
		bool isAnybody = shown_.heroID != 0, isReady = complete.heroID != 0;
		for (const char *part : {"nodeBasin", "nodeFigure", "btnHero", "nodeName"})
			child(part)->setVisible(isAnybody);
		child("nodeNobody")->setVisible(!isAnybody);
		for (const char *part : {"barShards", "barGift"})
			child(part)->setVisible(isAnybody && !isReady);
		child("labAtDoor")->setVisible(isReady);
		btnWelcome->setVisible(isReady);
		btnWelcome->setTouchEnabled(true);
		if (isAnybody)
			showFigure(Hero::of(shown_.heroID));
		showCalls(isAnybody && !isReady);
		showHeads();
	}
	void showFigure(const Hero &hero)
	{
		setLocalString(child<Label>("labName"), i18nt(heroRead::getHeroName(hero.heroID)));
		child("nodeStar")->as<heroQualityItem>()->init({.rarity = hero.getRarity(), .forceDoLayout = true});
		child<Sprite>("iconElement")->setSpriteFrame(gemRead::get_iconCamp(hero.getElement()), false);
		if (figure_->getAvatarID() == hero.getAvatarID())
			return;
		gameUnitViewsUtils::updateAvatarPalaceView(*figure_, hero.getAvatarID());
		child("nodeBasin")->removeAllChildren();
		child("nodeBasin")
			->addChild(videoMgr->newVideo(
				*this, {.name = {"recruit_pool_" + gemRead::getElementWord(hero.getElement())}, .isLoop = true}));
	}
	void showCalls(bool canCall)
	{
		auto &tavern = ctrl<SummonCtrl>();
		showGoal(*child("barShards"), {.reached = shown_.owned,
									   .goal = shown_.needed,
									   .text = i18nt("tavern_shards", {{"num", shown_.owned}, {"need", shown_.needed}})});
		SummonCtrl::Way gift = tavern.getWayToGift();
		int left = gift.goal - gift.reached;
		showGoal(*child("barGift"), {.reached = gift.reached,
									 .goal = gift.goal,
									 .text = i18nt(left > 1 ? "tavern_gift_in" : "tavern_gift_next", {{"num", left}})});
		bool isFree = tavern.getFreePool() == poolID_;
		int more = tavern.getAffordable();
		Cost price = tavern.getPrice();
		btnCall->setVisible(canCall);
		btnCall->setLocalTitleText(i18nt(isFree ? "tavern_free" : "tavern_call"));
		showPrice(*btnCall, isFree ? Cost() : price);
		HintButton::extend(btnCall, isFree ? int(gHintType::RECRUIT_SINGLE) : 0);
		btnCallMore->setVisible(canCall && more > 1);
		btnCallMore->setLocalTitleText(i18nt("tavern_call_more", {{"num", more}}));
		showPrice(*btnCallMore, {price.type, price.id, price.count * more});
		for (const auto &button : {btnCall, btnCallMore})
			button->setTouchEnabled(!tavern.isCalling());
	}
	void showHeads()
	{
		Ref<Node> row = child("rowHeads");
		row->removeAllChildren();
		for (const HeroShards &hero : ctrl<SummonCtrl>().getHeroes(poolID_)) {
			Ref<Node> cell = loadLayout("tavernHead");
			auto head = childOf<Node>(*cell, "nodeHero")->as<heroHeadBox>();
			head->initData(hero.heroID);
			childOf<Node>(*cell, "rowLevel")->setVisible(false);
			if (!hero.isHere)
				head->setHandle([this](const Hero &one) { showHero(one.heroID); });
			childOf<Node>(*cell, "frameWish")->setVisible(hero.heroID == shown_.heroID);
			childOf<Node>(*cell, "iconHere")->setVisible(hero.isHere);
			childOf<Node>(*cell, "labShards")->setVisible(!hero.isHere);
			childOf<Label>(*cell, "labShards")->setString(std::to_string(hero.owned) + "/" + std::to_string(hero.needed));
			row->addChild(cell);
		}
	}
	void showHero(int heroID) { gUIMgr->showBox("RecruitHeroView", Value::table({{"poolID", poolID_}, {"heroID", heroID}})); }
	void call(int times)
	{
		if (TapGuard::isTappingAway()) // who has been tapping away what the last call brought doesn't mean another one
			return;
		auto &tavern = ctrl<SummonCtrl>();
		bool isFree = times == 1 && tavern.getFreePool() == poolID_;
		Cost price = tavern.getPrice();
		ZadaDShowConditionBuyLimit(*this,
								   {.cost = isFree ? Value::list() : Value::list({price.type, price.id, price.count * times}),
									.handler = [this, times, isFree] {
										ctrl<SummonCtrl>().reqCall(poolID_, times, isFree);
										fill();
									}});
	}

	int poolID_ = 1;
	HeroShards shown_; // who stands in the middle
	ViewRef<gameUnitBaseView> figure_ = gameUnitViewsUtils::createAvatarPalaceView();
	Ref<Button> btnCall = child<Button>("btnCall"), btnCallMore = child<Button>("btnCallMore"),
				btnWelcome = child<Button>("btnWelcome");
};

const Screen<RecruitMainView> recruitMainViewScreen{"RecruitMainView"};

} // namespace game
