#include "board/BoardComponents.h"

#include "board/DaruCell.h"

COMPONENT(BoardComponents)
