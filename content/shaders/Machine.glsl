// Machine parts; the sticker lies over body paints.
#define PICTURE _tColor
#picture _tColor clear
#include Painted
