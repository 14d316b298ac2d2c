#pragma once

#include "app/constdef/UpdateDef.h"
#include "engine/base/Fields.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace game {

// Who waits for a file: hears of UpdateDef::DownEvent or HDUnzipEvent.
struct HDEventPair {
	int eventID = 0;
	std::function<void(const std::string &eventName, const Value &response)> cb;
};
using HDEvents = std::map<int, HDEventPair>;
void tellAll(HDEvents &events, const std::string &eventName, const Value &response = {}); // who hears it may leave, or ask anew

// A file of the list of what comes on demand.
struct HDFile {
	std::string path, md5, module; // the path is that below res/
	int resType = 0;               // HDResType
	std::string imgPath;           // of a sheet: its picture
	double width = 0, height = 0;  // of what stands in its place while it is missing
	int resStrategy = 0;           // HDResStrategy: what stands there
	FIELDS(path, md5, module, resType, imgPath, width, height, resStrategy)
};

// What is fetched in one piece, a file or an archive of several, and how far that is. Times are seconds; 0: not yet.
struct HDModule : HDFile {
	double priority = -1;
	int64_t fileSize = 0;
	int autoDownload = 0; // 1: also when nobody asks for it
	std::vector<HDFile> files;
	FIELDS_AND(HDFile, priority, fileSize, autoDownload, files)

	bool isArchive() const { return resType == UpdateDef::HDResType::Zip; }
	bool isSpine() const { return resType == UpdateDef::HDResType::SpineData || resType == UpdateDef::HDResType::SpineTexture; }
	bool hasSpine = false; // one of its files is a figure's

	// --- the download
	int downStatus = UpdateDef::DownStatus::Normal, queueType = UpdateDef::HDQueueType::None;
	double downPriority = 0;
	int reqIndex = 0, tryTime = 0, failedTime = 0, downErrorCode = 0;
	int64_t downProgress = 0, downKept = 0; // bytes; those of the last try, from which the next one goes on
	double downReqTime = 0, downStartTime = 0, downProgressTime = 0, downFinishTime = 0;
	HDEvents eventMap;

	// --- the unpacking
	int unzipStatus = UpdateDef::HDUnzipStatus::Normal;
	int hdResPriority = -1; // as first asked for
	double zipPriority = 0;
	double unzipReqTime = 0, unzipStartTime = 0, unzipFinishTime = 0;
	HDEvents unzipEventMap;

	// --- its pictures in memory
	double resReqTime = 0, resUpdateReqTime = 0, resUpdateFinishTime = 0, resFinishTime = 0;
};
using HDModules = std::vector<HDModule *>;

double downloadClock(); // by which those times are told: they are measured, not played

} // namespace game
