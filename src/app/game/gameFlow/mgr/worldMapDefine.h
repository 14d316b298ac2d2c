#pragma once

#include "app/game/gameFlow/mgr/GameMgr.h"
#include "engine/base/Enum.h"
#include "engine/draw/Sprite.h"

namespace game {

ENUM(gKingdomClassType, normal = 1, legendLord, pyramid, remains);
ENUM(gKingStatus, none = 0, king);
ENUM(worldMapLayInstanceTypeDef, layInstanceNone = 0, layInstanceMove);

// Sends the player to places of a world map and to buildings of his city by messages, as older screens do it; newer ones jump
// with SystemJumpCtrl. Which kingdom's map is shown stands here.
class WorldMapDefine : public MgrBase {
public:
	~WorldMapDefine() override;

	int currentMapKindomID = 0; // 0: no map has been shown yet
	int kingdomStatus = gKingStatus::none;
	Value kingdomStatusManager;
	int getKingdomMapClassByKingdomId(int kingdomID = 0) const; // 0: of the map that is shown

	void onMessageRegister() override;

private:
	void s1() override;
};

extern WorldMapDefine *worldMapDefine;

// --- ways
struct WorldMapGoal {
	std::optional<Point> tilePoint = {}; // else the player's own city
	bool isSelected = false;
	int kingdomID = 0; // 0: the player's
	int layInstance = worldMapLayInstanceTypeDef::layInstanceNone;
	Value layInstanceData = {};
	bool inPyramid = false;
};
bool ZadaDGotoWorldMapPoint(const WorldMapGoal &goal = {}); // false: there is no way from here, and the player has been told
void ZadaDGotoWorldMoveLine(const Value &moveLineID, bool isHideMenu = false, const Value &queueData = {});
void ZadaDGotoCityBuild(const Value &data); // {offsetType, bid, iid, isLockArea}; bid: a building's node, "btnAcademy"
void ZadaDGotoCityBuildMove(const Value &data);
void ZadaDGoToMainCityAndSendMsg(const Value &message);

struct WorldMap { // the screen "worldMapView" is one; places are tiles
	virtual ~WorldMap() = default;
	virtual std::optional<Point> getClosestInstanceFromManager(const Value &kind, bool havePlayer, const Value &param) const = 0;
	virtual Point getDisplayCenterTilePoint() const = 0;
};
std::optional<Point> ZadaDGetClosestInstanceInWorldMap(const Value &kind, bool moveto = false, bool havePlayer = false,
													   const Value &param = {}); // of the map that is shown; moveto: goes there
Point ZadaDGetDisplayCenterWorldMapPoint();

// --- the player's realm
bool ZadaDIsAnchor(bool noDebug = false); // who shows the game to others may go anywhere, and so may developers
int ZadaDGetCastleLv();
int ZadaDGetLordLv();
struct VipState {
	int level = 0;
	bool isActive = false;
};
VipState ZadaDGetVipLv();
int ZadaDGetKingdomLv();
std::string ZadaDGetKingdomName(int kingdomID); // its number where nobody knows a name
bool ZadaDIsSelfKing();
bool ZadaDIsLookMyKingdom();
inline Value ZadaDClickFromKingManager()
{
	return worldMapDefine->kingdomStatusManager;
}

// --- buildings by their numbers. Beyond the highest level come war levels, each in ten steps.
constexpr int CASTLE_MAXLV_NOWAR = 30;
int ZadaDGetBuildTypeByIndex(const Value &index);
int ZadaDGetBuildTypeByBid(const Value &bid);
bool ZadaDIsFixedBuild(int index);
struct WarLevel {
	bool isShowWarLv = false;
	int level = 0;
	std::string description; // "3 50%"
};
WarLevel ZadaDGetBuildWarLv(int level);

// --- pictures
constexpr int VIP_MIN_LV = 0, VIP_MAX_LV = 25;
constexpr int MIN_VIP_LV_EFFECT = 4, VIP_LV8_EFFECT = 8, VIP_LV9_EFFECT = 9, VIP_LV10_EFFECT = 10, VIP_LV15_EFFECT = 15,
			  SVIP_LV1_EFFECT = 16, SVIP_LV4_EFFECT = 19, SVIP_LV7_EFFECT = 22;
Ref<Node> ZadaDSetVipImage(int level, const Ref<Node> &image = nullptr);
Ref<Node> ZadaDGetVIPEffectByLv(const Ref<Node> &target, int level); // its glow; again: another one
Ref<Node> ZadaDGetAllianceFlagByFid(int flagID = 1, bool isGray = false);
Ref<Sprite> ZadaDCreateTroopNode(const std::string &picture);

// --- over the map; made when they are asked for, and hidden. Null without a scene.
Ref<Node> ZadaDGetWorldMapFaceToDistanceNode(); // points at what lies beyond the edge
Ref<Node> ZadaDGetRedWarnning();

} // namespace game
