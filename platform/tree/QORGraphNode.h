#pragma once
// A node: the place of an object in a tree, and how it looks there. Its late type is that of the object with "_node"
// behind it, and so are the types above it: an extension of "Shape_node" serves all kinds of "Shape". In a graph with a
// navigation identifier all nodes are of one type, such as "ParentChildren_node".
#include <map>
#include <memory>

#include "features/records/Ref.h"
#include "tree/QORIGraphNode.h"
#include "tree/QORINavigNodeCtrl.h"
#include "tree/QORINavigateObject.h"
#include "tree/QORNavigInstance.h"

class QORGraphNode : public qor::Answers<QORNavigInstance, QORIGraphNode, QORINavigNodeCtrl> {
 public:
  using Super = QORNavigInstance;
  static QORMetaClass* MetaObject();

  static const GUID& ClassId() { return MetaObject()->id; }

  static const char* ClassName() { return "QORGraphNode"; }

  static QORBaseUnknown* CreateItself();
  static constexpr bool CreatedByName = false;
  ~QORGraphNode() override;

  QORMetaClass* GetMetaObject() const override { return type; }

  // The name under which the icon is found; empty when there is none.
  static QORUnicodeString isPixmapNameValid(const QORUnicodeString& name);

  void SetPixmap(const QORUnicodeString& name) override;

  QORUnicodeString GetPixmap() override { return pixmap; }

  void SetImage(const QORPixelImage& image) override;

  const QORPixelImage* GetImage() override { return image.get(); }

  void AddMask(const QORUnicodeString& name, int x = 0, int y = 0) override;
  void RemoveMasks() override;
  QORListValQORUnicodeString GetMasks() override;

  void SetCurrent(int given) override { Change(current, given); }

  int GetCurrent() override { return current; }

  void SetEmphasis(int given) override { Change(emphasis, given); }

  int GetEmphasis() override { return emphasis; }

  void SetColor(int given) override { Change(color, given); }

  int GetColor() override { return color; }

  void ResetDecoration() override;

  void SetIdentificators(const QORListValQORUnicodeString& given) override { Change(lines, given); }

  QORListValQORUnicodeString GetIdentificators() override { return lines; }

  QORDlgContextualMenu* GetContextualMenu() override;
  QORINavigContainer* GetGraphContainer() override;

  int IsLocked() override { return 0; }

  void SetClosed(int closed) override;
  void Undereference() override;
  void Dereference(int depth) override;

  int IsClosed() override { return !open; }

  void SetSelected(int given) { Change(selected, given); }

  int IsSelected() const { return selected; }

  void SetMarked(int given) { Change(marked, given); }

  int IsMarked() const { return marked; }

  // For windows.
  int HasChildren() const { return !children.empty() || expects; }  // a closed node may not have made theirs yet

  const std::vector<features::Ref<QORGraphNode>>& GetChildren() const { return children; }

  std::pair<int, int> GetMaskPlace(const QORUnicodeString& name) const { return masks.at(name); }

 private:
  friend QORNavigController;
  QORGraphNode(QORNavigController& controller, QORBaseUnknown* object, QORMetaClass* type, int depth);

  template <class T>
  void Change(T& value, const T& given) {
    if (value == given) return;
    value = given;
    Repaint();
  }

  void Repaint();

  QORMetaClass* const type;
  QORUnicodeString pixmap;
  std::unique_ptr<QORPixelImage> image;
  std::map<QORUnicodeString, std::pair<int, int>> masks;
  QORListValQORUnicodeString lines;
  int current = 0, emphasis = 0, color = 0, selected = 0, marked = 0;

  // What the controller knows of it.
  QORINavigateObject_var standing;  // the object as its father listed it, when it is asked so
  std::vector<features::Ref<QORGraphNode>> children;
  int depth;              // how far a new node is open
  int level = 0;          // below the root
  bool open = false;      // what lies below is shown
  bool expects = false;   // its object has children
  bool known = false;     // was read before
  bool outdated = false;  // waits for the next reading
  bool root = false;
  const bool container;  // it stays when its last member goes: shown only while there is one
};
