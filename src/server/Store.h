#pragma once

#include "engine/files/FolderLock.h"
#include "server/Changes.h"

#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>

struct sqlite3;

namespace server {

// The records in the server's folder, which nobody else may have at the same time: a database with one table.
//
// A save is one transaction: after a crash as after a power cut all of it is there or nothing. A thread of its own writes, so
// that the others never wait for the disk. A program that dies loses nothing that is done, and a machine at most the last
// seconds. It knows nothing of what stands in the records.
//
// When the database is broken, all that can still be read goes into a new one, and the old one stays beside it. Where records are
// lost, a record of the owner `lost` keeps between which others they stood, until somebody has dealt with it and removes it.
//
// Somebody may take the database away, empty it or put another in its place while this is open. Then a new one is made, for all
// that is in memory, and what stands there stays beside it. Only where there was none at the start, one that comes later is left
// alone and nothing is saved: it may be the true one, whose disk was away, or a copy that somebody has kept.
//
// A copy that comes back while no program is open gets no journal but its own: saves are numbered, from a random number on at
// each start.
class Store {
public:
	using Texts = std::map<RecordName, std::string>; // "": the record goes
	static constexpr int64_t lost = -1; // the owner of {"first": uid, "last": uid, "firstState": name, "lastState": name}

	explicit Store(std::string folder);
	~Store(); // when all is written
	Store(const Store &) = delete;
	Store &operator=(const Store &) = delete;
	const std::string &problem() const { return problem_; } // why nothing here can be relied on; "": all is well
	bool isTaken() const { return lock_.isTaken(); }        // that is why: another program has the folder

	Texts takeAll() { return std::exchange(found_, {}); } // as they were at the start
	void save(Texts texts);
	// The records that tell of losses since the start. Whoever still has all that was kept saves it anew, and removes them.
	std::set<RecordName> takeLosses();
	int64_t last() const { return last_; } // how many saves there were
	int64_t done();                        // how many have been tried
	std::string failure();                 // why what has been tried isn't written; it waits for the next time
	void tryAgain();
	void finish();   // waits until all have been tried
	bool isOnDisk(); // waits, too, and until even a power cut would cost nothing of it; false: that can't be reached now

private:
	// Which files these are, and how the database begins, which each save changes.
	struct Look {
		struct File {
			uint64_t disk = 0, number = 0; // 0: there is no such file
			int64_t size = 0;
			bool isSame(const File &other) const { return disk == other.disk && number == other.number; }
			bool operator==(const File &) const = default;
		};
		File file, journal;
		std::string head;
		bool operator==(const Look &) const = default;
	};
	static Look::File fileAt(const std::string &path);
	Look look() const;
	void remember();
	bool isStranger() const;
	bool isCopiedOver();
	std::string dropForeignJournal() const; // "", or why it can't be done
	void beginNumbers();
	int open(); // these give the library's results
	int setNumber();
	int check();
	int open(const std::string &path);
	int make(const std::string &path, const Texts &texts);
	int readAll();
	int write(const Texts &texts);
	int putInPlace(int mode);
	void close();
	void abandon();
	bool moveAside(const std::string &path, std::string &to) const;
	int writeAnyhow(const Texts &texts);
	int rescue();
	void ask();
	void work();
	void writeWaiting(std::unique_lock<std::mutex> &lock);

	std::string path_, problem_;
	engine::FolderLock lock_;
	Texts found_;
	sqlite3 *database_ = nullptr;
	bool isBroken_ = false;   // until it has been rescued
	bool isReplaced_ = false; // that is why: somebody else has changed it
	bool isNew_ = false;      // there was none at the start
	std::mutex disk_;         // of the database, whenever both threads may use it
	Look known_;              // as it was left

	std::mutex mutex_; // of all below
	std::condition_variable comes_, goes_;
	std::function<std::string(const std::string &path)> obstacle_; // as in FileUtils
	Texts waiting_;
	std::set<RecordName> losses_;
	std::string failure_;
	int64_t last_ = 0, done_ = 0;
	bool isAsked_ = false, isWriting_ = false, ends_ = false;
	std::thread thread_;
};

} // namespace server
