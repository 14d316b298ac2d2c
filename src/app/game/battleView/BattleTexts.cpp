/*
 * Puts texts over the battle that rise and remove themselves. showBattleFloatTextAnim loads the
 * layout of the text's kind, fills, colours and scales it, and only then looks for its place: near
 * its unit, within the screen's sides, and above the texts that are still there. The size must be
 * final by then, as half the width decides how far it is moved and what is in its way.
 * createWaveBMP stands apart and works in whatever parent it is given.
 */
#include "app/game/battleView/BattleTexts.h"

#include "app/common/helpers/animations.h"
#include "app/game/battleView/BattleView.h"
#include "engine/base/Zones.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"

namespace game {

using BattleDef::FloatTextType;

std::string BattleTexts::noticePicture(int textID)
{
	static constexpr auto pictures = lookup<int, const char *>({{990004, "notice_strong"},
																{990006, "notice_weak"},
																{991035, "notice_critical"},
																{991037, "notice_shield"},
																{990011, "notice_reflected"},
																{991099, "notice_dodged"},
																{991108, "notice_shield"},
																{991109, "notice_strong"}});
	std::string picture = pictures[textID];
	return picture.empty() ? "notice_weak" : picture;
}

Point BattleTexts::within(Point at, double halfWidth) const
{
	double width = view_.contentNode->getContentSize().width;
	// On a screen 640 wide, a text of half width 100 stays between 100 and 540. The inner max
	// keeps the upper bound from falling below the lower one, which std::clamp doesn't allow; a
	// text wider than the screen then begins at its left side.
	return {std::clamp(at.x, halfWidth, std::max(halfWidth, width - halfWidth)), at.y};
}

// Gems strike in the colour of their element.
static void colourByElement(Label &label, const FloatTextParam &param)
{
	struct Colours {
		uint32_t top = 0, bottom = 0, edge = 0;
	};
	static constexpr auto byElement = lookup<std::string_view, Colours>({{"flame", {0xffe890, 0xff6a28, 0x5a1404}},
																		 {"frost", {0xf0fcff, 0x58b8ff, 0x0c2c5c}},
																		 {"nature", {0xf0ffb8, 0x6ad040, 0x123c0c}},
																		 {"dark", {0xf4d8ff, 0xb060f0, 0x2c0a50}},
																		 {"light", {0xffffff, 0xffd840, 0x5a3a00}}});
	Colours colours = byElement[param.faction];
	// An edge of 0 means that the faction has no entry. Critical hits and misses keep the colours
	// of their layout, whatever gem has struck.
	if (!colours.edge || param.floatTextType == FloatTextType::CRITICAL || param.floatTextType == FloatTextType::HERO_MISS)
		return;
	label.enableGradient(Color::of(colours.top), Color::of(colours.bottom));
	label.enableOutline(Color::of(colours.edge), 4);
}

// Texts of one moment stand above each other: the place over those that are still there. Many make columns, towards the middle.
static Point above(const Node &container, const Node &text, Point at, double half, int columns)
{
	constexpr double line = 40, most = 4 * line, wide = 100, middle = 320;
	constexpr double ceiling = 902; // where the highest begin: they rise a little, and a boss has its bar above
	auto inTheWay = [&](Point place) -> std::optional<double> { // how high it is
		for (auto &child : container.getChildren()) {
			Ref<Node> moving = child->find("nodeAni"), label = child->find("text");
			if (child.get() == &text || !moving || !label)
				continue;
			// Where the other text is now, not where it began: its movement is scaled together
			// with it.
			Point there = child->getPosition() + moving->getPosition() * child->getScale();
			double reach = half + label->getContentSize().width * child->getScale() / 2;
			if (std::abs(there.x - place.x) < reach && std::abs(there.y - place.y) < line)
				return there.y;
		}
		return {};
	};
	// 902 - 3 * 44 = 770, so a start at 850 is lowered to that. If the others stood still, four
	// texts would be at 770, 811, 852 and 893.
	at.y = std::min(at.y, ceiling - 3 * (line + 4)); // four find room, though the first have risen by then
	double highest = std::min(at.y + most, ceiling), side = at.x < middle ? wide : -wide;
	for (int column = 0; column < columns; column++) {
		Point place{at.x + side * column, at.y};
		// Each step puts the place above the text that it met, then looks again, as another may be
		// there. The place only ever rises, so the loop ends at a free one or past the highest.
		for (auto other = inTheWay(place); other && place.y <= highest; other = inTheWay(place))
			place.y = std::floor(*other + line) + 1; // by a whole point, or rounding could keep it there for ever
		if (place.y <= highest)
			return place;
	}
	// No column has room: one line below the start, even if that covers something.
	return {at.x, at.y - line};
}

void BattleTexts::showBattleFloatTextAnim(const FloatTextParam &param)
{
	Zone zone("showBattleFloatTextAnim");
	std::string name(membersOf<FloatTextType>().name(param.floatTextType));
	auto shown =
		ZadaDPlayCreatorAnim(view_, {.layout = "battleText_" + name, .addToObj = view_.floatTextContainer, .isAutoRemove = true});
	if (!shown.node)
		return;
	Ref<Label> text = shown.node->find<Label>("text");
	Ref<Sprite> picture = shown.node->find<Sprite>("img");
	text->setString(param.text);
	colourByElement(*text, param);
	double half = text->getContentSize().width / 2;
	picture->setVisible(!param.img.empty());
	if (!param.img.empty()) {
		picture->setSpriteFrame(param.img, false);
		if (param.floatTextType == FloatTextType::NOTICE) {
			half += 24;
			picture->setContentSize(2 * half, picture->getContentSize().height);
		} else {
			double width = picture->getContentSize().width;
			picture->setPositionX(-half);
			// A picture 40 wide beside a text of 100: the picture goes to -50, the text to 22, and
			// half becomes 70.
			text->setPositionX(width / 2 + 2);
			half += width / 2;
		}
	}
	// With a reach of 60 and a half width of 80, a scale of 1 becomes 0.75.
	double scale = param.reach > 0 ? std::min(param.scale, param.reach / half) : param.scale; // no wider than its unit's card
	shown.node->setScale(scale);
	half *= scale;
	Point at = param.pos;
	// What the text leaves of the reach is its room to move: a half width of 45 in a reach of 60
	// may stand 15 to either side of unitX, and one that fills the reach stands exactly there.
	if (double room = std::max(0.0, param.reach - half); param.reach > 0)
		at.x = std::clamp(at.x, param.unitX - room, param.unitX + room);
	// A second column is 100 to the side, too far from the unit for these, so they can only go
	// higher.
	bool staysWithUnit = param.reach > 0 || param.floatTextType == FloatTextType::NOTICE;
	shown.node->setPosition(above(*view_.floatTextContainer, *shown.node, within(at, half + 4), half, staysWithUnit ? 1 : 3));
}

Ref<Node> createWaveBMP(const std::string &text, Node &parent, const WaveText &params)
{
	constexpr double size = 32;
	if (params.font.empty())
		return {};
	auto label = make<Label>(text.empty() ? "NA" : text, size, params.font);
	label->setTextColor(params.color);
	label->setScale(params.scale);
	label->setPosition(params.pos);
	parent.addChild(label, params.zOrder);
	// The label leaves its parent after the duration, so a caller that keeps the returned one
	// holds something no longer shown.
	label->run(sequence({moveBy(params.duration, {0, params.moveH}), removeSelf()}));
	return label;
}

} // namespace game
