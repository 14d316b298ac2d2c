#pragma once

#include "engine/net/Wire.h"

#include <functional>

namespace game {

// Frames outgoing packages and cuts the incoming bytes into whole ones.
class MsgPacker {
public:
	void setMsgHandle(std::function<void(std::string_view package)> handle) { handle_ = std::move(handle); }
	std::string pack(std::string_view package) const; // nothing for an empty one
	bool unpack(std::string_view bytes);              // calls the handler for each whole package; false: the stream is broken
	void clean();                                     // drops what is not whole yet

private:
	Framer framer_;
	std::function<void(std::string_view package)> handle_;
	int cleaned_ = 0; // a handler may clean while packages are still there
};

} // namespace game
