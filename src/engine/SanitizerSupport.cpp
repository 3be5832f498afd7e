#ifdef __SANITIZE_ADDRESS__

// The graphics driver is unloaded when the window closes, and the leak check would then blame the game for
// the memory that the driver's own statics held. So under the sanitizer nothing is ever unloaded.
extern "C" int dlclose(void*) { return 0; }

#endif
