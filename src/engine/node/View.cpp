/*
 * Words the complaint about a child that childOf() couldn't deliver, naming the kind found if only
 * that differed.
 */
#include "engine/node/View.h"

#include "engine/base/Log.h"

namespace engine {

void View::reportMissing(const Node &root, std::string_view name, const char *otherKind)
{
	std::string line = root.getName() + " has no child \"" + std::string(name) + "\"";
	if (otherKind)
		line += std::string(" of that kind, but a ") + otherKind;
	reportOnce(line, line);
}

} // namespace engine
