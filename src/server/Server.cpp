#include "server/Server.h"

#include "engine/base/Faults.h"
#include "engine/files/FileUtils.h"
#include "engine/net/Wire.h"
#include "server/Accounts.h"
#include "server/Feature.h"
#include "server/newHeroes.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <exception>
#include <set>
#include <stdexcept>

#include <unistd.h>

namespace server {

using engine::reportTrouble;
using engine::Schema;

constexpr double pauseAfterFailure = 10; // seconds until what couldn't be saved is tried again
constexpr double longestUnknown = 30;    // seconds without a login
constexpr size_t mostUnknown = 1500;     // connections at once that haven't logged in
constexpr double longestTurn = 0.01;     // seconds, for the requests of one client at a time
constexpr size_t mostUnread = 1 << 20;   // bytes: who has so much to read is answered no further
constexpr size_t mostWaiting = 1 << 26;  // and is cut off here
constexpr size_t mostAnswered = 128;     // answers of a player that can be sent again; each login asks for a dozen

// One connection. Its player is there once it has logged in.
struct Server::Link : std::enable_shared_from_this<Link> {
	Link(engine::TcpClient client, std::shared_ptr<const Schema> schema)
		: tcp(std::move(client)), host(std::move(schema), engine::WireHost::Side::server)
	{
	}
	engine::TcpClient tcp;
	engine::Framer framer;
	engine::WireHost host;
	std::shared_ptr<Player> player;
	int64_t run = 0;      // of the client; 0: one that asks for no lost answers
	double born = 0;      // by the caller's clock
	size_t held = 0;      // bytes that leave when they are saved
	bool hasMore = false; // requests that have been read and wait for their turn
	bool hasEnded = false;
	size_t unread() const { return held + tcp.waiting(); }
};

Server::Server(Options options) : options_(std::move(options)), listener_(options_.port), schema_(Schema::ofFolder("protocol"))
{
	openAccounts();
	std::map<std::string, std::string> answered;
	for (auto &feature : features())
		for (auto &[request, handler] : feature.requests) {
			auto message = schema_->message(request);
			if (!message || message->isPush)
				engine::reportFault("server: " + feature.name + " answers the request " + request + ", which the protocol lacks");
			if (auto [other, isNew] = answered.emplace(request, feature.name); !isNew)
				engine::reportFault("server: " + feature.name + " and " + other->second + " both answer the request " + request);
		}
}

Server::~Server()
{
	for (auto &link : links_)
		end(*link);
	accounts_->save();
	accounts_->store().tryAgain();
	deliver(true);
	accounts_->save(); // all anew, if the database has turned out to be broken
	deliver(true);
}

void Server::openAccounts()
{
	if (accounts_) { // the new store counts its saves anew, so nothing may wait for one of the old
		accounts_->save();
		deliver(true);
	}
	accounts_.reset(); // it has the folder for itself
	accounts_ = std::make_unique<Accounts>(
		engine::files().writablePath() + options_.folder, [this] { return static_cast<int64_t>(clock()); }, options_.kingdom);
	world().isStoreOpen = options_.isStoreOpen;
	latest_ = std::max(latest_, static_cast<double>(world().latest()));
	follow(given() + astray_);
	keepClockGoing();
}

// The kingdoms' time follows the machine's clock ahead. Has that been days ahead by mistake, these days are kept with the world:
// time goes on from there, also while the server is down. Less than a day is waited for, else who changes between two systems
// some hours apart would gain it each time.
void Server::follow(double machine)
{
	constexpr double day = World::secondsOfDay, hour = 3600; // for less than an hour nobody waits a day
	constexpr int64_t week = 7;
	astray_ = machine - given();
	const Value &life = std::as_const(world()).state("life");
	const int64_t kept = life["daysAhead"].toWhole();
	int64_t days = kept, before = life["daysBefore"].toWhole(); // the last long lead
	auto moment = [&](int64_t ahead) { return machine + static_cast<double>(ahead) * day; };
	if (days - before > week && latest_ - moment(before) < day - hour) // it was none: the clock was behind, and is right again
		days = before;
	if (double lead = latest_ - moment(days); lead >= day - hour) {
		auto more = static_cast<int64_t>((lead + hour) / day);
		before = more > week ? days : before;
		days += more;
	}
	if (days != kept) {
		world().state("life").set("daysAhead", days);
		world().state("life").set("daysBefore", before);
	}
	if (double behind = moment(days) - clock(); behind > 1)
		pass(behind);
}

// The kingdoms' time never goes back: when the machine's clock has been put back, also while the server was down, it goes on from
// where it was. Else whatever is to come back or to be finished would wait until the clock is there again.
void Server::keepClockGoing()
{
	if (double now = clock(); now < latest_)
		ahead_ += latest_ - now;
	latest_ = clock();
}

// What anybody hears of has been saved before. With what can't be saved one plays on, and is told so.
void Server::deliver(bool waits)
{
	Store &store = accounts_->store();
	if (waits)
		store.finish();
	int64_t done = store.done();
	std::string failure = store.failure();
	if (std::exchange(isSaved_, failure.empty()) != failure.empty()) {
		if (!isSaved_)
			engine::reportOnce(failure, "server: not saved: " + failure);
		for (auto &link : links_)
			if (link->player)
				link->tcp.send(
					engine::Framer::frame(link->host.message("kingdomSaveSync", Value::table({{"isSaved", isSaved_}}))));
	}
	for (; !held_.empty() && held_.front().save <= done; held_.pop_front()) {
		auto &[save, link, package] = held_.front();
		link->tcp.send(package);
		link->held -= package.size();
		if (link->hasEnded && !link->held)
			link->tcp.close();
	}
}

double Server::given() const
{
	if (options_.clock)
		return options_.clock();
	return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

double Server::clock() const
{
	return given() + ahead_;
}

int64_t Server::today() const
{
	return static_cast<int64_t>(latest_) / World::secondsOfDay;
}

World &Server::world()
{
	return accounts_->world();
}

std::shared_ptr<Player> Server::player(const std::string &account)
{
	return accounts_->enter({.name = account}).player;
}

Server::Guest Server::guest(const std::string &former) const
{
	return accounts_->guest(former);
}

const std::string &Server::problem() const
{
	return accounts_->problem();
}

std::string Server::lockedPlace() const
{
	const std::string &data = engine::files().writablePath(), folder = data + options_.folder;
	for (const std::string &place : {data, folder, folder + "kingdoms.db"})
		if (access(place.c_str(), W_OK) != 0 &&
			(errno != ENOENT || place == data)) // what is missing can be made, but for the first
			return place;
	return {};
}

void Server::poll()
{
	deliver();
	keepClockGoing();
	while (auto client = listener_.accept()) {
		links_.push_back(std::make_shared<Link>(std::move(*client), schema_));
		links_.back()->born = clock() - ahead_;
	}
	cutStrangers();
	world().live(); // before the requests, which find it as it is now
	sendAllPushes();
	for (auto &link : std::vector(links_))
		read(link);
	sendAllPushes();
	double now = clock();
	for (auto &late : std::exchange(late_, {})) {
		auto link = late.link.lock();
		if (late.due > now)
			late_.push_back(std::move(late));
		else if (link && !link->hasEnded)
			send(*link, late.package);
	}
	if (!isSaved_ && now >= nextTry_) {
		nextTry_ = now + pauseAfterFailure;
		accounts_->store().tryAgain();
	}
	if (!accounts_->problem().empty())
		showOut();
	accounts_->save();
	deliver();
	std::erase_if(links_, [](auto &link) { return link->hasEnded && !link->held; });
}

// Rules have turned out to be unreadable: what has come of it since the last save never was.
void Server::showOut()
{
	engine::reportOnce(accounts_->problem(), "server: nobody can be let in: " + accounts_->problem());
	for (auto &link : std::vector(links_))
		if (link->player)
			cut(*link);
}

// Connections that nobody logs in on would use up the machine's file handles.
void Server::cutStrangers()
{
	size_t unknown = static_cast<size_t>(std::count_if(links_.begin(), links_.end(), [](auto &link) { return !link->player; }));
	for (auto &link : links_) { // the oldest first
		if (link->player)
			continue;
		if (unknown > mostUnknown || clock() - ahead_ - link->born > longestUnknown)
			end(*link);
		unknown--;
	}
}

// Nobody's requests keep the others waiting: what doesn't fit into his turn is answered at the next poll.
void Server::read(const std::shared_ptr<Link> &link)
{
	if (link->hasEnded)
		return;
	link->tcp.flush();
	if (link->unread() > mostUnread)
		return;
	auto turn = std::chrono::steady_clock::now() + std::chrono::duration<double>(longestTurn);
	engine::TcpClient::Received received;
	if (!link->hasMore) {
		received = link->tcp.receive();
		link->framer.add(received.data);
	}
	std::string package;
	while (!link->hasEnded && (link->hasMore = link->framer.next(package))) {
		handle(link, package);
		if (std::chrono::steady_clock::now() > turn || link->unread() > mostUnread)
			break;
	}
	if (!link->framer.error().empty())
		reportTrouble("server: connection closed, it sent " + link->framer.error());
	if ((!received.status.empty() && !link->hasMore) || !link->framer.error().empty())
		end(*link);
}

void Server::end(Link &link)
{
	if (link.hasEnded)
		return;
	link.hasEnded = true;
	if (!link.held)
		link.tcp.close();
	if (link.player)
		leave(*link.player);
}

void Server::cut(Link &link)
{
	std::erase_if(held_, [&](const Held &one) { return one.link.get() == &link; });
	link.held = 0;
	end(link);
}

void Server::leave(Player &player)
{
	player.things_.leftTime = player.now();
	player.isOnline_ = false;
	player.pushes_.clear();
	world().changes().add({player.uid(), "things"});
}

void Server::handle(const std::shared_ptr<Link> &link, std::string_view package)
{
	auto asked = link->host.read(package);
	if (!asked.error.empty()) {
		reportTrouble("server: connection closed, a package can't be read: " + asked.error);
		end(*link);
		return;
	}
	if (!link->player && asked.name != "loginauth") {
		reportTrouble("server: connection closed, " + asked.name + " came before the login");
		end(*link);
		return;
	}
	countPackage();
	if (link->hasEnded)
		return;
	Fault fault = takeFault(asked.name);
	if (fault.isLost)
		return;
	if (asked.name == "loadData" && fault.error.empty()) {
		fault.isCut ? cut(*link) : loadData(*link);
		return;
	}
	if (asked.name == "lostAnswers")
		answerAgain(*link, asked.content["sessions"]);
	Answer answered = !fault.error.empty()          ? Answer::refused(fault.error)
					  : asked.name == "lostAnswers" ? Answer()
					  : asked.name == "loginauth"   ? logIn(*link, asked.content)
													: answer(*link->player, asked.name, asked.content);
	std::string reply =
		link->host.response(asked.session, answered.content, answered.error.empty() ? Value() : Value(codeOf(answered.error)));
	if (link->player && !reply.empty())
		keepAnswer(*link, asked.session, reply);
	if (fault.isCut) {
		cut(*link);
		return;
	}
	if (link->player)
		sendPushes(*link);
	if (reply.empty())
		return;
	if (fault.late > 0)
		late_.push_back({clock() + fault.late, link, std::move(reply)});
	else
		send(*link, reply);
}

const Handler *Server::handlerOf(const std::string &request) const
{
	if (auto own = own_.find(request); own != own_.end())
		return &own->second;
	for (auto &feature : features())
		if (auto found = feature.requests.find(request); found != feature.requests.end())
			return &found->second;
	return nullptr;
}

int Server::codeOf(const std::string &error)
{
	auto [known, isNew] = codes_.try_emplace(error);
	if (isNew)
		known->second = errorCode(error);
	return known->second;
}

// A refusal changes nothing: what the handler did until then is taken back, in the world and with other players too.
Answer Server::answer(Player &player, const std::string &name, const Value &asked)
{
	auto handler = handlerOf(name);
	if (!handler) {
		engine::reportOnce(name, "server: nobody answers " + name);
		return Answer::refused("UNKNOWN_REQUEST");
	}
	Answer answered = Answer::refused("INTERNAL_ERROR");
	player.forget(heroDoubles); // of heroes that came without an answer, as gifts do
	world().attempt(name, [&] {
		answered = (*handler)(player, asked);
		if (player.has(heroDoubles)) {
			answered.content = withDoubles(answered.content, player.state(heroDoubles));
			player.forget(heroDoubles);
		}
		return answered.error.empty();
	});
	return answered;
}

Answer Server::logIn(Link &link, const Value &asked)
{
	if (link.player)
		return Answer::refused("WRONG_PARAMETER");
	if (!options_.token.empty() && asked["sdkToken"].text() != options_.token)
		return Answer::refused("LOGIN_WRONG_TOKEN");
	world().readTables();
	if (!accounts_->problem().empty()) { // it may be over
		showOut();                       // whoever is here still stands in the former world
		openAccounts();
		world().readTables();
		world().live();
	}
	if (!accounts_->problem().empty())
		return Answer::refused(accounts_->error());
	auto [player, error, account] = accounts_->enter({.name = asked["account"].toText(),
													  .onlyKnown = asked["onlyKnown"].toBool(),
													  .onlyNew = asked["onlyNew"].toBool(),
													  .former = asked["former"].toText()});
	if (!player)
		return Answer::refused(error);
	const Value &login = std::as_const(*player).state("login");
	if (login["isSealed"])
		return Answer::refused("LOGIN_USER_SEALED");
	for (auto &other : std::vector(links_))
		if (other->player == player) { // at home in one place at a time
			player->push("kicked", Value::table({{"reason", 1}}));
			sendPushes(*other);
			end(*other);
		}
	link.player = player;
	link.run = asked["run"].toWhole();
	if (login["account"] != account)
		player->state("login").set("account", account);
	arrive(*player);
	return Value::table();
}

void Server::arrive(Player &player)
{
	player.awayTime_ = player.things_.leftTime ? std::max<int64_t>(0, player.now() - player.things_.leftTime) : 0;
	player.isOnline_ = true;
	player.lord().loginTime = player.now();
}

void Server::loadFeatures(Player &player)
{
	player.changed_ = {};
	player.pushes_.clear();
	for (auto &feature : features()) // who only looks at the world doesn't have all of it saved
		if (feature.load)
			player.world().attempt("loading " + feature.name, [&] {
				feature.load(player);
				return true;
			});
}

std::shared_ptr<Player> Server::enter(const std::string &account)
{
	world().live();
	auto player = accounts_->enter({.name = account}).player;
	if (player) {
		arrive(*player);
		loadFeatures(*player);
	}
	return player;
}

Answer Server::ask(Player &player, const std::string &request, const Value &asked)
{
	world().live();
	Answer answered = answer(player, request, asked);
	player.pushChanges();
	player.pushes_.clear();
	return answered;
}

void Server::loadData(Link &link)
{
	Player &player = *link.player;
	loadFeatures(player);
	for (auto message : schema_->messages()) { // a state that is called like a push is its content
		if (message->isPush && player.has(message->name))
			player.push(message->name, std::as_const(player).state(message->name));
	}
	std::stable_sort(player.pushes_.begin(), player.pushes_.end(), [&](auto &a, auto &b) {
		auto tagOf = [&](const std::string &name) { return schema_->message(name) ? schema_->message(name)->tag : 0; };
		return tagOf(a.first) < tagOf(b.first);
	});
	if (!isSaved_)
		player.push("kingdomSaveSync", Value::table({{"isSaved", false}}));
	player.push("playerLoaddataEnd", {});
	sendPushes(link);
}

// In memory alone: whoever kills this server mostly kills its only client, too. Another's client is told that nothing was done,
// though that may have been saved a moment before.
void Server::keepAnswer(Link &link, int64_t session, const std::string &package) const
{
	if (!link.run)
		return;
	auto &all = link.player->answered_;
	for (auto &[name, content] : link.player->pushes_)
		if (std::ranges::any_of(features(), [&name](const Feature &feature) { return feature.news.contains(name); }))
			all.push_back({link.run, session, today(), link.host.message(name, content)});
	all.push_back({link.run, session, today(), package});
	while (all.size() > mostAnswered)
		all.pop_front();
}

// An answer tells how things stood when it was made. Whatever counts by the day has begun anew since yesterday, and the login has
// told so before: it is told once more, behind the answers of another day.
void Server::answerAgain(Link &link, const Value &sessions)
{
	std::set<int64_t> lost;
	bool isOld = false;
	for (const Value &session : sessions.items())
		lost.insert(session.toWhole());
	for (auto &[run, session, day, package] : link.player->answered_) {
		if (run != link.run || !lost.contains(session))
			continue;
		send(link, package);
		isOld |= day != today();
	}
	if (isOld)
		loadData(link);
}

void Server::sendAllPushes() // what changed outside an answer of their own
{
	for (auto &link : std::vector(links_))
		if (link->player && !link->hasEnded)
			sendPushes(*link);
}

void Server::sendPushes(Link &link)
{
	link.player->pushChanges();
	for (auto &[name, content] : std::exchange(link.player->pushes_, {})) {
		if (name != shared_.name || !content.isTable() || !content.is(shared_.content)) // many are told the very same
			shared_ = {name, content, link.host.message(name, content)};
		send(link, shared_.package);
	}
}

void Server::send(Link &link, std::string_view package)
{
	if (package.empty() || link.hasEnded)
		return;
	std::string framed = engine::Framer::frame(package);
	link.held += framed.size();
	held_.push_back({accounts_->store().last() + 1, link.shared_from_this(), std::move(framed)});
	if (link.unread() > mostWaiting) {
		reportTrouble("server: connection closed, it doesn't read its answers");
		end(link);
	}
	countPackage();
}

void Server::countPackage()
{
	packages_++;
	if (dropAt_ < 0 || packages_ < dropAt_)
		return;
	dropAt_ = -1;
	for (auto &link : std::vector(links_))
		end(*link);
}

Server::Fault Server::takeFault(const std::string &request)
{
	auto fault =
		std::find_if(faults_.begin(), faults_.end(), [&](auto &one) { return one.request.empty() || one.request == request; });
	if (fault == faults_.end())
		return {};
	Fault taken = *fault;
	if (fault->times && --fault->times == 0)
		faults_.erase(fault);
	return taken;
}

void Server::clearFaults()
{
	faults_.clear();
	dropAt_ = -1;
}

void Server::pass(double seconds)
{
	ahead_ += seconds;
	push("serverTimeSync", Value::table({{"time", static_cast<int64_t>(clock())}}));
}

bool Server::hasRequest(std::string_view name) const
{
	auto message = schema_->message(name);
	return message && !message->isPush;
}

bool Server::push(std::string_view name, const Value &content)
{
	auto message = schema_->message(name);
	if (!message || !message->isPush)
		return false;
	for (auto &link : std::vector(links_))
		if (link->player)
			send(*link, link->host.message(name, content));
	return true;
}

void Server::kick(int reason)
{
	push("kicked", Value::table({{"reason", reason}}));
	for (auto &link : std::vector(links_))
		end(*link);
}

void Server::dropAfter(int packages)
{
	dropAt_ = packages_ + packages;
	if (packages > 0)
		return;
	dropAt_ = -1;
	for (auto &link : std::vector(links_))
		end(*link);
}

bool Server::agrees(const engine::TcpClient::Traffic &client) const
{
	if (client.ownPort == 0)
		return true; // not connected: its end has been read by the last poll
	for (auto &link : links_) {
		auto here = link->tcp.traffic();
		if (here.peerPort == client.ownPort)
			return !link->hasMore && !link->held && here.sent == client.received && here.received == client.sent;
	}
	return false;
}

void settle(const std::function<engine::TcpClient::Traffic()> &pollClient, Server &server)
{
	auto end = std::chrono::steady_clock::now() + std::chrono::minutes(10);
	int agreed = 0; // twice: what was read last may have been answered
	while (agreed < 2) {
		auto client = pollClient();
		server.poll();
		server.deliver(true);
		agreed = server.agrees(client) ? agreed + 1 : 0;
		if (std::chrono::steady_clock::now() > end)
			throw std::runtime_error("client and server don't come to rest");
	}
}

} // namespace server
