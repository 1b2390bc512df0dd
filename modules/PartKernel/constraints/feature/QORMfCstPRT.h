#pragma once
// A constraint between up to three elements of a part.
#include "PartKernel/constraints/feature/QORMfCst.h"

class QORMfCstPRT : public QORMfCst {
  QOR_CLASS(QORMfCstPRT, QORMfCst)
  int Update(QORIDomain_var domain) override;
  int Build() override;

  QORIBloc_var GetRootBloc() const override;
  void UnsetRootBloc() override;
  void SetCstMode(QORUnicodeString mode) override;

  QORBaseUnknown_var GetElement1() const override { return ReadElement("GetElement1", 1); }

  QORBaseUnknown_var GetElement2() const override { return ReadElement("GetElement2", 2); }

  QORBaseUnknown_var GetElement3() const override { return ReadElement("GetElement3", 3); }

  QORBaseUnknown_var GetElement(int index) const override { return ReadElement("GetElement", index); }

  QORListValQORBaseUnknown_var GetElements() const override;
  void GetElements(QORBaseUnknown_var& element1, QORBaseUnknown_var& element2,
                   QORBaseUnknown_var& element3) const override;
  void SetElement(int index, const QORBaseUnknown_var& element) override;

  // An edge or a vertex moves alone, else the element's bloc; while a drag is solved the bloc that is stored.
  QORListValQORBaseUnknown_var GetBloc1() const override { return BlocOf("GetBloc1", 1); }

  QORListValQORBaseUnknown_var GetBloc2() const override { return BlocOf("GetBloc2", 2); }

  void SetBloc1(QORIBloc_var bloc) override { StoreBloc("SetBloc1", 1, bloc); }

  void SetBloc2(QORIBloc_var bloc) override { StoreBloc("SetBloc2", 2, bloc); }

 protected:
  void DumpElementsAndBlocs() const override;

 private:
  // The trace tells them by the name of their caller.
  QORBaseUnknown_var ReadElement(const char* caller, int index) const;
  QORListValQORBaseUnknown_var BlocOf(const char* caller, int index) const;
  void StoreBloc(const char* caller, int index, const QORIBloc_var& bloc);
  void StoreBlocs(const QORListValQORBaseUnknown_var& elements);
  void StoreElement(int index, const QORBaseUnknown_var& element);
  void AddMissingAttributes(const QORBaseUnknown_var& oldElement, const QORBaseUnknown_var& newElement);
};
