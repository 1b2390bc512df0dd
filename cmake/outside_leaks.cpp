// Linked into every program: what the sanitizer need not tell. The libraries by which the toolkit finds fonts and talks
// to the desk keep some memory until the process ends, and a crash inside the geometry kernel leaves behind what it had
// in hand. What our own classes forget is still told.
extern "C" const char* __lsan_default_suppressions();

extern "C" const char* __lsan_default_suppressions() {
  return "leak:libfontconfig.so\nleak:libdbus-1.so\nleak:libTK\n";
}
