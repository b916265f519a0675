#include "foundation/Telemetry.h"

namespace Telemetry {
namespace {
Service service;
}

void Count(const StatsRow& row) { service.count(row); }
void CountV2(const StatsRow& row) { service.countV2(row); }
void Open(const std::string& event, int duration) { service.open(event, duration); }
void SetService(const Service& given) { service = given; }

}  // namespace Telemetry
