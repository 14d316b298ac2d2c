#pragma once

namespace server {

// Codes with which requests are refused. A feature's own begin at its section of the protocol: 1800 for
// the visits and the academy.
enum Error {
	SUCCESS = 0,
	UNKNOWN_REQUEST = 1, // nobody answers it
	INTERNAL_ERROR = 2,  // its answer failed; nothing was changed
	WRONG_PARAMETER = 3,
	NOT_ENOUGH = 4,      // resources or items
	LOGIN_USER_SEALED = 801,
	LOGIN_NOT_IN_WHITELIST = 802,
	LOGIN_WRONG_TOKEN = 803,
};

} // namespace server
