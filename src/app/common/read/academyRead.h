#pragma once

#include <cstdint>

namespace game::academyRead {

int getPosLimit(int academyLv); // of reading seats
int64_t getAcademyTime();       // seconds that a reading takes
int64_t getConfigTourTime();    // seconds of a tour abroad
int64_t getStudyHourNeed();     // crystals for an hour less of reading

} // namespace game::academyRead
