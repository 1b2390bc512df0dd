// write_materials TABLE FILE   makes a library of materials from a table
#include <filesystem>
#include <fstream>
#include <iostream>

#include "FinishModel/services/library_table.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "system/errors.h"

int main(int count, char** arguments) {
  if (count != 3) return 2;
  std::ifstream table(arguments[1]);
  QORDocument* library = QORDocument::Create(arguments[2], "QORMaterial");
  QORError* error = qor::Guard([&] {
    QORInit_var(library)->Init(0);
    FillLibrary(library, table);
    library->Save(arguments[2]);
  });
  library->Close();
  if (!error) return 0;
  std::cerr << arguments[1] << ": " << error->GetNLSMessage().ToUtf8() << '\n';
  Flush(error);
  return 1;
}
