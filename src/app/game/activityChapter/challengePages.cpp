#include "app/game/activityChapter/challengePages.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/activityChallengeRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/labelDecorations.h"
#include "app/game/FriendsViews/PlayerInfoView.h"
#include "app/game/activityChapter/ActivityChallengeSectionView.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/events/EventSectionList.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/commonView/lists/commonScrollView.h"
#include "app/game/commonView/teams/teamWidgets.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/BattleBaseCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/RankingCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "server/BattleEnum.h"

namespace game {

using Section = ActivityChallengeCtrl::Section;

// --- stages

namespace {

class ActivityChallengeSectionItem : public View {
public:
	using Record = Section;
	using View::View;
	void bind(const Ref<ScrollView> &list, std::function<void(const Section &)> clicked)
	{
		auto button = child<Button>("btnSection");
		button->passDrags();
		button->enableClickAction(true, 0.98);
		button->setActionTarget(Ref<Node>(&node));
		button->setCheckScroll(list);
		button->setClickCallback([this, clicked] { clicked(section_); });
	}
	void init(const Section &section, int)
	{
		section_ = section;
		int next = ctrl<ActivityChallengeCtrl>().getPassedSectionIndex(section.chapterID, section.level) + 1;
		bool isOpen = section.index <= next;
		auto plates = activityChallengeRead::getNumBackground(section.chapterID);
		size_t state = section.index < next ? 0 : isOpen ? 1 : 2;
		constexpr const char *frames[] = {"bg_copy_12", "bg_copy_13", "bg_copy_14"};
		child<Sprite>("bgFrame")->setSpriteFrame(frames[state], false);
		if (state < plates.size())
			child<Sprite>("bgSection")->setSpriteFrame(plates[state], false);
		child<Label>("numSection")->setString(std::to_string(section.index));
		child("numSection")->setOpacity(isOpen ? 255 : 140);
		child("iconLock")->setVisible(!isOpen);
		for (const char *name : {"labNote", "btnSection", "nodeElement"})
			child(name)->setVisible(isOpen);
		child<Label>("numPower")
			->setString(
				ZadaDConvertNumberWithIndentation(activityChallengeRead::getSectionCfg(section.sectionID)["powerSug"].toReal()));
		showNote(section.index < next);
		showElement();
		updateStamina();
	}
	void updateStamina()
	{
		int64_t cost = activityChallengeRead::getSectionCfg(section_.sectionID)["challengeNeed"].at(1).at(3).toWhole();
		if (ctrl<BattleBaseCtrl>().hasBegun(Value::table({{"battleType", BattleTypeEnum::ACTIVITY_CHALLENGE_CHAPTER},
														  {"chapterID", section_.chapterID},
														  {"sectionID", section_.sectionID}})))
			cost = 0;
		child<Label>("numConsumption")->setString(groupThousands(cost));
		child<Label>("numConsumption")
			->setFontModelName(cost <= ctrl<PlayerResourceCtr>().getPVENum() ? "32_CHANGGUI" : "105_JINGSHI");
	}

private:
	void showNote(bool isPassed)
	{
		bool isOnlyLost = !isPassed && section_.challengeCount > 0 && section_.passCount == 0;
		auto note = child<Label>("labNote");
		note->setFontModelName(isOnlyLost ? "44_JINGSHI" : "33_CHANGGUI");
		setLocalString(note, isPassed || isOnlyLost ? i18nt(360000, {{"num", ZadaDGetThousandsDivideStr(double(section_.score))}})
													: i18nt(760006));
	}
	void showElement()
	{
		auto icon = child<Sprite>("iconElement");
		icon->setSpriteFrame(resourceRead::getIcon(activityChallengeRead::getChapterCfg(section_.chapterID)["element"].toWhole()),
							 false);
		Value desc = activityChallengeRead::getChapterElementDesc(section_.chapterID);
		if (desc)
			UIUtil::createSpriteResourceTip(icon, {}, {.title = desc.at(1), .desc = desc.at(2)});
	}
	Section section_;
};

} // namespace

void ActivityChallengeSectionPage::init(int chapterID, Start start)
{
	chapterID_ = chapterID;
	start_ = std::move(start);
	ZadaDChangeTextToHtml(child<Label>("labBuff"));
	disactivePage();
}

void ActivityChallengeSectionPage::activePage(int level, bool force)
{
	auto &data = ctrl<ActivityChallengeCtrl>();
	bool isKnown = data.hasCachedSectionInfo(chapterID_);
	if (level == level_ && isKnown && !force)
		return;
	level_ = level;
	if (isKnown && data.getPassedRewardAvailable(chapterID_, level))
		data.requestChallengeLevelPassReward(chapterID_, level);
	data.requestActivityChallengeSectionInfo(chapterID_);
}

void ActivityChallengeSectionPage::disactivePage()
{
	level_ = 0;
	node.setVisible(false);
}

void ActivityChallengeSectionPage::setInfo()
{
	auto &data = ctrl<ActivityChallengeCtrl>();
	auto sections = data.getActivitySectionList(chapterID_, level_);
	node.setVisible(true);
	showEffect();
	auto scroll = child<ScrollView>("sectionScrollView");
	Ref<Node> row = child("nodeSection01");
	Cells cells = cellsOf<ActivityChallengeSectionItem>(row, sections);
	cells.make = [this, row, scroll](size_t) {
		Ref<Node> made = row->clone();
		made->as<ActivityChallengeSectionItem>()->bind(scroll, [this](const Section &section) {
			gUIMgr->show<ActivityChallengeSectionView>(
				{.section = section, .next = {*this, [this, section] { start_(section); }}});
		});
		return made;
	};
	scroll->as<commonAutoScrollList>()->updateScrollView(cells, {.paddingTop = 10});
	jumpToNext(scroll, row->getContentSize().height, data.getPassedSectionIndex(chapterID_, level_) + 1, int(sections.size()));
}

// What the battlefield does on this level stands above its stages, which make room for it.
void ActivityChallengeSectionPage::showEffect()
{
	Value effect = activityChallengeRead::getChapterfieldEffect(chapterID_, level_);
	Ref<Node> header = child("nodeBuff");
	header->setVisible(!effect.empty());
	if (!effect.empty()) {
		child<Sprite>("iconBuff")->setSpriteFrame(resourceRead::getIcon(effect.at(1).toWhole()), false);
		setLocalString(child<Label>("labBuff"), i18nt_rich_html(effect.at(2)));
	}
	double room = node.getContentSize().height - (effect.empty() ? 2 : header->getContentSize().height + 6);
	auto scroll = child<ScrollView>("sectionScrollView");
	scroll->setContentSize(Size{scroll->getContentSize().width, room});
}

void ActivityChallengeSectionPage::refreshStamina()
{
	for (const Ref<Node> &row : child<ScrollView>("sectionScrollView")->as<commonAutoScrollList>()->getChildrenByUse())
		row->as<ActivityChallengeSectionItem>()->updateStamina();
}

// --- places

namespace {

class ActivityChallengeRankingItem : public View {
public:
	using Record = Value; // RankEntry
	explicit ActivityChallengeRankingItem(Node &row) : View(row)
	{
		child<Button>("btnClick")->passDrags();
		child<Button>("btnClick")->setClickCallback([this] {
			if (ctrl<RankingCtrl>().canShowPlayerMsg && uid_)
				gUIMgr->showBox<PlayerInfoView>({.uid = uid_});
		});
	}
	void init(const Value &entry, int)
	{
		constexpr const char *medals[] = {"icon_rank_02", "icon_rank_01", "icon_rank_03"};
		int rank = entry["rank"].toInt();
		bool hasMedal = rank >= 1 && rank <= 3;
		uid_ = entry["uid"].toWhole();
		child("iconRank")->setVisible(hasMedal);
		if (hasMedal)
			child<Sprite>("iconRank")->setSpriteFrame(medals[rank - 1], false);
		child("labRank")->setVisible(!hasMedal);
		child<Label>("labRank")->setString(std::to_string(rank));
		UIUtil::updateHeadNode(*child("nodePlayerHead"), entry);
		child<Label>("labPlayerName")->setString(entry["nickname"].toText());
		setLocalString(child<Label>("numPlayerData"),
					   i18nt(730095, {{"num", ZadaDGetThousandsDivideStr(entry["value"].toReal())}}));
		auto alliance = child<Label>("labAllianceName");
		alliance->as<LabelOmission>();
		alliance->setString(allianceText(entry["allianceName"].toText()));
		child("bgMySite")->setVisible(ctrl<PlayerBaseCtr>().isOwn(uid_));
	}

private:
	int64_t uid_ = 0;
};

} // namespace

void ActivityChallengeRankingPage::activePage(int level)
{
	level_ = level;
	node.setVisible(true);
	if (auto known = known_.find(level); known != known_.end())
		return show(known->second);
	ctrl<ActivityChallengeCtrl>().requestChallengeRankingInfos(level);
}

void ActivityChallengeRankingPage::setInfo(const Value &ranking)
{
	known_[ranking["level"].toInt()] = ranking["rankList"];
	if (ranking["level"] == level_)
		show(ranking["rankList"]);
}

void ActivityChallengeRankingPage::show(const Value &ranks)
{
	std::vector<Value> rows;
	for (const Value &one : ranks.items())
		rows.push_back(one);
	child("scrollViewRank")->setVisible(!rows.empty());
	child("nodeNoRank")->setVisible(rows.empty());
	auto list = child<ScrollView>("scrollViewRank");
	FillCell<ActivityChallengeRankingItem> fill = [list](ActivityChallengeRankingItem &row, const Value &, int) {
		row.child<Button>("btnClick")->setCheckScroll(list);
	};
	list->as<commonAutoScrollList>()->updateScrollView(cellsOf<ActivityChallengeRankingItem>(child("nodeItem"), rows, fill));
}

// --- what they bring

namespace {

struct RewardRow {
	activityChallengeRead::RankReward reward;
	int group = 0;
};

class ActivityChallengeRewardItem : public View {
public:
	using Record = RewardRow;
	using View::View;
	void init(const RewardRow &row, int)
	{
		for (const char *ranked : {"bgRank", "nodeRankInfo"})
			child(ranked)->setVisible(!row.reward.isPass);
		for (const char *cleared : {"bgCleared", "nodeCleared"})
			child(cleared)->setVisible(row.reward.isPass);
		auto [from, to] = activityChallengeRead::getRankRangeBound(row.group, row.reward.rangeOrder);
		Value range = from == to ? i18nt(140086, {{"num", from}})
					  : to == -1 ? i18nt(781060, {{"num", from}})
								 : i18nt(781050, {{"num1", from}, {"num2", to}});
		setLocalString(child<Label>("labNum"), range);
		resItemFactory::createItemsWithParam(
			{.resCfgs = row.reward.rewards, .parent = child("nodeItemList"), .scale = 0.8, .unSort = true});
	}
};

} // namespace

void ActivityChallengeRewardNode::activePage(int chapterID, int level)
{
	node.setVisible(true);
	std::vector<RewardRow> rows;
	for (auto &reward : activityChallengeRead::getRankRewardCfg(chapterID, level))
		rows.push_back({reward, ctrl<ActivityChallengeCtrl>().getActivityRangeGroupByChapterID(chapterID)});
	auto list = child<ScrollView>("scrollViewReward");
	list->as<commonScrollView>()->init(cellsOf<ActivityChallengeRewardItem>(child("nodeItem"), rows), {});
	list->jumpToTop();
}

} // namespace game
