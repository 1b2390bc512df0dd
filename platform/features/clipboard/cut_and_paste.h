#pragma once
// How features and their containers are cut, copied and pasted unless their types say otherwise. Classes that derive
// from these bases say themselves that they answer QORICutAndPastable.
#include <unordered_map>
#include <vector>

#include "features/QORICutAndPastable.h"

QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORIFollower)
QOR_DECLARE(QORISpecObject)

// How a feature is cut and pasted.
class ObjectCCP_SPEC : public qor::Answers<qor::Object, QORICutAndPastable> {
  QOR_CLASS(ObjectCCP_SPEC, QORBaseUnknown)
  QORListPtrQORFormat ListExtractFormats() override;
  int BoundaryExtract(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                      QORFormat* format) override;
  QORBaseUnknown_var Extract(QORListValQORBaseUnknown_var& boundary, QORFormat* format) override;
  QORListPtrQORFormat ListPasteFormats() override;
  QORListValQORBaseUnknown_var Paste(const QORListValQORBaseUnknown_var& objects, QORListValQORBaseUnknown_var* targets,
                                     QORFormat* format) override;
  int Create(QORBaseUnknown_Associations& associations, QORFormat* format) override;
  int Update(QORBaseUnknown_Associations& associations, QORFormat* format,
             QORListValQORBaseUnknown_var* targets) override;

  QORListPtrQORFormat ListLinkFormats() override { return {}; }

  QORListValQORBaseUnknown_var Link(const QORListValQORBaseUnknown_var&, QORListValQORBaseUnknown_var*,
                                    QORFormat*) override {
    return {};
  }

  QORListPtrQORFormat ListRemoveFormats() override;
  int BoundaryRemove(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                     QORFormat* format) override;
  int Remove(QORListValQORBaseUnknown_var& boundary, QORFormat* format) override;

  QORBaseUnknown_var original;  // in the clipboard: what this is a copy of

 protected:
  virtual bool MustStay() const;  // it cannot be cut
};

// How a container does it: it drives the operations of its features.
class ImplementationCCP_SPEC : public qor::Answers<qor::Object, QORICutAndPastable> {
  QOR_CLASS(ImplementationCCP_SPEC, QORBaseUnknown)
  QORListPtrQORFormat ListExtractFormats() override;
  int BoundaryExtract(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                      QORFormat* format) override;
  QORBaseUnknown_var Extract(QORListValQORBaseUnknown_var& boundary, QORFormat* format) override;
  QORListPtrQORFormat ListPasteFormats() override;
  QORListValQORBaseUnknown_var Paste(const QORListValQORBaseUnknown_var& objects, QORListValQORBaseUnknown_var* targets,
                                     QORFormat* format) override;

  int Create(QORBaseUnknown_Associations&, QORFormat*) override { return 0; }

  int Update(QORBaseUnknown_Associations&, QORFormat*, QORListValQORBaseUnknown_var*) override { return 0; }

  QORListPtrQORFormat ListLinkFormats() override { return {}; }

  QORListValQORBaseUnknown_var Link(const QORListValQORBaseUnknown_var&, QORListValQORBaseUnknown_var*,
                                    QORFormat*) override {
    return {};
  }

  QORListPtrQORFormat ListRemoveFormats() override;
  int BoundaryRemove(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                     QORFormat* format) override;
  int Remove(QORListValQORBaseUnknown_var& boundary, QORFormat* format) override;

  // The features of the container that are meant by a selection: objects themselves, or paths that lead to them.
  static QORListValQORBaseUnknown_var SpecBoundaryConvert(const QORListValQORBaseUnknown_var& objects,
                                                          const QORIContainer_var& container, const char* format);
};

// 1 for the containers of the clipboard.
int QORSpecIsClipSource(const QORBaseUnknown_var& container);

namespace qor {
// A copy there still refers to what its source stands on, and so appears among the links to that.
bool IsInClipboard(const QORISpecObject_var& feature);

// Whether something stands on the feature that can still be pasted.
bool IsNeededInClipboard(const QORISpecObject_var& feature);

// What the feature in the clipboard is a copy of; null for others.
QORBaseUnknown_var OriginalOf(const QORBaseUnknown_var& copied);

// The copy is called as the original was, and names of that which are stored anywhere, as in an assembly, mean the copy
// from now on. Only where the original is gone and both are of one container.
void TakePlace(const QORBaseUnknown_var& copy, const QORBaseUnknown_var& original);

// What belongs to the object and follows its copies, also when it is gone.
std::vector<QORIFollower_var> FollowersOf(const QORBaseUnknown_var& object);

// Removes the feature with whatever its container takes along, unless that refuses.
void DeleteFeature(const QORISpecObject_var& feature);

// Follows what is copied while it lives, through the clipboard to where it is pasted. There is one at a time.
class CopyTrail {
 public:
  CopyTrail();
  ~CopyTrail();
  CopyTrail(const CopyTrail&) = delete;

  struct Pair {
    QORBaseUnknown_var original, copy;
  };

  const std::vector<Pair>& GetPasted() const { return pasted; }  // features with their components

  static void Note(const QORBaseUnknown_Associations& made);  // by one copy or paste

  static void ExpectMove(bool isMove);                       // before the paste
  static bool IsLeaving(const QORISpecObject_var& feature);  // it goes once its copy has been pasted
  static bool IsArriving(const QORISpecObject_var& copy);    // its original goes

 private:
  bool moves = false;
  std::vector<Pair> pasted;
  std::unordered_map<const QORBaseUnknown*, QORBaseUnknown_var> originals;  // by their copies in the clipboard
};
}  // namespace qor
