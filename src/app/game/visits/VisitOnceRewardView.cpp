/*
 * Tells what one visit brought: the person met, the rewards, the growth of the area and a
 * partner's progress. onInit keeps the result, fills the page while nodeContent is hidden and
 * starts a video. When the video ends, showViewFadeInAni brings the content in and starts the
 * area's bar; the partner's bar waits on a delay of its own, counted from onInit. onExitPanel ends
 * what still moves and passes on partners won, arrests and fines. isLeaving_ and isStageSeen_ tie
 * the partner's bar to the closing, so that both know who tells a new stage.
 */
#include "app/game/visits/VisitOnceRewardView.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/peopleRead.h"
#include "app/common/read/visitRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/valueAnimations.h"
#include "app/game/commonView/boxes/progressTips.h"
#include "app/game/commonView/effects/GlobalAniMgr.h"
#include "app/game/commonView/figures/CommonTalk.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/visits/VisitBuildItem.h"
#include "app/game/visits/levelProgress.h"
#include "app/game/visits/visitCells.h"
#include "app/game/visits/visitLooks.h"
#include "engine/draw/Sprite.h"
#include "engine/media/VideoSprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<VisitOnceRewardView> visitOnceRewardViewScreen{"VisitOnceRewardView"};

// Both names serve twice: the bars are started under them, and onExitPanel stops the bars by the
// same names.
constexpr const char *areaTask = "tabShowBuildingInfo", *partnerTask = "tabShowPartnerInfo";
constexpr double partnerDelay = 0.8, levelTime = 0.3; // until the partner's bar moves; the least for a level

VisitOnceRewardView::VisitOnceRewardView(Node &layout) : touchPanel(layout) {}

bool VisitOnceRewardView::isPartnerEvent() const
{
	return visitRead::getEventCfg(result_.eventID)["eventType"] == 1;
}

// A favor entry comes before an intimacy entry, and just the first of the list counts. With both
// lists empty the result is an empty Value, which onInit still puts into the text.
Value VisitOnceRewardView::partnerName() const
{
	const VisitReward &brought = result_.visitReward;
	if (brought.favorList.empty() && brought.haremIntimateList.empty())
		return {};
	return visits::partnerName(brought.favorList.empty() ? brought.haremIntimateList.front().partnerID
														 : brought.favorList.front().partnerID);
}

// The first PRISONER among the resources decides; later ones are not looked at. Callers use the 0
// as false.
int64_t VisitOnceRewardView::prisonerID() const
{
	for (const Value &thing : result_.visitReward.resources.items())
		if (ItemInfo info = ItemInfo::from(thing); info.type == ResourceTypeEnum::PRISONER)
			return info.id;
	return 0;
}

// The order matters: result_ is set first because the helpers read it, and the video gets its
// callback before start, so that its end cannot be missed.
void VisitOnceRewardView::onInit(const Args &args)
{
	result_ = args.result;
	soundAux->playName("sound_search_finish");
	Value event = visitRead::getEventCfg(result_.eventID);
	setLocalString(child<Label>("labTitle"), i18nt(event["awardTitle"]));
	setLocalString(child<Label>("labelTips"), i18nt(event["awardText"], {{"name", partnerName()}}));
	showCharacter();
	showRewards();
	// Has to come before initPartnerInfo, which hides the node again if a partner event brought
	// neither favor nor intimacy.
	child("nodeMate")->setVisible(isPartnerEvent());
	if (isPartnerEvent())
		initPartnerInfo();
	if (result_.miracleType > 0)
		GlobalAniMgr::showMiracleAni(result_.miracleType);

	// nothing closes it before there has been something to see
	node.after(result_.levelUpDatas.empty() ? 1.3 : 2, [this] { child("btnBlockView")->setVisible(false); });
	child("nodeContent")->setVisible(false);
	// The figure is a child of this node, so opacity must cascade for the 0 set here, and for the
	// fade later, to reach it.
	child("nodeFigure")->setCascadeOpacityEnabledEx(true);
	child("nodeFigure")->setOpacity(0);
	child("txtQuit")->setOpacity(0);
	child("txtQuit")->run(fadeIn(1.5));
	Ref<VideoSprite> video = make<VideoSprite>();
	video->setFile(videoPath("vfx_visit_AwardCommon_001"));
	video->setPlayCompletePause(true);
	video->setCompleteCallback(*this, [this] { showViewFadeInAni(); });
	child("nodeVideoParent")->addChild(video);
	video->start();
}

