/*
 * Keeps gGlobalVal on the newest GlobalVal: each remembers its predecessor and restores it when
 * destroyed, so they must go in reverse order.
 */
#include "app/constdef/GlobalVal.h"

namespace game {

GlobalVal *gGlobalVal = nullptr;

GlobalVal::GlobalVal(int logLevel, std::vector<std::string> logTags)
	: LOG_LEVEL(logLevel), LOG_TAGS(std::move(logTags)), former_(gGlobalVal)
{
	gGlobalVal = this;
}

GlobalVal::~GlobalVal()
{
	gGlobalVal = former_;
}

} // namespace game
