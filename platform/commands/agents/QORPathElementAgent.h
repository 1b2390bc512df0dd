#pragma once
// Takes picked objects of given types.
#include <functional>

#include "commands/agents/QORAcquisitionFilter.h"
#include "commands/selection/QORSO.h"

class QORPathElementAgent : public QORAcquisitionAgent {
  QOR_CLASS(QORPathElementAgent, QORAcquisitionAgent)

  explicit QORPathElementAgent(const QORString& name = "", const char* elementType = nullptr,
                               unsigned long long behavior = 0);
  ~QORPathElementAgent() override;

  // Names of classes or interfaces. Without any, the leaf is taken; among unordered ones, what lies nearest the leaf;
  // among ordered ones, the first type that anything in the path answers.
  void SetElementType(const char* type);
  void AddElementType(const char* type);
  void SetOrderedTypeList(const std::vector<const char*>& types);
  QORString GetElementType(int position) const;  // from 1; empty outside

  void SetPrompt(const QORUnicodeString& given) { prompt = given; }

  const QORUnicodeString& GetPrompt() const { return prompt; }

  void SetFilter(QORAcquisitionFilter*);  // not owned

  // A method (agent, data) of an object that outlives the agent's use.
  template <class T, class R>
  void SetFilter(T* object, R (T::*method)(QORDialogAgent*, void*), void* data = nullptr) {
    filter = [=, this] { return bool((object->*method)(this, data)); };
  }

  // Borrowed results.
  QORPathElement* GetValue() const;           // the path, null when empty
  virtual QORBaseUnknown* GetElementValue();  // what was picked, never what it delegates to
  QORSO* GetListOfValues();                   // the paths of an agent for many values

  QORCommand* GetContextualMenu() const { return menu; }  // of a right pick: items may be added

  void SetValue(const QORPathElement_var& path);

  bool IsOfItsKind(QORPathElement* path) const { return Find(path).position > 0; }  // the filter may still refuse it

  bool Suits(const QORPathElement_var& path) { return Take(path, 0, false); }  // also the filter; it stays untaken

  void PutIntoHSO();
  void RemoveFromHSO();

  int DecodeNotification(QORCommand* from, QORNotification*) override;

 protected:
  // Each candidate, with the position of the type it answers (1 without types): null refuses it. The engine releases a
  // new path, here and below.
  virtual QORPathElement* CheckPath(QORPathElement* path, int /*position*/) { return path; }

  // The path that was kept: the result replaces it, null refuses it.
  virtual QORPathElement* ProcessPath(QORPathElement* path, int /*position*/) { return path; }

  struct Match {
    QORBaseUnknown* object = nullptr;
    int position = 0;  // of the type; 0: nothing fits
  };

  virtual Match Find(QORPathElement*) const;
  virtual QORBaseUnknown_var Answer(QORBaseUnknown* object, const char* type) const;  // as that type, or empty

  int IsInput(const QORNotification*) const override;

  void ShowInHSO() override { PutIntoHSO(); }

  void HideFromHSO() override { RemoveFromHSO(); }

 private:
  bool Take(const QORPathElement_var& picked, int modifier, bool keep);

  std::vector<QORString> types;
  bool ordered = false;
  QORUnicodeString prompt;
  std::function<bool()> filter;
  qor::Weak<QORCommand> menu;
  std::vector<QORPathElement_var> shown;  // that this agent put into the highlighted set
  QORSO_var list;
};
