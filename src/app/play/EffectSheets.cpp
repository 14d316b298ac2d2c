/*
 * Plays the chosen effects one by one in the running battle, photographs each every tenth of a
 * second, and keeps four moments of it as one tile. Tiles gather on a ContactSheet that is written
 * and emptied when it is full, and once more at the end. The first effect that can't be shown or
 * file that can't be written ends it all.
 */
#include "app/play/EffectSheets.h"

#include "app/game/battleView/skills/skillEffectRecords.h"
#include "app/play/BattleActor.h"
#include "app/play/ContactSheet.h"
#include "engine/base/Log.h"
#include "engine/draw/Png.h"
#include "engine/node/Director.h"
#include "engine/window/Window.h"

#include <cmath>
#include <filesystem>
#include <sstream>

namespace game {

// Parts are split at commas and may stand anywhere in the name. An empty list has no parts and so
// matches nothing.
static bool hasAny(const std::string &id, const std::string &parts)
{
	std::istringstream list(parts);
	for (std::string part; std::getline(list, part, ',');)
		if (id.find(part) != id.npos)
			return true;
	return false;
}

std::string drawEffectSheets(Actor &actor, engine::Window &window, const std::string &parts, const std::string &folder)
{
	constexpr size_t moments = 4, perSheet = 10;
	constexpr double pause = 0.1, shortest = 0.9, longest = 6;
	std::filesystem::create_directories(folder);
	BattleActor player(actor);
	constexpr double tileWidth = 160; // a small window is drawn sooner: --size 320x568
	// Shrinks to about 160 pixels a picture: a window 640 wide gives 4, one of 320 gives 2, and 1
	// is the least.
	ContactSheet sheet(window, std::max(1, int(std::lround(engine::director().screen().sizeInPixels.width / tileWidth))), 2);
	int written = 0;
	auto write = [&] {
		// Nothing gathered counts as written, so the last call may come right after a full sheet.
		if (sheet.size() == 0)
			return true;
		// Named after the first part and numbered from 101: "hero_1000,boss" begins with
		// hero_1000_101.png.
		std::string file = folder + "/" + parts.substr(0, parts.find(',')) + "_" + std::to_string(100 + ++written) + ".png";
		log("picture " + file);
		engine::Pixels picture = sheet.picture();
		sheet.clear();
		return engine::savePng(file, picture, false);
	};
	for (const std::string &id : skillEffectRecords::ids()) {
		if (!hasAny(id, parts))
			continue;
		if (!player.showEffect(id))
			return id + " can't be shown";
		std::vector<engine::Pixels> taken;
		// Goes on for 0.9 s in any case, as an effect may be slow to appear, and stops at 6 s even
		// if it hasn't ended.
		for (double time = 0; time < longest && (time < shortest || player.isShowingEffect()); time += pause) {
			actor.wait(pause);
			taken.push_back(sheet.shrunk(window.picture()));
		}
		std::vector<engine::Pixels> shown;
		// Takes the middle of each quarter: of 20 pictures those at 2, 7, 12 and 17. With fewer
		// than four, some are taken twice.
		for (size_t i = 0; i < moments && !taken.empty(); i++)
			shown.push_back(taken[(taken.size() * (2 * i + 1)) / (2 * moments)]);
		// The number of pictures is the length in tenths of a second, but only while pause is 0.1.
		sheet.add(shown, id + "  " + std::to_string(taken.size()) + "/10 s");
		if (sheet.size() == perSheet && !write())
			return "cannot write to " + folder;
	}
	return write() ? "" : "cannot write to " + folder;
}

} // namespace game
