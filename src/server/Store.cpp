#include "server/Store.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "server/BrokenDatabase.h"

#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <random>

namespace server {

using engine::files, engine::Value;

namespace {

using Obstacle = decltype(engine::FileUtils::obstacle);
thread_local const Obstacle *obstacle = nullptr; // to what this thread writes

// In the way of an obstacle each write is cut in two, and what is told or done between them finds a file that is half written.
ssize_t writeAt(int file, const void *bytes, size_t count, off_t place)
{
	if (!obstacle || !*obstacle)
		return ::pwrite(file, bytes, count, place);
	if (::pwrite(file, bytes, count / 2, place) < 0)
		return -1;
	if ((*obstacle)("kingdoms").empty())
		return ::pwrite(file, bytes, count, place);
	errno = ENOSPC;
	return -1;
}

struct Hindered { // as long as it lives
	explicit Hindered(Obstacle by) : by_(std::move(by)) { obstacle = &by_; }
	~Hindered() { obstacle = nullptr; }
	Hindered(const Hindered &) = delete;
	Hindered &operator=(const Hindered &) = delete;

private:
	Obstacle by_;
};

void hearOfWrites() // the library's, through its own door for that
{
	static const bool isHeard = [] {
		sqlite3_initialize();
		sqlite3_vfs *system = sqlite3_vfs_find("unix");
		for (const char *call : {"pwrite", "pwrite64"})
			if (system)
				system->xSetSystemCall(system, call, reinterpret_cast<sqlite3_syscall_ptr>(writeAt));
		return true;
	}();
	static_cast<void>(isHeard);
}

int run(sqlite3 *database, const char *commands)
{
	return sqlite3_exec(database, commands, nullptr, nullptr, nullptr);
}

class Statement {
public:
	Statement(sqlite3 *database, const char *text) { sqlite3_prepare_v2(database, text, -1, &statement_, nullptr); }
	~Statement() { sqlite3_finalize(statement_); }
	Statement(const Statement &) = delete;
	Statement &operator=(const Statement &) = delete;

