#include "app/game/gameFlow/MsgPacker.h"

#include "engine/base/Log.h"

namespace game {

std::string MsgPacker::pack(std::string_view package) const
{
	return package.empty() ? std::string() : Framer::frame(package);
}

bool MsgPacker::unpack(std::string_view bytes)
{
	int started = cleaned_;
	std::string package;
	framer_.add(bytes);
	while (started == cleaned_ && framer_.next(package))
		handle_(package);
	if (started != cleaned_ || framer_.error().empty())
		return true;
	reportTrouble("MsgPacker: the server sent " + framer_.error());
	return false;
}

void MsgPacker::clean()
{
	framer_.clear();
	cleaned_++;
}

} // namespace game
