/*
 * Puts the city's areas on the map as buttons, answers touches on them and lets the heads of
 * partners pop up in turn. The constructor collects all areas in areas_, then binds them;
 * callbacks and running actions hold references into that vector, so it must not grow or be
 * reordered afterwards. A click on an area or a head passes through takeClick(), so that only one
 * of several overlapping buttons acts on it, and leaves through open_. Whether an area counts as
 * open is settled once, in the constructor.
 */
#include "app/game/visits/VisitAreas.h"

#include "app/common/button/HintButton.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/visitRead.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/VisitDef.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/visits/VisitConfig.h"
#include "app/game/visits/visitLooks.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"

namespace game {

namespace {

// By area: the ending of its nodes' names, and when its first head comes.
struct AreaPlace {
	const char *name;
	double headDelay;
};
// The order is the area's ID: row 0 is area 1. isKnown(), buttonOf(), areas_ and showHeads() all
// rely on it, so a new area goes at the end, and the map needs a button of that name.
constexpr AreaPlace places[] = {{"Garden", 0.1}, {"Hotel", 5.9},  {"Market", 3.2}, {"House", 3.2},
								{"Hub", 0.1},    {"Church", 5.9}, {"Wharf", 0.1}};

} // namespace

// Whom one can meet there by now.
static std::vector<int64_t> partnersIn(int areaID)
{
	// Conditions are checked at each call, so two calls may give different lists while the screen
	// is open.
	std::vector<int64_t> partners;
	for (const Value &row : visitRead::getAreaCharacterCfg(areaID))
		if (row["characterType"] == int(VisitDef::CharacterType::PARTNER) && UnlockLogic::isUnlock(row["unlock"]))
			partners.push_back(row["partnerID"].toWhole());
	return partners;
}

bool VisitAreas::isKnown(int areaID)
{
	return areaID >= 1 && areaID <= int(std::size(places));
}

std::string VisitAreas::buttonOf(int areaID)
{
	// Area 3 gives "btnMarket". The ID isn't checked here; a caller that isn't sure of it asks
	// isKnown() first.
	return std::string("btn") + places[areaID - 1].name;
}

VisitAreas::VisitAreas(Node &map, Open open) : baseView(map), open_(std::move(open))
{
	for (int areaID = 1; areaID <= int(std::size(places)); areaID++) {
		Ref<Button> button = child<Button>(buttonOf(areaID));
		// The guide on the main view needs area 1 open even where its condition isn't met yet.
		bool isOpen = VisitConfig::unlockSys.isUnlock(areaID) || (areaID == 1 && gGameGuide->hasGuideOn("VisitMainView"));
		areas_.push_back({.areaID = areaID,
						  .button = button,
						  .shade = childOf<Sprite>(*button, "shade"),
						  .head = childOf<Node>(*button, "VisitPartnerHead"),
						  .isOpen = isOpen});
	}
	// Binding waits until all areas are in: the callbacks keep a reference to their Area, and a
	// later push_back could move the elements away from under it.
	for (Area &area : areas_)
		bind(area);
	updateBuilding();
}

void VisitAreas::bind(Area &area)
{
	Button &button = *area.button;
	button.passDrags(); // the map goes on panning
	button.enableClickSound(false);
	button.setActionTarget(childOf<Node>(button, "bgBuildName"));
	childOf<Sprite>(button, "iconBuild")->setSpriteFrame(visitRead::getAreaCfg(area.areaID)["iconBuild"].toText(), false);
	// The shade wears the same picture as the building. It lights up under a finger, and
	// isTouched() reads its pixels to learn the building's shape.
	area.shade->setSpriteFrame(visitRead::getAreaCfg(area.areaID)["iconBuild"].toText(), false);
	area.shade->setVisible(false);
	area.head->setVisible(false);
	childOf<Node>(button, "bgBuildName")->setVisible(area.isOpen);
	childOf<Node>(button, "bgBuildLock")->setVisible(!area.isOpen);
	childOf<Node>(button, "iconBuild")->setColor(area.isOpen ? Color{255, 255, 255} : Color{120, 120, 140});
	HintButton::extend(area.button, gHintType::SEARCH_BUILD, childOf<Node>(button, "nodeHintPlace"))
		.setHintConditionParam(area.areaID);

	// Moving changes nothing; the end of the touch, however it comes, puts the light out.
	button.setTouchEvent([this, &area](Button &, TouchPhase phase) {
		if (phase == TouchPhase::began)
			area.shade->setVisible(area.isOpen && isTouched(area));
		else if (phase != TouchPhase::moved)
			area.shade->setVisible(false);
	});
	button.setClickCallback([this, &area] {
		// The order matters: a click beside the picture must not use up the shared click, or the
		// building that really lies there would not get it.
		if (!isTouched(area) || !takeClick())
			return;
		if (area.isOpen) {
			soundAux->playClick();
			return open_(area.areaID, 0);
		}
		// isOpen still says closed although the condition is met by now. Telling how to unlock the
		// area would be wrong, so the click is passed over.
		if (VisitConfig::unlockSys.isUnlock(area.areaID)) // since the screen was opened
			return;
		soundAux->playClickError();
		ZadaDShowMsgTip(VisitConfig::unlockSys.getUnlockDesc(area.areaID));
	});
}

// On its picture, or on the sign with its name.
bool VisitAreas::isTouched(const Area &area) const
{
	// Alpha must be above 25.5 of 255, so nearly transparent pixels around the building don't
	// count.
	constexpr double least = 0.1 * 255;
	// The place where the finger came down decides, not where it was lifted. It is turned into the
	// sign's and the shade's own coordinates before each test.
	Point at = area.button->getTouchBeganPosition();
	Ref<Node> sign = childOf<Node>(*area.button, "bgBuildName");
	Size size = sign->getContentSize();
	return Rect{0, 0, size.width, size.height}.contains(sign->toNode(at)) ||
		   area.shade->pixelAt(area.shade->toNode(at)).a > least;
}

// The areas' buttons overlap, and heads stand over them: what lies on top hears a click first, and has it.
bool VisitAreas::takeClick()
{
	// The first caller finds false, leaves true behind and wins; others find true and are turned
	// away.
	if (std::exchange(isTaken_, true))
		return false;
	// Released by a timer and not right here, since the other buttons under the same click have
	// yet to ask.
	node.after(0, [this] { isTaken_ = false; });
	return true;
}

void VisitAreas::updateBuilding()
{
	for (const Area &area : areas_) {
		int level = ctrl<VisitCtrl>().getBuildingLevel(area.areaID);
		// Both signs get the text, the closed area's and the open one's, as only one of them is
		// visible.
		for (const char *sign : {"labelLock", "labelBuildname"}) {
			Ref<Label> label = childOf<Label>(*area.button, sign);
			setLocalString(label, visits::nameWithLevel(area.areaID, level));
			// At the highest level the font changes. Below it the label's font is left alone.
			if (level >= visitRead::getAreaCfg(area.areaID)["lvLimit"].toInt())
				label->setFontModelName("58_XIAOGUOZI");
		}
		area.button->as<HintButton>()->forceUpdate();
	}
}

void VisitAreas::fadeIn()
{
	for (const Area &area : areas_) {
		// Opacity has to cascade, or the button's signs and picture would not fade along with it.
		area.button->setCascadeOpacityEnabledEx(true);
		area.button->setOpacity(0);
		area.button->run(engine::fadeIn(0.4));
	}
}

void VisitAreas::flash(int areaID)
{
	if (!isKnown(areaID))
		return;
	const Ref<Sprite> &shade = areas_[size_t(areaID) - 1].shade;
	// Made transparent before it is shown, so that it doesn't flash up at full strength. The last
	// step restores opacity 255 while hidden: a touch merely makes the shade visible and would
	// otherwise light up nothing.
	shade->run(sequence({delay(0.8), fadeTo(0, 0), show(), engine::fadeIn(0.4), fadeOut(0.4), hide(), fadeTo(0, 255)}));
}

void VisitAreas::newPartners(const std::vector<VisitLevelUp> &levelUps)
{
	for (const VisitLevelUp &one : levelUps)
		if (!one.addPartners.empty())
			return showHeads();
}

void VisitAreas::showHeads()
{
	if (gGameGuide->hasGuideOn("VisitMainView"))
		return;
	for (Area &area : areas_) {
		// Ends both the first wait and the endless round of an earlier call, since both run on the
		// head itself; otherwise two rounds would work on it at once.
		area.head->stopAllActions();
		area.head->setVisible(area.isOpen);
		area.head->setCascadeOpacityEnabledEx(true);
		area.head->setScale(0);
		area.head->setOpacity(0);
		area.seen = 0;
		if (!area.isOpen || partnersIn(area.areaID).empty())
			continue;
		Ref<Action> in = together({sequence({scaleTo(0.3, 1.25), scaleTo(0.1, 1)}), engine::fadeIn(0.3)});
		Ref<Action> out = together({scaleTo(0.3, 0), fadeOut(0.3)});
		// A round takes 0.1 + 0.4 + 3 + 0.3 + 4.1 = 7.9 seconds, with the head up for about 3.7 of
		// them. The differing first delays keep the areas from all showing heads together. The
		// next partner is put in while the head is still scaled to 0.
		Ref<Action> round = sequence({call([this, &area] { showNext(area); }), delay(0.1), in, delay(3), out, delay(4.1)});
		// The first delay stands outside the endless part, so it is waited for only once.
		area.head->run(
			sequence({delay(places[area.areaID - 1].headDelay), call([head = area.head, round] { head->run(forever(round)); })}));
	}
}

// All in their order, and the first one once more.
void VisitAreas::showNext(Area &area)
{
	std::vector<int64_t> partners = partnersIn(area.areaID);
	if (partners.empty()) // they have gone since
		return;
	// With three partners, seen runs 1, 2, 3, 4 and place 1, 2, 3, 0, which gives indexes 0, 1, 2
	// and 0 again; then it starts over. A single partner always gives index 0. Since partners are
	// counted anew each time, the index stays in range when the list changes.
	size_t place = ++area.seen % (partners.size() + 1);
	int64_t partnerID = partners[place ? place - 1 : 0];
	int avatar = visitRead::partnerCharacterRoleImgeID(area.areaID, partnerID, ctrl<BeautyCtrl>().getPartnerSex(partnerID));
	childOf<Sprite>(*area.head, "imgHead")->setSpriteFrame(resourceRead::getAvatarHeadL(avatar), false);
	Ref<Button> button = childOf<Button>(*area.head, "btnTouch");
	button->passDrags();
	// Set again for each head, because the callback carries the partner who is shown now.
	button->setClickCallback([this, &area, partnerID] {
		if (takeClick())
			open_(area.areaID, visitRead::getPartnerCharacterID(area.areaID, partnerID));
	});
}

} // namespace game
