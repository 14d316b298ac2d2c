/*
 * Lets the player look through the partners and see where each can be met. refresh turns the
 * controller's partner list into records for the wheel, or asks for the list if it is not there.
 * The wheel reports a record to showPartner, which sets partnerID_, sex_ and places_ for the
 * buttons and for showAreas. Changing the gender alters sex_, the figure and the names alone. From
 * here the player goes on to an area or to the assigning of a meeting.
 */
#include "app/common/UnlockLogic.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/peopleRead.h"
#include "app/common/read/visitRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/VisitDef.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/mainBars/topBarPanel.h"
#include "app/game/visits/VisitAssignView.h"
#include "app/game/visits/VisitBuildItem.h"
#include "app/game/visits/VisitBuildView.h"
#include "app/game/visits/VisitConfig.h"
#include "app/game/visits/visitLooks.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "server/PlayerEnum.h"

namespace game {

// All partners whom visits can meet: where each of them is, as man and as woman, and a way to meet one there.
class VisitPartnerView : public topBarPanel {
public:
	explicit VisitPartnerView(Node &layout);
	void onInit(const Args &) { refresh(); }

private:
	void onMessageListener() override;
	void onRestore() override { refresh(); }
	void refresh();
	void showPartner(const VisitBuildItem::Record &record);
	void showAreas();
	void onBtnChangeGender();
	void onBtnBuild(int areaID);

	VisitRoleWheel *wheel = child("RoleScrollView")->as<VisitRoleWheel>();
	VisitFigure *figure = child("imageAvatar")->as<VisitFigure>();
	// Stays 0 until the wheel has reported a partner.
	int64_t partnerID_ = 0;
	int sex_ = 0;
	bool isChanging_ = false;
	std::vector<VisitMeeting> places_; // of this partner
};

const Screen<VisitPartnerView> visitPartnerViewScreen{"VisitPartnerView"};

VisitPartnerView::VisitPartnerView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(3, 981003);
	child<Button>("btnChangeGender")->setClickCallback([this] { onBtnChangeGender(); });
	// partnerID_ and places_ are read at the click, so the view opens for the partner shown at
	// that time.
	child<Button>("btnEncounter")->setClickCallback([this] { gUIMgr->show<VisitAssignView>({partnerID_, places_}); });
	constexpr double margin = 65;
	// The wheel gets its item and its callback here, before refresh gives it records.
	wheel->init(child("nodeRoleItem"), margin, [this](const VisitBuildItem::Record &record) { showPartner(record); });
}

void VisitPartnerView::onMessageListener()
{
	listen("MESSAGE_SERVER_VISIT_PARTNER_LIST", [this] { refresh(); });
	// Asks for the list anew and leaves the redrawing to the message above.
	listen("MESSAGE_SERVER_VISIT_BUILD_ASSIGN", [] { ctrl<VisitCtrl>().requestGetCompanionData(); });
}

// Collects the places of one partner. A row without unlock is no place; for the others the row's
// conditions and the area's are joined, so one of the first and two of the second give a list of
// three.
static std::vector<VisitMeeting> placesOf(int64_t partnerID)
{
	std::vector<VisitMeeting> places;
	for (const Value &row : visitRead::visitCharacter())
		if (row["partnerID"] == partnerID && row["unlock"]) {
			// The pushes below go to a copy, so the row keeps its own conditions.
			Value conditions = row["unlock"].clone(); // the area has its own
			for (const Value &condition : visitRead::getAreaCfg(row["areaID"].toInt())["unlock"].items())
				conditions.push(condition);
			places.push_back({row["areaID"].toInt(), conditions});
		}
	return places;
}

void VisitPartnerView::refresh()
{
	auto &partners = ctrl<VisitCtrl>().getPartnerList();
	// Without a list the request is made, and MESSAGE_SERVER_VISIT_PARTNER_LIST leads back here.
	if (!partners)
		return ctrl<VisitCtrl>().requestGetCompanionData();
	std::vector<VisitBuildItem::Record> records;
	for (auto &[partnerID, beauty] : *partners) {
		VisitBuildItem::Record record{.characterType = VisitDef::CharacterType::PARTNER, .partnerID = partnerID};
		std::vector<VisitMeeting> places = placesOf(partnerID);
		// A later place replaces the one held for as long as that is locked. Locked, open, locked
		// ends with the second; if all are locked the last one stays, and without places unlock
		// remains empty.
		for (const VisitMeeting &place : places) // one where the two can meet is enough
			if (!record.unlock || !UnlockLogic::isUnlock(record.unlock))
				record.unlock = place.unlock;
		records.push_back(record);
	}
	wheel->showRecords(std::move(records));
}

