/*
 * Turns a folder of JSON files into records for the database. The constructor lists the files,
 * read() fills records through a Reader, and moveAway() renames the files into a subfolder. The
 * Reader first collects the newest text of each file and only then splits the world and the
 * accounts into records, whose owner is 0 for the world and else the account's uid. When a file
 * can't be read, problem is set and records stays empty.
 */
#include "server/formerFiles.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/files/StoredText.h"
#include "server/teamAssist.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

namespace server {

using engine::files, engine::Json, engine::Value;

namespace {

// The place in the list gives the uid: the third name gets 1000005.
constexpr int64_t firstUid = 1000003; // of the first account in the list
constexpr const char *next = ".next"; // a file that waited for its place
constexpr const char *former = "former";

struct Reader {
	FormerFiles &into;
	std::map<std::string, std::string> texts = {}; // by file

	std::string load(const std::string &name)
	{
		auto content = files().load(into.folder + name);
		std::error_code unknown;
		// A file that is merely missing is no problem: it gives an empty text, on which
		// readJournals() relies.
		if (!content.error.empty())
			into.problem = content.error;
		else if (!content.isThere && std::filesystem::is_symlink(into.folder + name, unknown))
			into.problem = into.folder + name + " is a link that leads nowhere";
		return content.text;
	}

	// What the last journals tell is newer than the files. After a power cut a journal may be broken: it is lost with all after
	// it.
	void readJournals()
	{
		std::map<int, std::string> journals; // by number; the oldest versions had a single one without
		for (const std::string &name : into.names) {
			int number = 0;
			if (name == "saving.json" || (std::sscanf(name.c_str(), "saving%d.json", &number) == 1 && number > 0))
				journals[number] = name;
		}
		// The map runs through the numbers upwards, so a later journal replaces what an earlier
		// one said of the same file; the one without a number is 0 and comes first.
		for (auto &[number, name] : journals) {
			auto journal = Json::decode(load(name));
			if (!journal || !journal.value.isTable()) {
				engine::reportTrouble("server: the machine has stopped while it saved; the last moments are lost");
				return;
			}
			for (auto [file, content] : journal.value.entries()) {
				// A numbered journal holds the content itself. The one without a number holds it
				// as text, and an empty text sends us to the waiting file beside it.
				std::string text = number                   ? Json::encode(content)
								   : content.text().empty() ? load(file.toText() + next)
															: content.toText();
				if (!text.empty()) // else it had reached its place
					texts[file.toText()] = text;
			}
		}
	}

	Value record(const std::string &file) const // nothing: it is broken or missing
	{
		auto text = texts.find(file);
		auto read = text == texts.end() ? Json::Decoded() : Json::decode(text->second);
		return read.value.isTable() ? Json::fromStored(read.value) : Value();
	}
	void keep(const RecordName &name, const Value &content)
	{
		if (content)
			into.records[name] = engine::storedText(content);
	}
	void keepStates(int64_t owner, const Value &states)
	{
		// True from keepEntries() means that the entries have taken the place of the state;
		// otherwise it is kept as one record.
		for (auto [name, content] : states.entries())
			if (!keepEntries(owner, name.toText(), content))
				keep({owner, name.toText()}, content);
	}
	// What grows was a list in a state, and has a record each now.
	bool keepEntries(int64_t owner, const std::string &state, const Value &content)
	{
		// Numbers entries by their place: reports upwards from 1, mails downwards, so that of
		// three the newest gets 3 and the oldest 1.
		int64_t number = 0;
		if (owner && state == "sentryTower") { // which stays without them
			// The reports are stored before they leave the state; false then lets keepStates()
			// store the rest of it.
			for (const Value &report : content["reports"].items())
				keep({owner, "towerReports", report["id"].toWhole()}, report);
			Value(content).remove("reports");
			return false;
		}
		if (!owner && state.starts_with("chat "))
			for (const Value &line : content["lines"].items())
				keep({0, state, line["id"].toWhole()}, line);
		else if (!owner && state == "teamAssist")
			for (const Value &request : content.items())
				keep({0, assistRequests, assistNumber(request["assistID"].toText())}, request);
		else if (!owner && state == "reports")
			for (const Value &report : content["reports"].items())
				keep({0, state, ++number}, report);
		else if (owner && state == "mailSync")
			for (const Value &mail : content["mails"].items()) // the newest first
				keep({owner, "mails", static_cast<int64_t>(content["mails"].size()) - number++}, mail);
		else
			return false;
		return true;
	}