// Settles the avatar in three steps, each overriding the one before: the event's awardRole, then
// the row of the shown character, then a caught prisoner.
void VisitOnceRewardView::showCharacter()
{
	Value event = visitRead::getEventCfg(result_.eventID);
	int64_t shown = visitRead::getEventShowID(result_.eventID);
	int avatar = event["awardRole"].at(1).toInt();
	for (const Value &row : visitRead::visitCharacter())
		if (row["id"] == shown)
			avatar = VisitBuildItem::avatarOf(
				{row["id"].toWhole(), row["characterType"].toInt(), row["partnerID"].toWhole(), row["unlock"], row});
	if (int64_t caught = prisonerID())
		avatar = prisonRead::getPrisonerCfg(caught)["prisonerAvatar"].toInt();
	auto figure = gameUnitViewsUtils::createAvatarPalaceView(avatar);
	if (prisonerID())
		figure->setPlaySpeed(0); // he has been told to stand still
	visitRead::Offset offset = visitRead::getCharacterVisitRewardOffset(shown);
	figure->getNode()->setPosition(offset.x, offset.y);
	figure->setExtraScale(offset.scale);
	figure->setViewFlip(offset.isFlipped);
	child("nodeFigure")->addChild(figure->getNode());
}

void VisitOnceRewardView::showRewards()
{
	visits::showResources(*child("rowRewards"), result_.visitReward);
	child("labNoItem")->setVisible(result_.visitReward.resources.empty());
}

// The title takes 0.1 s to grow to 1.1 and 0.02 s to settle, so the rewards and the area's bar
// start after 0.12 s, the same moment at which labelTips begins to fade in.
void VisitOnceRewardView::showViewFadeInAni()
{
	child("nodeContent")->setVisible(true);
	Ref<Node> title = child("labTitle");
	title->setScale(0.1);
	title->setOpacity(0);
	title->run(sequence({together({scaleTo(0.1, 1.1), fadeIn(0.1)}), scaleTo(0.02, 1), call([this] {
							 visits::reveal(*child("rowRewards"));
							 showBuildingInfo();
						 })}));
	child("labelTips")->setOpacity(0);
	child("labelTips")->run(sequence({delay(0.12), fadeIn(0.4)}));
	child("nodeFigure")->run(sequence({fadeIn(0.1), call([this] {
										   Value line = visitRead::getEventCfg(result_.eventID)["awardDialogue"];
										   // A missing line and a 0 both mean that the figure says
										   // nothing.
										   if (!line || line == 0)
											   return;
										   auto talk = CommonTalk::create();
										   child("nodeTalk")->addChild(Ref<Node>(&talk->node));
										   talk->updateView({.txt = i18nt(line), .maxW = 260});
									   })}));
}

// The controller knows already what the area has become; the bar comes from where it was.
void VisitOnceRewardView::showBuildingInfo()
{
	int areaID = result_.areaID, last = visitRead::getAreaCfg(areaID)["lvLimit"].toInt();
	// Capped at lvLimit: with a limit of 10, a level of 11 is shown as 10.
	int level = std::min(ctrl<VisitCtrl>().getBuildingLevel(areaID), last);
	setLocalString(child<Label>("labLevel"), visits::nameWithLevel(areaID, level));
	child<Sprite>("iconBuild")->setSpriteFrame(visitRead::getAreaCfg(areaID)["iconBuild"].toText(), false);
	child<Label>("labAdd")->setString("+" + std::to_string(result_.visitReward.addExp));
	// The level-ups are copied into the callback, so it needs nothing from this view when it runs.
	visits::growArea(*this, areaID, result_.visitReward.addExp, areaTask,
					 [levelUps = result_.levelUpDatas] { visits::showLevelUps(levelUps, 0.5); });
}

