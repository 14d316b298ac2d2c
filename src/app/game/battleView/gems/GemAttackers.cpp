#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/read/gemRead.h"
#include "app/game/battleView/BattleDef.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/commonView/effects/colorFlash.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/base/Random.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"

// What leaves the board for the enemies, and what the board tells of a move: the count of its matches with what they
// make of the damage, lights in the columns, the veil of the enemies' turn.
namespace game {

using BattleDef::zOrder;

// --- attackers

// Those of the lower rows fly before the others.
Ref<Node> GemBoardView::getOrCreateGemAttacker(int row, int col, int faction)
{
	auto attacker = effects.getOrCreateGemEffectNode(gemRead::getAttackerEfx(faction), zOrder::Z_ATTACKER);
	if (!attacker)
		return {};
	Point at = convRL2Pos(row, col);
	attacker->stopAllActions();
	attacker->setPosition(at);
	attacker->setLocalZOrder(zOrder::Z_EFFECT_GEMATTACKER_MAX - static_cast<int>(at.y));
	attacker->setScale(0.2);
	attacker->run(eased(scaleTo(8 / 60.0, 1), "outBack"));
	return attacker;
}

// One that hits nobody fades on its last stretch.
double GemBoardView::flyUp(Node &attacker, double height, bool isFading)
{
	constexpr double step = 1 / 60.0, fadesFrom = 700;
	gemRead::GemAttackSpeed now = gemRead::getGemAttackSpeed(showCombo, boomGemCount);
	std::vector<double> way{attacker.getPositionY()};
	size_t fade = 0;
	while (way.back() < height) {
		now.acce += step * now.acce_acce;
		now.speed = std::min(now.speed + step * now.acce, now.maxSpeed);
		way.push_back(std::min(height, way.back() + now.speed * step));
		fade += way.back() < fadesFrom;
	}
	double seconds = double(way.size() - 1) * step;
	attacker.run(change(seconds, [way](Node &node) {
		return [&node, way](double fraction) {
			double at = fraction * double(way.size() - 1);
			auto before = std::min(static_cast<size_t>(at), way.size() - 1), after = std::min(before + 1, way.size() - 1);
			node.setPositionY(way[before] + (way[after] - way[before]) * (at - double(before)));
		};
	}));
	if (isFading)
		attacker.run(sequence({delay(double(fade) * step), fadeOut(std::max(step, seconds - double(fade) * step))}));
	return seconds;
}

void GemBoardView::playGemAttackerBoom(Point at)
{
	if (auto boom = effects.play("1010_3_hit", at, zOrder::Z_EFFECT_GEMATTACKER_MAX + 1)) {
		boom->setScaleX(randomWhole(0, 1) ? 1 : -1);
		boom->setRotation(randomWhole(-10, 10));
	}
}

void GemBoardView::playSfx_gemshoot()
{
	if (!std::exchange(isShotHeard_, true))
		soundAux->playName("sound_battle_gemshoot");
}

// --- lights

void GemBoardView::playBoomGemColEffect(const std::vector<GemPtr> &boomList)
{
	for (auto &gem : boomList)
		playColAuxiliary(gem->col);
}

void GemBoardView::playColAuxiliary(int col)
{
	auto &light = auxiliaryEffects_[col];
	if (light && light->isVisible())
		return;
	if (!light) {
		light = ZadaDCreateCreatorNode("auxiliary1025");
		if (!light)
			return;
		light->setPosition(convRL2Pos(1, col).x, areaRect_.top());
		effectContainer->addChild(light);
	}
	light->setVisible(true);
	light->setShine(effects.shine);
	auto playing = ZadaDPlayCreatorAnim(*this, {.target = light});
	if (playing.action)
		playing.action->setLastFrameCallback(*this, [light] { light->setVisible(false); });
}

// A match lights up much of the picture, twice. In a fast battle so many of them follow each other that it would flash more often
// than some people bear, so they shine weaker there. What flies, new special gems and skills keep their light: one sees little
// else of them.
void GemBoardView::dimFlashes(bool isFast)
{
	effects.shine = isFast ? 51 : GemEffects::fullShine;
	comboNode->setShine(effects.shine);
}

// --- the count of matches

void GemBoardView::updateShowCombo(int combo)
{
	constexpr double slide = 1 / 3.0, shown = 110 / 60.0, aside = 150;
	showCombo = combo;
	if (combo < 2 || !comboNode)
		return;
	auto count = comboNode->find("comboInfoContainer"), damage = comboNode->find("hurtInfoContainer");
	comboNode->find<Label>("comboLabel")->setString(std::to_string(combo));
	comboNode->find<Label>("hurtLabel")->setString(ZadaDGetThousandsDivideStr(host_.getGemAttackFactorOfCombo(combo)));
	for (auto &node : {Ref<Node>(comboNode), count, damage}) {
		node->stopAllActions();
		node->setOpacity(255);
	}
	for (const char *part : {"comboText", "comboLabel", "imgHurtText", "hurtLabel"})
		playColorFlash(*comboNode->find(part), {}, 1 / 60.0, 0.25);
	comboNode->setVisible(true);
	comboNode->setScale(1 + (std::min(combo, 10) - 2) * 0.08);
	damage->setPositionX(isComboAnimation_ ? 0 : -aside);
	isComboAnimation_ = true;
	count->setScale(1.9);
	count->run(
		sequence({eased(scaleTo(0.12, 0.9), "EaseIn"), eased(scaleTo(0.2, 1), "outBack"), delay(shown - 0.32), fadeOut(slide)}));
	damage->run(sequence({eased(moveTo(slide, {0, damage->getPositionY()}), "outBack"), delay(shown - slide),
						  call([this] { isComboAnimation_ = false; }),
						  together({fadeOut(slide), moveTo(slide, {aside, damage->getPositionY()})})}));
	comboNode->run(sequence({delay(shown + slide), hide()}));
	auto burst = ZadaDPlayCreatorAnim(
		*this, {.layout = "comboShow_0" + std::to_string(getComboEfxLvl(combo)), .addToObj = comboNode, .isAutoRemove = true});
	if (burst.node)
		burst.node->setLocalZOrder(-1);
}

void GemBoardView::setBoardMaskVisible(bool visible)
{
	boardMask_->stopAllActions();
	boardMask_->setVisible(visible);
}

void GemBoardView::setBoardMaskVisibleWithFade(bool visible, double seconds)
{
	boardMask_->stopAllActions();
	if (visible) {
		boardMask_->setOpacity(0);
		boardMask_->setVisible(true);
		boardMask_->run(fadeTo(seconds, 100));
	} else {
		boardMask_->run(sequence({fadeOut(seconds), hide()}));
	}
}

} // namespace game
