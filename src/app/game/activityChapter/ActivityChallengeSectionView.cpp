/*
 * Shows one stage of the challenge with the best fight of all players beside the player's own, and
 * draws the rows of criteria that the result screen uses too. What the arguments and the
 * controller already hold is shown at once. Details of the record holder come from the
 * controller's store or are requested and arrive later as a message, and the holder's uid decides
 * whether such a message belongs on this screen. A sync message or a return to the screen checks
 * whether the event is still running and closes the view if not.
 */
#include "app/game/activityChapter/ActivityChallengeSectionView.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/richText.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/activityChallengeRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/labelDecorations.h"
#include "app/common/ui/whenInFront.h"
#include "app/constdef/ActivityChallengeSectionDef.h"
#include "app/constdef/CompetitionDef.h"
#include "app/game/FriendsViews/PlayerInfoView.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/events/sceneArt.h"
#include "app/game/commonView/teams/teamWidgets.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerOtherCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/widget/ProgressBar.h"

namespace game {

namespace Score = battle::ChallengeScore;

const Screen<ActivityChallengeSectionView> activityChallengeSectionViewScreen{"ActivityChallengeSectionView"};

// --- the six rows

static Value valueText(int kind, int64_t value, int64_t gems)
{
	// Shares are counted in ten-thousandths, so a value of 5000 stands for half of the 10000 shown
	// beside it. Special gems show the count from the scoring instead of the value, and kinds
	// without a case of their own end as a plain count.
	switch (kind) {
	case Score::ENEMIES:
	case Score::HEALTH: return i18nt(140032, {{"num1", percentText(double(value))}, {"num2", percentText(10000)}});
	case Score::TIME: return ZadaDGetRemainTimeString(double(value));
	case Score::COMBO: return i18nt(141136, {{"combo", value}});
	case Score::SPECIAL_GEMS: return i18nt(141138, {{"num", gems}});
	}
	return i18nt(141137, {{"count", value}});
}

void ActivityChallengeRecordItem::show(int kind, const Score::Deeds &deeds, int sectionID, bool isLost, const Fonts &fonts)
{
	const auto &look = ActivityChallengeSectionDef::criteria[kind - 1];
	Score::Part part = Score::partOf(kind, deeds, activityChallengeRead::getScoring(sectionID), isLost);
	// A deed that isn't known can't count as full, whatever percentage the scoring returns.
	bool isKnown = deeds.of(kind).has_value(), isFull = isKnown && part.percent >= 100;
	child<Sprite>("iconInfo")->setSpriteFrame(look.iconName, false);
	setLocalString(child<Label>("labProgressTip"), i18nt(look.titleName));
	auto info = child<Label>("labInfo"), points = child<Label>("labProgress");
	// Three looks: unknown, full and normal. Only the last two can be chosen by the caller.
	info->setFontModelName(!isKnown ? "187_RUODUIBI" : isFull ? fonts.full : fonts.normal);
	setLocalString(info, isKnown ? valueText(kind, deeds.of(kind).value_or(0), part.count) : i18nt(850023));
	child<ProgressBar>("progressBar")->setPercent(part.percent);
	child("progressbarFull")->setVisible(isFull);
	// Revivals are the one kind whose points get the loss font, and only when nothing of their
	// share is left. The font isn't set back here, which works because showChallengeRecords makes
	// new rows each time.
	if (kind == Score::REVIVALS && isKnown && part.percent <= 0)
		points->setFontModelName(fonts.loss);
	points->setString(groupThousands(part.points));
}

void showChallengeRecords(Node &place, const Score::Deeds &deeds, int sectionID, bool isLost,
						  const ActivityChallengeRecordItem::Fonts &fonts)
{
	Ref<Node> model = View::childOf<Node>(place, "nodeRecording"), grid = View::childOf<Node>(place, "gridRecordings");
	// The model stays in place, hidden, so that a later call can copy it again.
	model->setVisible(false);
	// Without this a second call would add its rows below the old ones.
	grid->removeAllChildren();
	for (int kind = 1; kind <= Score::kinds; kind++) {
		Ref<Node> row = model->clone();
		// The model has just been hidden, so its copy has to be shown explicitly.
		row->setVisible(true);
		grid->addChild(row);
		row->as<ActivityChallengeRecordItem>()->show(kind, deeds, sectionID, isLost, fonts);
	}
}

// --- the stage

ActivityChallengeSectionView::Args ActivityChallengeSectionView::Args::from(const Value &data)
{
	// Only the section can come from a table; next stays empty on this path.
	Args args{.section = engine::fromRecord<ActivityChallengeCtrl::Section>(data)};
	args.section.chapterID = data["chapterID"].toInt();
	return args;
}

ActivityChallengeSectionView::ActivityChallengeSectionView(Node &layout) : touchPanel(layout)
{
	// args_ is read at the click, so the call given to onInit is used although this is set up
	// before it.
	child<Button>("btnNext")->setClickCallback([this] { args_.next(); }); // the way back leads here
	child<Button>("btnPlayerHead")->setClickCallback([this] {
		// Without a record there is nobody to show, and the touch does nothing.
		if (holder_)
			gUIMgr->showBox<PlayerInfoView>({.uid = holder_});
	});
}

void ActivityChallengeSectionView::onMessageListener()
{
	listen("MESSAGE_PLAYER_MESSAGE_INFO", [this](const Value &message) {
		int64_t uid = message["playeInfo"]["uid"].toWhole();
		// Kept before the check, so an answer about another player is stored too. The whole
		// message is stored, in the form showPlayer expects when it is taken out again.
		ctrl<ActivityChallengeCtrl>().storeSectionHighestPlayer(uid, message);
		if (uid == holder_) // another one's may have been asked for elsewhere
			showPlayer(message);
	});
	listen("MESSAGE_ACTIVITY_CHALLENGE_SYNC", [this] { closeIfOver(); });
}

void ActivityChallengeSectionView::closeIfOver()
{
	whenInFront(node, [this] {
		// Looked up inside the callback, so the state at the time it runs decides, not the one
		// when the message came.
		if (Activity now = ctrl<ActivityChallengeCtrl>().getActivityChapterByID(args_.section.chapterID); !now || now.isEnd())
			closePanel();
	});
}

void ActivityChallengeSectionView::onInit(const Args &args)
{
	// Must come before showHighestInfo, which takes the section from it.
	args_ = args;
	int sectionID = args.section.sectionID;
	setLocalString(child<Label>("labTitle"), activityChallengeRead::getSectionTitle(sectionID));
	showSceneArt(*child<Sprite>("imgScene"), activityChallengeRead::getSectionCfg(sectionID)["sceneShow"]);
	showHighestInfo();
	Ref<Node> mine = child("nodeMyInfo");
	UIUtil::updateMyHeadNode(*childOf<Node>(*mine, "nodePlayerHead"));
	child<Label>("labMyName")->setString(ctrl<PlayerBaseCtr>().getPlayerName());
	child<Label>("labMyScore")->setString(args.section.score > 0 ? groupThousands(args.section.score) : "-");
	// A stage without details gets empty deeds, so its rows are still drawn. Here "lost" means
	// that the section hasn't been passed yet.
	showChallengeRecords(*child("nodeRecordings"), args.section.bonusDetail.value_or(Score::Deeds()), sectionID,
						 !ctrl<ActivityChallengeCtrl>().hasSectionPassed(sectionID));
}

void ActivityChallengeSectionView::showHighestInfo()
{
	auto &data = ctrl<ActivityChallengeCtrl>();
	Value best = data.getHighestData(args_.section.sectionID);
	child("nodeHighest")->setVisible(!best.empty());
	child("labNoHighest")->setVisible(best.empty());
	// Set before the early return, so that without a record an earlier holder doesn't remain
	// behind the head button.
	holder_ = best["uid"].toWhole();
	if (best.empty())
		return;
	child<Label>("labScore")->setString(groupThousands(best["score"].toText()));
	auto team = child("bgTeamInfo")->as<CompetitionTeamInfoView>();
	team->refresh(
		competitionCtrl::parseTeamData(CompetitionDef::TeamType::TeamOpponent, Value::table({{"heroInfos", best["heroInfos"]}})),
		true);
	team->setIsBlockClickHead(true);
	// A known holder is shown at once; otherwise the answer to the request comes back through the
	// listener.
	if (Value known = data.getSectionHighestPlayer(holder_))
		showPlayer(known);
	else
		ctrl<PlayerOtherCtrl>().requestPlayeInfo(holder_);
}

void ActivityChallengeSectionView::showPlayer(const Value &message)
{
	const Value &player = message["playeInfo"];
	// Searched below nodeScene because nodeMyInfo has a nodePlayerHead as well, which shows the
	// player.
	UIUtil::updateHeadNode(*childOf<Node>(*child("nodeScene"), "nodePlayerHead"), player);
	child<Label>("labPlayerName")->setString(player["nickname"].toText());
	showName(node, "labAllianceName", "btnAllianceName", allianceText(player["allianceName"].toText()));
}

} // namespace game
