#include "app/game/battleView/BattleTexts.h"

#include "app/game/battleView/BattleView.h"
#include "engine/base/Random.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"

namespace game {

using namespace engine;
using BattleDef::FloatTextType;

namespace {

struct Look {
	double size;
	uint32_t top, bottom, edge;
	const char *word; // before the number
};

Look lookOf(int type)
{
	switch (type) {
	case FloatTextType::RESTRAIN_DAMAGE: return {46, 0xfff0a0, 0xff7a20, 0x5a1a00, ""};
	case FloatTextType::RESTRAINED_DAMAGE: return {30, 0xe0e4f0, 0x9aa4c0, 0x20263a, ""};
	case FloatTextType::CRITICAL: return {54, 0xffe060, 0xff3a20, 0x5a0a00, "Critical "};
	case FloatTextType::HERO_MISS: return {30, 0xd0c8c0, 0xa09890, 0x2a2420, ""};
	case FloatTextType::HEAL:
	case FloatTextType::BUFF_HEAL: return {38, 0xe0ffb0, 0x50d040, 0x0a3a10, "+"};
	case FloatTextType::GENERATE_MANA: return {30, 0xd0f4ff, 0x40a0ff, 0x0a2a5a, "Mana +"};
	case FloatTextType::DODGE_HIT:
	case FloatTextType::DODGE_DAMAGE: return {34, 0xffffff, 0xb0c0e0, 0x20263a, "Miss "};
	case FloatTextType::SHIELD: return {34, 0xffffff, 0x80c8ff, 0x10306a, "Shield "};
	case FloatTextType::REFLEX: return {34, 0xffffff, 0xd080ff, 0x30104a, "Reflected "};
	case FloatTextType::NOTICE: return {28, 0xfff4c0, 0xffd040, 0x4a2a00, ""};
	default: return {38, 0xffffff, 0xffd0a0, 0x4a1a0a, ""};
	}
}

} // namespace

void BattleTexts::showBattleFloatTextAnim(const FloatTextParam &param)
{
	Look look = lookOf(param.floatTextType);
	auto label = make<Label>(look.word + param.text, look.size);
	label->setBold(true);
	label->enableGradient(Color::of(look.top), Color::of(look.bottom));
	label->enableOutline(Color::of(look.edge), 4);
	label->setCascadeOpacityEnabled(true);
	double half = label->getContentSize().width / 2 + 6, width = view_.contentNode->getContentSize().width;
	label->setPosition(std::clamp(param.pos.x, half, std::max(half, width - half)), param.pos.y);
	view_.floatTextContainer->addChild(label);
	double drift = randomWhole(-14, 14);
	label->setScale(0.4 * param.scale);
	label->run(sequence({eased(scaleTo(0.16, 1.12 * param.scale), "EaseSineOut"), scaleTo(0.08, param.scale), delay(0.25),
						 together({moveBy(0.45, {drift, 56}), sequence({delay(0.15), fadeOut(0.3)})}), removeSelf()}));
}

} // namespace game
