#pragma once

// The start of the library in a process.

namespace qor::xco {
void Initialise();  // once, before the first name, call or start
int zcoini(int* mode);
void DumpTable(int kind);
}  // namespace qor::xco
