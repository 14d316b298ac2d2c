// Included wherever SERVER_ENUM is given a meaning: all files of res/enum.
#include "../../res/enum/activity.txt"
#include "../../res/enum/alliance.txt"
#include "../../res/enum/battle.txt"
#include "../../res/enum/city.txt"
#include "../../res/enum/player.txt"
#include "../../res/enum/resource.txt"
#include "../../res/enum/task.txt"
