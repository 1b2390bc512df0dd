#pragma once
// Names of files and directories as the recorder builds and shows them, and its clock.
#include "system/text.h"

// From the last "." of the file's name on, unless the name begins there; "." alone when it has no extension.
QORString GetExtensionFromFile(const QORString& path);
// Up to the last separator, which may stand in a directory too; the whole path when there is none behind its start.
QORUnicodeString GetFileWithoutExtension(const QORString& path, char separator);

// Each of the next three answers in a buffer of its own, which its next call overwrites.

// The first 260 characters, and a backslash when they are more than one and end with no separator. Null for null.
const char* QORGetValidDirectory(const char* directory);
// Ends with a backslash. Empty, which leads to the same files, when it is unknown or has more than 260 characters.
const char* QORGetCurrentDirectory();
// For display: dots stand for the middle, or for the end of a path without directories. A maximum length outside of 1
// to 260 means 40. Null for no path or an empty one.
const char* resizePath(const char* path, int maximumLength);

// Of the application, by which its time-outs come; of the system where there is no application. Never 0, and only
// differences tell something, as it wraps around.
int GetTimeInMilliSeconds();
