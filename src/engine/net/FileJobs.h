#pragma once

#include "engine/net/JobSystem.h"

namespace engine {

// The jobs that every client has: downloads, unpacking and writing of files.
void addFileJobs(JobSystem &jobs, const std::atomic<bool> &reusesCurl);

} // namespace engine
