#include "bench/Bench.h"

#include "engine/base/Log.h"
#include "engine/files/Json.h"
#include "engine/net/Wire.h"
#include "server/Server.h"
#include "support/HonestReport.h"
#include "support/TempFolder.h"

#include <fcntl.h>
#include <sys/resource.h>
#include <unistd.h>

#include <cstdio>
#include <fstream>
#include <thread>

using engine::Value;

namespace {

// A server of its own whose new accounts begin as an established kingdom.
struct Hosted {
	Hosted()
	{
		engine::setLogSink([](auto) {});
	}
	test::TempFolder folder;
	server::Server server{server::Server::Options{.kingdom = "mira"}};
};

// The clock on the wall, but for the time in which this thread could have worked and waited for a core.
struct OwnClock {
	using Wall = std::chrono::steady_clock;
	static Wall::time_point now()
	{
		static const int facts = open("/proc/thread-self/schedstat", O_RDONLY | O_CLOEXEC);
		char text[64]{};
		long long worked = 0, waited = 0; // nanoseconds; 0 where the kernel doesn't count them
		if (pread(facts, text, sizeof text - 1, 0) > 0)
			std::sscanf(text, "%lld %lld", &worked, &waited);
		return Wall::now() - std::chrono::nanoseconds(waited);
	}
};

// Somebody who asks for this and that, and reads the answer only as far as it takes to know that it has come.
class Visitor {
public:
	using Clock = OwnClock;
	using Wishes = std::vector<std::pair<const char *, Value>>;
	Visitor(server::Server &at, int number, Wishes wishes = usual()) : at_(at), number_(number), wishes_(std::move(wishes)) {}

	static const Wishes &usual()
	{
		static const Wishes all = {
			{"heartbeat", {}},
			{"academyGetShow", {}},
			{"rankMainList", Value::table({{"page", 1}})},
			{"chatConversations", {}},
			{"allianceGetInfo", {}},
			{"sentryTowerInfo", {}},
			{"chatSend", Value::table({{"conversationType", 1}, {"targetId", "5"}, {"content", "Good morning!"}})}};
		return all;
	}

	bool isCut() const { return isCut_; }
	int64_t answers() const { return isAsking_ ? count_ - 1 : count_; } // so far
	void hurry() { next_ = {}; }                                        // asks at once
	void step(std::vector<double> &waited)                              // milliseconds for each answer
	{
		if (isCut_ || !tcp_.connect("127.0.0.1", at_.port()))
			return;
		auto received = tcp_.receive();
		isCut_ = !received.status.empty();
		framer_.add(received.data);
		for (std::string package; framer_.next(package);)
			if (isAsking_ && host_.read(package).isResponse)
				answered(waited);
		if (!isAsking_ && Clock::now() >= next_)
			ask();
		tcp_.flush();
	}
	void askAtOnce(const char *name, int times) // and reads none of the answers
	{
		for (int i = 0; i < times; i++)
			tcp_.send(engine::Framer::frame(host_.message(name, {}, ++count_)));
	}

private:
	void answered(std::vector<double> &waited)
	{
		isAsking_ = false;
		std::chrono::duration<double, std::milli> time = Clock::now() - asked_;
		if (count_ > 2) // the login is a long answer of its own
			waited.push_back(time.count());
		next_ = Clock::now() + std::chrono::milliseconds(400 + number_ * 7 % 200);
	}
	void ask()
	{
		Value account = Value::table({{"account", "visitor" + std::to_string(number_)}, {"sdkToken", ""}});
		size_t which = static_cast<size_t>(number_ + count_) % wishes_.size();
		auto &[name, content] = wishes_[which];
		std::string package = count_ == 0   ? host_.message("loginauth", account, ++count_)
							  : count_ == 1 ? host_.message("loadData", {}, ++count_)
											: host_.message(name, content, ++count_);
		tcp_.send(engine::Framer::frame(package));
		asked_ = Clock::now();
		isAsking_ = count_ != 2; // the kingdom comes without an answer
	}

