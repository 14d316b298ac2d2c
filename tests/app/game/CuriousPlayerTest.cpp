/*
 * Plays at random, but repeatably, and looks for script errors in the log. Each seed gets its own
 * Chance, from which step() draws what to do and how long to wait, and the run ends with
 * everything held down. Two tests share play() and differ in how a run begins, with a login or as
 * a new player. The third also damages the server's answers and pushes, keeping their shape but
 * not their values.
 */
#include "app/common/ui/UIMgr.h"
#include "engine/base/Faults.h"
#include "engine/net/Wire.h"
#include "server/Feature.h"
#include "support/Fingers.h"
#include "support/Game.h"

#include <random>

namespace {

using namespace engine;

// Taps whatever can be tapped, drags, goes back and loses the link, without knowing what any of it is for.
//
// CURIOUS=seeds,steps plays longer: CURIOUS=50,400 ./dev test 'CuriousPlayer*'
struct Chance {
	// Seeded with the number of the run, so a seed names one sequence of draws. One more or one
	// fewer draw anywhere shifts all that follow, and a seed noted earlier then plays differently.
	std::mt19937 numbers;
	// Gives 0 to count - 1. The count must be above zero, as it is the divisor.
	int below(int count) { return static_cast<int>(numbers() % static_cast<unsigned>(count)); }
	Point place() { return {static_cast<double>(below(640)), static_cast<double>(below(1136))}; }
};

struct CuriousPlayerTest : test::Game {
	void step(Chance &chance)
	{
		// Of twenty draws, 0, 1 and 2 have one each. A 3 loses the link only one time in five, so
		// once in a hundred steps, and otherwise falls through to tapping a widget like 4 to 19.
		int what = chance.below(20);
		if (what == 0)
			actor().drag(chance.place(), chance.place());
		else if (what == 1)
			actor().tap(chance.place());
		else if (what == 2)
			game::gUIMgr->navigateBack();
		else if (what == 3 && chance.below(5) == 0)
			server().dropAfter(chance.below(3));
		else {
			std::vector<Node *> widgets = test::touchable();
			if (widgets.empty())
				return;
			Node &widget = *widgets[static_cast<size_t>(chance.below(static_cast<int>(widgets.size())))];
			Size size = widget.getContentSize();
			// The middle is taken in the widget's own coordinates and has to be turned into those
			// of the world for the tap.
			actor().tap(widget.toWorld({size.width / 2, size.height / 2}));
		}
		wait(chance.below(3) ? 0.3 : 2);
	}
	void play(const std::function<void()> &begin)
	{
		int seeds = 1, steps = 60;
		// sscanf leaves alone what it doesn't find: CURIOUS=50 plays 50 seeds with the usual 60
		// steps.
		if (const char *longer = std::getenv("CURIOUS"))
			std::sscanf(longer, "%d,%d", &seeds, &steps);
		for (int seed = 1; seed <= seeds; seed++) {
			SCOPED_TRACE(seed);
			Chance chance{std::mt19937(static_cast<unsigned>(seed))};
			begin();
			for (int i = 0; i < steps; i++)
				step(chance);
			// Compared with an empty list instead of asking for its size, so that a failure prints
			// the lines themselves.
			EXPECT_EQ(errors(), std::vector<std::string>());
			test::holdAll();
			// Ends either at once or a second later, so that holds are cut off at different ages.
			wait(chance.below(2));
			end();
			if (HasFailure())
				break;
			start();
		}
	}
	// Some of its numbers and texts gone mad, some entries lost.
	static Value damaged(const Value &value, Chance &chance)
	{
		// Includes both ends of 32 bits and numbers far beyond them. The draw below has to match
		// the count of eight.
		constexpr int64_t mad[] = {0, -1, 1, 1'000'000, 2'147'483'647, -2'147'483'648, int64_t(1) << 62, -(int64_t(1) << 62)};
		if (value.isTable() || value.isList()) {
			Value copy = value.isList() ? Value::list() : Value::table();
			// One entry in twenty is dropped. A list is numbered anew, so a, b, c without b
			// becomes 1: a, 2: c and stays a list without gaps; a table keeps its keys.
			for (auto [key, entry] : value.entries())
				if (chance.below(20))
					copy.set(value.isList() ? Value(static_cast<int>(copy.size()) + 1) : key, damaged(entry, chance));
			return copy;
		}
		// One whole number in six is replaced and one text in ten emptied; everything else passes
		// unchanged, so most of an answer still makes sense.
		if (value.isWhole() && chance.below(6) == 0)
			return mad[chance.below(8)];
		return value.isText() && chance.below(10) == 0 ? Value("") : value;
	}
	void damageAnswers(Chance &chance)
	{
		for (auto &feature : server::features())
			for (auto &[request, handler] : feature.requests)
				server().answerWith(request, [&chance, handler](server::Player &player, const Value &asked) {
					// The real handler runs first and does its work on the player; only the answer
					// is damaged, one time in three.
					server::Answer answer = handler(player, asked);
					if (chance.below(3) == 0)
						answer.content = damaged(answer.content, chance);
					return answer;
				});
	}
	// Anything that fits the protocol.
	static Value made(const Schema::Record &record, Chance &chance, int depth = 0)
	{
		Value content = Value::table();
		for (auto &field : record.fields) {
			// Draws a fresh value at each call, so the entries of a list differ. Below depth 4
			// records nest further; at 4 they are empty and lists get no entries, which ends
			// records that contain themselves.
			auto one = [&]() -> Value {
				switch (field.kind) {
				case Schema::Kind::integer: return chance.below(4);
				case Schema::Kind::boolean: return chance.below(2) == 1;
				case Schema::Kind::real: return 0.5;
				case Schema::Kind::record: return depth < 4 ? made(*field.record, chance, depth + 1) : Value();
				default: return "1";
				}
			};
			Value list = Value::list();
			for (int i = field.isList && depth < 4 ? chance.below(3) : 0; i > 0; i--)
				list.push(one());
			content.set(field.name, field.isList ? list : one());
		}
		return content;
	}
	void pushDamaged(Chance &chance)
	{
		const server::Player &player = *server().player("player");
		auto schema = Schema::ofFolder("protocol");
		auto pushes = schema->messages();
		std::erase_if(pushes, [](auto message) { return !message->isPush || !message->request || message->name == "kicked"; });
		auto message = pushes[static_cast<size_t>(chance.below(static_cast<int>(pushes.size())))];
		// What the player really has is preferred, as it comes closer to what the client expects;
		// otherwise the content is made up from the schema. Both are damaged before they are sent.
		Value content = player.has(message->name) ? player.state(message->name) : made(*message->request, chance);
		server().push(message->name, damaged(content, chance));
	}
	std::vector<std::string> errors() const
	{
		std::vector<std::string> found;
		for (auto &line : lines())
			if (line.find("uncaught exception") != std::string::npos || line.find(" has no child ") != std::string::npos)
				found.push_back(line);
		return found;
	}
};

} // namespace

