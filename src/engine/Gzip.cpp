#include "engine/Gzip.h"

#include <zlib.h>

std::string engine::Gunzip(std::string_view packed, std::size_t most) {
  z_stream stream{};
  if (inflateInit2(&stream, 16 + MAX_WBITS) != Z_OK) throw std::runtime_error("gzip does not start");
  const std::unique_ptr<z_stream, decltype([](z_stream* one) { inflateEnd(one); })> end(&stream);
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
  stream.avail_in = static_cast<uInt>(packed.size());
  std::string content;
  std::array<char, 65536> buffer;
  for (int state = Z_OK; state != Z_STREAM_END;) {
    stream.next_out = reinterpret_cast<Bytef*>(buffer.data());
    stream.avail_out = buffer.size();
    state = inflate(&stream, Z_NO_FLUSH);
    content.append(buffer.data(), buffer.size() - stream.avail_out);
    if ((state != Z_OK && state != Z_STREAM_END) || content.size() > most)
      throw std::runtime_error("a packed file is damaged or too large");
  }
  return content;
}
