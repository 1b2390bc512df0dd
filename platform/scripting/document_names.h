#pragma once
// How the log names documents: by their file, and where that could be another one, by its folder as well.
#include <string>
#include <vector>

class QORDocument;

namespace qor {
// Names are meant as seen from here.
struct Viewpoint {
  QORDocument* worked = nullptr;  // the document that is worked in
  QORDocument* shown = nullptr;   // the assembly in whose window that happens, else the same one
};

std::string NameOfDocument(QORDocument&, const Viewpoint&);

// Those open ones that it can mean: several when older names lack the folder.
std::vector<QORDocument*> FindDocuments(const std::string& name, const Viewpoint&);
}  // namespace qor
