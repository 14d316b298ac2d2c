#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/node/View.h"

#include <set>

namespace game {

bool isWebAddress(std::string_view text); // http or https, and nothing else

// Pictures from the web: lords' own heads, banners of news, covers of announcements.
//
// They come by http or https, four at a time, and what was asked for last is served first. Each is kept on the device below a
// digest of its address and so comes once; an address stands for one picture for ever. What is too large or no picture is
// dropped, and not asked for again before the next start. A logout changes nothing here.
//
//	child<Sprite>("imgBanner")->as<WebPicture>()->show(card.pic_url);
class PictureCtrl : public CtrlBase {
public:
	// The picture as a file that Pictures::load() can read; "" when there is none. Answered once, never inside this call.
	using Done = std::function<void(const std::string &file)>;
	void fetch(const Owner &owner, const std::string &url, Done done);

private:
	struct Wish {
		Owner::Life owner;
		Done done;
	};
	void startNext();
	void download(const std::string &url);
	void answer(const std::string &url, const std::string &file);
	void makeRoom(); // the oldest files go

	std::map<std::string, std::vector<Wish>> wishes_; // by address
	std::vector<std::string> queue_;                  // the latest last
	std::set<std::string> underWay_, missing_;
	bool hasMadeRoom_ = false;
};

// A sprite that shows a picture from the web, whole and in the size that the sprite has. Until it has come, and when it doesn't,
// the sprite stays as it is. The latest wish counts.
class WebPicture : public View {
public:
	explicit WebPicture(Node &sprite) : View(sprite) {}
	void show(const std::string &url); // "": forgets what is waited for

private:
	std::string url_;
};

} // namespace game
