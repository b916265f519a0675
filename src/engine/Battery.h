#pragma once

namespace engine {

float BatteryLevel();  // from 0 to 1; full where there is no battery

}  // namespace engine
