#pragma once
// The naming graph of a part: how the result of each feature came about, from update to update.
#include "naming/QORBrpScope.h"
QOR_DECLARE(QORINamingContext)

class QORBrpGraph : public qor::Object {
  QOR_CLASS(QORBrpGraph, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

 public:
  // The context finds cells by their tags: that of the part's geometry container. It may be empty.
  explicit QORBrpGraph(const QORINamingContext_var& context, QORINamingContext* = nullptr);
  ~QORBrpGraph() override;

  QORINamingContext_var GetNamingContext() const;

  unsigned long GetBrpEle() const { return number; }  // in this session

  // Scopes are known by the number of their feature; there is at most one active scope for each number.
  QORBrpScope* CreateScope(int feature, int = 0);
  QORBrpScope* FindScope(int feature) const;
  void DeleteScope(QORBrpScope* scope);
  int GetNbScopes() const;
  QORBrpScope* GetScope(int position) const;  // active and passive ones, in order of creation
  void SetCurrentScope(QORBrpScope* scope);

  QORBrpScope* FindScopeAssociatedTo(const QORBaseUnknown_var& body) const;
  // Answers them in order of creation, from one scope or from all.
  QORListPtrQORBrpObject FindNodeAssociatedTo(const QORListValQORBaseUnknown_var& objects,
                                              const QORBrpScope* scope = nullptr) const;

  void Write(char*& block, int& length) const;  // the caller frees the block with delete[]
  void Read(const char* block, int length);

  int NewTransaction();
  void CommitTransaction(int number);
  void AbortTransaction(int number);  // takes back what was done in it, be it open or closed
  void RedoTransaction(int number);
  int IsEmptyTransaction(int number) const;
  void ForgetTransaction(int number);

  int CheckItAll() const;  // number of active scopes that name their bodies wrongly, each told in the trace

  // What the other sources of this library use:
  QORBaseUnknown_var FindObject(int tag) const;  // in the geometry container

 private:
  friend QORBrpRoot;
  friend QORBrpScope;
  friend QORBrpObject;
  friend qor::naming::Recorder;
  struct Content;

  QORBrpScope* NewScope(int feature);                           // passive until Change
  void Discard(std::size_t scopesLeft, std::size_t nodesLeft);  // the newest ones, as if they had never been
  QORBrpObject* NewNode(QORBrpScope* creator);
  void Change(QORBrpScope* scope, QORBrpScope::State to);
  void SetState(QORBrpScope* scope, QORBrpScope::State to);
  void Save(QORBrpScope* scope);
  void Exchange(QORBrpScope* scope, QORBrpScope::Lists& lists);
  void Associate(QORBrpRoot* root, const QORBaseUnknown_var& object);
  std::vector<QORBrpRoot*> FindAssociatedTo(const QORBaseUnknown_var& object) const;
  void Empty();
  void ForgetUnreachable();

  const unsigned long number;
  std::unique_ptr<Content> content;
};
