#pragma once

#include "engine/base/Value.h"

namespace server {

// Whether the tailor makes what a row of "decorate" brings. Both sides ask this: his pages, and who lets him sew.
inline bool isTailored(const engine::Value &row, bool hasStore)
{
	enum Fabrication { never, always, withoutStore }; // the last ones are the end of a bought fund elsewhere
	int fabrication = row["fabrication"].toInt();
	return fabrication == always || (fabrication == withoutStore && !hasStore);
}

} // namespace server
