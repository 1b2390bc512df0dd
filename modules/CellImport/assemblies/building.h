#pragma once
// Makes products of an assembly that is told level by level: SetRootContainer, then pushes, parts and pops in the order
// of its tree, then FinishImport. One import runs at a time. An assembly or part of a name that was made before is used
// again.
#include "features/QORIContainer.h"
#include "products/QORIMovable.h"
#include "products/QORIProduct.h"
#include "system/lists.h"
#include "system/text.h"

namespace foreign {
// What a push and a part answer.
enum Built { Created = 0, Known = 1, WithoutReference = 2, Failed = 3, Cyclic = 4 };
}  // namespace foreign

// With a father, all trees that are told go below it.
void SetRootContainer(QORIContainer* container, QORIProduct* father = nullptr);
// The top of the tree, one reference for the caller; null without any. With a father it is the component there. Of
// several trees it is the last.
void FinishImport(QORIProduct*& product);

// Places are twelve numbers: the columns of a rotation, then a translation.
int PushAssemblyFileLevel(const char* path, const double place[12], int, int hasShape, QORIMovable_var* movable,
                          const char* fileType, const char* name);
int PushAssemblyLevel(const char* name, const double place[12], QORIMovable_var* movable);
int PopAssemblyLevel();
int AddPart(const char* path, const double place[12], QORIMovable_var* movable, const char* fileType, const char* name,
            int shown);

// What the user's table in "VMKNAVATTRIBUTECORRESPONDENCE" calls an attribute.
void QORGetNameCorrespondence(const QORUnicodeString& name, QORUnicodeString& own);

class QORMisc {
 public:
  // The attributes of a part, in a file of their own. 1 without a path, 2 when it cannot be opened, 3 when it is
  // damaged, 5 when nothing could be written. The name is the caller's to free.
  static int GetAttributes(const char* path, char*& file);
  // Axis systems as new arrays of twelve floats, for the caller.
  static int GetAxis(const char* path, int& count, QORRawCollPV& axes);
};
