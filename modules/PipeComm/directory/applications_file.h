#pragma once
// The files in which applications declare themselves: one of the user, and one for all users where a variable names it.
// No server keeps them. A process works on them between fcoopn and fcoclo, under a lock on their first byte. A record
// is alive while its writer holds a lock on one of its bytes, its mark, so whatever ends the writer makes it stale.
//
// -1 answers a bad call. After any failure to read, write or lock, both files are closed, which drops all marks.
#include <string>

#include "PipeComm/directory/records.h"

namespace qor::xco {
enum { UserFile = 1, SharedFile = 2, BothFiles = 3 };

// Opens and locks, and tells how many files there are. -2 not opened, -3 not locked.
int fcoopn(int& count);

// Unlocks. Whoever holds marks keeps the files open. -2 not unlocked, -3 not closed.
enum { KeepOpen = 0, AndClose = 1 };

int fcoclo(int mode);

// Finds the first record of a name, or with "next" 1 the one after the last found; an empty host is any. Answers the
// port and tells file, blocks and mark: 0 none, so it is stale. -4 no more, -2 not read, -6 marks not tested.
int fcoli(int& which, NameBlock& names, std::string& host, int next, int& mark);

// Writes into the first free slot and sets mark 1 or 2, or none for 0. -3 not read, -4 not written, -5 not marked.
int fcowri(int which, const NameBlock& names, const std::string& host, int port, int mark);

// Erases the stale records of a port and host. Own marks on live ones in the user's file are given up, which leaves
// them to the next sweep. -6 one was alive; -2 not read, -3 not written, -4 marks not tested.
int fcocln(int which, int port, const std::string& host);

// Erases all stale records; with 1 it deletes a file that has no others. -6 the last file has some; else as fcocln.
int fcoclnr(int deleteEmpty);

// The same on the files of the older generation.
int fcoopn_416(int& count);
int fcoclo_416(int mode);
int fcoli_416(int& which, NameBlock& names, std::string& host, int next, int& mark);
int fcowri_416(int which, const NameBlock& names, const std::string& host, int port, int mark);
int fcocln_416(int which, int port, const std::string& host);
}  // namespace qor::xco
