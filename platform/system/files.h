#pragma once
// Files, directories and paths. Callers build paths with "\" or "/"; whatever opens, lists, makes, renames or deletes
// takes both. Functions that answer an int give 0 when done and -1 otherwise.
#include <cstdio>
#include <string>
#include <vector>

#include "system/text.h"

namespace qor {
std::string NativePath(const char* path);
std::FILE* OpenFile(const char* path, const char* mode);   // null when it cannot be opened
std::string ReadFile(const char* path);                    // its bytes; none when it cannot be read
long FileSize(const char* path);                           // -1 when this is no regular file
std::string FileState(const char* path);                   // changes when somebody writes it; empty without a file
int IsDirectory(const char* path);                         // 1 or 0
std::vector<std::string> ListDirectory(const char* path);  // names in their order, without "." and ".."
// Some systems write suffixes in capitals: "WHEEL.STL" is an "stl" as well.
bool IsSameSuffix(const std::string& a, const std::string& b);
}  // namespace qor

int QORMakePath(const char* directory, const char* name, QORString& path);
// The directory has no separator at its end; a path without one is a name in the empty directory.
int QORSplitPath(const char* path, QORString& directory, QORString& name);
// Looks for the name below each directory of a list separated by ";" or ":"; a leading separator of the name is
// dropped.
int QORFindPath(const char* name, const char* directories, QORString& found);
int QORGetTempDirectory(QORString& directory);

int QORCreateDirectory(const char* path);
int QORDeleteDirectory(const char* path);  // an empty one
int QORDeleteFile(const char* path);
int QORRenameFile(const char* from, const char* to);

enum QORFileMode { QORFileExists = 0, QORFileWritable = 2, QORFileReadable = 4 };

int QORFileAccess(const char* path, int mode);  // QORFileMode; both may be asked at once

// One file for each source and suffix, in the user's cache. A source that has changed is not found any more.
int OpenToReadInCache(const char* source, const char* suffix, QORString& cached, int& found);
int OpenToWriteInCache(const char* source, const char* suffix, QORString& cached);

class QORCacheManager {
 public:
  // What was written for the suffix is on the disk when this returns.
  static int SaveCache(const char* suffix, int);
};
