/*
 * Finds alliances by name or by recommendation, lists them and opens the details of one. Requests
 * go out through AllianceCtrl and the answers return as messages, so listenFor() must have been
 * called for results to appear. Opening details takes two steps: askDetail() keeps the record and
 * requests the members, and showDetail() opens the box once the matching answer is there. Each row
 * is tagged with its alliance's id, by which a later message can refresh it in place.
 */
#include "app/game/allianceView/AllianceFinder.h"

#include "app/common/developer.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/allianceRead.h"
#include "app/common/read/shieldedWordsRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/allianceView/AllianceDetailView.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionCtrl.h"
#include "engine/files/TypedText.h"
#include "engine/widget/EditBox.h"

namespace game::alliance {

namespace {

// An alliance of the list. Whoever has none may join or apply here; members only look at it.
class AllianceRecommendListItem : public View {
public:
	using Record = AllianceInfo;
	explicit AllianceRecommendListItem(Node &row) : View(row)
	{
		auto group = make<ButtonGroup>();
		for (const char *name : {"btnApply", "btnWaiting", "btnView", "btnDetail"}) {
			auto button = child<Button>(name);
			button->passDrags();
			button->setButtonGroup(group);
		}
		// Uses info_ as it is at the tap, so the button acts on the alliance that init() last put
		// into this row.
		child<Button>("btnApply")->setClickCallback([this] { joinOrTell(info_); });
		child<Button>("btnWaiting")->setClickCallback([] { ZadaDShowMsgTip(i18nt(810066)); });
	}
	// Runs for a fresh row and again when newer data comes for one on screen, so it sets
	// everything that depends on the record.
	void init(const AllianceInfo &info, int)
	{
		info_ = info;
		node.as<AllianceInfoItem>()->initAllianceItem(info);
		auto &data = ctrl<AllianceCtrl>();
		// Exactly one of btnApply, btnWaiting and btnView is shown. An alliance with 50 of 50
		// members offers only btnView, unless an application to it is pending: then btnWaiting
		// stays. Members of an alliance get btnView.
		bool hasApplied = info.isVerify && data.hasApplied(info.aid), // else he may join at once by now
			mayApply = !data.isJoinAlliance() && (hasApplied || info.memberNum < info.maxMemberNum);
		child("btnApply")->setVisible(mayApply && !hasApplied);
		child("btnWaiting")->setVisible(mayApply && hasApplied);
		child("btnView")->setVisible(!mayApply);
		child<Button>("btnApply")->setLocalTitleText(i18nt(info.isVerify ? 810045 : 810005));
		developer::showLabel(node, std::to_string(info.aid), {60, 16});
	}

private:
	AllianceInfo info_;
};

} // namespace

AllianceFinder::AllianceFinder(Node &screen) : View(screen)
{
	child<EditBox>("editboxNewName")->setMaxLength(allianceRead::getNameLimit());
	// Searches when the entry is finished, not at each change of the text.
	child<EditBox>("editboxNewName")->addEditBoxEventListener([this](EditBox &, EditBoxEvent event) {
		if (event == EditBoxEvent::returned)
			search();
	});
	child<Button>("btnSearch")->setClickCallback([this] { search(); });
	child<Button>("btnFilter")->setClickCallback([] { gUIMgr->showBox("AllianceFilterView"); });
}

void AllianceFinder::recommend()
{
	ctrl<AllianceCtrl>().getRecommendAlliance();
}

void AllianceFinder::listenFor(const Owner &screen)
{
	listen(screen, "MESSAGE_ALLIANCE_RECOMMEND", [this](const Value &message) { showList(message, true); });
	listen(screen, "MESSAGE_ALLIANCE_SEARCHLIST", [this](const Value &message) { showList(message, false); });
	listen(screen, "MESSAGE_ALLIANCE_FASTJOIN", showFound);
	listen(screen, "MESSAGE_ALLIANCE_MEMBERLIST", [this](const Value &message) { showDetail(message); });
	listen(screen, "MESSAGE_ALLIANCE_WHOLEINFO", [this](const Value &message) {
		auto info = fromRecord<AllianceInfo>(message["allianceInfo"]);
		// Only rows in use can be refreshed. The id is cast to int just as when showList() set the
		// tag, so that both sides match. init() ignores its index, hence the 0.
		for (const Ref<Node> &row : child("ScrollView")->as<commonAutoScrollList>()->getChildrenByUse())
			if (row->getTag() == int(info.aid))
				row->as<AllianceRecommendListItem>()->init(info, 0);
	});
}

void AllianceFinder::search()
{
	// An entry of blanks alone counts as empty and brings the recommendations instead of a search.
	std::string text = engine::withoutBlanks(child<EditBox>("editboxNewName")->getString());
	if (text.empty())
		recommend();
	else if (shieldedWordsRead::isNameShieldWord(text))
		ZadaDShowMsgTip(i18nt(810070));
	else
		ctrl<AllianceCtrl>().searchAlliance(text);
}

void AllianceFinder::showList(const Value &message, bool isRecommendation)
{
	auto found = fromRecord<std::vector<AllianceInfo>>(message["allianceList"]);
	child("nodeNobody")->setVisible(found.empty());
	// onNobody is optional, and calling an empty std::function would throw.
	if (found.empty() && onNobody)
		onNobody();
	auto list = child("ScrollView")->as<commonAutoScrollList>();
	list->updateScrollView(cellsOf<AllianceRecommendListItem>(
		child("nodeItem"), found, [this](AllianceRecommendListItem &row, const AllianceInfo &info, int) {
			row.node.setTag(int(info.aid));
			// The callbacks take a copy of the record, since found is gone when this method
			// returns and the taps come later.
			for (const char *name : {"btnDetail", "btnView"})
				row.child<Button>(name)->setClickCallback([this, info] { askDetail(info); });
		}));
	list->jumpIndexToTop();
	// Recommendations don't answer the typed name, so it is cleared. After a search it stays, to
	// be corrected or sent again.
	if (isRecommendation)
		child<EditBox>("editboxNewName")->setString("");
}

// Only the last request counts. If alliance 7 is tapped and then 9 before any answer, pending_
// holds 9: the members of 7 are ignored when they come, and those of 9 open the box.
void AllianceFinder::askDetail(const AllianceInfo &info)
{
	pending_ = info;
	ctrl<AllianceCtrl>().reqMemberList(info.aid); // they come and go
}

void AllianceFinder::showDetail(const Value &message) // others may have asked for others
{
	// The exchange empties pending_ as it hands the record over, so a second answer for the same
	// alliance doesn't open another box.
	if (pending_ && message["aid"] == pending_->aid)
		gUIMgr->showBox<AllianceDetailView>({*std::exchange(pending_, {}), fromRecord<AllianceMembers>(message["memberList"])});
}

// Needs no pending_ record, as this message brings the alliance and its members together. Without
// an alliance in it, only a toast appears.
void AllianceFinder::showFound(const Value &message)
{
	if (message["allianceInfo"])
		gUIMgr->showBox<AllianceDetailView>(
			{fromRecord<AllianceInfo>(message["allianceInfo"]), fromRecord<AllianceMembers>(message["memberList"])});
	else
		ZadaDShowMsgTip(i18nt(810096));
}

} // namespace game::alliance
