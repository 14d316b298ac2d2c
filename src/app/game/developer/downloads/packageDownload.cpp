#include "app/common/ui/msgTip.h"
#include "app/constdef/JobDef.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/update/JobMgr.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/files/Codes.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/net/JobSystem.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/ProgressBar.h"

// Fetches and unpacks a package of an update by hand, to see it broken off and taken on again. Which one stands in
// "settings/testPackage.json" {url, md5, size, version}, as ./dev packages writes it.
namespace game::developer {

namespace {

class testDownloader : public testPanel {
public:
	explicit testDownloader(Node &layout) : testPanel(layout)
	{
		package_ = Json::decode(files().read("settings/testPackage.json")).value;
		child<EditBox>("editBoxUid")->setString(package_["url"].toText());
		child<Button>("btnStart")->setTitleText("开始");
		child<Button>("btnDecompress")->setTitleText("解压");
		child<Button>("btnPause")->setTitleText("停止");
		on("btnStart", [this] { btnStart_onClick(); });
		on("btnDecompress", [this] { btnDecompress_onClick(); });
		on("btnPause", [this] {
			if (job_id)
				jobs().abortJob(job_id);
		});
		showProgress(0, 1);
	}

private:
	std::string archive() const { return files().writablePath() + "updatePackage_updating/" + package_["md5"].toText() + ".zip"; }
	void btnStart_onClick()
	{
		if (package_["url"].toText().empty()) {
			ZadaDShowMsgTip("there is no package: see ./dev packages");
			return;
		}
		start("DownFile", Value::table({{"downUrl", package_["url"]},
										{"downSize", package_["size"]},
										{"downMd5", package_["md5"]},
										{"downVersion", package_["version"]},
										{"fileWritePath", archive()}}));
	}
	void btnDecompress_onClick()
	{
		if (md5File(archive()) != package_["md5"].toText()) { // it goes to where the game's own updates lie
			ZadaDShowMsgTip("the package isn't here, or isn't whole");
			return;
		}
		std::string folder = files().writablePath() + "updatePackage";
		start("UnzipFile", Value::table({{"updatePath", folder},
										 {"newVersion", package_["version"]},
										 {"curVersionManifestPath", folder + "/version.manifest"},
										 {"zipFileName", archive()}}));
	}
	// One at a time, until it has really ended. It goes on when the screen closes.
	void start(const std::string &name, const Value &args)
	{
		if (job_id)
			return;
		auto hear = [this, life = node.life(), isUnzip = name == "UnzipFile"](int64_t, const std::string &event,
																			  const Value &response) {
			if (life.expired())
				return;
			if (event == JobDef::JOB_EVENT_STOP || event == JobDef::JOB_EVENT_ABORT)
				job_id = 0;
			else if (event == JobDef::JOB_EVENT_ERROR)
				ZadaDShowMsgTip(response["errorMsg"]);
			else
				showProgress(response["progress"].toReal(), response["total"].toReal());
			if (isUnzip && event == JobDef::JOB_EVENT_PROGRESS)
				log(response.dump());
		};
		job_id = gJobMgr->start(name, args, hear);
	}
	void showProgress(double done, double total)
	{
		double percent = total > 0 ? std::floor(done / total * 10000) / 100 : 0;
		child<ProgressBar>("progressBarLoding")->setPercent(percent);
		child<Label>("labProgress")->setString(format("%.2f%%", {percent}));
	}

	Value package_;
	int64_t job_id = 0; // 0: none runs
};
const Screen<testDownloader> testDownloaderScreen{"testDownloader"};

struct testResDownloader : testPanel { // nothing but its way back
	using testPanel::testPanel;
};
const Screen<testResDownloader> empty{"testResDownloader"};

} // namespace

} // namespace game::developer
