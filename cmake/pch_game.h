// What nearly every file outside the engine needs besides; compiled once.
#include "engine/Button.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Tween.h"
#include "engine/World.h"
#include "foundation/AbstractController.h"
