#pragma once
// What people see while they edit is not always what belongs into the file, such as a sketch that is shown until they
// leave it. Whoever changes a document only for so long, puts that back at the first event of the document and does it
// again at the second.
#include <functional>

class QORDocument;

namespace qor {
inline constexpr char BeforeStored[] = "QORDocumentBeforeStored", AfterStored[] = "QORDocumentAfterStored";

// Does the work between the two.
void AsStored(QORDocument& document, const std::function<void()>& work);
}  // namespace qor
