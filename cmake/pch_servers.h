// What nearly every file of the stand-in servers reads.
#include "service/Goods.h"
#include "service/Requests.h"
