#pragma once
// What the user does with documents: menus and scenarios call these. What goes wrong leaves them as an error.
#include <string>
#include <vector>

#include "features/records/Ref.h"
#include "system/text.h"

class QORDocument;
class QORFrmEditor;
class QORFrmWindow;

namespace qor {
// Late types that can be made anew, "QORPart" for example: all those that some library prepares for work.
std::vector<std::string> ListDocumentTypes();
// As the user reads it: the text "Title" of the catalog that bears the name of the type.
QORUnicodeString TitleOfDocumentType(const std::string& type);

// Each shows the document in an editor and is no step that can be undone. A new document without a file gets a name
// from its type; one that is open already comes to the front.
QORFrmEditor* NewDocument(const std::string& type, const QORUnicodeString& file = "");
QORFrmEditor* OpenDocument(const QORUnicodeString& file);
// Where the next file is looked for: beside what people work on, else beside what they opened or saved last. Empty
// for the current folder.
std::string FindFolderOfWork();
// For others that need it: the one that is open already, or loaded and ready for work.
QORDocument* LoadDocument(const QORUnicodeString& file);
void TellMissingFiles(QORDocument&);  // that it shows or needs; opening one tells them by itself
// Parts that follow others in another copy of the assembly.
void TellLeftBehind(const QORDocument& assembly, const std::vector<std::string>& files);

// The rules in features/documents/file_rules.h tell what is written, asked about and read.
// Under the name it has, or another one. Those that are left keep their files as they are.
void SaveDocument(QORDocument&, const std::vector<features::Ref<QORDocument>>& left = {});
void SaveDocumentAs(QORDocument&, const QORUnicodeString& file,
                    const std::vector<features::Ref<QORDocument>>& left = {});
// These ask the user for what they need. False when he cancelled.
bool SaveForUser(QORDocument&);  // asks for a file when there is none yet
bool SaveAsForUser(QORDocument&);
void RefuseOpenFile(const QORUnicodeString& file);  // an export never writes over an open part, assembly or library

// What was opened for it closes with it, unless others need that: whoever does so next reads its file.
void CloseDocument(QORDocument&);
void CloseDocument(QORFrmEditor&);  // with its document, at the end of the turn
// The last window on a document closes the document, after the question about changes.
bool CloseWindowForUser(QORFrmWindow&);
bool CloseAllForUser();  // nothing closes when he cancels one of the questions
}  // namespace qor
