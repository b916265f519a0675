#include "board/Timer.h"

#include "engine/Entity.h"
#include "engine/Template.h"

COMPONENT(Timer)

void Timer::EnableTimer() { entity().SetActive(true); }
void Timer::DisableTimer() { entity().SetActive(false); }
void Timer::StartTimer(std::int64_t gameTime, std::int64_t criticalTime1, std::int64_t criticalTime2, bool startGame) {}
