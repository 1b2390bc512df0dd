#pragma once
// Reads what a tree or graph shows and keeps it after the model. A redraw only marks nodes: they are read when no input
// waits, or when somebody asks for nodes. A father is read before his children, and children that stay keep their
// nodes.
#include <map>
#include <unordered_map>

#include "system/events.h"
#include "system/lists.h"
#include "tree/QORGraphNode.h"
#include "tree/QORINavigContainer.h"

class QORNavigBox;

class QORNavigController : public qor::Answers<qor::Object, QORINavigContainer> {
  QOR_CLASS(QORNavigController, QORBaseUnknown)
  static constexpr bool CreatedByName = false;
  static const std::vector<QORNavigController*>& ControllerList();  // all there are

  // The identifier is that of a graph, see QORGraphNode.
  explicit QORNavigController(const QORString& navigationIdentifier = "", QORNavigBox* box = nullptr);
  ~QORNavigController() override;

  QORListValQORBaseUnknown_var GetAssociatedElements(const QORBaseUnknown_var& object);  // the nodes that show it

  QORINavigContainer* GetFatherContainer() { return this; }

  QORNavigBox* GetBox() const { return box; }  // null when it is gone

  // How many levels below a new node are open: all for -1, none for 0. UpdateElem sets it for its node.
  void SetDepth(int given) { depth = given; }

  int GetDepth() const { return depth; }

  // 0: an object has one node, to which several fathers may lead.
  void SetDuplicates(int given) { duplicates = given; }

  // How windows let the user open nodes.
  void SetActivatorVisibility(int given) { activatorVisibility = given; }

  int GetActivatorVisibility() const { return activatorVisibility; }

  void SetExtensionMode(int given) { extensionMode = given; }

  int GetExtensionMode() const { return extensionMode; }

  // The part below a component is folded until people open it: in an assembly they look for components first.
  static bool IsPartOfComponent(const QORGraphNode& node);

  void Redraw(QORBaseUnknown* object);  // marks its nodes
  void Mark(QORGraphNode& node);
  void Read();  // what is marked
  void Remove(QORGraphNode& node);
  void Open(QORGraphNode& node, int levels);
  void ForgetChildren(QORGraphNode& node);

  void Refresh() override;
  void AddRoot(const QORBaseUnknown_var& object) override;
  void RemoveRoot(const QORBaseUnknown_var& object) override;
  void RemoveAll() override;
  void LayOut() override;
  void ClearSelection() override;

  // What is shown, from above; each node of a graph once.
  struct Row {
    QORGraphNode* node;
    int level;
  };

  std::vector<Row> GetRows();

 private:
  friend QORNavigBox;
  using Node = features::Ref<QORGraphNode>;
  Node FindOrMake(QORBaseUnknown* object, int open);
  void ReadNode(QORGraphNode& node);
  void Match(QORGraphNode& father, const QORListValQORBaseUnknown_var& objects);
  void Unlink(QORGraphNode& father, QORGraphNode& child);
  void DropIfLost(const Node& node);
  void RemoveDead();
  void Follow(QORGraphNode& node);
  void FollowDocument(const QORBaseUnknown_var& document);
  void OnTouched(const char*, void*, QORNotification* notification, void*, long);

  const QORString identifier;
  QORNavigBox* box;
  std::vector<Node> roots;
  std::unordered_multimap<const QORBaseUnknown*, QORGraphNode*> shown;  // by object
  std::multimap<int, Node> outdated;                                    // by level
  // The node, in whichever tree: two that show one object would else mark each other for ever.
  static inline QORGraphNode* reading = nullptr;
  bool busy = false;
  bool grown = false;      // has nodes that its box has not seen yet
  std::uint64_t seen = 0;  // changes of the model
  int depth = -1, duplicates = 1, activatorVisibility = 1, extensionMode = 0;
};
