/*
 * Plays one skill effect from its record: of finds the template's row in kinds, and show goes
 * through cast, attack and hit as that row says. Frame events of a running effect arrive in
 * onFrameEvent and can strike targets before the phase is over; struck_ keeps strikeOnce from
 * striking a place twice in one blow. Strikes run beside show as tabs in script_, which therefore
 * has to be set before show starts. ofGroup stands apart: it lets the caster perform and then
 * sends the group's sub-skills.
 */
#include "app/game/battleView/skills/EffectScript.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleChar.h"

#include <algorithm>

namespace game {

namespace {

using Template = BattleDef::SkillEffectTemplateID;

// What an effect's frame events do, by the words in their names.
enum Rules {
	// These are bits and can be combined: single is 1 | 2 = 3, staggers is 3 | 8 = 11 and all is
	// 11 | 4 = 15. A word in an event's name has an effect only where its bit is set.
	none = 0,
	shake = 1,
	hurt = 2,
	hit = 4,
	stagger = 8,
	single = shake | hurt,
	staggers = single | stagger,
	all = staggers | hit
};
enum class Attack { no, each, once }; // an effect for each target, or one for all of them
enum class Hits {
	no,
	each,
	area,
	byEvent,
	fake
}; // the same for what is seen on those who are hit; fake: with each blow for show

} // namespace

struct EffectScript::Kind {
	int id;
	Attack attack;
	Hits hits = Hits::each;
	int castRules = shake, attackRules = single;
	bool flies = false;
	bool textsWaitForHit = false; // targets are told when their hit has been seen
	bool isAtMain = false;        // the attack goes to the main target
	bool isCast = true;
	bool isTimed = false;   // the main target first, the others by and by
	bool isChained = false; // it leaps on from target to target
};

// What a row leaves out has the defaults of Kind: Sub_SingleBullet sends a flying effect to each
// target, shows a hit on each, and lets the cast answer to "Shake" alone.
static constexpr EffectScript::Kind kinds[] = {
	{.id = Template::Sub_SingleBullet, .attack = Attack::each, .flies = true},
	{.id = Template::Sub_SinglePointTo, .attack = Attack::each},
	{.id = Template::Sub_SingleTarget, .attack = Attack::each, .textsWaitForHit = true},
	{.id = Template::Sub_AllMutipleBullet, .attack = Attack::each, .flies = true, .isCast = false},
	{.id = Template::Sub_AllAttacks, .attack = Attack::once},
	{.id = Template::Sub_AllHitAttacks, .attack = Attack::no, .castRules = all, .textsWaitForHit = true},
	{.id = Template::Sub_SplashTarget, .attack = Attack::once, .castRules = all, .attackRules = all, .isAtMain = true},
	{.id = Template::Sub_SplashBullet, .attack = Attack::once, .flies = true, .isAtMain = true},
	{.id = Template::Sub_SplashPointTo,
	 .attack = Attack::once,
	 .hits = Hits::byEvent,
	 .castRules = single,
	 .attackRules = all,
	 .isAtMain = true},
	{.id = Template::Sub_FullScreenPointTo, .attack = Attack::once, .hits = Hits::no, .isCast = false},
	{.id = Template::Sub_FullAreaPointTo, .attack = Attack::once, .hits = Hits::area},
	{.id = Template::Sub_FullAreaBullet, .attack = Attack::once, .hits = Hits::area, .flies = true},
	{.id = Template::Sub_StaggerPointTo, .attack = Attack::each, .castRules = staggers, .textsWaitForHit = true},
	{.id = Template::Sub_StaggerAllAttacks, .attack = Attack::once, .castRules = staggers, .attackRules = staggers},
	{.id = Template::Sub_SplashStaggerAttack, .attack = Attack::each, .castRules = staggers, .isTimed = true},
	{.id = Template::Sub_AllFakeAttacks, .attack = Attack::once, .hits = Hits::fake, .castRules = single, .attackRules = all},
	{.id = Template::Sub_SplashFakeAttacks, .attack = Attack::once, .hits = Hits::fake, .attackRules = all, .isAtMain = true},
	{.id = Template::Sub_AllAttackFakeHit, .attack = Attack::each, .hits = Hits::fake, .attackRules = single | hit},
	{.id = Template::Sub_BranchedChain, .attack = Attack::each, .isChained = true},
};

Tab EffectScript::of(const std::string &efxResID, const Value &record, SkillAction &player)
{
	// A template that is unknown or has no row gives an empty Tab, so nothing is played.
	auto id = membersOf<Template>().value(record["efxTemplateID"].text());
	auto kind = std::find_if(std::begin(kinds), std::end(kinds), [&](auto &one) { return one.id == id; });
	if (!id || kind == std::end(kinds))
		return {};
	auto script = std::make_shared<EffectScript>(record, player, *kind);
	// The lambda shares ownership of the script, because flow gets no more than a bare pointer to
	// it.
	return Tab{{"s1", [script, efxResID](Context &c) {
					c._nickName = "技能表现 " + efxResID;
					script->script_ = &c;
					c.call("show", flow(script.get(), &EffectScript::show));
				}}};
}

EffectScript::EffectScript(Value record, SkillAction &player, const Kind &kind)
	: record_(std::move(record)), player_(player), kind_(kind)
{
	// Targets are numbered from 1. In a timed kind the main target moves to the front and the
	// others keep their order: with 3 as the main one, 1 2 3 4 becomes 3 1 2 4.
	for (int i = 1; i <= static_cast<int>(player.getTargets().size()); i++)
		order_.push_back(i);
	if (kind.isTimed)
		std::stable_partition(order_.begin(), order_.end(), [&](int i) { return player.getTarget(i)["isMain"].toBool(); });
}

Flow<> EffectScript::show(Context &c)
{
	if (record_["blackParam"].size() && kind_.id != Template::Sub_FullScreenPointTo)
		player_.playBlackEffect(record_["blackParam"]);
	co_await g_t::skipFrames(1); // the actions that wait for the targets come after this
	// Started ahead of the cast, so that the delays count from here and not from its end.
	if (kind_.isTimed)
		strikeByAndBy();
	std::optional<double> rotation;
	// A cast without an effect has no phase to play its sound, so a timed kind plays it directly.
	if (kind_.isCast && record_["castParam"]["efxName"])
		co_await c.call("cast", phase("castParam", 0, rotation, kind_.castRules));
	else if (kind_.isTimed)
		player_.playSkillSFX(record_["castParam"]["sfxName"].toText());
	// The strikes of a timed kind are already on their way and must not be started again below.
	if (kind_.isTimed)
		co_return;
	// The angle that one phase gives back is handed to the next, which uses it if its
	// influenceRotationByFore is set.
	if (kind_.attack == Attack::once && record_["attackParam"])
		rotation = co_await c.call("attack", phase("attackParam", 0, rotation, kind_.attackRules));
	if (kind_.hits == Hits::area)
		co_await c.call("area", flow(this, &EffectScript::strikeArea, rotation));
	else
		strikeAll(rotation);
}

// Where a "Hit" strikes all, each one does, and so does the end. What comes in one moment is one blow.
void EffectScript::strikeAll(std::optional<double> rotation)
{
	double now = player_.battleView->contentNode->getScheduler().now();
	// Only here is struck_ emptied: a "Hit" at a later time strikes everyone anew, while a second
	// one in the same moment finds struckAt_ equal to now and adds nothing. In the other kinds a
	// place that a frame event has already struck is passed over at the end.
	bool isEachSeen = kind_.hits == Hits::each && ((kind_.castRules | kind_.attackRules) & hit);
	if (isEachSeen && std::exchange(struckAt_, now) != now)
		struck_.clear();
	// In a chain only those without a predecessor are struck here; the rest follow from
	// strikeLinksOf. The place can serve as target number, since order_ is rearranged for timed
	// kinds alone and these aren't chained.
	for (int place = 1; place <= static_cast<int>(order_.size()); place++)
		if (!kind_.isChained || !chainedFrom(place))
			strikeOnce(place, rotation);
}

void EffectScript::strikeByAndBy()
{
	const Value &cast = record_["castParam"];
	// With an interval of 0.2 the strikes come at 0.2, 0.4 and 0.6 seconds, or at 0, 0.2 and 0.4
	// if staggerTriggerDelayAtFirst is false.
	double interval = cast["staggerTriggerInterval"].toReal();
	int first = cast["staggerTriggerDelayAtFirst"].toBool(true) ? 1 : 0;
	for (int place = 1; place <= static_cast<int>(order_.size()); place++)
		startAlong(flow([this, place, seconds = (place - 1 + first) * interval](Context &) -> Flow<> {
			co_await g_t::delay(seconds);
			strikeOnce(place, {});
		}));
}

// place is a position in order_, counted from 1, and not a target number. Positions outside the
// list are passed over, which onStagger relies on.
void EffectScript::strikeOnce(int place, std::optional<double> rotation)
{
	if (place >= 1 && place <= static_cast<int>(order_.size()) && struck_.insert(place).second)
		startAlong(flow(this, &EffectScript::strikeOne, order_[static_cast<size_t>(place - 1)], rotation));
}

Flow<> EffectScript::strikeOne(Context &c, int target, std::optional<double> rotation)
{
	// Each target is told once: after its hit effect if textsWaitForHit is set, and otherwise
	// before it. Without a hitParam there is nothing to wait for, so it is told right after the
	// attack.
	if (kind_.attack == Attack::each && record_["attackParam"])
		rotation = co_await c.call("attack", phase("attackParam", target, rotation, kind_.attackRules));
	bool isHitSeen = kind_.hits == Hits::each && record_["hitParam"];
	if (!isHitSeen || !kind_.textsWaitForHit)
		attacked(target);
	// The next links don't wait for this target's hit effect.
	if (kind_.isChained)
		strikeLinksOf(target);
	if (isHitSeen)
		co_await c.call("hit", flow(this, &EffectScript::showHit, target, rotation));
	if (isHitSeen && kind_.textsWaitForHit)
		attacked(target);
}

// --- chains: targets name the earlier one from which they are reached

int EffectScript::chainedFrom(int target) const
{
	int before = player_.getTarget(target)["preTargetIndex"].toInt();
	// Only an earlier target is accepted as predecessor, so a chain runs forward and can't close
	// into a loop. Anything else gives 0, which makes the target the head of a chain.
	return before >= 1 && before < target ? before : 0;
}

void EffectScript::strikeLinksOf(int target)
{
	// Chains can branch: if 2 and 3 name target 1, and 4 names 3, then 1 starts 2 and 3 together,
	// and 3 starts 4 after its own attack.
	for (int next = target + 1; next <= static_cast<int>(order_.size()); next++)
		if (chainedFrom(next) == target)
			startAlong(flow(this, &EffectScript::strikeLink, next));
}

Flow<> EffectScript::strikeLink(Context &c, int target)
{
	std::optional<double> rotation;
	if (record_["chainAttackParam"])
		rotation = co_await c.call("attack", phase("chainAttackParam", target, {}, single));
	attacked(target);
	strikeLinksOf(target);
	if (record_["chainHitParam"])
		co_await c.call("hit", phase("chainHitParam", target, rotation, none));
}

Flow<> EffectScript::showHit(Context &c, int target, std::optional<double> rotation)
{
	co_await c.call("hit", phase("hitParam", target, rotation, kind_.textsWaitForHit ? single : none));
}

Flow<> EffectScript::strikeArea(Context &c, std::optional<double> rotation)
{
	// Target 0 stands for all of them: one hit effect, then one reaction by everyone. Without
	// hitParam both are left out, but the targets are still popped.
	if (record_["hitParam"]) {
		co_await c.call("hit", phase("hitParam", 0, rotation, single));
		react(0, "damageParam");
	}
	player_.popAllTargets();
}

// --- one effect

TabOf<double> EffectScript::phase(const std::string &block, int target, std::optional<double> rotation, int rules)
{
	// Cloned, because target, angle and action name are written into it for this one call, and
	// record_ has to stay unchanged for the next target.
	Value param = record_[block].clone();
	bool isAttack = block == "attackParam", flies = isAttack && kind_.flies;
	// For a flying effect the main target is where it ends, for others where it stands. It is just
	// a default and gives way to a position in the record.
	const char *anchor = flies ? "efxEndPosType" : "efxPosType";
	if (isAttack && kind_.isAtMain && !param[anchor])
		param.set(anchor, "MAINTARGET_UNIT_CENTER");
	if (target)
		param.set("targetIndex", target);
	if (block == "chainAttackParam")
		param.set("preTargetIndex", chainedFrom(target));
	// With the efxName "slash", the effect plays "slash_2" after two hits; before the first hit
	// the number is 1 as well.
	if (param["differentActionByCount"].toBool())
		param.set("actionName", param["efxName"].toText() + "_" + std::to_string(std::max(1, hitCount_)));
	if (rotation && param["influenceRotationByFore"].toBool())
		param.set("rotation", *rotation);
	// soundedAt_ keeps the last time for each block: five targets struck in one moment give one
	// sound, and a strike 0.2 seconds later is heard again.
	double now = player_.battleView->contentNode->getScheduler().now();
	if (auto [heard, isFirst] = soundedAt_.try_emplace(block, now);
		isFirst || std::exchange(heard->second, now) != now) // what comes at once sounds as one
		player_.playSkillSFX(param["sfxName"].toText());
	// A flight is given no event callback, so the rules don't matter for it.
	if (flies)
		return player_.tabEfx_moveToTarget(param);
	return player_.tabEfx_waitEvent(
		param, [=, this](const std::string &event, double turned) { onFrameEvent(event, target, turned, rules); });
}

void EffectScript::onFrameEvent(const std::string &event, int target, double rotation, int rules)
{
	// One name may hold several words, and each is looked for on its own: "Shake_Hit" shakes and
	// strikes if both bits are set.
	auto has = [&](int rule, const char *word) { return (rules & rule) && event.find(word) != std::string::npos; };
	if (has(shake, "Shake"))
		player_.playShakerEffect(record_["shakeParam"]);
	if (has(hit, "Hit"))
		onHit(target, rotation);
	if (has(hurt, "Hurt"))
		react(target, "fakeHitParam");
	if (has(stagger, "Stagger"))
		onStagger(event, rotation);
}

void EffectScript::onHit(int target, double rotation)
{
	// Counted before anything is shown, since phase builds the action name from this number.
	hitCount_++;
	if (kind_.hits == Hits::fake)
		return strikeAllForShow(target, rotation);
	if (kind_.hits != Hits::byEvent)
		return strikeAll(rotation);
	// For byEvent a "Hit" brings just the hit effects; the damage reaction comes with strikeAll at
	// the end of show.
	if (record_["hitParam"])
		for (int one : order_)
			startAlong(flow(this, &EffectScript::showHit, one, std::optional(rotation)));
}

void EffectScript::strikeAllForShow(int target, double rotation)
{
	// A blow for show leaves struck_ alone and pops no target, so the real strike can still
	// follow. Everyone reacts, but the hit effect goes to the struck target with the attack's
	// angle, or to all without one if target is 0.
	react(0, "fakeHitParam");
	if (!record_["hitParam"])
		return;
	for (int one : order_)
		if (!target || one == target)
			startAlong(flow(this, &EffectScript::showHit, one, target ? std::optional(rotation) : std::nullopt));
}

// "Stagger2_Stagger3" strikes the second and the third one; where one effect strikes all, those who stand there.
void EffectScript::onStagger(const std::string &event, double rotation)
{
	constexpr std::string_view word = "Stagger";
	for (size_t at = event.find(word); at != std::string::npos; at = event.find(word, at + 1)) {
		// atoi stops at the first character that isn't a digit. A word without a number gives 0,
		// which strikeOnce passes over.
		int number = std::atoi(event.c_str() + at + word.size());
		if (kind_.attack == Attack::once) {
			// Here the number means the target's index field, or the target's own number where it
			// has none. If nobody stands there, the result is one past the last place and nothing
			// is struck.
			auto standsThere = [&](int target) { return player_.getTarget(target)["index"].toInt(target) == number; };
			number = static_cast<int>(std::find_if(order_.begin(), order_.end(), standsThere) - order_.begin()) + 1;
		}
		strikeOnce(number, rotation);
	}
}

void EffectScript::attacked(int target)
{
	react(target, "damageParam");
	player_.popTargetByIndex(target);
}

void EffectScript::react(int target, const char *flash)
{
	// This silences the reaction alone; attacked still pops the target.
	if (record_["noAttackedAction"].toBool())
		return;
	if (target)
		player_.playAttackedOfTarget(target, record_[flash]);
	else
		player_.playAttackedOfAllTargets(record_[flash]);
}

// The caster shows itself and casts; then the group's sub-skills, a little apart, or together.
Tab EffectScript::ofGroup(const std::string &efxResID, const Value &record, SkillGroupAction &player)
{
	if (record["efxTemplateID"] != "Main_SequenceDelay")
		return {};
	// record is copied into the flow, but player is held by reference and has to outlive it. Begin
	// and end enclose the whole performance; a normal attack, or a missing caster node, skips the
	// caster's show and finish.
	return flow([efxResID, record, &player](Context &c) -> Flow<> {
		c._nickName = "技能表现 " + efxResID;
		co_await g_t::skipFrames(1);
		auto caster = player.getCasterNode();
		player.onSkillEffectBegin();
		if (caster && !player.isNormalAttack)
			co_await c.call("show", caster->tabPlaySkillEfxShow());
		co_await c.call("spell", player.tabCasterSkillSpellAnimation());
		if (record["blackParam"].size())
			player.playBlackEffect(record["blackParam"]);
		if (const Value &cast = record["castParam"]; cast["efxName"]) {
			player.playSkillSFX(cast["sfxName"].toText());
			co_await c.call("cast", player.tabEfx_waitEvent(cast, [&player, record](const std::string &event, double) {
				if (event.find("Shake") != std::string::npos)
					player.playShakerEffect(record["shakeParam"]);
			}));
		}
		co_await c.call("send", player.tabPerformSkillGroup(record["subDelay"].toReal(SkillGroupAction::kDefaultSubDelay)));
		if (caster && !player.isNormalAttack)
			co_await c.call("finish", caster->tabPlaySkillEfxFinish());
		player.onSkillEffectEnd();
	});
}

void EffectScript::startAlong(const Tab &tab)
{
	// The counter gives each tab a name of its own, so that strikes running at the same time stay
	// apart in script_.
	script_->call("along" + std::to_string(++count_), tab);
}

} // namespace game
