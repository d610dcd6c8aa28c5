// Libraries stay loaded in the tests: what the graphics driver keeps for itself would look leaked once it is unloaded.
extern "C" int dlclose(void*) { return 0; }
