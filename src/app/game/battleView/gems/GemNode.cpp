/*
 * Draws one gem with two nested nodes: the outer one has the cell's size and is moved by others,
 * the inner nodeContainer holds picture, glow, hit point effects and countdown. init takes a
 * record and refreshes all of these from it, and reset lets go of the record and undoes transforms
 * and actions before the node serves another gem. Pulse and shakes run on nodeContainer, so they
 * can be stopped without stopping a move of the outer node.
 */
#include "app/game/battleView/gems/GemNode.h"

#include "app/common/helpers/animations.h"
#include "app/common/read/gemRead.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"

namespace game {

constexpr int tag_anim_hint = 301;
constexpr const char *nameLabel = "labelUIRC";
constexpr int zOrderOfEffectBG = -10, zOrderOfRoundPoints = 1, zOrderOfEffectFG = 10;

GemNode::GemNode(Node &on) : View(on)
{
	// Opacity cascades on both levels, so fading the outer node fades the picture as well.
	node.setAnchorPoint({0.5, 0.5});
	node.setCascadeOpacityEnabled(true);
	nodeContainer->setCascadeOpacityEnabled(true);
	node.addChild(nodeContainer, 0, "nodeContainer");
	nodeContainer->addChild(baseIconSprite, 0, "baseIconSprite");
}

// The picture is a square made from the cell's height alone: a height of 100 gives 95 by 95. The
// container sits in the middle, where stopPlayActionAndResetTransform puts it back.
void GemNode::setCellSize(Size size)
{
	node.setContentSize(size);
	nodeContainer->setPosition(size.width / 2, size.height / 2);
	baseIconSprite->setContentSize(Size{size.height, size.height} * gemSpriteShare);
}

// The record must not be null. It is stored first, since the updates that follow read it from the
// field.
void GemNode::init(const GemPtr &record)
{
	gem = record;
	baseIconSprite->setSpriteFrame(gemRead::getGemIcon(gem->gemFactionType, gem->gemKindType, gem->gemEffectType), false);
	updateViewOfHitPoints();
	updateViewOfRoundPoints();
	showGlow();
	updateNodeName();
}

void GemNode::updateNodeName()
{
	node.setName("gem_" + std::to_string(gem->row) + "_" + std::to_string(gem->col));
	if (auto shown = node.childByName(nameLabel))
		static_cast<Label &>(*shown).setString(getUIRCString());
}

std::string GemNode::getUIRCString() const
{
	return gem ? format("[%2d] (%d,%d) [%d,%2d]", {gem->gemId, gem->row, gem->col, gem->gemFactionType, gem->gemKindType}) : "";
}

void GemNode::setUIRCVisible(bool isVisible)
{
	// The former label goes first, so that repeated calls don't stack labels and a call with false
	// removes it.
	if (auto former = node.childByName(nameLabel))
		former->removeFromParent();
	if (!isVisible)
		return;
	Size cell = node.getContentSize();
	auto label = make<Label>(getUIRCString(), 18.0);
	label->setDimensions(cell.width, 0);
	label->enableOutline({0, 0, 0, 255}, 2);
	label->setPosition(cell.width / 2, cell.height / 2);
	node.addChild(label, 20, nameLabel);
}

void GemNode::reset()
{
	gem = nullptr;
	// This is a bare address. If it stayed, a later gem at the same address could pass for the one
	// counted before and show a 0.
	counting_ = nullptr;
	setUIRCVisible(false);
	stopPlayActionAndResetTransform();
	node.stopAllActions();
	node.setColor({});
	node.setScale(1);
	node.setLocalZOrder(0);
	nodeContainer->setOpacity(255);
	nodeContainer->setScale(1);
}

// What surrounds a gem that withstands hits.
void GemNode::updateViewOfHitPoints()
{
	// The list is emptied while its old effects are removed, so calling this again replaces them
	// instead of adding more.
	for (auto &effect : std::exchange(nodeEfx_hpExtra_, {}))
		effect->removeFromParent();
	if (!gem || gem->hitPoints < 1)
		return;
	gemRead::HitLook look = gemRead::getGemHPExtraFx(gem->gemFactionType, gem->gemKindType, gem->gemEffectType, gem->hitPoints);
	auto surround = [&](const std::string &effect, int zOrder) {
		if (effect.empty())
			return;
		if (auto made = ZadaDPlayCreatorAnim(*this, {.layout = effect, .addToObj = nodeContainer, .loop = true}).node) {
			made->setLocalZOrder(zOrder);
			nodeEfx_hpExtra_.push_back(made);
		}
	};
	surround(look.efxName_idle_bg, zOrderOfEffectBG);
	surround(look.efxName_idle, zOrderOfEffectFG);
}

void GemNode::updateViewOfRoundPoints()
{
	int left = gem ? gem->roundPoints : 0;
	// A gem that starts without rounds shows no number, but one that has been counting keeps it
	// down to 0: 2, 1, 0 are all shown. The address in counting_ tells the two cases apart.
	if (left <= 0 && (!gem || counting_ != gem.get()))
		counting_ = nullptr;
	else
		counting_ = gem.get();
	// The badge is built when a gem first needs it. After that it stays with the node and is just
	// hidden or shown.
	if (!counting_ && !nodeRoundPoints_)
		return;
	if (!nodeRoundPoints_) {
		nodeRoundPoints_ = make<Sprite>("bg_combat_20", Size{40, 40});
		nodeRoundPoints_->addChild(make<Label>("", 24), 2, "labRoundPoints");
		nodeRoundPoints_->find("labRoundPoints")->setPosition(20, 20);
		nodeRoundPoints_->setPosition(25, -24);
		nodeContainer->addChild(nodeRoundPoints_, zOrderOfRoundPoints);
		auto danger =
			ZadaDPlayCreatorAnim(
				*this, {.layout = "effect_gem_fruit_danger", .addToObj = nodeRoundPoints_, .speed = 0.8333, .loop = true})
				.node;
		danger->setName("dangerEfxRoundPoints");
		danger->setPosition(20, 20);
		danger->setLocalZOrder(1);
	}
	nodeRoundPoints_->setVisible(bool(counting_));
	auto number = nodeRoundPoints_->find<Label>("labRoundPoints");
	number->setBold(true);
	number->setString(std::to_string(left));
	// At 1 and at 0 the danger effect shows and the number turns red.
	nodeRoundPoints_->find("dangerEfxRoundPoints")->setVisible(left <= 1);
	number->setTextColor(left <= 1 ? Color{255, 60, 60} : Color{});
}

void GemNode::showGlow()
{
	if (nodeGemGlow_)
		nodeGemGlow_->removeFromParent();
	nodeGemGlow_ = nullptr;
	std::string effect = gemRead::get_efxConfig_GemGlow(gem->gemFactionType, gem->gemEffectType);
	// The picture gives way only if there is a glow to take its place and the element asks for it;
	// without a glow it stays visible.
	baseIconSprite->setVisible(effect.empty() || !gemRead::get_efxConfig_hideGemSprite(gem->gemFactionType));
	if (effect.empty())
		return;
	nodeGemGlow_ = ZadaDPlayCreatorAnim(*this, {.layout = effect, .addToObj = nodeContainer, .loop = true}).node;
	if (nodeGemGlow_)
		nodeGemGlow_->setLocalZOrder(zOrderOfEffectBG);
}

bool GemNode::checkIsSameGem(const Value &other) const
{
	return gem && other && other["gemFactionType"] == gem->gemFactionType && other["gemKindType"] == gem->gemKindType &&
		   other["gemEffectType"] == gem->gemEffectType;
}

// Two pulses to 1.2 in about 0.97 s, once. The raised order remains until stopHintAction or reset
// lowers it.
void GemNode::showHintAction()
{
	constexpr double up = 13 / 60.0;
	node.setLocalZOrder(1); // it grows over its neighbours
	nodeContainer->run(sequence({scaleTo(up, 1.2), delay(0.05), scaleTo(up, 1), scaleTo(up, 1.2), delay(0.05), scaleTo(up, 1)}),
					   tag_anim_hint);
}

void GemNode::stopHintAction()
{
	nodeContainer->stopActionByTag(tag_anim_hint);
	node.setLocalZOrder(0);
	nodeContainer->setScale(1);
}

// Stops the hint's pulse too, but leaves the scale as it is at that moment; those who need it
// whole set it themselves.
void GemNode::stopPlayActionAndResetTransform()
{
	nodeContainer->stopAllActions();
	nodeContainer->setPosition(node.getContentSize().width / 2, node.getContentSize().height / 2);
}

// Two steps one after another never go the same way.
void GemNode::playShakeAction(double time, int shakeCount, double low, double high)
{
	stopPlayActionAndResetTransform();
	constexpr Point directions[] = {{0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}, {-1, -1}, {-1, 0}, {-1, 1}};
	// The centre is read after the reset. Otherwise a shake that interrupts another would swing
	// around a shifted place and end there.
	Point centre = nodeContainer->getPosition();
	std::vector<Ref<Action>> steps;
	size_t at = 0;
	for (int i = 1; i < shakeCount; i++) {
		// Adding 1 to 7 modulo 8 can't give the same direction again: from 6, adding 7 leads to 5.
		at = (at + static_cast<size_t>(randomWhole(1, 7))) % 8;
		// Drawn in steps of 1/10000, so 2.5 to 3.7 becomes a whole number from 25000 to 37000. On
		// diagonals both coordinates move that far.
		double far = randomWhole(int(low * 10000), int(high * 10000)) / 10000.0;
		steps.push_back(moveTo(time / shakeCount, centre + directions[at] * far));
	}
	// The last of the shakeCount steps leads home, so the default of 8 makes 7 random moves and
	// one back, about 0.05 s each.
	steps.push_back(moveTo(time / shakeCount, centre));
	nodeContainer->run(sequence(steps));
}

} // namespace game
