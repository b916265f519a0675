#include "rules/AbstractLocalKelsa.h"

#include "engine/Object.h"

std::string AbstractLocalKelsa::GetKelsaName() const { return engine::ShortTypeName(typeid(*this)); }
