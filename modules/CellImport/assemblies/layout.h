#pragma once
// Files that tell an assembly: its parts and sub-assemblies with their places. What is wrong with one is told on the
// standard output; what was made before stays.
void ReadLayout(const char* path);
