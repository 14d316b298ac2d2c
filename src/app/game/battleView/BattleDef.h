#pragma once

#include "battle/BattleEnums.h"
#include "engine/base/Enum.h"
#include "engine/base/Value.h"

#include <array>
#include <optional>
#include <string>

// The names and numbers that everything on the battle screen shares. What the rules know too is theirs
// (battle/BattleEnums.h) and only gets its place here.
namespace game::BattleDef {

// --- Operations and the playing of action trees

using battle::BattleSide;
using battle::BuffLifeType;
using battle::BuffShowType;
using battle::EffectTypeEnum;
using battle::HeroTargetType;
using battle::OpType;
using battle::RestrainType;
using battle::TargetType;
using battle::UnitDataType;
using ActType = battle::ActionEnum;

ENUM(BattleVersusType, UNKNOWN = 0, PVE, PVP);
ENUM(ActPlayType, SEQUENCE = 1, PARALLEL); // of a root: after all earlier ones, or beside other parallel ones
ENUM(PerformOrderType, SEQUENCE = 1, SEQUENCE_DELAY, PARALLEL); // of an action's children
ENUM(ServerMode, LOCAL = 1, LOCAL_SERVER, REMOTE_SERVER);       // where the rules run

inline std::string_view OpType2Str(int opType)
{
	return OpType::name(opType);
}

struct ActTypeRow {
	std::string name; // of the class that plays it
	int actPlayType;
};
std::optional<ActTypeRow> ActTypeConfig(int actType);

struct TimeOutCfg {
	static constexpr int TIME_ROOT_ACTION = 10; // seconds that a root in sequence may take
};

// --- Units, skills and items

// Attributes that forbid a unit to cast while they are 1; the first that does gives the notice its picture.
struct BanSkillAttribute {
	int attribute, iconTextID;
};
inline constexpr std::array<BanSkillAttribute, 2> AttributeBanSkillList{{
	{battle::BattleUnitAttributeEnum::IN_CONFUSION, 991011},
	{battle::BattleUnitAttributeEnum::UN_SKILL, 991010},
}};

ENUM(ManaShow, NO = 0, YES);
ENUM(CostManaType, USE_SKILL = 1);
ENUM(BattleCharAniState, IDLE = 1, READY, ATTACK, ATTACKED);
ENUM(WeaponCategory, axe = 1, bigsword, dagger, fist, Rapier, sword, arrow, wand);
inline std::string_view WeaponCategoryStr(int category)
{
	return membersOf<WeaponCategory>().name(category);
}
ENUM(DefenderEnterType, Default = 0, BranchGroupByY);
ENUM(TargetObj, SINGLE = 1, AOE);
ENUM(BoardTargetType, FIRE = 1, ICE, NATURE, HOLY, DARK, RANDOM, ALL);

ENUM(SklllUseJudgeType, NONE = 0, HP, MP, BUFF_GROUP);
ENUM(JudgeRule, NONE = 0, LESS, EQUAL, GREATER);
// EQUAL with a list on the left: whether it holds the right value, or one of the right list's.
bool JudgeRuleAction(int judgeRule, const Value &left = {}, const Value &right = {});

// --- Where skill effects appear

ENUM(AreaPositionType, CENTER = 1, TOP, BOTTOM, LEFT, RIGHT);
ENUM(SkillEffectTargetType, TARGET_UNIT = 100, TARGET_UNIT_UNIT = 200, TARGET_AREA = 300, PRETARGET_UNIT = 400,
	 MAINTARGET_UNIT = 500, MAINTARGET_UNIT_UNIT = 600, CASTER_UNIT = 700, CASTER_STANDIN = 800, CASTER_UNIT_UNIT = 900,
	 CASTER_AREA = 1000, FIELD_AREA = 1100, SCREEN_AREA = 1200, GEM_UNIT = 1300, GEM_AREA = 1400);

// An anchor is a target type plus an area position: TARGET_AREA_RIGHT is TARGET_AREA + RIGHT.
struct EfxPos {
	int targetType, areaPosition;
	bool operator==(const EfxPos &) const = default;
};
std::optional<int> SkillEffectPositionType(std::string_view name); // "TARGET_AREA_RIGHT"; nothing for a pair that does not exist
constexpr EfxPos decomposeEfxPosType(int efxPosType = int(SkillEffectTargetType::SCREEN_AREA) + AreaPositionType::CENTER)
{
	int targetType = efxPosType / 100 * 100;
	return {targetType, efxPosType - targetType};
}

ENUM(SkillEffectRotationType, PointToTarget_Up = 1, PointToTarget_Down, PointToTarget_Left, PointToTarget_Right,
	 PointToPreTarget_Up, PointToPreTarget_Down, PointToPreTarget_Left, PointToPreTarget_Right, PointToTargetArea_Up,
	 PointToTargetArea_Down, PointToTargetArea_Left, PointToTargetArea_Right, PointToCaster_Up, PointToCaster_Down,
	 PointToCaster_Left, PointToCaster_Right, Random360);
ENUM(SkillEffectFlipXType, FlipXEvenIndex = 1, FlipXOddIndex);
ENUM(SkillEffectFlipYType, FlipYTargetAttacker = 1, FlipYTargetDefender, FlipYCasterAttacker, FlipYCasterDefender, FlipYAll);
ENUM(SkillEffectScaleXType, ScaleXToMatchDistanceTarget = 1, ScaleXToMatchDistancePreTarget, ScaleXMatchDistanceToCaster);
ENUM(SkillEffectScaleYType, ScaleYToMatchDistanceTarget = 1, ScaleYToMatchDistancePreTarget, ScaleYMatchDistanceToCaster);
ENUM(SkillEffectTemplateID, Sub_SingleBullet = 1, Sub_SinglePointTo, Sub_SingleTarget, Sub_AllAttacks, Sub_AllHitAttacks,
	 Sub_SplashBullet, Sub_SplashPointTo, Sub_SplashTarget, Sub_SplashFakeAttacks, Sub_SplashStaggerAttack, Sub_StaggerAllAttacks,
	 Sub_StaggerPointTo, Sub_FullScreenPointTo, Sub_FullAreaPointTo, Sub_FullAreaBullet, Sub_AllFakeAttacks, Sub_AllAttackFakeHit,
	 Sub_AllMutipleBullet, Sub_BranchedChain, Main_SequenceDelay);

inline constexpr const char *kFrameEventName_NextPhase = "Next"; // moves an effect to its next phase
inline constexpr const char *kEvtMsg_SkillFrameEvent = "evtMsg_SkillFrameEvent";
struct SkillEffectPlayEventType {
	static constexpr const char *OnStart = "OnStart", *OnFrameEvent = "OnFrameEvent", *OnCustomEvent = "OnCustomEvent",
								*OnEnd = "OnEnd";
};

// --- Texts that rise from units

ENUM(FloatTextType, NORMAL_DAMAGE = 101, RESTRAIN_DAMAGE, RESTRAINED_DAMAGE, DODGE_HIT, DODGE_DAMAGE, HEAL, GENERATE_MANA, SHIELD,
	 CRITICAL, REFLEX, BUFF, BUFF_HEAL, DEBUFF_ALERT, BUFF_ALERT, NOTICE, HERO_MISS); // membersOf lists them all
ENUM(FloatTextCurveType, CURVE_EFFECT_VALUE = 1, CURVE_EFFECT_NOTICE, CURVE_DEBUFF_ALERT, CURVE_BUFF_ALERT);
constexpr int FloatTextCurveTypeMap(int floatTextType)
{
	switch (floatTextType) {
	case FloatTextType::DEBUFF_ALERT: return FloatTextCurveType::CURVE_DEBUFF_ALERT;
	case FloatTextType::BUFF_ALERT: return FloatTextCurveType::CURVE_BUFF_ALERT;
	case FloatTextType::NOTICE: return FloatTextCurveType::CURVE_EFFECT_NOTICE;
	default: return FloatTextCurveType::CURVE_EFFECT_VALUE;
	}
}
// Texts that also show a picture; its name is the localised text of this id.
inline constexpr auto FloatTextCurveNoticeIconI18nIDMap = lookup<int, int>({{FloatTextType::RESTRAIN_DAMAGE, 990004},
																			{FloatTextType::RESTRAINED_DAMAGE, 990006},
																			{FloatTextType::HERO_MISS, 991036},
																			{FloatTextType::CRITICAL, 991035},
																			{FloatTextType::SHIELD, 991037},
																			{FloatTextType::REFLEX, 990011},
																			{FloatTextType::DODGE_DAMAGE, 991099}});
ENUM(ResetFloatTextNoticeCDStatus, AttackerCastSkill = 1, AttackerUseItem, BoomAndFill, RoundBeginDefender);
ENUM(FontType, SYSTEM_FONT = 1, BM_FONT, IMG_FONT, IMG_FONT_FORMART);

// --- The screen

ENUM(zOrder, Z_HIDE_NODE = -9999, Z_BUTTON_NODE = 1, Z_BOARD_MASK = 1, Z_ATTACKER = 25, Z_MP_EFFECT = 26, Z_SKILL_ATTACK = 38,
	 Z_SKILL_ATTACKED = 39, Z_EFFECT_LABEL = 40, Z_EFFECT_GEM = 41, Z_GAMEPLAY_INPUT_BLOCK = 200, Z_Battle_UNIT = 301,
	 Z_SKILL_ACTION = 302, Z_FLY_FONT = 310, Z_COMBO = 311, Z_USE_ITEM = 320, Z_BLACK_MASK = 1000,
	 Z_EFFECT_GEMATTACKER_MAX = 5000);
ENUM(SceneResVAnchorType, Center = 0, Top, Bottom); // how a background taller than the screen is placed
inline constexpr int GemColNum = 7, GemRowNum = 5;

// --- Flow and options

// Points at which another feature may put steps of its own into the battle.
struct FlowControl {
	static constexpr const char *Before_WaveBegan_UnitJoinIn = "Before_WaveBegan_UnitJoinIn";
	static constexpr const char *Before_RebirthCheck = "Before_RebirthCheck";
	static constexpr const char *Before_BattleResultView_Show = "Before_BattleResultView_Show";
	static constexpr const char *After_BattleResultView_Close = "After_BattleResultView_Close";
};
ENUM(AutoBattleState, Disabled = 1, Enabled);
ENUM(SpeedUpBattleState, Disabled = 1, Enabled_X2, Enabled_X3);
ENUM(PvpLimit, Time = 1, Round, FieldBuff);
ENUM(EBattleCountdownShowType, Default = 0, Forward); // the time left, or the time passed
ENUM(StartBattleErrorCode, Success = 0, ResDownloadFail, ReqBeginFail);
inline constexpr int kBattleHintInterval_First = 6, kBattleHintInterval_Normal = 2, kBattleHintInterval_Special = 2; // seconds

} // namespace game::BattleDef

namespace game {
}

namespace game::BattleViewDef {

// Render groups. What a tutorial lights up is moved above its mask, and back afterwards.
ENUM(viewGroupID, Default = 0, BattleMaskGuide = 9999);

} // namespace game::BattleViewDef