	server::Server &at_;
	int number_;
	Wishes wishes_;
	engine::TcpClient tcp_;
	engine::Framer framer_;
	engine::WireHost host_{engine::Schema::ofFolder("protocol"), engine::WireHost::Side::client};
	bool isAsking_ = false, isCut_ = false;
	int64_t count_ = 0;
	Clock::Wall::time_point asked_, next_;
};

// One asks until he has had so many answers, as quickly as they come.
void askUntil(server::Server &server, Visitor &one, int64_t count, std::vector<double> &waited)
{
	while (one.answers() < count && !one.isCut()) {
		one.hurry();
		one.step(waited);
		server.poll();
		server.deliver(true);
	}
}

} // namespace

// Bytes that this process has written into files.
static double written()
{
	std::ifstream facts("/proc/self/io");
	for (std::string name, count; facts >> name >> count;)
		if (name == "wchar:")
			return std::stod(count);
	return 0;
}

namespace {

double middleOf(std::vector<double> numbers)
{
	auto middle = numbers.begin() + static_cast<std::ptrdiff_t>(numbers.size() / 2);
	std::ranges::nth_element(numbers, middle);
	return *middle;
}

struct Cost {
	double bytes = 0, milliseconds = 0; // for one request
};

// People in a world of so many generated lords, who ask one after the other. Its clock goes on by a step each time.
class Town {
public:
	Town(int lords, int people, double step, const Visitor::Wishes &wishes) : step_(step)
	{
		engine::setLogSink([](auto) {});
		Value world = engine::Json::decode(folder_.files.read("server/world.json")).value;
		world.set("lords", lords);
		folder_.files.write("updatePackage/res/server/world.json", engine::Json::encode(world));
		folder_.files.purgeCachedEntries();
		server_ = std::make_unique<server::Server>(server::Server::Options{.clock = [this] { return now_; }, .kingdom = "mira"});
		for (int number = 1; number <= people; number++) {
			people_.push_back(std::make_unique<Visitor>(*server_, number, wishes));
			askUntil(*server_, *people_.back(), begun, waited_);
		}
	}
	double ask() // each of them once; milliseconds of work
	{
		double work = 0, before = written();
		rounds_++;
		for (auto &one : people_) {
			double since = bench::worked();
			askUntil(*server_, *one, begun + rounds_, waited_);
			work += (bench::worked() - since) * 1000;
			now_ += step_;
		}
		all_.milliseconds += work;
		all_.bytes += written() - before;
		return work;
	}
	Cost cost() const // so far
	{
		auto made = static_cast<double>(rounds_) * static_cast<double>(people_.size());
		return {all_.bytes / made, all_.milliseconds / made};
	}

private:
	static constexpr int64_t begun = 4; // answers, with those of the login
	test::TempFolder folder_;
	double now_ = 1'800'000'060, step_;
	std::unique_ptr<server::Server> server_;
	std::vector<std::unique_ptr<Visitor>> people_;
	std::vector<double> waited_;
	int64_t rounds_ = 0;
	Cost all_;
};

Cost costOf(int lords, int people, int requests, double step, const Visitor::Wishes &wishes)
{
	Town town(lords, people, step, wishes);
	for (int i = 0; i < requests; i++)
		town.ask();
	return town.cost();
}

struct LineOfChat {
	Cost amongFew, amongMany; // 20 lords, and 2,000
	double timesTheWork = 0;  // of the same lines among many
};

// All say the same here and there in turns: what else the machine does then, and how much has been said before, is the same for
// both. Ten lines count as one, since every second one takes longer.
const LineOfChat &lineOfChat()
{
	static const LineOfChat cost = [] {
		const Visitor::Wishes wishes = {
			{"chatSend", Value::table({{"conversationType", 3}, {"targetId", "lang-en"}, {"content", "Good morning!"}})}};
		Town few(20, 10, 3, wishes), many(2000, 10, 3, wishes);
		std::vector<double> times;
		for (int round = 0; round < 40; round++) {
			double work = few.ask();
			times.push_back(many.ask() / work);
		}
		return LineOfChat{few.cost(), many.cost(), middleOf(times)};
	}();
	return cost;
}

Cost wholeDay()
{
	static const Cost cost = [] {
		Visitor::Wishes wishes = Visitor::usual();
		wishes.emplace_back(
			"teamAssistAdd",
			Value::table({{"teamType", 3}, {"star", 5}, {"faction", Value::list({1, 3})}, {"desc", "Who goes?"}}));
		return costOf(200, 200, 80, 86400.0 / 16000, wishes);
	}();
	return cost;
}

} // namespace

