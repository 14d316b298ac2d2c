/*
 * Keeps the waits by name and puts the effects of a record on the screen. Waiting contexts are
 * parked under a key in waitTriggerContexts_; a trigger of that key puts out its value and stops
 * them, and releaseAllWaits stops those left over. An effect goes from its block through
 * addEfxNode, which picks layout or film and places it, to waitEvent or moveToTarget, which time
 * it and put out its rotation. The nodes remove themselves, so what is seen can outlast the flow
 * that began it.
 */
#include "app/game/battleView/skills/SkillActionBase.h"

#include "app/game/battleView/BattleScene.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "engine/base/Log.h"
#include "engine/draw/MotionStreak.h"
#include "engine/draw/Pictures.h"
#include "engine/node/Actions.h"

namespace game {

constexpr double longestEffect = 10; // seconds

static int drawSkillUID()
{
	static int last = 0;
	return ++last;
}

// node has been moved from once actionData is built, so actParam reads the member. That relies on
// actionData being declared before actParam.
SkillActionBase::SkillActionBase(Value node, ViewRef<BattleView> view, int index)
	: actionData(std::move(node)), actParam(actionData["actParam"]), battleView(std::move(view)), skillIndex(index),
	  skillUID(drawSkillUID())
{
}

TabOf<Value> SkillActionBase::tabWaitTriggerEvent(const std::string &key)
{
	return Tab{{"s1",
				[this, player = life(), key](Context &c) {
					// The life is asked first, since this tab can be started after its player is
					// gone and isStopped() would then touch a dead object. A wait that comes too
					// late ends at once, without output.
					if (player.expired() || isStopped())
						c.stop();
					else
						waitTriggerContexts_[key].emplace_back(&c);
				}},
			   {"event", g_t::empty_event}};
}

void SkillActionBase::releaseAllWaits()
{
	// The map is emptied before anyone is stopped: a stop can run code that comes back to these
	// waits, and must not change the map while it is walked.
	for (auto &[key, contexts] : std::exchange(waitTriggerContexts_, {}))
		for (auto &waiting : contexts)
			waiting->stop();
}

void SkillActionBase::triggerWaitContext(const std::string &key, const Value &params)
{
	// One trigger releases all who wait under the key, and each only once; whoever waits again
	// needs a new trigger. The list is taken out first for the same reason as in releaseAllWaits.
	for (auto &waiting : std::exchange(waitTriggerContexts_[key], {}))
		if (waiting->alive()) {
			// The value must go out before the stop, which ends the waiting context.
			waiting->output(params);
			waiting->stop();
		}
}

Tab SkillActionBase::tabProxyOfEffectShow()
{
	return hasSub("effectShow") ? tabProxy("effectShow") : Tab();
}

ViewRef<BattleChar> SkillActionBase::getCasterNode() const
{
	return battleView->getCharNodeByInfo(getCaster());
}

ViewRef<BattleChar> SkillActionBase::getTargetNode(int targetIndex) const
{
	return battleView->getCharNodeByInfo(getTarget(targetIndex));
}

int SkillActionBase::getCasterAttributeType() const
{
	auto caster = getCasterNode();
	// A missing caster and a factionType of 0 both give 1, so callers always get a usable number.
	return caster && caster->factionType ? caster->factionType : 1;
}

std::string SkillActionBase::getCasterBattleSide() const
{
	// Without a caster the side is the attacker's; below, without a first target, it is the
	// defender's.
	return getCaster() ? getCaster()["battleSide"].toText() : BattleDef::BattleSide::ATTACKER;
}

std::string SkillActionBase::getTargetBattleSide() const
{
	return getTarget() ? getTarget()["battleSide"].toText() : BattleDef::BattleSide::DEFENDER;
}

int SkillActionBase::getMainTargetIndex() const
{
	// Counts from 1, as getTarget does. Of several marked targets the first wins: marks on the
	// second and third give 2. With no mark, or no targets, the answer is 1, so getTarget can
	// still come back empty.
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

static std::vector<std::pair<int, std::string>> frameEventsOf(const Value &param)
{
	std::vector<std::pair<int, std::string>> events;
	for (const Value &entry : param["vfxFrameEvents"].items())
		events.emplace_back(entry["frame"].toInt(), entry["name"].toText());
	// Sorted by frame, and stable: two events of frame 12 keep the order they have in the record.
	std::stable_sort(events.begin(), events.end(), [](auto &a, auto &b) { return a.first < b.first; });
	return events;
}

SkillActionBase::Effect SkillActionBase::addLayout(const Value &param, bool isFlying) const
{
	std::string layout = param["efxName"].toText();
	if (getCCSPath(layout).empty())
		layout = "effect_skill_error";
	CreatorAnim anim;
	anim.layout = layout;
	anim.targetName = param["efxName"].toText(); // also over the stand-in: the tree of nodes tells what is missing
	anim.addToObj = getEfxTargetNode(param["efxPosType"], param);
	anim.animName = param["actionName"].toText();
	// What flies loops until moveToTarget removes it on arrival; the rest plays once and goes with
	// its animation.
	anim.loop = isFlying;
	anim.isAutoRemove = !isFlying;
	auto playing = ZadaDPlayCreatorAnim(*battleView, anim);
	if (!playing.node)
		return {};
	if (!playing.action && !isFlying) // it has no end of its own
		playing.node->run(sequence({delay(longestEffect), removeSelf()}));
	if (playing.action && param["vfxFrameEvents"]) {
		std::vector<Clip::Event> events;
		for (auto &[frame, name] : frameEventsOf(param))
			events.push_back({static_cast<double>(frame), name});
		playing.action->setFrameEvents(events);
	}
	// Each entry pairs the name of a streak node with a material: "ice" would pick the picture
	// "fx_beam_ice". Names that the layout doesn't have are passed over.
	for (auto [name, material] : param["motionCfg"].entries())
		if (auto streak = playing.node->find<MotionStreak>(name.toText()))
			streak->setPicture(frameNamed("fx_beam_" + material.toText()));
	return {playing.node, playing.nodeAni, playing.action, {}};
}

SkillActionBase::Effect SkillActionBase::addVideo(const Value &param) const
{
	std::string name = param["efxName"].toText();
	if (param["vfxFrameEvents"]) {
		std::vector<VideoSprite::FrameEvent> events;
		for (auto &[frame, told] : frameEventsOf(param))
			events.push_back({frame, told});
		videoMgr->setFrameEvent(name, events);
	}
	auto root = make<Node>();
	getEfxTargetNode(param["efxPosType"], param)->addChild(root, 0, name);
	root->run(sequence({delay(longestEffect), removeSelf()})); // a film that isn't there yet has no end
	VideoParam how{.name = {name}, .isAdditive = param["vfxIsAdditive"].toBool(), .onFrameEvent = [](const std::string &) {}};
	// The node can be gone before the film completes, with its parent or by the delayed removal
	// above. So the callback holds a plain pointer, which keeps nothing alive, and asks the life
	// before using it.
	how.onComplete = [node = root.get(), life = root->life()] {
		if (!life.expired())
			node->removeFromParent();
	};
	auto video = videoMgr->newVideo(*root, how);
	root->addChild(video, 0, "nodeAni");
	return {root, video, {}, video};
}

SkillActionBase::Effect SkillActionBase::addEfxNode(const Value &param, bool isFlying) const
{
	Effect effect = param["efxIsVideo"].toBool() ? addVideo(param) : addLayout(param, isFlying);
	if (!effect.node)
		return {};
	// One step lower in the order draws it beneath the other effects of the same parent.
	effect.node->setLocalZOrder(BattleDef::zOrder::Z_SKILL_ACTION - (param["efxUnderPreviously"].toBool() ? 1 : 0));
	setEfxNodeTransform(effect, param);
	return effect;
}

double SkillActionBase::Effect::seconds() const
{
	// A film's length is its frames divided by the rate. With neither timeline nor film it is 0,
	// and anything longer is cut: 12 seconds count as 10.
	double all = timeline ? timeline->duration() : video ? video->getFrameCount() / VideoInfo::rate : 0;
	return std::min(all, longestEffect);
}

void SkillActionBase::Effect::listen(const Owner &owner, const std::function<void(const std::string &event)> &callback) const
{
	// Needs a timeline or a film; waitEvent returns before it gets here with neither.
	if (timeline)
		timeline->setFrameEventCallback(owner, callback);
	else
		video->setFrameEventCallback(owner, callback);
}

// The effect itself plays on to its last frame, whatever comes next.
Flow<double> SkillActionBase::waitEvent(Context &c, Value param, OnFrameEvent onFrameEvent)
{
	Effect effect = addEfxNode(param, false);
	if (!effect.timeline && !effect.video)
		co_return 0;
	double rotation = effect.node->getRotation(), longest = effect.seconds();
	// The setting can only shorten the wait: for an effect of 1.5 seconds, 0.4 gives 0.4, while 3
	// leaves 1.5. Below zero counts as 0.
	if (param["delayTriggerEfxEvent"])
		longest = std::min(longest, std::max(0.0, param["delayTriggerEfxEvent"].toReal()));
	std::string next = param["eventName"].toText(BattleDef::kFrameEventName_NextPhase);
	bool isTold = false;
	// isTold lives in this flow and is captured by reference, so nextPhase must not outlast the
	// await below.
	Tab nextPhase{{"s1",
				   [=, &isTold](Context &phase) {
					   effect.listen(phase, [=, &phase, &isTold](const std::string &name) {
						   if (onFrameEvent)
							   onFrameEvent(name, rotation);
						   // A part of the name is enough: with eventName "hit", "hit_2" ends the
						   // wait too. onFrameEvent has been told by then, so the ending event
						   // reaches it as well.
						   if (name.find(next) != std::string::npos) {
							   isTold = true;
							   phase.stop();
						   }
					   });
				   }},
				  {"event", g_t::empty_event}};
	// Whichever comes first ends the wait, the event or the time, so an effect that never tells
	// its event still lets the script go on.
	Tab end = g_t::select(nextPhase, g_t::delay(longest));
	co_await c.call("end", end);
	// Only a wait that ran to the full limit is reported; a shorter effect may end without its
	// event.
	if (!isTold && longest >= longestEffect)
		reportOnce(param["efxName"].toText(), "技能特效播放超时，检查配置和资源 efxName:" + param["efxName"].toText());
	co_return rotation;
}

Flow<double> SkillActionBase::moveToTarget(Context &c, Value param)
{
	Value endPosType = param["efxEndPosType"] ? param["efxEndPosType"] : Value("TARGET_UNIT_CENTER");
	// The end is taken once, at the start: a target that moves later is not followed.
	Point end = getEfxPosByType(endPosType, param);
	Effect effect = addEfxNode(param, true);
	if (!effect.node)
		co_return 0;
	double rotation = effect.node->getRotation(), seconds = 0.8;
	// A distance of 400 at speed 800 takes 0.5 seconds. Without a speed above zero the flight
	// takes 0.8, whatever the distance.
	if (double speed = param["moveSpeed"].toReal(); speed > 0)
		seconds = (end - effect.node->getPosition()).length() / speed;
	Ref<Action> move = moveTo(seconds, end);
	if (param["moveEase"])
		move = eased(move, param["moveEase"].text(), param["moveEaseParam"].toReal(2));
	effect.node->run(sequence({move, removeSelf()}));
	// Only the wait is limited: at 12 seconds of flight the script goes on after 10, and the node
	// flies its last 2 alone.
	co_await c.call("move", g_t::delay(std::min(seconds, longestEffect)));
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
									 efxParams["playBlackFadeOutTime"].toReal(0.5), efxParams["playBlackAlpha"].toReal(0.35)));
}

void SkillActionBase::playShakerEffect(const Value &efxParams) const
{
	battleView->scene->playShakerEffect(efxParams["playShakeTime"].toReal(0.18), efxParams["playShakeDiffMax"].toInt(24),
										efxParams["playShakeInterval"].toReal(0.01));
}

void SkillActionBase::playAttackedOfTarget(int targetIndex, const Value &flash) const
{
	// A target without a node is skipped, so playAttackedOfAllTargets still reaches those after
	// it.
	if (auto target = getTargetNode(targetIndex))
		target->playAttackedBySkill(flash);
}

void SkillActionBase::playAttackedOfAllTargets(const Value &flash) const
{
	for (int i = 1; i <= static_cast<int>(getTargets().size()); i++)
		playAttackedOfTarget(i, flash);
}

void SkillActionBase::playNormalAttackWeaponHit(int weapon) const
{
	// A category without a name leaves the selector as it was set last.
	if (auto name = BattleDef::WeaponCategoryStr(weapon); !name.empty())
		soundAux->switchSelector("battle", "weapon_hit", std::string(name));
}

} // namespace game
