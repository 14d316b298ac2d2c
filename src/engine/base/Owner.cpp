/*
 * Makes the token of an owner's life on first request; once the life has ended, callers get an
 * expired one.
 */
#include "engine/base/Owner.h"

namespace engine {

Owner::Life Owner::life() const
{
	if (!life_ && !ended_) {
		life_ = std::make_shared<char>();
		watched_ = true;
	}
	return life_;
}

} // namespace engine
