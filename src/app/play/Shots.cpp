/*
 * Drives a running client through its screens, takes a picture of each and looks for faults on it.
 * Both entry points build a Visit, pass the login scene, enter the city, and then open, picture,
 * examine and leave one sample after another, so that the next starts from the city again.
 * takeShots() stops at the first problem and writes a file per picture; takeAllShots() gathers
 * problems, goes on and writes one sheet. Faults of look are just logged, while problems make up
 * the returned text.
 */
#include "app/play/Shots.h"

#include "app/game/gameFlow/GameGuide.h"
#include "app/play/Actor.h"
#include "app/play/ContactSheet.h"
#include "app/play/LookCheck.h"
#include "app/play/SampleTexts.h"
#include "app/play/Samples.h"
#include "app/play/TextCheck.h"
#include "app/play/TouchCheck.h"
#include "engine/base/Log.h"
#include "engine/draw/Png.h"
#include "engine/files/Json.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Director.h"
#include "engine/window/Window.h"
#include "server/Commands.h"
#include "server/Server.h"

#include <filesystem>
#include <set>

namespace game {

namespace {

std::string save(const Pixels &picture, const std::string &name)
{
	std::filesystem::create_directories("build/shots");
	std::string file = std::filesystem::absolute("build/shots/" + name + ".png").string();
	if (!savePng(file, picture, false))
		return "cannot write " + file;
	log("picture " + file);
	return {};
}

// The game, played up to the city, and what it says meanwhile.
class Visit {
public:
	// Members are made in the order of their declaration: sample texts are installed before the
	// client is created, and the actor needs the client to be there.
	Visit(const Client::Options &options, Window &window)
		: window_(window), texts_(samplesFor(options)), client_(std::make_unique<Client>(options)), actor_(*client_)
	{
	}

	bool enterCity()
	{
		if (!actor_.waitFor("btnStart") || !actor_.tap("btnStart") || !actor_.waitFor("MainCityView", 90))
			return false;
		actor_.wait(0.5);
		picture(); // paints the city, which else is black behind the first box
		return true;
	}

	// What a screen needs of the world is brought about first: "server": ["event start 920700001"].
	UIMgr::ViewPtr open(const Sample &sample)
	{
		// A command that fails is logged, and the screen is opened all the same.
		for (const Value &line : sample.arguments["server"].items())
			if (std::string problem = server::obey(*client_->localServer(), line.toText()); !problem.empty())
				log(sample.name + ": " + problem);
		if (sample.arguments["server"])
			actor_.wait(0.5);
		UIMgr::ViewPtr view = sample.open(texts_ ? texts_->translate(sample.arguments) : sample.arguments);
		actor_.wait(1);
		return view;
	}

	// Stories, gifts, rewards: what has come up over the screen by itself.
	void closeAbove(const UIMgr::ViewPtr &screen)
	{
		endStory();
		// The top is fetched anew after each close and wait, because the stack has changed by
		// then. The loop ends at the screen itself or at a view that doesn't lie above it.
		for (auto top = gUIMgr->getStackTop();
			 top && !(top == screen) && top->node.getLocalZOrder() > screen->node.getLocalZOrder(); top = gUIMgr->getStackTop()) {
			gUIMgr->close(top, true);
			actor_.wait(0.5);
		}
	}
	void leave() // back to the city
	{
		endStory();
		for (auto top = gUIMgr->getStackTop(); top && gUIMgr->getStack().size() > 1 && top->_name != "MainCityView";
			 top = gUIMgr->getStackTop())
			gUIMgr->close(top, true);
		actor_.wait(0.5);
	}

	Pixels picture() { return window_.picture(); }
	Actor &actor() { return actor_; }

	// What a moment later still is as it was: meanwhile things fly in, flash and fade.
	std::vector<std::string> lastingFaults(Node &shown, const std::string &screen = {})
	{
		auto find = [&] {
			TextNeeds needs = needsOf(screen);
			std::vector<std::string> found = findTextFaults(shown, [this] { return picture(); }, needs);
			if (needs.isReadable)
				for (auto look : {findLookFaults, findSilentButtons})
					for (auto &fault : look(shown))
						found.push_back(fault);
			return found;
		};
		// Covered buttons are looked for once: if they are all there is, they come back without
		// the wait below.
		std::vector<std::string> faults = find(), covered = findCoveredButtons(shown);
		if (faults.empty())
			return covered;
		// The screen may close during the wait; this reference keeps its node alive, so that
		// isRunning() can still be asked.
		Ref<Node> held(&shown);
		actor_.wait(2.3);
		faults.insert(faults.end(), covered.begin(), covered.end());
		if (!held->isRunning()) // it has closed by itself
			return faults;
		// Faults count as the same when they differ in digits and dots alone: "is only 14.2 points
		// high" and "is only 14.6 points high" agree. Covered ones go in too, or the sweep below
		// would drop them.
		std::set<std::string> later;
		for (auto &fault : find())
			later.insert(withoutFigures(fault));
		for (auto &fault : covered)
			later.insert(withoutFigures(fault));
		std::erase_if(faults, [&](auto &fault) { return !later.contains(withoutFigures(fault)); });
		return faults;
	}

private:
	// Developers' tools, whose layouts lie in a folder of their own if they have any, hold more than players' screens. Longer
	// languages may get as small as labels shrink.
	TextNeeds needsOf(const std::string &screen) const
	{
		// A name that Screens doesn't know gets the full needs. A least of 0 lets letters of every
		// size pass.
		if (auto type = Screens::find(screen)) {
			std::string path = layouts().path(type->layout);
			if (path.empty() || path.find("developer/") != path.npos)
				return {.least = 0, .isReadable = false};
		}
		return {.least = texts_ ? 15.0 : 17.0};
	}
	static std::string withoutFigures(std::string text) // times run on, and light changes
	{
		std::erase_if(text, [](unsigned char c) { return std::isdigit(c) || c == '.'; });
		return text;
	}