	int step() { return statement_ ? sqlite3_step(statement_) : SQLITE_ERROR; }
	int64_t whole(int column) { return sqlite3_column_int64(statement_, column); }
	std::string text(int column)
	{
		auto bytes = static_cast<const char *>(sqlite3_column_blob(statement_, column));
		return {bytes ? bytes : "", static_cast<size_t>(sqlite3_column_bytes(statement_, column))};
	}
	int run(const RecordName &name, const std::string &content)
	{
		bind(2, name.state);
		sqlite3_bind_int64(statement_, 1, name.owner);
		sqlite3_bind_int64(statement_, 3, name.key);
		if (!content.empty())
			bind(4, content);
		int result = step();
		sqlite3_reset(statement_);
		return result == SQLITE_DONE ? SQLITE_OK : result;
	}

private:
	void bind(int place, const std::string &text)
	{
		sqlite3_bind_text(statement_, place, text.data(), static_cast<int>(text.size()), SQLITE_STATIC);
	}
	sqlite3_stmt *statement_ = nullptr;
};

bool isBroken(int result)
{
	return result == SQLITE_CORRUPT || result == SQLITE_NOTADB;
}

// A link that leads nowhere is there, too.
bool stands(const std::string &path)
{
	std::error_code unknown;
	return std::filesystem::symlink_status(path, unknown).type() != std::filesystem::file_type::not_found;
}

// The link on the way to this file whose disk is away. "": all lead somewhere.
std::string deadLinkTo(const std::string &path)
{
	std::error_code unknown;
	for (std::filesystem::path at = path; at.has_relative_path(); at = at.parent_path())
		if (std::filesystem::is_symlink(std::filesystem::symlink_status(at, unknown)) && !std::filesystem::exists(at, unknown))
			return at.string();
	return {};
}

std::string journalOf(sqlite3 *database)
{
	return sqlite3_filename_wal(sqlite3_db_filename(database, "main")); // beside what a link leads to
}

// One older version has put a blank and 16 digits behind each text. False: there are none.
bool dropSeal(std::string &text)
{
	constexpr size_t length = 17;
	size_t size = text.size() - std::min(text.size(), length);
	if (size == 0 || text[size] != ' ' || text.find_first_not_of("0123456789abcdef", size + 1) != text.npos)
		return false;
	text.resize(size);
	return true;
}

// This name, or with a number behind it when there is such a file.
std::string freeName(const std::string &wanted)
{
	std::string name = wanted;
	for (int i = 2; stands(name); i++)
		name = wanted + std::to_string(i);
	return name;
}

// The library's files (sqlite.org/fileformat2.html). The database's first page begins with a head, and the head with its kind.
// Each save writes its number there. The journal has a head, too, and then pages, each behind a head of its own.
constexpr size_t headSize = 100, numberAt = 60, pageSize = 4096, journalHead = 32, pageHead = 24, saltSize = 8;

std::string headOf(const std::string &path) // "": there is no database
{
	std::string head(headSize, '\0');
	std::ifstream file(path, std::ios::binary);
	return file.read(head.data(), headSize) && head.starts_with("SQLite format 3") ? head : "";
}

int64_t wholeAt(std::string_view bytes, size_t at)
{
	int64_t whole = 0;
	for (char byte : bytes.substr(std::min(at, bytes.size()), 4))
		whole = whole << 8 | static_cast<unsigned char>(byte);
	return whole;
}

// Whether the journal may go into the database with this head: another's would break it. Its first and its last save have come
// with copies of the first page. What is in the database already is one of its saves, or the one before them.
bool isOwn(std::string_view journal, std::string_view head)
{
	int64_t number = wholeAt(head, numberAt), first = -1, last = -1;
	for (size_t at = journalHead; at + pageHead + pageSize <= journal.size(); at += pageHead + pageSize) {
		if (journal.substr(at + 8, saltSize) != journal.substr(16, saltSize)) // it has been begun anew; these are from before
			break;
		if (wholeAt(journal, at) != 1)
			continue;
		last = wholeAt(journal, at + pageHead + numberAt);
		first = first < 0 ? last : first;
	}
	return first < 0 || (first - 1 <= number && number <= last);
}

constexpr const char *next = ".next";   // a new database that is whole and about to take the place of a broken one
constexpr const char *first = ".first"; // any new one, until it is whole

} // namespace

Store::Store(std::string folder) : path_(folder + "kingdoms.db"), lock_(folder)
{
	if (lock_.isTaken()) {
		problem_ = folder + " is in use by " + lock_.holder();
		return;
	}
	std::error_code unknown;
	std::filesystem::permissions(folder, std::filesystem::perms::owner_all, unknown); // chats and names concern nobody else here
	std::filesystem::permissions(path_, std::filesystem::perms::owner_write, std::filesystem::perm_options::add, unknown);
	hearOfWrites();
	obstacle_ = files().obstacle;
	Hindered hindered(obstacle_);
	if (std::string link = deadLinkTo(path_); !link.empty()) {
		problem_ = link + " is a link that leads nowhere";
		return;
	}
	if (!stands(path_) && stands(path_ + next)) // the program has died between the two steps
		if (auto moved = files().rename(path_ + next, path_); !moved) {
			problem_ = moved.error;
			return;
		}
	isNew_ = !stands(path_);
	if (problem_ = dropForeignJournal(); !problem_.empty())
		return;
	int result = readAll();
	if (isBroken(result) && (result = rescue()) == SQLITE_OK)
		result = readAll();
	losses_.clear(); // these are for whoever still has in memory what the database has lost: at the start nobody has
	if (result == SQLITE_OK && !isNew_)
		beginNumbers();
	if (result != SQLITE_OK && !isNew_) // else it is made as soon as there is room
		problem_ = path_ + ": " + sqlite3_errstr(result);
	std::string other;
	if (problem_.empty() && stands(path_ + next)) // else it would be taken for the one that somebody removes
		moveAside(path_ + next, other);
}

Store::~Store()
{
	{
		std::lock_guard lock(mutex_);
		ends_ = true;
	}
	comes_.notify_one();
	if (thread_.joinable())
		thread_.join();
	Hindered hindered(obstacle_);
	if (database_ && look() != known_)
		abandon();
	close(); // puts all into its place
}

Store::Look::File Store::fileAt(const std::string &path)
{
	struct stat facts{};
	return stat(path.c_str(), &facts) == 0 ? Look::File{facts.st_dev, facts.st_ino, facts.st_size} : Look::File();
}

Store::Look Store::look() const
{
	Look look{.file = fileAt(path_), .journal = fileAt(journalOf(database_)), .head = std::string(headSize, '\0')};
	// Through the library's own handle: closing another one would end the library's hold on the file.
	sqlite3_file *file = nullptr;
	sqlite3_file_control(database_, "main", SQLITE_FCNTL_FILE_POINTER, static_cast<void *>(&file));
	if (file && file->pMethods)
		file->pMethods->xRead(file, look.head.data(), headSize, 0);
	return look;
}

// After each step of its own. One that has come in the meantime isn't taken for it.
void Store::remember()
{
	if (Look now = look(); now.file.isSame(known_.file))
		known_ = now;
}

// Whether a database stands there that has come from elsewhere, while this program began without one.
bool Store::isStranger() const
{
	Look::File file = fileAt(path_);
	return isNew_ && file.number && !file.isSame(known_.file);
}

// Whether it is a whole database that somebody has copied over the one which this program has begun.
bool Store::isCopiedOver()
{
	constexpr auto pause = std::chrono::seconds(1);
	for (int64_t size = -1; size != fileAt(path_).size; std::this_thread::sleep_for(pause)) // he may not be done yet
		size = fileAt(path_).size;
	std::string head = headOf(path_);
	if (head.empty() || wholeAt(head, numberAt) == wholeAt(known_.head, numberAt))
		return false;
	bool isWhole = open(path_) == SQLITE_OK && check() == SQLITE_OK;
	close();
	return isWhole;
}

// Somebody has copied a database into the folder of a program that died, and the journal of that one is still there.
std::string Store::dropForeignJournal() const
{
	std::error_code unknown;
	std::string file = std::filesystem::canonical(path_, unknown).string(), journal = file + "-wal", head = headOf(file);
	std::string content = files().read(journal);
	if (head.empty() || isOwn(content, head)) // a database that has lost its head may get it back from there
		return {};
	if (content.size() <= journalHead + pageHead + pageSize) // nothing but a number: beginNumbers()
		return files().remove(journal).error;
	std::string other = freeName(journal + ".other");
	engine::reportTrouble("server: " + journal + " belongs to another database and is kept as " + other);
	return files().rename(journal, other).error;
}

// Saves count on from a number that no copy of the database has, so that its journal is known from then on. On a full disk they
// go on from the last one.
void Store::beginNumbers()
{
	if (putInPlace(SQLITE_CHECKPOINT_TRUNCATE) != SQLITE_OK || setNumber() != SQLITE_OK)
		return;
	if (putInPlace(SQLITE_CHECKPOINT_TRUNCATE) != SQLITE_OK) { // it stands in the journal alone, which would seem another's
		abandon();
		open();
	}
}

int Store::setNumber()
{
	std::random_device random;
	constexpr unsigned most = 2'000'000'000; // the library's are of 31 bits
	return run(database_, ("PRAGMA user_version = " + std::to_string(random() % most)).c_str());
}

// What the library's journal holds goes into the database.
int Store::putInPlace(int mode)
{
	int result = sqlite3_wal_checkpoint_v2(database_, nullptr, mode, nullptr, nullptr);
	remember();
	return result;
}

void Store::close()
{
	sqlite3_close(std::exchange(database_, nullptr));
}

// Closes a database that somebody else has changed. What stands there now isn't mixed with what the journal holds of the former
// one.
void Store::abandon()
{
	if (!database_)
		return;
	sqlite3_db_config(database_, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
	std::string journal = journalOf(database_);
	close();
	if (fileAt(journal) == known_.journal)
		files().remove(journal);
}

// The first database gets its name once it is whole. So one without content is damaged, though the library would take it for new.
int Store::open()
{
	if (database_)
		return SQLITE_OK;
	std::error_code unknown;
	if (!stands(path_)) {
		if (int result = make(path_ + first, {}); result != SQLITE_OK)
			return result;
		for (const char *part : {"-wal", "-journal"}) // left by one that somebody has removed, they would be taken for its own
			files().remove(path_ + part);
		if (!files().rename(path_ + first, path_))
			return SQLITE_CANTOPEN;
		known_.file = fileAt(path_);
	} else if (isStranger()) {
		return SQLITE_CANTOPEN;
	} else if (std::filesystem::file_size(path_, unknown) == 0) {
		return SQLITE_CORRUPT;
	}
	int result = open(path_);
	if (result == SQLITE_OK)
		known_ = look();
	return result;
}

// What a program has left that died while it saved, the library takes up or undoes.
int Store::open(const std::string &path)
{
	// Alone it needs no memory shared with others, so that it can be read on a full disk, too. Only a new database is written
	// here.
	constexpr const char *begin = "PRAGMA locking_mode = EXCLUSIVE; PRAGMA synchronous = NORMAL; PRAGMA journal_mode = WAL;"
								  "CREATE TABLE IF NOT EXISTS record (owner INTEGER, state TEXT, key INTEGER, content TEXT,"
								  " PRIMARY KEY (owner, state, key)) WITHOUT ROWID";
	int result = sqlite3_open_v2(path.c_str(), &database_, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr);
	if (result == SQLITE_OK)
		result = run(database_, begin);
	if (result != SQLITE_OK)
		close();
	return result;
}

int Store::check()
{
	Statement check(database_, "PRAGMA quick_check(1)");
	int result = check.step();
	return result != SQLITE_ROW ? result : check.text(0) == "ok" ? SQLITE_OK : SQLITE_CORRUPT;
}

int Store::readAll()
{
	found_.clear();
	if (int result = open(); result != SQLITE_OK)
		return result;
	if (int result = check(); result != SQLITE_OK) // else the library finds out while it writes, or never
		return result;
	Texts former;
	Statement all(database_, "SELECT owner, state, key, content FROM record ORDER BY owner, state, key");
	int result = all.step();
	for (; result == SQLITE_ROW; result = all.step()) {
		RecordName name{all.whole(0), all.text(1), all.whole(2)};
		if (!found_.empty() && name <= found_.rbegin()->first)
			return SQLITE_CORRUPT; // pages stand in each other's places
		std::string text = all.text(3);
		if (dropSeal(text))
			former.emplace_hint(former.end(), name, text);
		found_.emplace_hint(found_.end(), std::move(name), std::move(text));
	}
	if (result == SQLITE_DONE && !former.empty())
		write(former);                    // others still can't read them; on a full disk the next start does it
	sqlite3_db_release_memory(database_); // pages in memory would hide from the next save what breaks in the file
	return result == SQLITE_DONE ? SQLITE_OK : result;
}

// A new database, whole and closed.
int Store::make(const std::string &path, const Texts &texts)
{
	for (const char *part : {"", "-wal", "-journal"})
		files().remove(path + part);
	files().makeFolder(std::filesystem::path(path).parent_path().string()); // it may have gone, too
	int result = open(path);
	if (result == SQLITE_OK)
		result = setNumber();
	if (result == SQLITE_OK)
		result = write(texts);
	if (result == SQLITE_OK)
		result = sqlite3_wal_checkpoint_v2(database_, nullptr, SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr);
	close();
	return result;
}

bool Store::moveAside(const std::string &path, std::string &to) const
{
	to = freeName(path_ + ".broken");
	for (const char *part : {"-wal", "-journal", ""}) // the journals first: one that stayed would be taken for the new one's
		if (stands(path + part) && !files().rename(path + part, to + part))
			return false;
	return true;
}

// The new database is whole before it takes the old one's place, so that this may end at any moment.
int Store::rescue()
{
	if (isReplaced_)
		abandon();
	close(); // which puts the journal into its place, if that can be done
	if (isNew_ && isReplaced_ && !isStranger() && isCopiedOver())
		known_.file = {};
	if (isStranger())
		return SQLITE_CANTOPEN;
	auto file = isReplaced_ ? engine::FileUtils::Content() : files().load(path_); // another's records are none of ours
	if (!file.error.empty())
		return SQLITE_IOERR;
	BrokenDatabase broken(file.text);
	Texts texts = std::move(broken.records);
	size_t count = texts.size();
	RecordName gap{lost, "gap"};
	std::set<RecordName> losses{gap};
	for (auto [first, last] : broken.gaps) {
		while (texts.contains(gap))
			gap.key++;
		texts[gap] = engine::Json::encode(
			Value::table({{"first", first.owner}, {"last", last.owner}, {"firstState", first.state}, {"lastState", last.state}}));
		losses.insert(gap);
	}

	if (int result = make(path_ + first, texts); result != SQLITE_OK)
		return result;
	std::string other;
	if (!files().rename(path_ + first, path_ + next) || !moveAside(path_, other) || !files().rename(path_ + next, path_))
		return SQLITE_CANTOPEN;
	engine::reportTrouble("server: " + path_ + (stands(other) ? " is broken and kept as " + other : " is gone") + "; " +
						  std::to_string(count) + " records could be read, at " + std::to_string(broken.gaps.size()) +
						  " places some are lost");
	known_.file = fileAt(path_);
	isReplaced_ = false;
	std::lock_guard lock(mutex_);
	losses_.merge(losses);
	return SQLITE_OK;
}

int Store::write(const Texts &texts)
{
	int result = open();
	if (result != SQLITE_OK)
		return result;
	Statement version(database_, "PRAGMA user_version"); // the next one makes the database differ from every former copy of it
	version.step();
	result = run(database_, ("BEGIN; PRAGMA user_version = " + std::to_string(version.whole(0) + 1)).c_str());
	Statement put(database_, "INSERT INTO record VALUES (?, ?, ?, ?)"
							 " ON CONFLICT (owner, state, key) DO UPDATE SET content = excluded.content");
	Statement remove(database_, "DELETE FROM record WHERE owner = ? AND state = ? AND key = ?");
	for (auto text = texts.begin(); text != texts.end() && result == SQLITE_OK; ++text)
		result = (text->second.empty() ? remove : put).run(text->first, text->second);
	if (result == SQLITE_OK)
		result = run(database_, "COMMIT");
	if (result != SQLITE_OK)
		run(database_, "ROLLBACK");
	remember();
	return result;
}

std::set<RecordName> Store::takeLosses()
{
	std::lock_guard lock(mutex_);
	return std::exchange(losses_, {});
}

void Store::save(Texts texts)
{
	std::lock_guard lock(mutex_);
	last_++;
	if (texts.empty() && !isAsked_ && !isWriting_ && done_ == last_ - 1) {
		done_ = last_; // nothing to wait for
		return;
	}
	texts.merge(waiting_); // older ones, where there is no new one
	waiting_ = std::move(texts);
	ask();
}

void Store::ask()
{
	isAsked_ = true;
	obstacle_ = files().obstacle;
	if (!thread_.joinable())
		thread_ = std::thread([this] { work(); });
	comes_.notify_one();
}

int64_t Store::done()
{
	std::lock_guard lock(mutex_);
	return done_;
}

std::string Store::failure()
{
	std::lock_guard lock(mutex_);
	return failure_;
}

void Store::tryAgain()
{
	std::lock_guard lock(mutex_);
	if (problem_.empty())
		ask();
}

void Store::finish()
{
	std::unique_lock lock(mutex_);
	goes_.wait(lock, [this] { return done_ == last_ && !isAsked_ && !isWriting_; });
}

bool Store::isOnDisk()
{
	finish();
	bool isWritten = failure().empty();
	std::lock_guard lock(disk_);
	Hindered hindered(files().obstacle);
	return isWritten && database_ && putInPlace(SQLITE_CHECKPOINT_FULL) == SQLITE_OK;
}

void Store::work()
{
	using Clock = std::chrono::steady_clock;
	constexpr auto pause = std::chrono::seconds(10);
	auto next = Clock::now() + pause;
	std::unique_lock lock(mutex_);
	while (isAsked_ || !ends_) {
		comes_.wait_until(lock, next, [this] { return isAsked_ || ends_; });
		Hindered hindered(obstacle_);
		if (std::exchange(isAsked_, false))
			writeWaiting(lock);
		if (Clock::now() < next)
			continue;
		next = Clock::now() + pause;
		lock.unlock();
		bool isSame = true;
		{
			std::lock_guard disk(disk_);
			isSame = !database_ || look() == known_;
			if (database_ && isSame) // the disk has all when it has got from the library's journal into its place
				putInPlace(SQLITE_CHECKPOINT_PASSIVE);
		}
		lock.lock();
		isAsked_ |= !isSame;
	}
}

int Store::writeAnyhow(const Texts &texts)
{
	std::lock_guard disk(disk_);
	isReplaced_ |= database_ ? look() != known_ : known_.file.number && !fileAt(path_).isSame(known_.file);
	isBroken_ |= isReplaced_;
	if (texts.empty() && !isBroken_)
		return SQLITE_OK;
	int result = isBroken_ ? SQLITE_CORRUPT : write(texts);
	isBroken_ = isBroken(result);
	if (isBroken_)
		isBroken_ = (result = rescue()) != SQLITE_OK;
	else if (result == SQLITE_FULL && database_) // the journal is written anew once all in it has got into its place
		result = putInPlace(SQLITE_CHECKPOINT_PASSIVE);
	else
		return result;
	return result == SQLITE_OK ? write(texts) : result;
}

void Store::writeWaiting(std::unique_lock<std::mutex> &lock)
{
	Texts texts = std::exchange(waiting_, {});
	int64_t last = last_;
	isWriting_ = true;
	lock.unlock();
	int result = writeAnyhow(texts);
	lock.lock();
	isWriting_ = false;
	failure_ = result == SQLITE_OK ? ""
			   : isStranger()      ? path_ + " has come from elsewhere. A new start takes it up"
								   : path_ + ": " + sqlite3_errstr(result);
	if (result != SQLITE_OK)
		waiting_.merge(texts); // but for what is newer
	done_ = last;
	goes_.notify_all();
}

} // namespace server
