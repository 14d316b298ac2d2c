/*
 * Makes curl handles and gives them their common settings; makeCurl() gives null if the library or
 * the handle can't start.
 */
#include "engine/net/Curl.h"

namespace engine {

void setUrl(CURL *curl, const std::string &url)
{
	// This forgets the options but keeps open connections, so callers must set their own options
	// again after each setUrl().
	curl_easy_reset(curl);
	curl_easy_setopt(curl, CURLOPT_URL, url.c_str());
	curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
	curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
	curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 1L);
	curl_easy_setopt(curl, CURLOPT_MAXREDIRS, 5L);
	curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
	curl_easy_setopt(curl, CURLOPT_ACCEPT_ENCODING, "");
	curl_easy_setopt(curl, CURLOPT_USERAGENT, "kingdom");
}

Curl makeCurl(const std::string &url)
{
	static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT); // once, before any thread's first transfer
	Curl curl(ready == CURLE_OK ? curl_easy_init() : nullptr, curl_easy_cleanup);
	if (curl)
		setUrl(curl.get(), url);
	return curl;
}

} // namespace engine