// sex_ starts again from the partner's own, so a look changed for one partner is not carried over
// to the next. places_ must be set before showAreas reads it.
void VisitPartnerView::showPartner(const VisitBuildItem::Record &record)
{
	partnerID_ = record.partnerID;
	sex_ = ctrl<BeautyCtrl>().getPartnerSex(partnerID_);
	places_ = placesOf(partnerID_);
	figure->show(VisitBuildItem::avatarOf(record));
	child<Sprite>("iconCamp")->setSpriteFrame(gemRead::get_iconCamp(beautyRead::getBeautyFaction(partnerID_)), false);
	setLocalString(child<Label>("labBeautyName"), visits::partnerName(partnerID_));
	child("nodeClickStar")
		->as<heroQualityItem>()
		->init({.rarity = beautyRead::getBeautyRarity(partnerID_), .forceDoLayout = true});
	UIUtil::createSpriteResourceTip(child("nodeClickStar"), {}, {.title = i18nt(790001), .desc = i18nt(790002)});
	showAreas();
}

void VisitPartnerView::showAreas()
{
	// One open place makes isAnywhere true and shows btnEncounter. One unmet PARTNER condition at
	// any place makes mustBeMet true, and the hint then replaces the buildings.
	bool mustBeMet = false, isAnywhere = false;
	for (const VisitMeeting &place : places_) {
		isAnywhere |= UnlockLogic::isUnlock(place.unlock);
		for (const Value &condition : place.unlock.items())
			mustBeMet |= condition.at(1) == int(ConditionTypeEnum::PARTNER) && !UnlockLogic::isUnlock(Value::list({condition}));
	}
	child("nodeMeetLimit")->setVisible(mustBeMet);
	setLocalString(child<Label>("labMeetLimit"), i18nt(449067, {{"name", visits::partnerName(partnerID_, sex_)}}));
	child("nodeMeetBuild")->setVisible(!mustBeMet);
	child("btnEncounter")->setVisible(isAnywhere);
	// The layout fixes the number of rows: with three rows and two places the third is hidden.
	const NodeList &rows = child("nodeBuilds")->getChildren();
	for (size_t i = 0; i < rows.size(); i++) {
		rows[i]->setVisible(i < places_.size());
		if (i >= places_.size())
			continue;
		int areaID = places_[i].areaID;
		bool isOpen = UnlockLogic::isUnlock(places_[i].unlock);
		childOf<Sprite>(*rows[i], "iconBuild")->setSpriteFrame(visitRead::getAreaCfg(areaID)["iconBuild"].toText(), false);
		Ref<Label> label = childOf<Label>(*rows[i], "labBuild");
		setLocalString(label, isOpen ? visits::nameWithLevel(areaID, ctrl<VisitCtrl>().getBuildingLevel(areaID))
									 : VisitConfig::getLockStr(places_[i].unlock));
		label->setFontModelName(isOpen ? "15_GONGNENGLEI" : "24_JINGSHI");
		Ref<Button> button = childOf<Button>(*rows[i], "btnBuild");
		button->setActionTarget(childOf<Node>(*rows[i], "iconBuild"));
		button->enableClickAction(true, 0.9);
		// onBtnBuild plays the sound itself, as it differs for an area that is still locked.
		button->enableClickSound(false);
		button->setClickCallback([this, areaID] { onBtnBuild(areaID); });
	}
	forceDoLayout(*child("nodeBuilds"));
}

// Only to look at: who the partner is stays as it was.
void VisitPartnerView::onBtnChangeGender()
{
	if (isChanging_ || !partnerID_) // the list may not have come yet
		return;
	sex_ = sex_ == SexEnum::MALE ? SexEnum::FEMALE : SexEnum::MALE;
	// Holds off further presses for the next 0.3 s.
	isChanging_ = true;
	figure->show(ctrl<BeautyCtrl>().getBeautyAvatarCfg(partnerID_, sex_)["avatarID"].toInt());
	setLocalString(child<Label>("labBeautyName"), visits::partnerName(partnerID_, sex_));
	setLocalString(child<Label>("labMeetLimit"), i18nt(449067, {{"name", visits::partnerName(partnerID_, sex_)}}));
	node.after(0.3, [this] { isChanging_ = false; });
}

// Asks about the area alone: a place whose label names a condition of the partner can still be
// opened if its area is unlocked.
void VisitPartnerView::onBtnBuild(int areaID)
{
	if (!VisitConfig::unlockSys.isUnlock(areaID)) {
		soundAux->playClickError();
		return ZadaDShowMsgTip(VisitConfig::unlockSys.getUnlockDesc(areaID));
	}
	soundAux->playClick();
	// show may give nothing back, and then there is no area view to turn to this partner.
	if (auto area = gUIMgr->show<VisitBuildView>({areaID}))
		area->showVisitCharacter(visitRead::getPartnerCharacterID(areaID, partnerID_));
}

} // namespace game
