#pragma once

#include "engine/base/Fields.h"

namespace server {
class Server;
}

namespace game {

// Where the game's servers are and what they are told. It is read from res/settings/server.json; the command
// line and the login screen change it for a run.
struct ServerConfig {
	static ServerConfig load();
	bool isUnreadable = false; // and the player hasn't been told that server and updates are unknown therefore

	std::string ip = "127.0.0.1";
	int port = 0;
	server::Server *own = nullptr; // the client's, if it plays on none that others share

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
	std::string ratingPage;      // where players rate the game; "": its page in the store
	std::string reviewsPage;     // the same for phones that don't know that one
	std::string sharePage;       // where a post about the game leads; "": its page in the store
	std::string eventNoticePage; // what goes on in a kingdom; its %s are the kingdom and the language. "": there is none
	// Told when a player looks at an offer; the report is signed with the key, which only the maker's service knows. "": nobody
	// is told.
	std::string offerReportAddr, offerReportKey;
	std::string communityCardsAddr; // news for the community's page, a list of cards: see CommunityCtrl. "": the game has its own
	std::string announcePage;       // asked before each login for {title, html}; "": there is nothing to announce

	std::string gameNewsPage; // a list of what goes on in the game, as GameAnnouncementCtrl reads it; "": the game has its own

	// Words by which the server knows logins without an account of the SDK. Without the word that login is refused.
	std::string developToken, serviceToken;

	// Updates. The client asks all addresses at once; their %s are platform, version, channel, installed version, language.
	std::vector<std::string> updateAddr;
	std::string ipWhite; // the makers' own devices, as the version service sees them
	std::string
		avatarAddr; // of the picture that a lord has put in place of his head; its %s is the lord's key. "": there are none
	std::string bigAvatarAddr;  // of the same picture where it is shown large; "": the other one serves
	std::string resProductAddr; // of a file that comes on demand; its %s are platform, version of the list, path

	// Adverts: unit ids {release, beta}, each {ios, android}; the app's ids {ios, android} of a second network; devices that get
	// test adverts. Empty: there are none.
	Value adUnitID, adAppID, adTestDevices;

	// For developers.
	int logLevel = 0;                       // what the tagged log tells: see common/util/Log.h
	std::vector<std::string> logTags;       // patterns of the tags that it tells; none: all
	bool gDF_UpdateOnMac = false;           // a desktop's client is updated too,
	std::string gDF_UpdatePlatform = "ios"; // as if it were on such a device,
	std::string gDF_DownZipFile;            // with this package, if there is one, in place of a download
	std::string gDF_DownVersion = "996.392.002";
	bool gDF_DEBUG_ON_TESTFLIGHT = false; // payments in a test build of the store
	bool gDF_USE_AAB = false;             // on Android, the store's large file comes within the game itself
	std::string gDF_TestHost;             // the makers' test server, on whose port 9007 alone phones can chat

	FIELDS(ip, port, ipCfg, loginPort, reviewingLoginPort, isReviewing, closeIpv6, LOWD_PACKAGE, storePage, buildPage,
		   communityCardsAddr, communityPage, socialPage, ratingPage, reviewsPage, sharePage, eventNoticePage, offerReportAddr,
		   offerReportKey, announcePage, gameNewsPage, developToken, serviceToken, updateAddr, ipWhite, avatarAddr, bigAvatarAddr,
		   resProductAddr, adUnitID, adAppID, adTestDevices, gDF_UpdateOnMac, gDF_UpdatePlatform, gDF_DownZipFile,
		   gDF_DownVersion, gDF_DEBUG_ON_TESTFLIGHT, gDF_USE_AAB, gDF_TestHost, logLevel, logTags)
};

extern ServerConfig *gSvrConfig;

} // namespace game
