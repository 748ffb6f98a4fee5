// Track pieces; the scenery's pattern lies over lane floors and signs.
#define PICTURE _tPattern
#picture _tPattern clear
#include Painted
