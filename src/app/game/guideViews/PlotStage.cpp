/*
 * Seats up to three figures and keeps them apart. For each step the named avatars are seated,
 * their figures posed, the places of those who don't speak darkened, and the stage shared out anew
 * among all who are there. Who isn't named stays as a listener until another avatar takes his
 * seat. Positions and scales belong to the places, while entrances, flips and poses belong to the
 * figures in them, so the two movements don't disturb each other.
 */
#include "app/game/guideViews/PlotStage.h"

#include "app/common/ui/movement.h"
#include "app/constdef/GuideDef.h"
#include "engine/base/Errors.h"
#include "engine/node/Actions.h"

namespace game {

using GuideDef::ImageEffectType, GuideDef::PlotImageType, GuideDef::SeatType;

constexpr double comingSeconds = 0.35;

void showRole(gameUnitBaseView &figure, const Value &step, bool isNew, size_t which)
{
	int seat = step["imagePosition"].at(which).toInt(SeatType::Middle);
	figure.setViewFlip(step["imageFlip"].at(which).toInt(seat == SeatType::Right) != 0); // those at the sides face each other
	// In percent: 80 makes 0.8, and a missing value counts as 100.
	figure.setExtraScale(step["imageRatio"].at(which).toReal(100) / 100);
	figure.playAnimation(step["imageAction"].toText("talk"), step["actionLoopPlay"].toInt());
	if (!isNew)
		return;
	constexpr double way = 260;
	Ref<Node> comer = figure.getNode();
	int effect = step["imageEffect"].toInt(seat == SeatType::Middle ? ImageEffectType::FadeInOut : ImageEffectType::MoveInOut);
	if (effect == ImageEffectType::None)
		return;
	comer->setOpacity(0);
	comer->run(fadeTo(comingSeconds, 255));
	if (effect != ImageEffectType::MoveInOut || isMovementCalm())
		return;
	// Home is read before the figure is moved 260 aside, and the slide runs beside the fade.
	Point home = comer->getPosition();
	comer->setPosition(home + Point{seat == SeatType::Left ? -way : way, 0});
	comer->run(eased(moveTo(comingSeconds, home), "outQuad"));
}

PlotStage::PlotStage(Node &layout) : View(layout)
{
	// The order must be that of SeatType, since a seat's number less one is its index in the list.
	for (const char *name : {"placeLeft", "placeMiddle", "placeRight"}) {
		Ref<Node> place = child(name);
		seats_.push_back({place, {}, place->getPositionX()});
	}
}

// Who leaves lies over the one who comes until he has faded away.
bool PlotStage::sit(int seat, int avatar)
{
	auto &[place, person, alone] = seats_[size_t(seat - 1)];
	if (place->getTag() == avatar)
		return false;
	// The place's tag remembers the avatar even if his figure can't be made, so the next step with
	// him doesn't try again.
	place->setTag(avatar);
	if (person) {
		person->node.setLocalZOrder(1);
		person->node.setCascadeOpacityEnabledEx(true);
		person->node.run(sequence({fadeOut(comingSeconds), removeSelf()}));
	}
	// Cleared first: if making the figure fails, the seat counts as empty for share() and
	// overHead() instead of holding the one who leaves.
	person = nullptr;
	guarded([&] { // else he can't be drawn, and is only heard
		auto figure = gameUnitViewsUtils::createAvatarPalaceView(avatar);
		place->addChild(figure->getNode());
		person = figure;
	});
	return true;
}

void PlotStage::showSpeakers(const Value &step, const Value &givenAvatar)
{
	Value image = step["image"], avatars = image.at(1) == int(PlotImageType::External) ? Value::list({givenAvatar}) : image.at(2);
	std::vector<int> speaking, newcomers;
	for (size_t i = 1; i <= avatars.size(); i++) {
		int avatar = avatars.at(i).toInt(), seat = step["imagePosition"].at(i).toInt(SeatType::Middle);
		if (!avatar || seat < SeatType::Left || seat > SeatType::Right)
			continue;
		// Emptiness must be read before sit() changes it. Only in an empty seat may the place jump
		// to its new spot; in a taken one the figure that fades out would jump along.
		bool wasEmpty = !seats_[size_t(seat - 1)].person, isNew = sit(seat, avatar);
		speaking.push_back(seat);
		if (wasEmpty)
			newcomers.push_back(seat);
		if (auto &person = seats_[size_t(seat - 1)].person)
			showRole(*person, step, isNew, i);
	}
	for (int seat = SeatType::Left; seat <= SeatType::Right; seat++) {
		Ref<Node> place = seats_[size_t(seat - 1)].place;
		bool speaks = std::ranges::count(speaking, seat) > 0;
		place->setCascadeColorEnabledEx(true);
		place->setColor(speaks ? Color{255, 255, 255} : Color{110, 110, 120});
		place->setLocalZOrder(speaks);
	}
	share(newcomers);
}

// Who is alone stands at his seat; several have as much of the stage each, whatever they hold or wear.
void PlotStage::share(const std::vector<int> &newcomers)
{
	// Three figures 600 wide on a stage of 900 have 300 each. The scale 0.5 is raised to 0.7, so
	// each is 420 wide and 120 too wide for its share. Centred on their shares they would begin at
	// -60, 240 and 540; the last clamp keeps them on the stage, at 0, 240 and 480.
	constexpr double smallest = 0.7, quick = 0.25;
	constexpr int walk = 1;
	std::vector<int> taken;
	for (int seat = SeatType::Left; seat <= SeatType::Right; seat++)
		if (seats_[size_t(seat - 1)].person)
			taken.push_back(seat);
	double stage = node.getContentSize().width, room = stage / double(std::max<size_t>(1, taken.size()));
	for (size_t i = 0; i < taken.size(); i++) {
		auto &[place, person, alone] = seats_[size_t(taken[i] - 1)];
		Rect all = person->getViewNode()->getStandingBox();
		double scale = std::clamp(room / all.width, smallest, 1.0), spare = room - all.width * scale;
		double seat = taken.size() > 1 ? room / 2 : alone, left = seat + all.x * scale;
		left = room * double(i) + (spare < 0 ? spare / 2 : std::clamp(left, 0.0, spare));
		left = std::clamp(left, 0.0, std::max(0.0, stage - all.width * scale));
		place->stopActionByTag(walk);
		double seconds = isMovementCalm() || std::ranges::count(newcomers, taken[i]) > 0 ? 0 : quick;
		// The box is measured from the place's origin, so its scaled offset is taken off again to
		// get from the left edge to the position.
		Point there{left - all.x * scale, place->getPositionY()};
		place->run(together({moveTo(seconds, there), scaleTo(seconds, scale)}), walk);
	}
}

void PlotStage::setAside(bool aside)
{
	node.setCascadeOpacityEnabledEx(true);
	// Else a fade the other way, still running, would fight with this one.
	node.stopAllActions();
	node.run(fadeTo(comingSeconds, aside ? 0 : 255));
}

Point PlotStage::overHead(int seat) const
{
	constexpr double nobodysHeight = 200;
	auto &[place, person, alone] = seats_[size_t(std::clamp(seat, int(SeatType::Left), int(SeatType::Right)) - 1)];
	if (!person)
		return node.toWorld({alone, nobodysHeight});
	Rect all = person->getViewNode()->getStandingBox();
	// The place's own scale and walk are included, so the point is right for a figure made
	// smaller, too.
	return place->toWorld({all.x + all.width / 2, all.y + all.height});
}

} // namespace game
