// A soft dark picture on the ground.
#include Unlit
