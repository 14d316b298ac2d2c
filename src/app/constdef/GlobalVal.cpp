#include "app/constdef/GlobalVal.h"

namespace game {

GlobalVal *gGlobalVal = nullptr;

GlobalVal::GlobalVal(int logLevel) : LOG_LEVEL(logLevel), former_(gGlobalVal)
{
	gGlobalVal = this;
}

GlobalVal::~GlobalVal()
{
	gGlobalVal = former_;
}

} // namespace game
