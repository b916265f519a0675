#include "engine/Digest.h"

#include <openssl/sha.h>

#include <boost/crc.hpp>

namespace engine {

static const unsigned char* Data(std::string_view bytes) {
  return reinterpret_cast<const unsigned char*>(bytes.data());
}

std::array<std::uint8_t, 20> Sha1(std::string_view bytes) {
  std::array<std::uint8_t, 20> digest;
  SHA1(Data(bytes), bytes.size(), digest.data());
  return digest;
}

std::array<std::uint8_t, 32> Sha256(std::string_view bytes) {
  std::array<std::uint8_t, 32> digest;
  SHA256(Data(bytes), bytes.size(), digest.data());
  return digest;
}

std::uint32_t Crc32(std::string_view bytes) {
  boost::crc_32_type crc;
  crc.process_bytes(bytes.data(), bytes.size());
  return crc.checksum();
}

std::string Hex(std::span<const std::uint8_t> digest) {
  std::string text;
  for (std::uint8_t byte : digest) fmt::format_to(std::back_inserter(text), "{:02x}", byte);
  return text;
}

}  // namespace engine
