#include "CellImport/documents/services.h"

#include "system/files.h"

int OpenToWriteInCacheWrapper(const char* source, const char* suffix, QORString& cached) {
  return OpenToWriteInCache(source, suffix, cached);
}

int OpenToReadInCacheWrapper(const char* source, const char* suffix, QORString& cached, int& found) {
  return OpenToReadInCache(source, suffix, cached, found);
}

int SaveCacheWrapper(const char* suffix) { return QORCacheManager::SaveCache(suffix, 0); }

int QORGetTempDirectoryWrapper(QORString& directory) { return QORGetTempDirectory(directory); }

int QORMakePathWrapper(const char* directory, const char* name, QORString& path) {
  return QORMakePath(directory, name, path);
}

int QORSplitPathWrapper(const char* path, QORString& directory, QORString& name) {
  return QORSplitPath(path, directory, name);
}

int QORCreateDirectoryWrapper(const char* path) { return QORCreateDirectory(path); }

int QORDeleteDirectoryWrapper(const char* path) { return QORDeleteDirectory(path); }

int QORFileAccessWrapper(const char* path, int mode) { return QORFileAccess(path, mode); }

int QORDeleteFileWrapper(const char* path) { return QORDeleteFile(path); }

int QORRenameFileWrapper(const char* from, const char* to) { return QORRenameFile(from, to); }
