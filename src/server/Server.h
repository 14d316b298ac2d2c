#pragma once

#include "engine/net/Tcp.h"
#include "server/Player.h"

#include <deque>

namespace engine {
class Schema;
}

namespace server {

class Accounts;

// The local game server: speaks the protocol over TCP and holds a small world.
//
// It does all its work in poll(), on the caller's thread and by the caller's clock. Features answer the
// requests (Feature.h). Tests and "./dev server" can make things go wrong.
class Server {
public:
	struct Options {
		int port = 0;                       // 0: the system chooses
		std::function<double()> clock = {}; // seconds since 1970; without one the machine's
		std::string folder = "server/";     // of the accounts, below the writable folder
		std::string kingdom = {};           // as which new accounts begin, a file of res/server/kingdoms; empty: as new lords
		std::string token = {};             // what a login has to send as its sdkToken; empty: anything
		bool isStoreOpen = false;           // what players order is paid by itself
	};
	explicit Server(Options options);
	Server() : Server(Options()) {}
	~Server(); // saves the accounts
	int port() const { return listener_.port(); }
	void poll();
	void deliver(bool waits = false); // what has been saved since; poll() does it, too. waits: until all is saved, for tests

	// For the client whose own server this is, and for nobody else.
	struct Guest {
		std::string account, name = {}; // as he logs in; how to greet him, "": as he has typed
		bool isFirst = false;           // nobody has said yet who he is: no kingdom is here, or one that has just begun
	};
	// Whoever the former one is, if he has a kingdom; else who has been here last; empty: nobody.
	Guest guest(const std::string &former) const;
	const std::string &problem() const; // why nobody can be let in, with the file; "": all is well
	std::string lockedPlace() const;    // what nobody may write to, the folder or a file of it

	World &world();
	std::shared_ptr<Player> player(const std::string &account); // also while it isn't logged in; null: it can't be read

	// Somebody who plays in this program, without a connection: for simulations. What is pushed to him goes nowhere.
	std::shared_ptr<Player> enter(const std::string &account); // null: refused
	Answer ask(Player &player, const std::string &request, const Value &asked = Value::table());
	void leave(Player &player);

	const std::string &token() const { return options_.token; }
	int packages() const { return packages_; } // sent and read so far

	// Faults, on demand.
	struct Fault {
		std::string request = {}; // "": every one
		double late = 0;          // the answer waits so many seconds
		std::string error = {};   // refused with this one, by name or code
		bool isLost = false;      // never answered
		bool isCut = false;       // done, but the connection breaks before anything comes back
		int times = 1;            // for so many requests; 0: for all
	};
	void add(Fault fault) { faults_.push_back(std::move(fault)); }
	bool hasRequest(std::string_view name) const;
	void answerWith(std::string_view request, Handler handler)
	{
		own_.insert_or_assign(std::string(request), std::move(handler));
	}
	void clearFaults();
	void pass(double seconds);   // its clock goes ahead
	void follow(double machine); // the machine's clock, in seconds since 1970, where it may have left the one of the options
	bool push(std::string_view name, const Value &content); // to everybody who is logged in; false: there is no such push
	void kick(int reason);                                  // 1 logged in elsewhere, 2 maintenance, 3 sealed
	void dropAfter(int packages);                           // cuts the connection after so many more, either way; 0: now

	// Whether all that this client's socket sent has been read here, and the other way round.
	bool agrees(const engine::TcpClient::Traffic &client) const;

private:
	struct Link;
	struct Late {
		double due;
		std::weak_ptr<Link> link;
		std::string package;
	};
	double given() const;
	double clock() const;
	int64_t today() const; // as days are counted, at the last poll
	void keepClockGoing();
	void openAccounts();
	void cutStrangers();
	void showOut();
	void read(const std::shared_ptr<Link> &link);
	void handle(const std::shared_ptr<Link> &link, std::string_view package);
	Answer answer(Player &player, const std::string &name, const Value &asked);
	const Handler *handlerOf(const std::string &request) const;
	Answer logIn(Link &link, const Value &asked);
	static void arrive(Player &player);
	static void loadFeatures(Player &player);
	void loadData(Link &link);
	void keepAnswer(Link &link, int64_t session, const std::string &package) const;
	void answerAgain(Link &link, const Value &sessions);
	void sendPushes(Link &link);
	void sendAllPushes();
	void send(Link &link, std::string_view package);
	void countPackage();
	void end(Link &link);
	void cut(Link &link); // at once: what hasn't left yet never does
	int codeOf(const std::string &error);
	Fault takeFault(const std::string &request); // without effect when there is none

	Options options_;
	engine::TcpListener listener_;
	std::shared_ptr<const engine::Schema> schema_;
	std::unique_ptr<Accounts> accounts_;
	std::vector<std::shared_ptr<Link>> links_;
	std::vector<Late> late_;
	struct Held {
		int64_t save;
		std::shared_ptr<Link> link;
		std::string package;
	};
	std::deque<Held> held_; // leaves when that save is done
	std::vector<Fault> faults_;
	std::map<std::string, int> codes_;   // of the errors sent so far
	std::map<std::string, Handler> own_; // in place of the features'
	struct Shared {
		std::string name;
		Value content;
		std::string package;
	} shared_; // the last push that was put into bytes
	int packages_ = 0, dropAt_ = -1;
	double nextTry_ = 0;  // to save what couldn't be saved
	double ahead_ = 0;    // of the given clock
	double astray_ = 0;   // so far is the machine's clock ahead of that one
	double latest_ = 0;   // clock() at the last poll
	bool isSaved_ = true; // players are told when it isn't
};

// Polls the client's link and the server in turn until each has read all that the other sent, so that a
// test may go on with its clock. The first polls the client and tells how far its socket is.
void settle(const std::function<engine::TcpClient::Traffic()> &pollClient, Server &server);

} // namespace server
