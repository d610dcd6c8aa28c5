// Libraries stay loaded in the tests: what the graphics driver keeps for itself would look leaked once it is unloaded.
extern "C" int dlclose(void*) { return 0; }

// The leak check guesses where a loaded library's thread-local data lies, and crashes when it guesses wrong. Of freed
// memory 64 MB are kept back, to catch a late use; with the usual 256 each of ./check's processes takes a gigabyte.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0:quarantine_size_mb=64"; }
