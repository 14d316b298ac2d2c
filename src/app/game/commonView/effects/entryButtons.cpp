/*
 * Dresses the buttons of offers from rows of the client table gift_button, and runs small motions
 * on nodes. A row is found by the enum name of the offer's kind; getGiftNode makes a separate
 * decoration from it, while showEffectByEType puts picture and glow into the button itself.
 * Nothing is kept between calls except in the nodes: children found by name, running actions, and
 * LastTouch on a widget. Callbacks hold the node that runs them by raw pointer, so its own action
 * doesn't keep it alive.
 */
#include "app/game/commonView/effects/entryButtons.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/effects.h"
#include "app/constdef/ActivityDef.h"
#include "app/game/commonView/effects/EntryEffect.h"
#include "engine/draw/Animation.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/space/Keyframes.h"
#include "engine/space/SceneTable.h"

namespace game {

namespace effectEventGift {

namespace {

constexpr int CITEINDEX = 10000; // kinds above share a layout

Value rowOf(int eType)
{
	return gConfig->getClientTable("gift_button")[engine::membersOf<gActivityType>().name(eType)];
}

void addModel(Node &decoration, const std::string &file)
{
	auto model = loadModel(file);
	if (auto clip = modelClip(file))
		model->run(clip);
	// The model is seen only if the layout has a Node_3d; without one it is attached to nothing.
	if (Ref<Node> place = decoration.find("Node_3d"))
		place->addChild(model);
}

// Particles whose name ends in "reset" begin and end as the timeline says.
void follow(const Node &decoration, const std::string &event)
{
	for (const Ref<Node> &child : decoration.getChildren()) {
		auto particles = dynamic_cast<ParticleSystem *>(child.get());
		std::string_view name = child->getName();
		// "reset" and "fire_reset" follow the timeline, "preset" doesn't.
		if (!particles || (name != "reset" && !name.ends_with("_reset")))
			continue;
		if (event == "stop")
			particles->stopSystem();
		else if (event == "reset")
			particles->resetSystem();
	}
}

} // namespace

Ref<Node> getGiftNode(int eType)
{
	constexpr double usualHeight = 70;
	// 10001 takes the shared layout, 10000 still one by its kind.
	if (eType > CITEINDEX) {
		Ref<Node> made = ZadaDCreateCreatorNode("gift_effect_node_cite");
		Value row = rowOf(eType);
		if (auto picture = row && made ? made->find<Sprite>("Sprite_static") : nullptr) {
			picture->setSpriteFrame(row["png"].text());
			picture->setPositionY(row["posY"].toReal());
		}
		return made;
	}
	// An unknown kind becomes FESTIVAL_GIFT for the layout and the row alike, so position and
	// model fit the layout that is loaded.
	int kind = engine::membersOf<gActivityType>().has(eType) ? eType : int(gActivityType::FESTIVAL_GIFT);
	Ref<Node> made = ZadaDCreateCreatorNode("gift_effect_node_" + std::to_string(kind));
	if (!made)
		return made;
	ZadaDPlayCreatorAnim(*made, {.target = made, .loop = true, .frameCallFunc = [made = made.get()](const std::string &event) {
									 follow(*made, event);
								 }});
	Value row = rowOf(kind);
	made->setPosition(row["posX"].toReal(), row["posY"].toReal(usualHeight));
	if (row["c3bPath"])
		addModel(*made, row["c3bPath"].toText());
	return made;
}

void addActiveBtnTB(const Ref<Node> &target, int eType)
{
	if (!target)
		return;
	Value row = rowOf(eType);
	// The whole row is replaced, not just its picture, so posY below comes from DEFAULT as well.
	if (!row["png"])
		row = gConfig->getClientTable("gift_button")["DEFAULT"];
	auto picture = make<Sprite>(row["png"].text());
	picture->setAnchorPoint({0.5, 0});
	picture->setPosition(0, row["posY"].toReal());
	target->addChild(picture, 0);
}

void showEffectByEType(const Ref<Node> &target, int eType)
{
	constexpr const char *around[] = {"", "citeSuppliesGift", "citeAllianceGift"};
	Value row = rowOf(eType);
	if (!target)
		return;
	// A row with an effect of its own gets neither the picture nor one of the glows below.
	if (row["effect"]) {
		EntryEffect::dress(target, row["effect"].toText());
		return;
	}
	addActiveBtnTB(target, eType);
	// 0 is the picture without a glow, 1 and 2 pick from the list, and a missing type (-1) or
	// another number, such as 3, gives citeLoveGoldGift.
	int type = row.has("effectType") ? row["effectType"].toInt() : -1;
	if (type != 0)
		EntryEffect::dress(target, type == 1 || type == 2 ? around[type] : "citeLoveGoldGift");
}

} // namespace effectEventGift

namespace effectUI {

void createFrameAnimation(const Ref<Node> &sprite, const Frames &frames)
{
	if (!sprite)
		return;
	auto pictures = animationOf(frames.imgFormat, frames.imgBIndex, frames.imgEIndex, 0);
	// frameTime is for the whole pass: 1.2 s over 12 pictures is 0.1 s each. The max avoids a
	// division by zero when no picture was found.
	pictures->secondsPerFrame = frames.frameTime / double(std::max<size_t>(1, pictures->frames.size()));
	sprite->stopAllActions();
	// Only a loop waits for the delay; a single pass starts at once.
	if (frames.isLoop)
		sprite->run(sequence(
			{delay(frames.delay), call([sprite = sprite.get(), pictures] { sprite->run(forever(animate(pictures))); })}));
	else
		sprite->run(animate(pictures));
}

void showWaggleEffect(const Ref<Node> &target, bool isLoop, double offset)
{
	if (!target)
		return;
	target->stopAllActions();
	double scale = target->getScaleX();
	constexpr double frame = 1.0 / 60;
	// Swells by offset, then swings less and less and ends upright, so a repeat begins as the
	// first pass did. A pass takes 0.5 s and 173 frames, about 3.4 s, the last 100 frames of them
	// at rest.
	Ref<Action> once = sequence({scaleTo(0.25, scale + offset), scaleTo(20 * frame, scale), rotateTo(0.25, 10),
								 rotateTo(13 * frame, -10), rotateTo(12 * frame, 8), rotateTo(10 * frame, -5),
								 rotateTo(9 * frame, 2), rotateTo(9 * frame, 0), delay(100 * frame)});
	target->run(isLoop ? forever(once) : once);
}

Ref<Node> getCoolSuqare()
{
	return EntryEffect::make("coolSquare");
}
std::pair<Ref<Node>, Ref<Node>> getItemEffect()
{
	return {EntryEffect::make("itemGlowBottom"), EntryEffect::make("itemGlowTop")};
}

static Point topOfScreen()
{
	Size size = engine::director().screen().size;
	return {size.width / 2, size.height};
}
static void cheer(Node &on, double seconds)
{
	if (Ref<Node> burst = ZadaDCreatAnimation("zhuwei_1")) {
		burst->setPosition(topOfScreen());
		on.addChild(burst, 9);
		burst->run(sequence({delay(seconds), removeSelf()}));
	}
}

Ref<Node> getWorldCupEffect(Node &widget)
{
	constexpr double burstTime = 341.0 / 15, interval = 16;
	Ref<Node> anchor = ZadaDCreatAnimation("zhuwei_0");
	anchor->setPosition(topOfScreen());
	widget.addChild(anchor);
	// The parent is looked up at each round, since the widget may not have one yet; that round is
	// then skipped. A burst lives about 22.7 s and the next comes after 16 s, so two overlap for
	// some 6.7 s.
	anchor->run(forever(sequence({call([anchor = anchor.get()] {
									  Node *on = anchor->getParent() ? anchor->getParent()->getParent() : nullptr;
									  if (on)
										  cheer(*on, burstTime);
								  }),
								  delay(interval)})));
	return anchor;
}

void getWorldCupViewEffect(Node &widget)
{
	if (Node *on = widget.getParent())
		cheer(*on, 4.5);
}

namespace {

struct LastTouch : View {
	using View::View;
	bool isMoving = false; // it was a drag
};

} // namespace

void addWorldCupTouchEffect(Widget &widget, TouchPhase phase)
{
	// Each phase comes in a call of its own, so the flag is kept on the widget: began clears it,
	// moved sets it, and ended shows sparks only if it is still clear.
	bool &isMoving = widget.as<LastTouch>()->isMoving;
	if (phase == TouchPhase::began || phase == TouchPhase::moved)
		isMoving = phase == TouchPhase::moved;
	if (phase != TouchPhase::ended || isMoving)
		return;
	Ref<Node> sparks = widget.childByName("touch_et_node");
	// One node of sparks is kept per widget and started again, so quick taps don't pile up nodes.
	if (sparks) {
		ZadaDResetEffectNode(*sparks);
	} else {
		sparks = ZadaDCreateEffectNode({{.plist = "et_shijiebeidianji_02.plist", .scale = {1.51, 1.51}}});
		widget.addChild(sparks, 1002, "touch_et_node");
	}
	sparks->setPosition(widget.toNode(widget.getTouchEndPosition()));
}

} // namespace effectUI

} // namespace game