// Intimacy takes precedence over favor, and at most one of the two gets a bar, so both can use
// progressMate and labMate.
void VisitOnceRewardView::initPartnerInfo()
{
	bool isIntimate = !result_.visitReward.haremIntimateList.empty();
	setLocalString(child<Label>("labMateInfo"), i18nt(isIntimate ? 449026 : 449025));
	child("iconHeart")->setVisible(isIntimate);
	if (isIntimate)
		showIntimacy(result_.visitReward.haremIntimateList.front());
	else if (!result_.visitReward.favorList.empty())
		showFavor(result_.visitReward.favorList.front());
	else
		child("nodeMate")->setVisible(false);
}

void VisitOnceRewardView::showHead(int64_t partnerID)
{
	int faction = beautyRead::getBeautyFaction(partnerID);
	child<Sprite>("bgMateColor")->setSpriteFrame(heroRead::getHeroFrameSColor(faction), false);
	child<Sprite>("frameMate")->setSpriteFrame(heroRead::getHeroFrameS(faction), false);
	child<Sprite>("iconMate")->setSpriteFrame(ctrl<BeautyCtrl>().getBeautyAvatarCfg(partnerID)["headL"].toText(), false);
}

// Starts the bar at the favor before the visit and moves it after partnerDelay. With curFavor 30,
// addFavor 10 and need 50 it stands at 20 of 50, runs to 60 percent and ends on 30 of 50. The
// finish callback writes the exact numbers, since those on the way are worked out from a
// percentage and cut to whole points.
void VisitOnceRewardView::showFavor(const VisitReward::Favor &favor)
{
	int64_t need = visitRead::getPartnerFavorabilityNeed(favor.partnerID);
	showHead(favor.partnerID);
	setLocalString(child<Label>("labMateName"), visits::partnerName(favor.partnerID));
	child<Label>("labMateAdd")->setString("+" + std::to_string(favor.addFavor));
	visits::showProgress(*this, "progressMate", "labMate", favor.curFavor - favor.addFavor, need, false);
	node.after(partnerDelay, [this, favor, need] {
		UIUtil::playBarIncreaseAction(
			{.bar = child<ProgressBar>("progressMate"),
			 .toPercent = 100.0 * double(favor.curFavor) / double(need),
			 .finishCallback = [this, favor,
								need] { visits::showProgress(*this, "progressMate", "labMate", favor.curFavor, need, false); }},
			[label = child<Label>("labMate"), need](double percent) {
				label->setString(groupThousands(int64_t(percent * double(need) / 100)) + "/" + groupThousands(need));
			},
			partnerTask);
	});
}

