/*
 * Runs a text script against a running client, one command per line. playScript cuts remarks and
 * blank lines and hands the remaining text to follow, which splits it into a command word, a first
 * argument and the rest, then takes the branch for that word. An empty string means success
 * everywhere here; a text says what went wrong, and the first one ends the script with its line
 * number in front. One Actor, one BattleActor and one Reader serve the whole script, so a line
 * builds on what earlier lines left on screen.
 */
#include "app/play/PlayScript.h"

#include "app/common/ConfigManager.h"
#include "app/constdef/HintDef.h"
#include "app/game/Client.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/litHints.h"
#include "app/game/gameFlow/gamePlay.h"
#include "app/play/Actor.h"
#include "app/play/BattleActor.h"
#include "app/play/ContactSheet.h"
#include "app/play/EffectSheets.h"
#include "app/play/FieldSheet.h"
#include "app/play/Newcomer.h"
#include "app/play/Reader.h"
#include "app/play/Samples.h"
#include "engine/base/Log.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Png.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "engine/window/Window.h"
#include "server/Commands.h"

#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>
#include <thread>

namespace game {

namespace {

// Takes a word only if it is a point from end to end: "320,500" passes, "320,500x" and "btnStart"
// do not. That is how tap tells a point from a node's name. A failed try may still have changed
// the point, so use it only after true.
bool readPoint(const std::string &word, Point &point)
{
	char comma = 0;
	std::istringstream in(word);
	return (in >> point.x >> comma >> point.y) && comma == ',' && in.eof();
}

// The way must not be empty, for front and back are read unchecked; follow comes here with three
// points or more.
void draw(Actor &actor, const std::vector<Point> &way) // a finger that goes through all of them
{
	// Six moves with a frame's wait after each make a tenth of a second per piece, however long
	// the piece is.
	constexpr int stepsEach = 6;
	auto touch = [](TouchPhase phase, Point at) { director().touches().touch(0, phase, at); };
	touch(TouchPhase::began, way.front());
	for (size_t piece = 1; piece < way.size(); piece++)
		for (int i = 1; i <= stepsEach; i++) {
			// The cast keeps the division from being one of whole numbers, which would give 0
			// until the last step. With i at 6 the finger is exactly on the next point, so corners
			// are touched and not cut.
			touch(TouchPhase::moved, way[piece - 1] + (way[piece] - way[piece - 1]) * (double(i) / stepsEach));
			actor.wait(1.0 / 60);
		}
	touch(TouchPhase::ended, way.back());
	actor.wait(1.0 / 60);
}

Value numbersAfter(const std::string &words) // the first one
{
	std::istringstream in(words);
	Value numbers = Value::list();
	int number = 0;
	// The loop's start reads the first number and the condition overwrites it before anything is
	// pushed: "902010005 10103 10104" gives a list of 10103 and 10104. It ends at the first word
	// that is no number.
	for (in >> number; in >> number;)
		numbers.push(number);
	return numbers;
}

// All that each figure can do whose name contains this, a picture each.
std::string filmFigures(Actor &actor, Window &window, const std::string &part, const std::string &folder)
{
	constexpr std::string_view begin = "action_", end = ".skel";
	// The same figure can stand in both columns and among the files; the set films it once, and in
	// order of name.
	std::set<std::string> names;
	for (const Value::Entry &avatar : gConfig->getClientTable("avatar").entries()) // some have no file
		for (const char *column : {"palaceSpine", "battleSpine"})
			names.insert(avatar.value[column].toText());
	// Finds figures that have a file but no row in the table. The ending is cut off so that their
	// names match those of the table.
	for (auto &file : files().list("spine"))
		if (file.name.ends_with(end))
			names.insert(file.name.substr(0, file.name.size() - end.size()));
	std::filesystem::create_directories(folder);
	for (const std::string &name : names) {
		// The part is sought in the full name, prefix included, and an empty part matches every
		// figure.
		if (!name.starts_with(begin) || name.find(part) == name.npos)
			continue;
		// The sheet gets the name without its prefix: "action_hero_1" is shown as "hero_1".
		auto view = gUIMgr->show("testFigureSheet", Value::table({{"figure", name.substr(begin.size())}}));
		if (!view)
			return "testFigureSheet does not open";
		actor.wait(0.1);
		if (std::string path = folder + "/" + name + ".png"; !savePng(path, window.picture(), false))
			return "cannot write " + path;
		gUIMgr->close(view, true);
	}
	return {};
}

std::string follow(Client &client, Actor &actor, BattleActor &player, Reader &reader, Window &window, const std::string &line)
{
	std::istringstream in(line);
	std::string what, first, rest;
	in >> what >> first;
	// Keeps the spaces between words, which expect and the paths need. Without further words it
	// stays empty, and the branches below count on that.
	std::getline(in >> std::ws, rest);
	Point from, to;
	if (what == "wait") {
		double seconds = 0;
		// A number must fill the whole word to count as seconds; anything else is waited for as a
		// node's name.
		if (std::istringstream number(first); number >> seconds && number.eof())
			actor.wait(seconds);
		else if (!actor.waitFor(first))
			return first + " does not come";
	} else if (what == "tap") {
		if (readPoint(first, from))
			actor.tap(from);
		else if (!actor.tap(first))
			return first + " is not on screen";
	} else if (what == "drag") {
		std::vector<Point> way;
		// The split above took the first point away from the others, so they are joined again
		// here.
		std::istringstream points(first + " " + rest);
		for (std::string word; points >> word && readPoint(word, to);)
			way.push_back(to);
		if (way.size() < 2 || !points.eof())
			return "drag needs two points or more";
		if (way.size() == 2)
			actor.drag(way[0], way[1]);
		else
			draw(actor, way);
	} else if (what == "press" || what == "release") {
		if (!readPoint(first, from))
			return what + " needs a point";
		// Finger 0 stays down after "press", while later lines let time pass, until a "release"
		// lifts it.
		director().touches().touch(0, what == "press" ? TouchPhase::began : TouchPhase::ended, from);
	} else if (what == "open") {
		auto samples = Sample::of(first);
		if (samples.empty() || !samples[0].open())
			return first + " does not open";
	} else if (what == "type") {
		// Cut from the line itself, as first and rest would lose the spaces between them. The 5 is
		// the length of "type" and one space, so further spaces belong to the text.
		std::string typed = line.substr(line.find("type") + 5);
		director().touches().key({.code = typed.empty() ? 0 : typed.front()}); // a window tells the key before its text
		director().touches().key({.text = typed});
	} else if (what == "picture") {
		if (!savePng(first, window.picture()))
			return "cannot write " + first;
		log("picture " + (std::filesystem::path(files().writablePath()) / first).string());
	} else if (what == "film") {
		// These hold for what the line leaves out, because a stream that is at its end does not
		// touch the number: "film a.png 4" takes 4 seconds with a picture each 0.25.
		double seconds = 3, pause = 0.25;
		std::istringstream(rest) >> seconds >> pause;
		ContactSheet sheet(window, 3, 8);
		// The small allowance saves the last picture from rounding: 3 * 0.1 comes out slightly
		// above 0.3 and would otherwise be left out. With 3 and 0.25 there are 12 pictures.
		for (int i = 1; i * pause <= seconds + 0.001; i++) {
			actor.wait(pause);
			sheet.add(window.picture(), "");
		}
		if (!savePng(first, sheet.picture(), false))
			return "cannot write " + first;
		log("picture " + first);
	} else if (what == "frames") {
		for (int i = 1; i <= std::atoi(rest.c_str()); i++) {
			// Steps the client by hand instead of through the actor, so that a picture belongs to
			// exactly one frame of a sixtieth of a second.
			client.settle();
			client.frame(1 / 60.0);
			window.draw();
			// Adding 100 and dropping the first digit pads to two digits: 1 becomes "01", 12 stays
			// "12". This holds up to 99.
			std::string number = std::to_string(100 + i).substr(1);
			// While the window is held no picture is written, but the count goes on, so the files
			// can have gaps in their numbers.
			if (!window.isHeld())
				savePng(first + number + ".png", window.painter().read());
			std::this_thread::sleep_for(std::chrono::milliseconds(10)); // others paint meanwhile
		}
	} else if (what == "figures") {
		return filmFigures(actor, window, first, rest);
	} else if (what == "read") {
		reader.begin();
	} else if (what == "dots") {
		for (auto [type, count] : litHints())
			log("dot " + std::to_string(type) + " " + std::string(engine::membersOf<gHintType>().name(type)) + ": " +
				std::to_string(count));
	} else if (what == "resize") {
		int width = 0, height = 0;
		// Both sides must be read: "768" alone yields one number and is refused.
		if (std::sscanf(first.c_str(), "%dx%d", &width, &height) != 2)
			return "resize needs a size, as 768x1024";
		window.setSize(width, height);
		actor.wait(0.1);
	} else if (what == "expect") {
		if (actor.text(first) != rest)
			return first + " says \"" + actor.text(first) + "\"";
	} else if (what == "battle") {
		// The condition after the question mark covers turn, the one after the colon covers cast.
		// For other words it is false, and the tests below go on.
		if (first == "turn" ? !player.waitForTurn() : first == "cast" && !player.cast())
			return "nobody can " + first;
		// atoi stops at the first space and so takes the stage alone; the numbers behind it go
		// along as a list.
		if (first == "stage" && !player.begin(std::atoi(rest.c_str()), numbersAfter(rest)))
			return "there is no stage " + rest;
		if (first == "team" && !player.chooseTeam(std::atoi(rest.c_str()), numbersAfter(rest)))
			return "nobody can lend the team " + rest;
		if (first == "skill" && !player.showSkill(std::atoi(rest.c_str())))
			return "nobody knows the skill " + rest;
		if (first == "effect" && !player.showEffect(rest))
			return "nobody knows the effect " + rest;
		if (first == "fall" && !player.fall(rest == "enemy"))
			return "there is no " + rest;
		if (first == "effects") {
			std::istringstream words(rest);
			std::string part, folder;
			words >> part >> folder;
			return drawEffectSheets(actor, window, part, folder);
		}
		if (first == "fields")
			return drawFieldSheet(actor, window, rest);
		if (first == "duel" && !player.duel(std::atoi(rest.c_str())))
			return "there is no rival " + rest;
		if (first == "set") {
			std::istringstream words(rest);
			std::string side, attribute;
			int64_t value = 0;
			if (!(words >> side >> attribute >> value))
				return "set needs a side, an attribute and a number";
			player.set(side == "enemy", attribute, value);
		}
		if (first == "move")
			player.move();
		else if (first == "rounds")
			player.playOn(std::atoi(rest.c_str()));
	} else if (what == "game") {
		Value section = Value::table({{"sectionID", std::atoi(rest.c_str())}});
		first == "gems" ? gGamePlay->startTinyGame_TinyGemMatch(section) : gGamePlay->startTinyGame_TinySaveDog(section);
	} else if (what == "story") {
		gGameGuide->startPlot(std::atoi(first.c_str()));
		// Whether the story exists shows only by its screen: if this node does not come, there was
		// none.
		if (!actor.waitFor("gamePlotView/labGoOn"))
			return "there is no story " + first;
	} else if (what == "follow") {
		// Made once for all steps, since its idle count is asked again before each picture.
		Newcomer newcomer(actor);
		for (int step = 1; step <= std::atoi(first.c_str()); step++) {
			// The picture is taken before the step is done, so it shows what the newcomer had in
			// view. Counting from 1000 keeps the names equally long, 1001.png, 1002.png, and thus
			// in order.
			if (!rest.empty() && newcomer.idle == 0 &&
				!savePng(rest + "/" + std::to_string(1000 + step) + ".png", window.picture()))
				return "cannot write to " + rest;
			log("follow " + std::to_string(step) + ": " + newcomer.doAsTold());
			actor.wait(1);
		}
	} else if (what == "server") {
		return client.localServer() ? server::obey(*client.localServer(), first + " " + rest)
									: "the server isn't the client's own";
	} else {
		return "nobody knows how to \"" + what + "\"";
	}
	return {};
}

} // namespace

std::string playScript(Client &client, Window &window, const std::string &script)
{
	Actor actor(client);
	BattleActor player(actor);
	Reader reader;
	std::istringstream lines(script);
	int number = 0;
	for (std::string line; std::getline(lines, line);) {
		// Blank lines and remarks count too, so that the number in a message is that of the line
		// in the script.
		number++;
		// Cuts at the first # wherever it stands, so no argument can contain one, not even the
		// text of "type".
		line = line.substr(0, line.find('#'));
		if (line.find_first_not_of(" \t\r") == std::string::npos)
			continue;
		if (std::string problem = follow(client, actor, player, reader, window, line); !problem.empty())
			return "line " + std::to_string(number) + ": " + problem;
	}
	return {};
}

} // namespace game
