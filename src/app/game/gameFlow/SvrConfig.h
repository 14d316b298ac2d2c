#pragma once

#include "engine/base/Fields.h"

namespace game {

// Where the game's servers are and what they are told. It is read from res/settings/server.json; the command
// line and the login screen change it for a run.
struct ServerConfig {
	static ServerConfig load();

	std::string ip = "127.0.0.1";
	int port = 0;

	struct Addresses {
		std::string release_open, review_server, test;
		FIELDS(release_open, review_server, test)
	} ipCfg;
	int loginPort = 0, reviewingLoginPort = 0;
	bool isReviewing = false; // the store looks at this build, which then plays on a server of its own
	bool closeIpv6 = false;
	void chooseAddress(); // of ipCfg, where it tells one
	int LOWD_PACKAGE = 0; // 1: large pictures and films come on demand

	// Pages of the maker.
	std::string storePage, buildPage; // a new version for players, for developers
	std::string communityPage, socialPage;
	std::string announcePage;		  // asked before each login for {title, html}; "": there is nothing to announce

	// Words by which the server knows logins without an account of the SDK. Without the word that login is refused.
	std::string developToken, serviceToken;

	FIELDS(ip, port, ipCfg, loginPort, reviewingLoginPort, isReviewing, closeIpv6, LOWD_PACKAGE, storePage, buildPage, communityPage, socialPage,
		   announcePage, developToken, serviceToken)
};

extern ServerConfig *gSvrConfig;

} // namespace game
