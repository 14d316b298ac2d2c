#include "server/FileHost.h"

#include "engine/files/Codes.h"
#include "engine/files/FileUtils.h"

#include <charconv>

namespace server {

using engine::WebServer;

FileHost::FileHost(std::string folder, int port)
	: folder_(std::move(folder)), web_([this](const std::string &request) { return answer(request); }, port)
{
}

std::string FileHost::obey(const std::string &order)
{
	size_t blank = order.find(' ');
	std::string word = order.substr(0, blank);
	size_t number = 0;
	if (blank != order.npos)
		std::from_chars(order.data() + blank + 1, order.data() + order.size(), number);
	if (word == "slow")
		web_.pace = number;
	else if (word == "cut")
		web_.cutAfter = number;
	else if (word == "lie")
		lies_ = int(number);
	else if (word == "busy")
		isBusy_ = true;
	else if (word == "well")
		web_.pace = web_.cutAfter = 0, lies_ = 0, isBusy_ = false;
	else
		return "the host knows: slow N, cut N, lie N, busy, well";
	return "";
}

// "GET /android/1.0.001/hd/city.zip HTTP/1.1"; a question behind the path changes nothing
std::string FileHost::answer(const std::string &request)
{
	asked_++;
	if (isBusy_)
		return WebServer::ok("later", "503 Service Unavailable");
	size_t begin = request.find('/'), end = request.find_first_of(" ?", begin);
	for (int slot = 0; slot < 2 && begin < end; slot++)
		begin = request.find('/', begin + 1);
	std::string path = begin < end ? engine::urlDecode(request.substr(begin + 1, end - begin - 1)) : "";
	if (!engine::FileUtils::isSafeName(path) || !engine::files().isFileExist(folder_ + "/" + path))
		return WebServer::ok("no", "404 Not Found");
	std::string content = engine::files().read(folder_ + "/" + path);
	if (lies_ && asked_ % lies_ == 0)
		std::fill(content.begin(), content.end(), 'x');
	size_t range = request.find("Range: bytes="), from = 0;
	if (range == request.npos)
		return WebServer::ok(content);
	std::from_chars(request.data() + range + 13, request.data() + request.size(), from);
	std::string all = std::to_string(content.size());
	if (from >= content.size())
		return WebServer::ok("", "416 Range Not Satisfiable", "Content-Range: bytes */" + all + "\r\n");
	std::string last = std::to_string(content.size() - 1);
	return WebServer::ok(content.substr(from), "206 Partial Content",
						 "Content-Range: bytes " + std::to_string(from) + "-" + last + "/" + all + "\r\n");
}

} // namespace server