	void endStory()
	{
		if (!gGameGuide->hasPlot())
			return;
		gGameGuide->stop("play_plot");
		actor_.wait(0.5);
	}

	static std::unique_ptr<SampleTexts> samplesFor(const Client::Options &options)
	{
		FileUtils files(options.writable);
		if (!SampleTexts::isNeeded(options.language))
			return {};
		auto texts = std::make_unique<SampleTexts>(options.language);
		texts->install();
		return texts;
	}

	Window &window_;
	std::unique_ptr<SampleTexts> texts_;
	std::unique_ptr<Client> client_;
	Actor actor_;
};

// Every line that the game says goes on, and those of missing parts are kept.
class Complaints {
public:
	Complaints()
	{
		// The sink holds this object's address, so the destructor has to put the former one back
		// before lines_ is gone.
		former_ = setLogSink([this](std::string_view line) {
			std::fprintf(stderr, "%.*s\n", static_cast<int>(line.size()), line.data());
			if (line.find("has no child") != line.npos)
				lines_.emplace_back(line);
		});
	}
	~Complaints() { setLogSink(former_); }
	// Empties the list, so that the next call gives just what was said since.
	std::vector<std::string> take() { return std::exchange(lines_, {}); }

private:
	LogSink former_;
	std::vector<std::string> lines_;
};

} // namespace

std::string takeShots(const Client::Options &options, Window &window, const std::string &name, const std::string &with)
{
	auto arguments = Json::decode(with.empty() ? "{}" : with);
	if (!arguments)
		return arguments.error;
	Visit visit(options, window);
	std::vector<Sample> samples{{name, name, arguments.value}};
	// Given arguments make exactly one sample, whose name is taken literally, without commas or
	// patterns.
	if (with.empty())
		samples = Sample::of(name);
	for (auto &sample : samples)
		if (!Screens::find(sample.screen))
			return "no screen is called " + sample.screen;
	int scenes = 0;
	auto takeScene = [&](const std::string &scene) { // nobody opens these: they are there
		// Commas around both make whole names match: "A,MainCityView" asks for the scene
		// MainCityView, "OldMainCityView" doesn't, and neither does the pattern "Main*".
		if (("," + name + ",").find("," + scene + ",") == name.npos)
			return std::string();
		scenes++;
		visit.actor().wait(1);
		std::string problem = save(visit.picture(), scene);
		for (auto &fault : visit.lastingFaults(director().scene()))
			log("look: " + fault);
		return problem;
	};
	// The login scene has to be taken before enterCity() taps it away.
	if (std::string problem = takeScene("QXLoginView"); !problem.empty() || name == "QXLoginView")
		return problem;
	if (!visit.enterCity())
		return "the city does not come";
	if (std::string problem = takeScene("MainCityView"); !problem.empty())
		return problem;
	// A pattern that fits nothing, or a name whose entries are all false, leaves no samples; that
	// is in order if a scene was taken.
	if (samples.empty() && !scenes)
		return "no screen is called " + name;
	for (auto &sample : samples) {
		UIMgr::ViewPtr view = visit.open(sample);
		if (!view)
			return sample.name + " does not open";
		visit.closeAbove(view);
		if (std::string problem = save(visit.picture(), sample.name); !problem.empty())
			return problem;
		for (auto &fault : visit.lastingFaults(view->node, sample.screen))
			log("look: " + fault);
		visit.leave();
	}
	return {};
}

std::string takeAllShots(const Client::Options &options, Window &window)
{
	Complaints complaints;
	ContactSheet sheet(window);
	std::vector<std::string> problems, remarks;
	Visit visit(options, window);
	auto take = [&](const std::string &name, Node &shown, const std::string &screen = {}) {
		// The picture comes first, since lastingFaults() may wait, and the view can change or
		// close meanwhile.
		sheet.add(visit.picture(), name);
		for (auto &line : complaints.take())
			problems.push_back(name + ": " + line);
		for (auto &fault : visit.lastingFaults(shown, screen))
			remarks.push_back(name + ": " + fault);
	};

	visit.actor().wait(1);
	take("QXLoginView", director().scene());
	if (!visit.enterCity())
		return "the city does not come";
	visit.actor().wait(1);
	take("MainCityView", director().scene());
	for (auto &sample : Sample::all())
		try {
			auto view = visit.open(sample);
			if (!view) {
				problems.push_back(sample.name + " does not open");
				continue;
			}
			visit.closeAbove(view);
			take(sample.name, view->node, sample.screen);
			visit.leave();
		} catch (const std::exception &error) {
			// A screen that throws is noted as a problem and doesn't end the round.
			problems.push_back(sample.name + ": " + error.what());
		}

	std::string sheetName = options.language.empty() ? "all" : "all-" + options.language;
	if (std::string problem = save(sheet.picture(), sheetName); !problem.empty())
		return problem;
	for (auto &remark : remarks)
		log("look: " + remark);
	std::string told;
	for (auto &problem : problems)
		told += (told.empty() ? "" : "\n") + problem;
	return told;
}

} // namespace game
