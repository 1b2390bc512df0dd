// Linked into every program: what the sanitizer need not tell. The font library under the toolkit keeps its
// configuration until the process ends, and a crash inside the geometry kernel leaves behind what it had in hand. What
// our own classes forget is still told.
extern "C" const char* __lsan_default_suppressions();

extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig.so\nleak:libTK\n"; }
