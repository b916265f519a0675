// Headers that nearly every file of the stand-in servers needs.
#include "service/Goods.h"
#include "service/Requests.h"
