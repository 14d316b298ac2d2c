#pragma once

#include <memory>
#include <string>

#include <curl/curl.h>

namespace engine {

// A transfer as all of ours begin: web protocols only, also after a redirection, peers checked, no signals.
using Curl = std::unique_ptr<CURL, decltype(&curl_easy_cleanup)>;
Curl makeCurl(const std::string &url);
void setUrl(CURL *curl, const std::string &url); // for another transfer over the same connections

} // namespace engine
