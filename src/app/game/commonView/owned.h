#pragma once

#include "engine/base/Owner.h"

#include <functional>

namespace game {

// The callback for as long as its owner lives; afterwards it does nothing.
template <class R, class... A> std::function<R(A...)> owned(const Owner &owner, std::function<R(A...)> callback)
{
	if (!callback)
		return {};
	return [life = owner.life(), callback = std::move(callback)](A... arguments) -> R {
		if (life.expired())
			return R();
		return callback(std::forward<A>(arguments)...);
	};
}

} // namespace game
