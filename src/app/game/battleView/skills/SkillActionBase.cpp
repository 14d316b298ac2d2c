#include "app/game/battleView/skills/SkillActionBase.h"

#include "app/game/battleView/BattleChar.h"
#include "app/game/battleView/BattleScene.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/node/Actions.h"

namespace game {

constexpr double longestEffect = 10; // seconds

SkillActionBase::SkillActionBase(Value node, ViewRef<BattleView> view, int index)
	: actionData(std::move(node)), actParam(actionData["actParam"]), battleView(std::move(view)), skillIndex(index)
{
}

TabOf<Value> SkillActionBase::tabWaitTriggerEvent(const std::string &key)
{
	return Tab{{"s1",
				[this, player = life(), key](Context &c) {
					if (player.expired() || isStopped())
						c.stop();
					else
						waitTriggerContexts_[key].emplace_back(&c);
				}},
			   {"event", g_t::empty_event}};
}

void SkillActionBase::releaseAllWaits()
{
	for (auto &[key, contexts] : std::exchange(waitTriggerContexts_, {}))
		for (auto &waiting : contexts)
			waiting->stop();
}

void SkillActionBase::triggerWaitContext(const std::string &key, const Value &params)
{
	for (auto &waiting : std::exchange(waitTriggerContexts_[key], {}))
		if (waiting->alive()) {
			waiting->output(params);
			waiting->stop();
		}
}

Tab SkillActionBase::tabProxyOfEffectShow()
{
	return hasSub("effectShow") ? tabProxy("effectShow") : Tab();
}

ViewRef<BattleChar> SkillActionBase::getCasterNode() const { return battleView->getCharNodeByInfo(getCaster()); }

ViewRef<BattleChar> SkillActionBase::getTargetNode(int targetIndex) const
{
	return battleView->getCharNodeByInfo(getTarget(targetIndex));
}

int SkillActionBase::getCasterAttributeType() const
{
	auto caster = getCasterNode();
	return caster && caster->factionType ? caster->factionType : 1;
}

std::string SkillActionBase::getCasterBattleSide() const
{
	return getCaster() ? getCaster()["battleSide"].toText() : BattleDef::BattleSide::ATTACKER;
}

std::string SkillActionBase::getTargetBattleSide() const
{
	return getTarget() ? getTarget()["battleSide"].toText() : BattleDef::BattleSide::DEFENDER;
}

int SkillActionBase::getMainTargetIndex() const
{
	int index = 0;
	for (const Value &target : getTargets().items()) {
		index++;
		if (target["isMain"].toBool())
			return index;
	}
	return 1;
}

// --- effects

TabOf<double> SkillActionBase::tabEfx_waitEvent(const Value &param, const OnFrameEvent &onFrameEvent)
{
	return flow(this, &SkillActionBase::waitEvent, param, onFrameEvent);
}

TabOf<double> SkillActionBase::tabEfx_moveToTarget(const Value &param)
{
	return flow(this, &SkillActionBase::moveToTarget, param);
}

PlayingAnim SkillActionBase::addEfxNode(const Value &param, bool isFlying) const
{
	std::string layout = param["efxName"].toText();
	if (getCCSPath(layout).empty())
		layout = "effect_skill_error";
	CreatorAnim anim;
	anim.layout = layout;
	anim.addToObj = getEfxTargetNode(param["efxPosType"], param);
	anim.animName = param["actionName"].toText();
	anim.loop = isFlying;
	anim.isAutoRemove = !isFlying;
	auto playing = ZadaDPlayCreatorAnim(*battleView, anim);
	if (!playing.node)
		return {};
	playing.node->setLocalZOrder(BattleDef::zOrder::Z_SKILL_ACTION - (param["efxUnderPreviously"].toBool() ? 1 : 0));
	if (!playing.action && !isFlying) // it has no end of its own
		playing.node->run(sequence({delay(longestEffect), removeSelf()}));
	if (playing.action && param["vfxFrameEvents"]) {
		std::vector<Clip::Event> events;
		for (const Value &entry : param["vfxFrameEvents"].items())
			events.push_back({entry["frame"].toReal(), entry["name"].toText()});
		std::stable_sort(events.begin(), events.end(), [](auto &a, auto &b) { return a.frame < b.frame; });
		playing.action->setFrameEvents(events);
	}
	setEfxNodeTransform(playing, param);
	return playing;
}

// The effect itself plays on to its last frame, whatever comes next.
Flow<double> SkillActionBase::waitEvent(Context &c, Value param, OnFrameEvent onFrameEvent)
{
	auto playing = addEfxNode(param, false);
	if (!playing.action)
		co_return 0;
	double rotation = playing.node->getRotation(), longest = playing.action->duration();
	if (param["delayTriggerEfxEvent"])
		longest = std::min(longest, std::max(0.0, param["delayTriggerEfxEvent"].toReal()));
	std::string next = param["eventName"].toText(BattleDef::kFrameEventName_NextPhase);
	Tab nextPhase{{"s1",
				   [=](Context &phase) {
					   playing.action->setFrameEventCallback(phase, [=, &phase](const std::string &name) {
						   if (onFrameEvent)
							   onFrameEvent(name, rotation);
						   if (name.find(next) != std::string::npos)
							   phase.stop();
					   });
				   }},
				  {"event", g_t::empty_event}};
	Tab end = g_t::select(nextPhase, g_t::delay(longest));
	co_await c.call("end", end);
	co_return rotation;
}

Flow<double> SkillActionBase::moveToTarget(Context &c, Value param)
{
	Value endPosType = param["efxEndPosType"] ? param["efxEndPosType"] : Value("TARGET_UNIT_CENTER");
	Point end = getEfxPosByType(endPosType, param);
	auto playing = addEfxNode(param, true);
	if (!playing.node)
		co_return 0;
	double rotation = playing.node->getRotation(), seconds = 0.8;
	if (double speed = param["moveSpeed"].toReal(); speed > 0)
		seconds = (end - playing.node->getPosition()).length() / speed;
	Ref<Action> move = moveTo(seconds, end);
	if (param["moveEase"])
		move = eased(move, param["moveEase"].text(), param["moveEaseParam"].toReal(2));
	playing.node->run(sequence({move, removeSelf()}));
	co_await c.call("move", g_t::delay(seconds));
	co_return rotation;
}

void SkillActionBase::playSkillSFX(const std::string &name) const
{
	if (!name.empty())
		soundAux->playName(name);
}

void SkillActionBase::playBlackEffect(const Value &efxParams) const
{
	GameBattle::current()->callOnBattleWave(
		"skillAction_playBlack", battleView->scene->tabPlayBlack(
									 efxParams["playBlackFadeInTime"].toReal(0.167), efxParams["playBlackDuration"].toReal(0.1),
									 efxParams["playBlackFadeOutTime"].toReal(0.5), efxParams["playBlackAlpha"].toReal(0.7)));
}

void SkillActionBase::playShakerEffect(const Value &efxParams) const
{
	battleView->scene->playShakerEffect(efxParams["playShakeTime"].toReal(0.18), efxParams["playShakeDiffMax"].toInt(24));
}

void SkillActionBase::playAttackedOfTarget(int targetIndex) const
{
	if (auto target = getTargetNode(targetIndex))
		target->playAttackedBySkill();
}

void SkillActionBase::playAttackedOfAllTargets() const
{
	for (int i = 1; i <= static_cast<int>(getTargets().size()); i++)
		playAttackedOfTarget(i);
}

} // namespace game
