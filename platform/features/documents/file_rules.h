#pragma once
// What happens to the files of people, in six rules. Below each stands the function that tells which documents or files
// it is about: whoever saves, closes or opens documents does what these answer. "Needed" is what windows need that stay
// open. "Changed" is what people completed: a value that waits for OK is in no file, and nobody is asked about it.
#include <string>

#include "features/documents/QORDocument.h"
#include "features/documents/links.h"

namespace features {
// 1. Closing asks, in one question and by name, about the document itself and every changed one that leaves memory with
// it, whoever changed it and from where; not about new ones that people deleted. New documents that those need are
// named with them. Save writes what was named, and nothing else that has changes: that gets a question of its own once
// it leaves. At Quit, what others show or link to has its turn before them. SaveChangesForUser in commands/frame asks.
QORDocument::Documents ListLosing(const QORDocument::Documents& closing, const DocumentSet& needed);

// 2. Save writes the document, the changed documents that it shows, and new ones that its links need. Nothing else,
// also no other assembly that is still a trial. None is written as long as it needs a new one that has no file, which
// QORDocument::WriteWithNew sees to, and none that could not be opened again: QORDocument::RequireReadable tries.
QORDocument::Documents ListSavedWith(QORDocument&);

// 3. Save As writes one new file, and files for new documents below. Nothing else is written, in no folder.
QORDocument::Documents ListNewBelow(QORDocument&, const QORDocument::Documents& left = {});

// 4. A document without changes is never written because its file is missing. When one leaves memory whose file is
// missing, people are asked whether to write it again, also if they discarded its changes: nothing else has it any
// more.
QORDocument::Documents ListWithoutFile(const DocumentSet& needed);

// 5. A link means the file at the same relative place, seen from where the document was saved last, else the one at the
// former place; else it is missing. A file that stands elsewhere counts only if it remembers that it was saved at the
// former place, not as it has the same name.
std::string FindFile(const std::string& named, const QORDocument& linking);

// 6. Opening shows what is in the file. What was called as that gets the name that people gave the file since, which is
// no change. What others replaced is read again, unless something of the user's hangs on what is in memory: changes,
// steps to undo, an open panel, a window.
bool MayReadAgain(const QORDocument&, const DocumentSet& atWork);

bool IsAmong(const QORDocument&, const QORDocument::Documents&);
// What leaves memory then; whoever shows others comes before them.
QORDocument::Documents ListLeaving(const DocumentSet& needed);
// That it was made has been undone, so there is nothing to save.
bool IsUnmade(QORDocument&);
}  // namespace features
