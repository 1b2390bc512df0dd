// Writes the index of a library beside it: which classes of which types answer its interfaces, so that programs load
// the library when they need it.
#include <unistd.h>

#include "system/dictionary.h"

int main(int count, char** arguments) {
  bool done = count == 2 && qor::WriteIndex(arguments[1]);
  _exit(done ? 0 : 1);  // nothing of the library needs to be taken down
}
