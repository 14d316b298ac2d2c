/*
 * Plays the lights, strips and signs that tell of a change in the lord's stamina, power or
 * experience, and the letters that open a fight. Places gives the points on the screen, streak
 * flies a light between two of them, and panel opens a strip of text that runs further steps
 * before it closes. These are hung on the UI root through addOver, just above the screen they
 * belong to, and remove themselves at the end of their sequences. The timings are tied together:
 * delays in one sequence match the length of a flight in another.
 */
#include "app/game/commonView/effects/lordEffects.h"

#include "app/common/helpers/animations.h"
#include "app/common/helpers/direction.h"
#include "app/common/helpers/drawing.h"
#include "app/common/helpers/geometry.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/rows.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/controls/commonScore.h"
#include "app/game/commonView/effects/EntryEffect.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/mainBars/MainTopView.h"
#include "engine/draw/Animation.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "server/ResourceEnum.h"

namespace game::lordEffects {

namespace {

constexpr Color yellow{255, 255, 0}, blue{78, 205, 255}, gold{255, 200, 100};

struct Places { // on the screen
	// Members are initialised in the order they are declared: centre needs size, power and drop
	// need centre, so this order must stay.
	Size size = engine::director().screen().size;
	Point centre{size.width / 2, size.height / 2};
	Point stamina{90, size.height - 145}, power{centre.x, size.height - 105}, exp{90, size.height - 130},
		drop{centre.x, centre.y - 20};
	Places()
	{
		// The fixed stamina point is only a fallback; where the top bar can tell the icon's place,
		// the light flies there.
		auto bar = gUIMgr->get<MainTopView>();
		if (auto shown = bar ? bar->getResIconPosition(ResourceIDEnum::PVE_STA) : std::nullopt)
			stamina = *shown;
	}
};

// The screen that is seen, or was when what flies now was announced; what opens next covers it.
void addOver(const Ref<Node> &node, int z, const char *name = "", const UIMgr::ViewPtr &screen = gUIMgr->getStackTop())
{
	// z counts from the screen's own order: with the screen at 100, a z of 9 gives 109. With no
	// screen it counts from 0.
	gUIMgr->getRoot()->addChild(node, (screen ? screen->node.getLocalZOrder() : 0) + z, name);
}

// Flies once from one place to another, its head first.
void streak(const char *pattern, Point from, Point to, std::function<void()> done = {},
			const UIMgr::ViewPtr &screen = gUIMgr->getStackTop())
{
	constexpr double seconds = 0.5;
	constexpr int frames = 9;
	// Nine pictures of 0.5 / 9 s each, so the animation ends together with the flight.
	auto pictures = animationOf(pattern, 1, frames, seconds / frames);
	auto light = make<Sprite>();
	// The light shows its first picture from the start; the check is needed because front() of an
	// empty list is undefined.
	if (!pictures->frames.empty())
		light->setSpriteFrame(pictures->frames.front());
	light->setPosition(from);
	light->setRotation(-ZadaDGetAngleByPos(from, to));
	addOver(light, 9, "", screen);
	// Two actions side by side: the pictures change while the light moves. The second one ends the
	// node, after calling done.
	light->run(animate(pictures));
	light->run(sequence({moveTo(seconds, to), call(std::move(done)), removeSelf()}));
}
constexpr const char *green = "et_green_jianti_attack_%.2d.png", *orange = "et_orange_zhandouli_display_%.2d.png",
					 *bluish = "et_blue_jingyan_display_%.2d.png";

struct SpokenLine {
	const char *icon;
	Value text;
	Color color;
	double y = 0;
};

// A strip in the middle with an icon and a text a line. It opens and closes like a fan; between them runs what is given.
void panel(const char *name, double above, int z, double height, const std::vector<SpokenLine> &lines,
		   std::vector<Ref<Action>> between, std::function<void()> done)
{
	auto strip = make<Node>();
	strip->setPosition(Places().centre.x, Places().centre.y + above);
	// Flat at first: only the vertical scale goes from 0 to 1 and back, which opens and closes the
	// strip.
	strip->setScale(1, 0);
	auto ground = make<Sprite>("frame_recharge__sheer_time.png");
	ground->setScale(3.4, height);
	strip->addChild(ground, 0);
	for (const SpokenLine &line : lines) {
		auto row = make<Node>();
		row->setPosition(0, line.y);
		row->addChild(make<Sprite>(line.icon, Size{40, 40}));
		auto text = make<Label>("", 22);
		text->setTextColor(line.color);
		setLocalString(*text, line.text);
		row->addChild(text);
		ZadaDToCenter(*row, 10, VellDFIsRA());
		strip->addChild(row, 1);
	}
	addOver(strip, z, name);
	// The strip lives for 0.25 + 0.2 s, the steps in between, and 0.25 s to close. With the 1.7 s
	// of showExp that is 2.4 s. done is called when it has closed, just before it is removed.
	std::vector<Ref<Action>> all{scaleTo(0.25, 1, 1), delay(0.2), call([strip = strip.get()] {
									 if (Ref<Node> flash = ZadaDCreatAnimation("power_up", nullptr, {.loop = false})) {
										 ZadaDMixtureGLONE(flash);
										 strip->addChild(flash, 2);
									 }
								 })};
	all.insert(all.end(), between.begin(), between.end());
	all.push_back(scaleTo(0.25, 1, 0));
	all.push_back(call(std::move(done)));
	all.push_back(removeSelf());
	strip->run(sequence(all));
}

bool isCityShown()
{
	auto view = gUIMgr->getSceneView();
	return view && view->className() == "MainCityView";
}

Value signedText(double change)
{
	// A loss brings its minus with the number, so only a gain gets a sign. The cast drops
	// fractions.
	return (change > 0 ? "+" : "") + groupThousands(int64_t(change));
}

} // namespace

void showStaminaSpent(int64_t amount, std::function<void()> done)
{
	Places at;
	streak(green, at.stamina, at.drop);
	auto sign = make<Node>();
	sign->setPosition(at.drop);
	sign->setVisible(false);
	sign->addChild(make<Sprite>("icon_lord_sp.png", Size{44, 44}));
	auto text = make<Label>("-" + groupThousands(amount), 24);
	text->setTextColor(gold);
	text->enableOutline({40, 20, 10}, 3); // over the city
	text->setAnchorPoint({0, 0.5});
	text->setPosition(35, 0);
	sign->addChild(text);
	// Needed for fadeOut on the sign to reach the icon and the text, which are its children.
	sign->setCascadeOpacityEnabledEx(true);
	addOver(sign, 9);
	// The sign stays hidden for 0.5 s, the flight time in streak, and appears where the light
	// lands; change both together.
	sign->run(sequence({delay(0.5), show(), moveBy(0.6, {0, 120}), fadeOut(0.25), call(std::move(done)), removeSelf()}));
}

void showStaminaFilled(std::function<void()> done)
{
	streak(green, Places().centre, Places().stamina, std::move(done));
}

void pulsePower(const PowerPlace &power, double closing)
{
	if (!power.icon)
		return;
	// A second call starts the pulse afresh. If the first hadn't reached its roll yet, only the
	// later call's roll takes place.
	power.icon->stopAllActions();
	Ref<Action> roll = call([power] {
		auto label = Ref<Label>(dynamic_cast<Label *>(power.label.get()));
		if (!label)
			return;
		auto score = ZadaDCreateScoreLabel(label, true);
		// With latest, before and now are ignored: the roll starts from the number on the label,
		// or 0 if it has none, and asks for its goal only at this moment.
		if (power.latest)
			score->runScoreAnimation(double(score->getNumber().value_or(0)), power.latest(), 1);
		else
			score->runScoreAnimation(power.before, power.now, 1);
	});
	// The number starts to roll 0.6 s in, at the peak of the second swell. The pulses after it
	// take 0.5 s plus closing, 1 s by default.
	power.icon->run(sequence({scaleTo(0.3, 1.05), scaleTo(0.1, 1), scaleTo(0.2, 1.2), roll, scaleTo(0.1, 1.05), scaleTo(0.1, 1.2),
							  scaleTo(0.1, 1.05), scaleTo(0.2, 1.2), scaleTo(closing, 1)}));
}

void showPowerAndExp(int64_t addPower, int64_t addEXP, const PowerPlace &power, std::function<void()> done)
{
	constexpr double above = 150;
	constexpr const char *name = "show_node";
	if (!isCityShown()) { // elsewhere only the number rolls
		// done is called at once here, without waiting for the pulse or the roll.
		pulsePower(power);
		if (done)
			done();
		return;
	}
	if (Ref<Node> former = gUIMgr->getRoot()->childByName(name))
		former->removeFromParent();
	// The screen is taken now, not when the lights fly about 0.45 s later, so a screen opened in
	// between covers them. The places, in contrast, are read at the flight.
	Ref<Action> fly = call([icon = power.icon, screen = gUIMgr->getStackTop()] {
		Places at;
		Point from{at.centre.x, at.centre.y + above};
		streak(orange, from, icon ? icon->toWorld({}) : at.power, {}, screen);
		streak(bluish, from, at.exp, {}, screen);
	});
	// The pulse waits 0.5 s after the lights start, so the icon reacts when the orange one
	// arrives.
	panel(name, above, 20, 3.6,
		  {{"icon_lord_power.png", i18nt("common_text_917", {{"power", addPower}}), yellow, -25},
		   {"icon_lord_exp.png", i18nt("common_text_918", {{"exp", addEXP}}), blue, 25}},
		  {fly, delay(0.5), call([power] { pulsePower(power); })}, std::move(done));
}

void showExp(int64_t addEXP, std::function<void()> done)
{
	constexpr double above = 120;
	Ref<Action> fly = call([screen = gUIMgr->getStackTop()] {
		streak(bluish, {Places().centre.x, Places().centre.y + above}, Places().exp, {}, screen);
	});
	panel("show_node_exp", above, 999, 1.8, {{"icon_lord_exp.png", i18nt("common_text_918", {{"exp", addEXP}}), yellow}},
		  {delay(0.5), fly, delay(1.2)}, std::move(done));
}

void showPower(const PowerPlace &power)
{
	if (power.before == power.now)
		return;
	if (isCityShown() || gUIMgr->getStackTop())
		panel("show_node_power", 120, 999, 1.8,
			  {{"icon_lord_power.png", i18nt("common_text_1418", {{"power", signedText(power.now - power.before)}}), yellow}},
			  {delay(1.2)}, {});
	// The icon pulses whether or not a strip is shown; 0.5 s is just after the strip has opened
	// and flashed, at 0.45 s.
	if (power.icon)
		power.icon->after(0.5, [power] { pulsePower(power, 0.3); });
}

void warStartVSEffect(const Ref<Node> &place)
{
	Places at;
	auto banner = make<Node>();
	if (place) {
		place->addChild(banner);
	} else {
		banner->setPosition(at.centre.x, at.centre.y + 100);
		banner->setScale(1.5);
		addOver(banner, 99);
	}
	ZadaDPlaySound("pyramidBattle", 1);
	for (int side : {-1, 1}) {
		auto letter = make<Sprite>(side < 0 ? "v.png" : "s.png");
		// V has its anchor on its right edge and S on its left, so both can end at 0 and stand
		// side by side.
		letter->setAnchorPoint({side < 0 ? 1.0 : 0.0, 0.5});
		letter->setPosition(side * at.centre.x, 0);
		banner->addChild(letter, 1);
		auto in = [side](double frames, double way) { return moveBy(frames / 60, {-side * way, 0}); };
		// The steps add up to centre.x - 150 + 102 + 48 - 5 + 5 = centre.x, exactly the way to the
		// middle. The letters meet after 9 frames, spring back by 5 and close again, 18 frames in
		// all.
		letter->run(
			sequence({in(7, at.centre.x - 150), in(1, 102), in(1, 48), in(3, -5), in(6, 5)})); // however wide the screen is
	}
	// 0.15 s is 9 frames of 1/60 s: the burst comes as the letters first meet.
	banner->run(
		sequence({delay(0.15), call([banner = banner.get()] { EntryEffect::dress(Ref<Node>(banner), "warStartBurst"); })}));
	if (!place)
		banner->run(sequence({delay(1.15), removeSelf()}));
}

} // namespace game::lordEffects
