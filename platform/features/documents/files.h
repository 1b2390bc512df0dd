#pragma once
// The file of a document: a mark, a version, a length and a checksum before the content.
#include <string>
#include <vector>

#include "system/text.h"

namespace features {
std::string Absolute(const QORUnicodeString& path);  // as documents are told apart; empty for an empty one
// What stands in the file of that content.
std::string PackDocument(const std::string& content);
void WriteDocumentFile(const std::string& path, const std::string& content);
// What tells one content from another: empty without a file.
std::string ReadHead(const std::string& path);
// The content, after the checks. Raises an error that says what is wrong with the file.
std::string ReadDocumentFile(const std::string& path);
std::vector<std::string> ReadFolders(const std::string& content);  // in which it was saved, the newest first
// Raises what the catalog "QORDocuments" says under the key, about this file.
[[noreturn]] void RefuseFile(const char* key, const std::string& path, const QORUnicodeString& detail = {});
}  // namespace features
