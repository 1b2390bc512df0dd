#pragma once
// Files and the cache for a converter in a library of its own, which finds these functions by their bare names. What
// answers an int gives 0 when done and -1 otherwise.
#include "system/text.h"

extern "C" {
int OpenToWriteInCacheWrapper(const char* source, const char* suffix, QORString& cached);
int OpenToReadInCacheWrapper(const char* source, const char* suffix, QORString& cached, int& found);
int SaveCacheWrapper(const char* suffix);

int QORGetTempDirectoryWrapper(QORString& directory);
int QORMakePathWrapper(const char* directory, const char* name, QORString& path);
int QORSplitPathWrapper(const char* path, QORString& directory, QORString& name);

int QORCreateDirectoryWrapper(const char* path);
int QORDeleteDirectoryWrapper(const char* path);
int QORFileAccessWrapper(const char* path, int mode);
int QORDeleteFileWrapper(const char* path);
int QORRenameFileWrapper(const char* from, const char* to);
}
