#pragma once

#include "engine/draw/Texture.h"

#include <string>
#include <vector>

namespace engine {
class Window;
}

namespace game {

// Many pictures of the window on one, for people who look them all over: in rows, smaller, and with names above them.
class ContactSheet {
public:
	// So many times smaller; columns 0: as many as make it a little wider than tall.
	explicit ContactSheet(engine::Window &window, int smaller = 2, int columns = 0)
		: window_(window), smaller_(smaller), columns_(columns)
	{
	}

	void add(const engine::Pixels &picture, const std::string &name) { add(std::vector{shrunk(picture)}, name); }
	void add(const std::vector<engine::Pixels> &shrunkOnes, const std::string &name); // side by side, as one
	engine::Pixels shrunk(const engine::Pixels &picture) const;
	engine::Pixels picture() const;
	size_t size() const { return tiles_.size(); }
	void clear() { tiles_.clear(); }

private:
	engine::Pixels drawTitle(const std::string &name, int width);

	engine::Window &window_;
	int smaller_, columns_;
	std::vector<engine::Pixels> tiles_;
};

} // namespace game
