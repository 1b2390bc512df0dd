// Documents of parts: new ones, and what is left of them in their files.
#include <gtest/gtest.h>

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "features/QORDocument.h"
#include "features/QORInit.h"

TEST(PartDocument, New) {
  QORDocument* document = QORDocument::Create("/somewhere/Lever.QORPart", "QORPart");
  QORInit_var(document)->Init(0);
  document->Close();
}