void VisitOnceRewardView::showIntimacy(const VisitReward::Intimacy &intimacy)
{
	int rarity = beautyRead::getBeautyRarity(intimacy.partnerID), last = beautyRead::getBeautyMaxLv(rarity);
	// Captures rarity by value, because copies of it live on in callbacks that run after this
	// method has returned.
	auto needOf = [rarity](int level) { return beautyRead::getInitialExpNeed(rarity, level); };
	showHead(intimacy.partnerID);
	setLocalString(child<Label>("labMateName"), visits::partnerName(intimacy.partnerID));
	child<Label>("labMateAdd")->setString("+" + std::to_string(intimacy.addIntimate));
	child<Label>("labMateLevel")->setString(std::to_string(intimacy.intimateOldLv));
	// At the last level before the visit already: a full bar of 1 of 1 stands for it, with no
	// movement and no call of showStage.
	if (intimacy.intimateOldLv >= last)
		return visits::showProgress(*this, "progressMate", "labMate", 1, 1, true);
	LevelProgress before = progressBefore({intimacy.intimateNowLv, intimacy.intimateExp}, intimacy.addIntimate, needOf);
	visits::showProgress(*this, "progressMate", "labMate", before.value, needOf(before.level), false);
	// Runs at the end of the bar and sets the final numbers. While the view is closing it leaves
	// the stage to showCloser in onExitPanel; otherwise it notes whether a stage was shown.
	auto arrived = [this, intimacy, needOf, last] {
		child<Label>("labMateLevel")->setString(std::to_string(intimacy.intimateNowLv));
		visits::showProgress(*this, "progressMate", "labMate", intimacy.intimateExp, needOf(intimacy.intimateNowLv),
							 intimacy.intimateNowLv >= last);
		if (!isLeaving_)
			isStageSeen_ = bool(visits::showStage(intimacy));
	};
	node.after(partnerDelay, [this, intimacy, needOf, last, before, arrived] {
		UIUtil::playBarChangeAction(
			{.bar = child<ProgressBar>("progressMate"),
			 .startLevel = before.level,
			 .startValue = double(before.value),
			 .toLevel = intimacy.intimateNowLv,
			 .toValue = double(intimacy.intimateExp),
			 .levelValue = [needOf](int level) { return double(needOf(level)); },
			 .maxLevel = last,
			 .minTime = levelTime},
			[this, last](double value, double full, int level) {
				// Values on the way are rounded up, so 12.1 reads 13; arrived sets the exact end
				// value.
				child<Label>("labMateLevel")->setString(std::to_string(level));
				visits::showProgress(*this, "progressMate", "labMate", int64_t(std::ceil(value)), int64_t(full), level >= last);
			},
			arrived, partnerTask);
	});
}

// A bar that still runs jumps to its end; the popups of the area and of the partner follow over what lies below.
void VisitOnceRewardView::onExitPanel()
{
	// Must be set before the bars are stopped: a bar that jumps to its end may run arrived, which
	// would otherwise open a stage in the midst of closing.
	isLeaving_ = true;
	// Goes before areaTask, whose callback may start level-up popups anew; in the other order this
	// stop could take them away.
	gUIContext->stop(visits::levelUpTask);
	UIUtil::stopBarChangeAction(areaTask);
	UIUtil::stopBarChangeAction(partnerTask);
	// partnerTask names either kind of bar, an increase for favor or a change for intimacy, so
	// both stops are called.
	UIUtil::stopBarIncreaseAction(partnerTask);
	std::vector<ItemInfo> judgement = visits::judgementOf(result_.specialRes);
	Value rewards = Value::list(), fines = Value::list();
	if (!result_.visitReward.marryPartnerList.empty())
		rewards.push(Value::list({int(ResourceTypeEnum::PARTNER), result_.visitReward.marryPartnerList.front(), 1}));
	// Whoever was judged at once appears through his fines: as soon as judgement holds one, no
	// PRISONER entry goes into rewards.
	if (int64_t caught = prisonerID(); caught && judgement.empty())
		rewards.push(Value::list({int(ResourceTypeEnum::PRISONER), caught, 1}));
	for (const ItemInfo &fine : judgement)
		fines.push(fine.toValue());
	if (!rewards.empty() || !fines.empty())
		send("MESSAGE_SERVER_VISIT_COMMON_REWARD",
			 {{"rewards", rewards}, {"judgementList", fines}, {"visitType", result_.visitType}});
	visits::showCloser(result_.visitReward.haremIntimateList, isStageSeen_);
	ZadaDShowKingdomPowerTip({KingdomPowerEnum::VISIT, KingdomPowerEnum::HAREM});
}

} // namespace game
