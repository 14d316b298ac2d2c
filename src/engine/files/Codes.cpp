/*
 * Turns bytes into digests and text codes, and times into calendar fields and text, mostly with a
 * way back. The MD5 functions feed a Digest, whose bytes leave through toHex; dateOf and
 * formatDate both split a time with fieldsOf. Malformed input is met in two ways: base64Decode
 * gives up and returns nothing, while urlDecode and formatDate copy what they don't understand.
 */
#include "engine/files/Codes.h"

#include <openssl/evp.h>

#include <array>
#include <cstdio>
#include <ctime>
#include <fstream>
#include <memory>

namespace engine {

namespace {

// One digest being computed; the library wants it made and freed by hand.
class Digest {
public:
	Digest() : state_(EVP_MD_CTX_new(), EVP_MD_CTX_free) { EVP_DigestInit_ex(state_.get(), EVP_md5(), nullptr); }
	void add(const char *data, size_t size) { EVP_DigestUpdate(state_.get(), data, size); }
	// Call it once and last: finishing closes the computation, and no more data can be added.
	std::string end()
	{
		std::array<unsigned char, EVP_MAX_MD_SIZE> bytes;
		unsigned size = 0;
		EVP_DigestFinal_ex(state_.get(), bytes.data(), &size);
		return toHex({reinterpret_cast<const char *>(bytes.data()), size});
	}

private:
	std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> state_;
};

constexpr char base64Letters[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

int hexDigit(char c)
{
	if (c >= '0' && c <= '9')
		return c - '0';
	// Setting this bit turns 'A' (0x41) into 'a' (0x61), so one range test serves both cases.
	c = static_cast<char>(c | 0x20);
	return c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
}

bool isUnreserved(char c)
{
	return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '-' || c == '_' || c == '.' ||
		   c == '~';
}

std::tm fieldsOf(int64_t time, bool utc)
{
	std::tm fields{};
	time_t seconds = time;
	if (!(utc ? gmtime_r(&seconds, &fields) : localtime_r(&seconds, &fields)))
		fields.tm_year = 70, fields.tm_mday = 1; // beyond the calendar
	return fields;
}

} // namespace

std::string toHex(std::string_view data)
{
	std::string text;
	text.reserve(data.size() * 2);
	for (char c : data) {
		// Without the cast a byte from 0x80 up could be a negative char and give a negative index.
		text += "0123456789abcdef"[static_cast<unsigned char>(c) >> 4];
		text += "0123456789abcdef"[c & 15];
	}
	return text;
}

std::string md5(std::string_view data)
{
	Digest digest;
	digest.add(data.data(), data.size());
	return digest.end();
}

std::optional<std::string> md5File(const std::string &path)
{
	std::ifstream file(path, std::ios::binary);
	if (!file)
		return {};
	Digest digest;
	std::array<char, 65536> part;
	// The last part is usually short: read() then fails, but gcount() still tells what came. 70000
	// bytes arrive as 65536 and 4464.
	while (file.read(part.data(), part.size()) || file.gcount() > 0)
		digest.add(part.data(), static_cast<size_t>(file.gcount()));
	// A digest of half a file would look like a valid one, so anything but a clean end of file
	// gives nothing.
	if (file.bad() || !file.eof())
		return {};
	return digest.end();
}

std::string base64Encode(std::string_view data)
{
	std::string text;
	for (size_t i = 0; i < data.size(); i += 3) {
		uint32_t bits = 0;
		for (size_t k = 0; k < 3; k++)
			bits = bits << 8 | (i + k < data.size() ? static_cast<unsigned char>(data[i + k]) : 0u);
		// n bytes fill n + 1 letters and the rest is padding: the single byte "A" (0x41) becomes
		// "QQ==".
		for (size_t k = 0; k < 4; k++)
			text += i + k <= data.size() ? base64Letters[bits >> (18 - 6 * k) & 63] : '=';
	}
	return text;
}

std::optional<std::string> base64Decode(std::string_view text)
{
	std::string data;
	uint32_t bits = 0;
	int held = 0;
	bool ended = false;
	for (char c : text) {
		if (c == ' ' || c == '\n' || c == '\r' || c == '\t')
			continue;
		if (c == '=') {
			ended = true;
			continue;
		}
		auto at = std::string_view(base64Letters, 64).find(c);
		if (at == std::string_view::npos || ended)
			return {};
		// Old bits fall out at the top; only the lowest `held` bits still count, and after each
		// letter these are 0, 2, 4 or 6.
		bits = bits << 6 | static_cast<uint32_t>(at);
		held += 6;
		if (held >= 8) {
			held -= 8;
			data += static_cast<char>(bits >> held & 255);
		}
	}
	// Six bits are a lone letter, too few for a byte. "QQ" leaves four and "QUI" two, which are
	// dropped.
	if (held == 6)
		return {};
	return data;
}

std::string urlEncode(std::string_view text)
{
	std::string out;
	for (char c : text) {
		if (isUnreserved(c)) {
			out += c;
			continue;
		}
		out += '%';
		out += "0123456789ABCDEF"[static_cast<unsigned char>(c) >> 4];
		out += "0123456789ABCDEF"[c & 15];
	}
	return out;
}

std::string urlDecode(std::string_view text)
{
	std::string out;
	for (size_t i = 0; i < text.size(); i++) {
		// Both digits must be there, so "%4" at the end is copied as it stands.
		int high = i + 2 < text.size() && text[i] == '%' ? hexDigit(text[i + 1]) : -1;
		int low = high >= 0 ? hexDigit(text[i + 2]) : -1;
		if (low >= 0) {
			out += static_cast<char>(high << 4 | low);
			// Skipping the digits also means that the '+' made from "%2B" isn't turned into a
			// blank.
			i += 2;
		} else {
			out += text[i] == '+' ? ' ' : text[i];
		}
	}
	return out;
}

Date dateOf(int64_t time, bool utc)
{
	std::tm fields = fieldsOf(time, utc);
	return {fields.tm_year + 1900, fields.tm_mon + 1, fields.tm_mday,     fields.tm_hour,
			fields.tm_min,         fields.tm_sec,     fields.tm_wday + 1, fields.tm_yday + 1};
}

int64_t timeOf(const Date &date, bool utc)
{
	std::tm fields{};
	fields.tm_year = date.year - 1900;
	fields.tm_mon = date.month - 1;
	fields.tm_mday = date.day;
	fields.tm_hour = date.hour;
	fields.tm_min = date.min;
	fields.tm_sec = date.sec;
	// Lets mktime find out whether summer time holds at that moment.
	fields.tm_isdst = -1;
	return utc ? timegm(&fields) : mktime(&fields);
}

std::string formatDate(std::string_view pattern, int64_t time, bool utc)
{
	std::tm fields = fieldsOf(time, utc);
	std::string out;
	for (size_t i = 0; i < pattern.size(); i++) {
		if (pattern[i] != '%' || i + 1 == pattern.size()) {
			out += pattern[i];
			continue;
		}
		char kind = pattern[++i];
		if (kind == '%') {
			out += '%';
		} else if (std::string_view("YymdHIMSpaAbBjwxXc").find(kind) != std::string_view::npos) {
			char text[100];
			const char one[] = {'%', kind, 0};
			// Each conversion runs by itself, and only as many characters as strftime reports are
			// taken, which may be none.
			out.append(text, std::strftime(text, sizeof text, one, &fields));
		} else {
			out.append(1, '%').append(1, kind);
		}
	}
	return out;
}

} // namespace engine
