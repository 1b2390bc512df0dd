#pragma once
// Files that several processes read and write in place, under the locks of locks.h. Failures give -1 and leave the
// reason in errno; started programs inherit no descriptor.
#include <cstddef>

namespace qor::shared_files {
enum class For { Owner, UsersOfFolder };  // the latter: whoever may write in its folder

int Open(const char* path, For);  // makes a missing file; a symbolic link is refused, since the folder may be public
int Close(int descriptor);
bool IsAt(int descriptor, const char* path);  // false once it was deleted or replaced

long Read(int descriptor, long offset, void* data, std::size_t size);        // fewer bytes only at the end of the file
int Write(int descriptor, long offset, const void* data, std::size_t size);  // 0 when all is written
}  // namespace qor::shared_files
