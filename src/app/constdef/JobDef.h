#pragma once

#include "engine/base/Enum.h"

// Jobs that run beside the game. They report by the last four names; a flow passes progress and errors on as JOB_EVENT.
namespace game::JobDef {

NAMED(JOB_EVENT);
NAMED(JOB_EVENT_STOP);
NAMED(JOB_EVENT_ABORT);
NAMED(JOB_EVENT_PROGRESS);
NAMED(JOB_EVENT_ERROR);

ENUM(JobCode, SUCCESS = 0, ERROR); // `code` of a job's response

} // namespace game::JobDef