BENCH("a line of chat among 2,000 lords: times the bytes written among 20", 1.2)
{
	return lineOfChat().amongMany.bytes / lineOfChat().amongFew.bytes;
}
BENCH("a line of chat among 2,000 lords: times the work among 20", 1.2)
{
	return lineOfChat().timesTheWork;
}
BENCH("a line of chat among 2,000 lords: kilobytes written", 60)
{
	return lineOfChat().amongMany.bytes / 1024;
}
BENCH("a day of 200 lords: kilobytes written for each request", 60)
{
	return wholeDay().bytes / 1024;
}
BENCH("a day of 200 lords: milliseconds of work for each request", 3)
{
	return wholeDay().milliseconds;
}

BENCH("40,000 stories that the server refuses, in milliseconds", 100)
{
	Value plots = Value::list();
	for (int i = 1; i <= 40000; i++)
		plots.push(Value::table({{"plotID", i}, {"isPlayed", true}}));
	return costOf(20, 1, 10, 0, {{"savePlotData", Value::table({{"plots", plots}})}}).milliseconds;
}
BENCH("beside a greedy client: the longest wait, in milliseconds", 100)
{
	Hosted hosted;
	std::vector<double> waited;
	Visitor greedy(hosted.server, 1), other(hosted.server, 2, {{"heartbeat", {}}});
	askUntil(hosted.server, greedy, 4, waited);
	askUntil(hosted.server, other, 4, waited);
	greedy.askAtOnce("loadData", 2000);
	waited.clear();
	askUntil(hosted.server, other, 24, waited);
	return other.isCut() ? 1e9 : *std::ranges::max_element(waited);
}

BENCH("a reported fight played again by the server, in milliseconds", 5)
{
	Hosted hosted;
	server::Player &player = *hosted.server.player("bench");
	Value heroes;
	for (const server::Hero &hero : player.lord().heroInfos)
		if (heroes.size() < 5)
			heroes.push(Value::table({{"posID", heroes.size() + 1}, {"heroID", hero.heroID}, {"level", hero.level}}));
	battle::Fight fight{.team = Value::table({{"heroInfos", heroes}}), .sectionID = 902020001, .randSeed = 7};
	Value report = test::honestReport(player.world(), fight);
	Value open = Value::table({{"fight", engine::toRecord(fight)}, {"begunAt", player.now() - 300}});
	if (!server::checkedReport(player, open, report))
		return 1e9;
	return 1000 * bench::seconds([&] { bench::keep(server::checkedReport(player, open, report)); });
}

namespace {

struct Crowd {
	double login = 0;  // milliseconds of work for one of the last to come
	double answer = 0; // milliseconds until half of all answers are there
};

// 200 people, who come one after the other and then all play.
Crowd playTogether()
{
	rlimit handles{};
	getrlimit(RLIMIT_NOFILE, &handles);
	handles.rlim_cur = handles.rlim_max;
	setrlimit(RLIMIT_NOFILE, &handles);
	Hosted hosted;
	std::vector<std::unique_ptr<Visitor>> people;
	std::vector<double> waited, logins;
	for (int number = 1; number <= 200; number++) {
		people.push_back(std::make_unique<Visitor>(hosted.server, number));
		double since = bench::worked();
		askUntil(hosted.server, *people.back(), 3, waited);
		logins.push_back((bench::worked() - since) * 1000);
	}
	auto play = [&](int seconds) {
		waited.clear();
		for (auto end = OwnClock::now() + std::chrono::seconds(seconds); OwnClock::now() < end;) {
			for (auto &one : people)
				one->step(waited);
			hosted.server.poll();
		}
	};
	play(2); // at first all ask at once
	play(8);
	bool isAnswered = waited.size() >= 2000 && std::ranges::none_of(people, [](auto &one) { return one->isCut(); });
	return {middleOf({logins.end() - 20, logins.end()}), isAnswered ? middleOf(waited) : 1e9};
}

const Crowd &crowd()
{
	static const Crowd measured = playTogether();
	return measured;
}

} // namespace

BENCH("200 people on one server: the median answer, in milliseconds", 100)
{
	return crowd().answer;
}
BENCH("200 people on one server: milliseconds of work for a login", 30)
{
	return crowd().login;
}
