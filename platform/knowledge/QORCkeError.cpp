#include "knowledge/QORCkeError.h"

QOR_ERROR_TABLE(QORCkeError, "KnowledgeItf", QOR_ERROR_TEXT(1, "Formula", "Formula", "Formula: {s1}."))

void QORCkeError::Refuse(const std::string& reason) {
  auto* error = new QORCkeError(1);
  error->SetParameters(1, reason.c_str());
  qor::Raise(error);
}
