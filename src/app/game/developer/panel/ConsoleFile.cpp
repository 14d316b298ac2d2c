#include "app/game/developer/panel/ConsoleFile.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

#include <cstdio>
#include <fstream>
#include <memory>
#include <mutex>

namespace game::developer::consoleFile {

namespace {

// Stands between the game and whoever listened to the log before. Other threads write to it, too.
struct Ear {
	std::mutex mutex;
	std::ofstream file;
	bool isShown = true;
	LogSink former;

	void operator()(std::string_view line)
	{
		std::lock_guard lock(mutex);
		if (file.is_open())
			file << line << '\n' << std::flush;
		if (!isShown)
			return;
		if (former)
			former(line);
		else
			std::fprintf(stderr, "%.*s\n", int(line.size()), line.data());
	}
};

// The log keeps it. Somebody else may have taken its place there; then a new one is put in front of him.
std::shared_ptr<Ear> ear()
{
	static std::weak_ptr<Ear> current;
	std::shared_ptr<Ear> known = current.lock();
	if (known)
		return known;
	auto made = std::make_shared<Ear>();
	std::lock_guard lock(made->mutex);
	made->former = setLogSink([made](std::string_view line) { (*made)(line); });
	current = made;
	return made;
}

} // namespace

void open(bool isNew)
{
	constexpr const char *name = "logs/console.log";
	if (FileResult folder = files().makeFolder("logs"); !folder)
		return log("no log file: " + folder.error);
	auto to = ear();
	std::lock_guard lock(to->mutex);
	to->file = std::ofstream(files().writablePath() + name, isNew ? std::ios::trunc : std::ios::app);
}

void show(bool isShown)
{
	auto to = ear();
	std::lock_guard lock(to->mutex);
	to->isShown = isShown;
}

} // namespace game::developer::consoleFile