TEST_F(CuriousPlayerTest, FindsNothingThatBreaks)
{
	play([this] { logIn(); });
}

TEST_F(CuriousPlayerTest, FindsNothingThatBreaksAsANewLord)
{
	kingdom = "";
	auto comeToTheThrone = [this] {
		// The files go while the client is ended, so the next start finds nothing to go on from.
		end();
		for (const char *part : {"server", "localSetting.json"}) // what the last one has left
			std::filesystem::remove_all(folder.path + part);
		start();
		ASSERT_TRUE(waitFor("btnStart", 90));
		tap("btnStart");
	};
	play(comeToTheThrone);
}

TEST_F(CuriousPlayerTest, BearsWhateverTheServerAnswers)
{
	int first = 1, last = 1, steps = 60;
	// DAMAGED=7,7,200 plays seed 7 alone with 200 steps.
	if (const char *longer = std::getenv("DAMAGED")) // DAMAGED=first seed,last seed,steps
		std::sscanf(longer, "%d,%d,%d", &first, &last, &steps);
	setFaultSink([](std::string_view) {}); // the console may well complain of them
	for (int seed = first; seed <= last && !HasFailure(); seed++) {
		SCOPED_TRACE(seed);
		Chance chance{std::mt19937(static_cast<unsigned>(seed))};
		logIn();
		// Only after the login, so that each run gets into the game with sound answers.
		damageAnswers(chance);
		for (int i = 0; i < steps; i++) {
			if (chance.below(4) == 0)
				pushDamaged(chance);
			step(chance);
		}
		EXPECT_EQ(errors(), std::vector<std::string>());
		end();
		start();
	}
}
