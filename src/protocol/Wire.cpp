#include "protocol/Wire.h"

#include "protocol/PacketConstants.h"

std::string MessageText(std::string_view id, std::initializer_list<WrittenField> parameters) {
  engine::JsonWriter out;
  out.Object().Key(PacketConstants::HEADER::MESSAGE_ID).Value(id);
  out.Key(PacketConstants::HEADER::MESSAGE_PARAMS).Object();
  WriteMembers(out, parameters);
  return out.End().End().Take();
}