	void readWorld(const Value &list)
	{
		Value world = record("kingdom.json");
		for (const Value &lord : world["lords"].items())
			keep({0, "lord", lord["uid"].toWhole()}, lord);
		for (const Value &alliance : world["alliances"].items())
			keep({0, "alliance", alliance["aid"].toWhole()}, alliance);
		keep({0, "calendar"}, world["calendar"]);
		keepStates(0, world["states"]);
		keep({0, "life"},
			 Value::table({{"born", list["born"]}, {"lived", world["lived"]}, {"lastAlliance", world["lastAlliance"]}}));
	}
	void readAccount(const std::string &file, int64_t uid)
	{
		// A listed name without a text is skipped, but read() has counted its uid, so those after
		// it keep theirs.
		if (!texts.contains(file))
			return;
		Value account = record(file), kept = account["kept"];
		keep({uid, "account"}, file.substr(0, file.find('.')));
		keepStates(uid, kept["states"]);
		keep({uid, "lord"}, account["lord"]);
		keep({uid, "things"},
			 Value::table({{"resources", kept["resources"]}, {"items", kept["items"]}, {"leftTime", kept["leftTime"]}}));
		// Taken out, so that the last loop of read() doesn't store this account again under
		// another uid.
		auto text = texts.extract(file);
		if (!account)
			into.records[{uid, "lord"}] = text.mapped().empty() ? "?" : text.mapped(); // which whoever reads it finds
	}
};

bool isAccount(const std::string &file) // an MD5 digest
{
	// 32 digits and the 5 characters of ".json" make 37.
	return file.size() == 37 && file.ends_with(".json");
}

bool isJournal(const std::string &file)
{
	return file.starts_with("saving") && file.ends_with(".json");
}

} // namespace

FormerFiles::FormerFiles(std::string of) : folder(std::move(of))
{
	isTaken = files().isDirectoryExist(folder + former) || files().isFileExist(folder + former); // a file is only in the way
	// Cut after ".json", "world.json.next" passes the test too and is listed under its full name.
	// Without ".json" npos + 5 wraps round to 4, and four letters fit none of the tests.
	for (auto &entry : files().list(folder))
		if (std::string name = entry.name.substr(0, entry.name.find(".json") + 5);
			isAccount(name) || name == "world.json" || name == "kingdom.json" || isJournal(name))
			names.push_back(entry.name);
}

bool FormerFiles::hasAccounts() const
{
	// Broken accounts count as well, since readAccount() stores this record whatever the content
	// is.
	return std::ranges::any_of(records, [](auto &record) { return record.first.state == "account"; });
}

void FormerFiles::read()
{
	Reader reader{*this};
	// The files come before the journals, which overwrite them. Waiting files aren't loaded here,
	// as their full names fail the test.
	for (const std::string &name : names)
		if (isAccount(name) || name == "world.json" || name == "kingdom.json")
			reader.texts[name] = reader.load(name);
	reader.readJournals();
	// Asked only after the journals, since reading them may meet a problem too.
	if (reader.texts.empty() || !problem.empty())
		return;
	Value list = reader.record("world.json");
	reader.readWorld(list);
	int64_t uid = firstUid;
	for (const Value &file : list["names"].items())
		reader.readAccount(file.toText(), uid++);
	// Walks through a copy, because readAccount() takes entries out of texts.
	for (auto &[file, text] : std::map(reader.texts)) // without the list their own uids tell who is who
		if (int64_t own = reader.record(file)["lord"]["uid"].toWhole(); isAccount(file)) {
			// An account keeps its own uid if that is at least firstUid and still free; otherwise
			// it gets the next free one after the list.
			while (records.contains({uid, "account"}))
				uid++;
			reader.readAccount(file, own >= firstUid && !records.contains({own, "account"}) ? own : uid);
		}
}

void FormerFiles::moveAway() const
{
	// One failed rename is reported and doesn't stop the others.
	for (const std::string &name : names)
		if (auto moved = files().rename(folder + name, folder + former + "/" + name); !moved)
			engine::reportTrouble("server: " + moved.error);
}

} // namespace server
