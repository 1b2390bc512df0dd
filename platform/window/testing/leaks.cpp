// What the sanitizer need not tell: the font library under the toolkit keeps its configuration until the process ends.
extern "C" const char* __lsan_default_suppressions();

extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig.so\n"; }
