#pragma once

#include <cstdint>
#include <string>

// Numbers as players read them.
namespace game {

std::string numberText(double number);               // as short as possible: "5", "1.5"
std::string groupThousands(std::string_view number); // "1,234,567.5", in German "1.234.567,5"
std::string groupThousands(int64_t number);
std::string percentText(double hundredths); // 1250: "12.5%", in German "12,5 %"

// "1.2K", "3.4M", "1,500B"; below a thousand as it is. Rounded down, or with isCeil to the nearest.
std::string ZadaDConvertNumberWithUnit(double num, bool isCeil = false, int decimal = 1);
std::string ZadaDConvertNumberWithIndentation(double num); // at most five digits, then "100K", "100M", "100B"
std::string ZadaDGetThousandsDivideStr(double number);

double ZadaDRounding(double num, int pos = 0);       // halves away from 0, to so many decimals
double ZadaDFloor(double num);                       // rounds down, but 2.9999999 gives 3
double ZadaDPreciseDecimal(double value, int n = 0); // to so many decimals, halves to even
std::string ZadaDIntegerToRoman(int64_t num);        // above 3999, below 0: in digits
std::string ZadaDGetLvImg(int lv);                   // the picture of an army's level

} // namespace game
