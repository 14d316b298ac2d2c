/*
 * Shows the measures of the screen as one scrolling text, and fills the disk on demand. For the
 * latter a button sets how many pieces are left and schedules cycleWrite, which appends one equal
 * piece per call until none is left or an append fails. chunk_, left_ and timer_ describe the one
 * write that runs, so they are set together when it begins, and the size labels are refreshed
 * after every piece.
 */
#include "app/common/ui/UIMgr.h"
#include "app/game/developer/diagnostics/TextPanel.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/media/DeviceFacts.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"

// What layouts depend on at this device, and what happens when its disk fills up.
namespace game::developer {

namespace {

class testResolution : public TextPanel {
public:
	explicit testResolution(Node &layout) : TextPanel(layout)
	{
		const ScreenMetrics &screen = director().screen();
		auto size = [](const char *title, Size of) {
			return title + format("\n#   {width = %0.2f, height = %0.2f}\n\n", {of.width, of.height});
		};
		Insets notch = screen.insets;
		Point centre = screen.centre();
		std::string text =
			size("# sizeInPixels (设备分辨率): ", screen.sizeInPixels) + size("# realSize(设计分辨率):", screen.realSize) +
			size("# size(ui尺寸(去掉危险区域)):", screen.size) +
			format("# contentScaleFactor (内容缩放因子)\n#   %0.2f\n\n", {screen.contentScaleFactor}) +
			format("# alientOffset (异型屏危险区): \n#   {top = %0.2f, bottom = %0.2f, total = %0.2f}\n\n",
				   {notch.top, notch.bottom, notch.top + notch.bottom}) +
			format("# center_point (ui 中点):\n#   {cx = %0.2f, cy = %0.2f (size.height/2 + alientOffset.bottom) }\n\n",
				   {centre.x, centre.y}) +
			"# NotchProperty (异形屏属性):\n";
		// A record that tests false leaves only the heading.
		if (Value notchRecord = gSDKMgr->getNotchProperty())
			text += Json::encode(notchRecord) + "\n";
		text += format("# SafeAreaTop: %s\n# SafeAreaBottom: %s", {gSDKMgr->getSafeAreaTop(), gSDKMgr->getSafeAreaBottom()});
		log(text);
		showText(text);
	}
};
const Screen<testResolution> resolution{"testResolution"};

// Writes large amounts beside the game, a piece a frame. The file stays until it is deleted here.
class testDiskSpace : public testPanel {
public:
	explicit testDiskSpace(Node &layout) : testPanel(layout), available_(device().freeDisk(files().writablePath()))
	{
		for (int megabytes : {1, 10, 128, 256, 512, 1024, 10240})
			on(("btnWrite" + std::to_string(megabytes)).c_str(), [this, megabytes] { onTouch_write(megabytes); });
		on("btnDelete", [this] {
			FileResult removed = files().remove(file);
			showSizes();
			child<Label>("labProgress")->setString(removed ? "清理完成" : removed.error);
		});
		showSizes();
	}

private:
	static constexpr const char *file = "testDiskSpace/testDiskSpace.txt";
	static constexpr int64_t megabyte = 1'024'000; // of the pieces: a thousand blocks of 1024 bytes

	void onTouch_write(int megabytes) // the one that runs ends
	{
		// 128 becomes 8 pieces of 16 and 10240 becomes 640, while 1 and 10 are written in one
		// piece. The division below leaves no remainder for the sizes offered.
		int piece = megabytes % 16 == 0 ? 16 : megabytes; // of the larger sizes
		chunk_.assign(size_t(piece * megabyte), 'a');
		left_ = megabytes / piece;
		// Ends a write that still runs; its file stays, and the new pieces are appended behind
		// what it holds.
		node.unschedule(timer_);
		timer_ = node.schedule([this](double) { cycleWrite(); });
		child<Label>("labProgress")->setString("写入中");
	}

	void cycleWrite()
	{
		FileResult written = files().append(file, chunk_);
		left_--;
		showSizes();
		if (written && left_ > 0) {
			// One to five dots that grow: with 7 pieces left 5 - 7 % 5 gives 3, with 6 left 4,
			// with 5 left 5, then 1 again.
			child<Label>("labProgress")->setString("写入中" + std::string(size_t(5 - left_ % 5), '.'));
			return;
		}
		node.unschedule(std::exchange(timer_, 0));
		chunk_ = {};
		child<Label>("labProgress")->setString(written ? "写入完成" : written.error);
	}

	void showSizes()
	{
		int64_t bytes = files().size(file);
		auto size = double(bytes);
		const char *unit = "B";
		// The first factor is 1000 because a megabyte here is 1000 blocks of 1024 bytes:
		// 10,240,000 bytes become 10240 KB, then 10.0 MB, and the loop stops as 10 is below 1024.
		for (auto [larger, factor] : {std::pair("KB", 1000), {"MB", 1024}, {"GB", 1024}})
			if (size >= factor) {
				size /= factor;
				unit = larger;
			} else {
				break;
			}
		child<Label>("labFile")->setString(format("当前写入文件大小：%.1f%s", {size, unit}));
		// Reckoned from the value at opening less the file's whole megabytes, not asked of the
		// device again, and held at zero.
		double remaining = double(std::max<int64_t>(available_ - bytes / megabyte, 0));
		bool isLarge = remaining > 1024;
		child<Label>("labDisk")->setString(
			format("剩余磁盘空间：%.1f%s", {isLarge ? remaining / 1024 : remaining, isLarge ? "GB" : "MB"}));
	}

	int64_t available_; // megabytes, when it was opened
	std::string chunk_;
	int left_ = 0;
	Scheduler::Handle timer_ = 0;
};
const Screen<testDiskSpace> disk{"testDiskSpace"};

} // namespace

} // namespace game::developer
