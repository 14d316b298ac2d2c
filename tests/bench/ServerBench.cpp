#include "bench/Bench.h"

#include "engine/base/Log.h"
#include "engine/net/Wire.h"
#include "server/Server.h"
#include "support/HonestReport.h"
#include "support/TempFolder.h"

#include <sys/resource.h>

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

// Somebody who asks for this and that, and reads the answer only as far as it takes to know that it has come.
class Visitor {
public:
	using Clock = std::chrono::steady_clock;
	Visitor(server::Server &at, int number) : at_(at), number_(number) {}

	bool isCut() const { return isCut_; }
	void step(std::vector<double> &waited) // milliseconds for each answer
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
		static const std::vector<std::pair<const char *, Value>> wishes = {
			{"heartbeat", {}},
			{"academyGetShow", {}},
			{"rankMainList", Value::table({{"page", 1}})},
			{"chatConversations", {}},
			{"allianceGetInfo", {}},
			{"sentryTowerInfo", {}},
			{"chatSend", Value::table({{"conversationType", 1}, {"targetId", "en"}, {"content", "Good morning!"}})}};
		Value account = Value::table({{"account", "visitor" + std::to_string(number_)}, {"sdkToken", ""}});
		size_t which = static_cast<size_t>(number_ + count_) % wishes.size();
		auto &[name, content] = wishes[which];
		std::string package = count_ == 0   ? host_.message("loginauth", account, ++count_)
							  : count_ == 1 ? host_.message("loadData", {}, ++count_)
											: host_.message(name, content, ++count_);
		tcp_.send(engine::Framer::frame(package));
		asked_ = Clock::now();
		isAsking_ = count_ != 2; // the kingdom comes without an answer
	}

	server::Server &at_;
	int number_;
	engine::TcpClient tcp_;
	engine::Framer framer_;
	engine::WireHost host_{engine::Schema::ofFolder("protocol"), engine::WireHost::Side::client};
	bool isAsking_ = false, isCut_ = false;
	int64_t count_ = 0;
	Clock::time_point asked_, next_;
};

} // namespace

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

BENCH("200 people on one server: the median answer, in milliseconds", 100)
{
	rlimit handles{};
	getrlimit(RLIMIT_NOFILE, &handles);
	handles.rlim_cur = handles.rlim_max;
	setrlimit(RLIMIT_NOFILE, &handles);
	Hosted hosted;
	std::vector<std::unique_ptr<Visitor>> people;
	for (int number = 1; number <= 200; number++)
		people.push_back(std::make_unique<Visitor>(hosted.server, number));
	std::vector<double> waited;
	for (auto end = Visitor::Clock::now() + std::chrono::seconds(15); Visitor::Clock::now() < end;) {
		for (auto &one : people) {
			one->step(waited);
			if (one->isCut())
				return 1e9;
		}
		hosted.server.poll();
	}
	if (waited.size() < 2000)
		return 1e9;
	auto middle = waited.begin() + static_cast<std::ptrdiff_t>(waited.size() / 2);
	std::nth_element(waited.begin(), middle, waited.end());
	return *middle;
}
