#include "foundation/Questions.h"

#include "engine/Service.h"

Questions& Ask() { return engine::The<Questions>(); }
