/*
 * Leads the player between the city and the world map, and holds helpers for levels, buildings,
 * pictures and overlays. The ways either send a message to the screen that is shown or send
 * MESSAGE_MAINSCEN_ONSHOW; its listener here opens the right screen and then passes on what was
 * carried in otherData. currentMapKindomID is shared by the ways and the kingdom helpers, and 0 in
 * it means that no map has been shown yet.
 */
#include "app/game/gameFlow/mgr/worldMapDefine.h"

#include "app/common/ShaderUtil.h"
#include "app/common/gameMessageManager.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/effects.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/gameDefines.h"
#include "app/game/commonView/lists/bringIntoView.h"
#include "app/game/gameFlow/ctrl/gModuleMgr.h"
#include "app/game/mainBars/UIMgrAux.h"
#include "engine/base/Random.h"
#include "engine/media/DeviceFacts.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"

#include <climits>

namespace game {

WorldMapDefine *worldMapDefine = nullptr;

namespace {

const Manager<WorldMapDefine> worldMapDefineEntry{"worldMapDefine", Stage::BEFORE};

Value player()
{
	return gModuleMgr::getObject("gametop")["playertop_"];
}
Value ask(const char *module, const char *operation, const ValueList &arguments = {})
{
	return ZadaDGetCtrl(module)[operation].call(arguments);
}

// The city lies below everything; a map is a screen over it.
UIMgr::ViewPtr shownMap()
{
	return gUIMgr->getByName("worldMapView");
}
bool isCityShown()
{
	auto top = gUIMgr->getStackTop();
	return top && top->_name == "MainCityView";
}

// Copies just the named fields, so the rest of data isn't sent on.
Value messageOf(const char *name, const Value &data, std::initializer_list<const char *> fields)
{
	Value message = Value::table({{"msg", name}});
	for (const char *field : fields)
		message.set(field, data[field]);
	return message;
}

// The listener in onMessageRegister takes otherData up again after it has asked for the city: a
// msg in it is sent, a bid is pointed at.
void openCity(const Value &otherData)
{
	send("MESSAGE_MAINSCEN_ONSHOW", {{"viewType", int(VIEW_TYPE_CITY)}, {"otherData", otherData}});
}

} // namespace

WorldMapDefine::~WorldMapDefine()
{
	if (worldMapDefine == this)
		worldMapDefine = nullptr;
}

void WorldMapDefine::s1()
{
	worldMapDefine = this;
}

// A building is shown as guides show one: it comes into view, and a finger points at it.
void WorldMapDefine::onMessageRegister()
{
	listen(*this, "MESSAGE_MAINSCEN_ONSHOW", [](const Value &message) {
		if (message["viewType"] == int(VIEW_TYPE_MAP)) {
			gUIMgr->show("worldMapView", message["otherData"]);
			return;
		}
		UIMgrAux::showMainScene("MainCityView");
		Value data = message["otherData"];
		// A msg goes before a bid, so data with both is only sent on. The test for the city
		// matters: without it ZadaDGotoCityBuild would call openCity, which sends this very
		// message again, round and round.
		if (data["msg"])
			gMessage->send(data);
		else if (data["bid"] && isCityShown()) // else there is nothing to go to
			ZadaDGotoCityBuild(data);
	});
	listen(*this, "MESSAGE_MAINCITYVIEW_OFFSET_BUILD_TIP_HAND", [](const Value &message) {
		auto city = gUIMgr->getByName("MainCityView");
		std::string building = message["bid"].toText();
		if (!city || building.empty())
			return;
		Ref<Node> target = city->gameGuide_getTarget(building);
		if (!target)
			return;
		bringIntoView(*target);
		auto finger = ZadaDFingerAction({.times = 1});
		Size size = target->getContentSize();
		finger->setPosition(size.width / 2, size.height / 2);
		target->addChild(finger, 100);
		// The callback holds a plain reference, as a Ref would let the finger keep itself alive.
		finger->after(5, [&finger = *finger] { finger.removeFromParent(); });
	});
}

int WorldMapDefine::getKingdomMapClassByKingdomId(int kingdomID) const
{
	// 0 asks for the kingdom that is shown.
	int id = kingdomID ? kingdomID : currentMapKindomID;
	// The bounds belong to the class below: 1000 is normal and 1001 legendLord, 2000 is legendLord
	// and 2001 pyramid, 3001 is remains. An id of 0 is normal.
	return id > 3000   ? gKingdomClassType::remains
		   : id > 2000 ? gKingdomClassType::pyramid
		   : id > 1000 ? gKingdomClassType::legendLord
					   : gKingdomClassType::normal;
}

// --- ways

bool ZadaDGotoWorldMapPoint(const WorldMapGoal &goal)
{
	int kingdom = goal.kingdomID ? goal.kingdomID : player()["getMapID"].call().toInt();
	int &shown = worldMapDefine->currentMapKindomID;
	// Whether the map is opened anew even though one is shown; otherwise the shown one is just
	// told where to go.
	bool isChange = goal.inPyramid;
	if (kingdom != shown) {
		// With no map shown so far, the controller says which class the player comes from, and
		// normal stands in for a missing answer.
		int to = worldMapDefine->getKingdomMapClassByKingdomId(kingdom),
			from = shown ? worldMapDefine->getKingdomMapClassByKingdomId()
						 : ask("kingdomMapCtrl", "getKingdomClass").toInt(gKingdomClassType::normal);
		bool isApart = to == gKingdomClassType::pyramid || to == gKingdomClassType::remains;
		if (to != from) {
			bool isOpenLand = !isApart && from != gKingdomClassType::pyramid && from != gKingdomClassType::remains;
			// Between normal and legendLord anybody may pass: 12 to 1005 is open. Into pyramid or
			// remains, as from 12 to 2001, it takes inPyramid or an anchor. From those back to
			// open land, as from 2001 to 12, only inPyramid helps, and an anchor is refused too.
			isChange = goal.inPyramid || isOpenLand || (isApart && ZadaDIsAnchor());
			if (!isChange) {
				ZadaDShowMsgTip(i18nt("common_text_3249"));
				return false;
			}
		} else if (isApart && !goal.inPyramid) {
			// Within pyramid or remains the kingdom stays: with 2001 shown and 2002 asked for, the
			// tile is sought in 2001.
			kingdom = shown;
		}
	}
	Point tile = goal.tilePoint.value_or(Point());
	// A goal without a tile means the player's own city.
	if (!goal.tilePoint) {
		Value own = ask("cityCtrl", "getCurCityPos");
		tile = {own["x"].toReal(), own["y"].toReal()};
	}
	// Written through the reference into worldMapDefine before the messages go out, so that their
	// listeners read the new kingdom. A kingdom of 0 leaves the old one.
	if (kingdom)
		shown = kingdom;
	Value data = Value::table({{"kingdomID", kingdom},
							   {"tilePoint", Value::table({{"x", tile.x}, {"y", tile.y}})},
							   {"isSelected", goal.isSelected},
							   {"layInstance", goal.layInstance},
							   {"layInstanceData", goal.layInstanceData}});
	if (shownMap() && !isChange) {
		data.set("msg", "MESSAGE_WORLD_MAP_GOTO_TILEPOINT");
		gMessage->send(data);
	} else {
		send("MESSAGE_MAINSCEN_ONSHOW", {{"viewType", int(VIEW_TYPE_MAP)}, {"otherData", data}});
	}
	return true;
}

void ZadaDGotoWorldMoveLine(const Value &moveLineID, bool isHideMenu, const Value &queueData)
{
	send("MESSAGE_WORLD_MAP_SHOW_TROOPTIP", {{"moveLineID", moveLineID}, {"isHideMenu", isHideMenu}, {"queueData", queueData}});
}

void ZadaDGotoCityBuild(const Value &data)
{
	// When another screen is on top, the whole data travels through openCity, and the listener
	// calls this function again once the city is on top. That second call sends the message with
	// the four fields.
	if (isCityShown())
		gMessage->send(messageOf("MESSAGE_MAINCITYVIEW_OFFSET_BUILD_TIP_HAND", data, {"offsetType", "bid", "iid", "isLockArea"}));
	else
		openCity(data);
}

void ZadaDGotoCityBuildMove(const Value &data)
{
	if (isCityShown())
		send("MESSAGE_MAINCITYVIEW_ENTER_MOVE_MODE");
	else
		openCity(data);
}

void ZadaDGoToMainCityAndSendMsg(const Value &message)
{
	// The message needs its msg field for the way through openCity, where the listener sends it on
	// by that field.
	if (isCityShown())
		gMessage->send(message);
	else
		openCity(message);
}

std::optional<Point> ZadaDGetClosestInstanceInWorldMap(const Value &kind, bool moveto, bool havePlayer, const Value &param)
{
	auto view = shownMap();
	// A missing view casts to null, and then nothing is found and nobody moves. The view is held
	// in a variable of its own so that the map outlives the question.
	auto map = dynamic_cast<const WorldMap *>(view.get());
	auto found = map ? map->getClosestInstanceFromManager(kind, havePlayer, param) : std::nullopt;
	if (found && moveto)
		ZadaDGotoWorldMapPoint({.tilePoint = found, .isSelected = true});
	return found;
}

Point ZadaDGetDisplayCenterWorldMapPoint()
{
	auto view = shownMap();
	auto map = dynamic_cast<const WorldMap *>(view.get());
	// With no map shown the answer is a default Point.
	return map ? map->getDisplayCenterTilePoint() : Point();
}

// --- the player's realm

bool ZadaDIsAnchor(bool noDebug)
{
	// On a desktop everybody counts as an anchor, unless noDebug asks for the status alone.
	return ask("lordInfoCtrl", "getAnchorStatus") == 1 || (!noDebug && device().isDesktop());
}
int ZadaDGetCastleLv()
{
	return ask("cityCtrl", "getCastleLevel").toInt();
}
int ZadaDGetLordLv()
{
	return ask("lordInfoCtrl", "getLordInfo")["base"]["level"].toInt();
}
VipState ZadaDGetVipLv()
{
	Value vip = ask("lordInfoCtrl", "getVip");
	// The controller answers with a list: the level first, the flag second.
	return {vip.at(1).toInt(), vip.at(2).toBool()};
}
int ZadaDGetKingdomLv()
{
	return ZadaDGetCastleLv(); // the kingdom grows with its castle
}
std::string ZadaDGetKingdomName(int kingdomID)
{
	Value answer = ask("kingdomCtrl", "isFoundKingdomID", {kingdomID});
	// The answer is a list of whether the kingdom was found and its record. One that isn't found
	// goes by its number.
	return answer.at(1).toBool() ? answer.at(2)["kname"].toText() : std::to_string(kingdomID);
}
bool ZadaDIsSelfKing()
{
	return worldMapDefine->kingdomStatus == gKingStatus::king;
}
bool ZadaDIsLookMyKingdom()
{
	int shown = worldMapDefine->currentMapKindomID;
	// Before a map has been shown, the kingdom counts as the player's own.
	return !shown || shown == player()["getKingdomID"].call().toInt();
}

// --- buildings

int ZadaDGetBuildTypeByIndex(const Value &index)
{
	int64_t number = index.toWhole();
	// The answer is 1 or 0, with both ends of the range included.
	return number >= 1100 && number <= 1199;
}
int ZadaDGetBuildTypeByBid(const Value &bid)
{
	int64_t number = bid.toWhole();
	return number >= 200 && number <= 299;
}

bool ZadaDIsFixedBuild(int index)
{
	constexpr int index_LeisureCenter = 1001, index_ResurrectionHall = 1020, index_Material_WorkShop = 1031;
	// 1001 to 1020 with both ends, and 1031; 1021 and 1030 are not among them.
	return (index >= index_LeisureCenter && index <= index_ResurrectionHall) || index == index_Material_WorkShop;
}

WarLevel ZadaDGetBuildWarLv(int level)
{
	if (level < CASTLE_MAXLV_NOWAR)
		return {false, level, std::to_string(level)};
	// Ten levels past CASTLE_MAXLV_NOWAR make one war level: 20 past it gives 2. The first nine
	// past it, and the limit itself, give war 0, are shown as the limit and don't count as war
	// levels.
	int war = (level - CASTLE_MAXLV_NOWAR) / 10, shown = war > 0 ? war : CASTLE_MAXLV_NOWAR;
	std::string description = std::to_string(shown);
	// The last digit of the level is told as tenths on the way to the next: 3 becomes 30%.
	if (level % 10 != 0) {
		std::string percent = i18n("common_text_1470", Value::table({{"num", level % 10 * 10}, {"char", "%"}}));
		description = i18n("common_text_2482", Value::table({{"title", shown}, {"des", percent}}));
	}
	return {war > 0, shown, description};
}

// --- pictures

Ref<Node> ZadaDSetVipImage(int level, const Ref<Node> &image)
{
	constexpr const char *name = "fnt_vip_num_lv";
	std::string text = std::to_string(std::clamp(level, VIP_MIN_LV, VIP_MAX_LV));
	// An image that is handed in is used again if it has the label; without the label it comes
	// back as it was.
	Ref<Node> shown = image;
	Ref<Label> label = shown ? shown->find<Label>(name) : nullptr;
	if (!shown) {
		label = make<Label>("", 40.0, "res/fonts/pve_fnt_title.fnt");
		label->setAnchorPoint({0, 0});
		label->setScale(0.5);
		shown = make<Sprite>("bg_transparent.png");
		shown->addChild(label, 0, name);
	}
	if (label) {
		label->setString(text);
		// The label is drawn at half its size, so the node takes half too: a label of 60 by 40
		// makes it 30 by 20.
		shown->setContentSize(label->getContentSize() * 0.5);
	}
	return shown;
}

Ref<Node> ZadaDGetVIPEffectByLv(const Ref<Node> &target, int level)
{
	constexpr const char *behind = "effect_vip_bling_bg", *above = "effect_vip_bling_top";
	if (level < MIN_VIP_LV_EFFECT)
		return target;
	// Both go by name before new ones come, so that repeated calls don't pile effects up.
	for (const char *name : {behind, above})
		if (auto former = target->childByName(name))
			former->removeFromParent();
	auto glow = [](const char *plist, Point scale, double rotate = 0) {
		return EffectEntry{.plist = plist, .scale = scale, .rotate = rotate};
	};
	struct Band {
		int first, last;
		std::vector<EffectEntry> background, top;
	};
	// Both ends of a band belong to it, and the last band is open upwards. A level that lies in no
	// band gets no effect.
	const Band bands[] = {
		{MIN_VIP_LV_EFFECT, VIP_LV8_EFFECT - 1, {}, {glow("et_vip_04_07.plist", {0.66, 0.66})}},
		{VIP_LV8_EFFECT,
		 VIP_LV8_EFFECT,
		 {},
		 {glow("et_vip_08_01.plist", {0.88, 0.32}), glow("et_vip_08_02.plist", {0.754, 0.787})}},
		{VIP_LV9_EFFECT,
		 VIP_LV9_EFFECT,
		 {glow("et_vip_09_01.plist", {1.24, 0.53})},
		 {glow("et_vip_09_02.plist", {0.858, 0.625}), glow("et_vip_09_03.plist", {0.655, 0.655})}},
		{VIP_LV10_EFFECT,
		 VIP_LV15_EFFECT,
		 {},
		 {glow("et_shengdancb_01.plist", {0.364, 1.48}, -80.4), glow("et_vip_10_01.plist", {0.67, 0.92}),
		  glow("et_vip_08_02.plist", {0.67, 0.67})}},
		{SVIP_LV1_EFFECT,
		 SVIP_LV4_EFFECT - 1,
		 {glow("et_svip_01_01.plist", {1.55, 0.68})},
		 {glow("et_svip_01_02.plist", {0.645, 0.645}), glow("et_svip_01_03.plist", {1.11, 0.83})}},
		{SVIP_LV4_EFFECT,
		 SVIP_LV7_EFFECT - 1,
		 {glow("et_vip_09_01.plist", {1.24, 0.53})},
		 {glow("et_svip_02_01.plist", {0.716, 0.716}), glow("et_shengdancb_01.plist", {0.39, 1.8}, -80.4)}},
		{SVIP_LV7_EFFECT,
		 INT_MAX,
		 {glow("et_svip_01_01.plist", {1.56, 0.51})},
		 {glow("et_svip_03_01.plist", {0.687, 0.678}, 180.75), glow("et_svip_03_02.plist", {1.01, 0.9}),
		  glow("et_svip_03_03.plist", {1.44, 1.44}), glow("et_shengdancb_01.plist", {0.39, 2.06}, -80.4)}},
	};
	for (const Band &band : bands) {
		if (level < band.first || level > band.last)
			continue;
		Size size = target->getContentSize();
		// The background goes to z -2 and the top to 2, each centred and under the name by which
		// the next call removes it.
		for (auto [entries, name, z] : {std::tuple(&band.background, behind, -2), std::tuple(&band.top, above, 2)}) {
			auto effect = ZadaDCreateEffectNode(*entries);
			effect->setPosition(size.width / 2, size.height / 2);
			target->addChild(effect, z, name);
		}
		break;
	}
	return target;
}

Ref<Node> ZadaDGetAllianceFlagByFid(int flagID, bool isGray)
{
	std::string number = std::to_string(flagID);
	// A single digit is padded: 7 gives allianceFlagNode_07, 12 gives allianceFlagNode_12.
	Ref<Node> flag = ZadaDCreatAnimation("allianceFlagNode_" + std::string(number.size() < 2 ? "0" : "") + number);
	if (!flag || !isGray)
		return flag;
	// In grey, Image_flag alone stays visible among the direct children.
	for (const Ref<Node> &part : NodeList(flag->getChildren()))
		if (part->getName() == "Image_flag")
			ZadaDSetNodeGray(*part, true);
		else
			part->setVisible(false);
	return flag;
}

Ref<Sprite> ZadaDCreateTroopNode(const std::string &picture)
{
	auto troop = make<Sprite>(picture);
	troop->setOpacity(0);
	// The lower end of the pulse, different for each troop: 5 gives 127.5, half of the full 255,
	// and 8 gives 204.
	double faint = randomWhole(5, 10) * 25.5;
	// Turning and pulsing start after the fade-in, because the pulse sets the opacity as well and
	// would fight with it.
	troop->run(sequence({fadeIn(0.5), call([&troop = *troop, faint] {
							 troop.setRotation(randomWhole(0, 90));
							 troop.run(forever(rotateBy(2, 60)));
							 troop.run(forever(sequence({fadeTo(1, faint), fadeTo(1, 255)})));
						 })}));
	return troop;
}

// --- over the map

static Ref<Node> overlay(const char *name, int z, const std::function<Ref<Node>()> &made)
{
	// Without a UI root there is no overlay, so callers must expect nothing back.
	if (!gUIMgr || !gUIMgr->getRoot())
		return {};
	Node &scene = director().scene();
	Ref<Node> found = scene.childByName(name);
	if (!found) {
		// Made once and then found on the scene by its name. It starts hidden, and the caller
		// shows it; one found again keeps the visibility it was left with.
		found = made();
		found->setVisible(false);
		scene.addChild(found, z, name);
	}
	return found;
}

Ref<Node> ZadaDGetWorldMapFaceToDistanceNode()
{
	// z 3 puts the arrow below the red frame, which has 7.
	return overlay("faceToDistanceNode", 3, []() -> Ref<Node> {
		auto arrow = make<Sprite>("arrow_public_02");
		arrow->setPosition(director().screen().centre());
		return arrow;
	});
}

Ref<Node> ZadaDGetRedWarnning()
{
	return overlay("redWarnning", 7, []() -> Ref<Node> {
		// The frame is stretched over the real size of the screen, and its height is centred by
		// that size too.
		Size whole = director().screen().realSize;
		auto frame = make<Sprite>("frame_sheer_red_01.png", whole);
		frame->setPosition(director().screen().centre().x, whole.height / 2);
		return frame;
	});
}

} // namespace game
