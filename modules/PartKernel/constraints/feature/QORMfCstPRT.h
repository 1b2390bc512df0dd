#pragma once
// A constraint between up to three elements of a part.
#include "PartKernel/constraints/feature/QORMfCst.h"

class QORMfCstPRT : public QORMfCst {
  QOR_CLASS(QORMfCstPRT, QORMfCst)
  int Build() override;

  QORIBloc_var GetRootBloc() const override;
  void UnsetRootBloc() override;
  void SetCstMode(QORUnicodeString mode) override;

  QORBaseUnknown_var GetElement1() const override { return GetElement(1); }

  QORBaseUnknown_var GetElement2() const override { return GetElement(2); }

  QORBaseUnknown_var GetElement3() const override { return GetElement(3); }

  QORBaseUnknown_var GetElement(int index) const override;
  QORListValQORBaseUnknown_var GetElements() const override;
  void GetElements(QORBaseUnknown_var& element1, QORBaseUnknown_var& element2,
                   QORBaseUnknown_var& element3) const override;
  void SetElement(int index, const QORBaseUnknown_var& element) override;

  // An edge or a vertex moves alone, else the element's bloc; while a drag is solved the bloc that is stored.
  QORListValQORBaseUnknown_var GetBloc1() const override { return BlocOf(1); }

  QORListValQORBaseUnknown_var GetBloc2() const override { return BlocOf(2); }

  void SetBloc1(QORIBloc_var bloc) override { StoreBloc(1, bloc); }

  void SetBloc2(QORIBloc_var bloc) override { StoreBloc(2, bloc); }

 protected:
  void DumpElementsAndBlocs() const override;

 private:
  QORListValQORBaseUnknown_var BlocOf(int index) const;
  void StoreBloc(int index, const QORIBloc_var& bloc);
  void StoreBlocs(const QORListValQORBaseUnknown_var& elements);
  void StoreElement(int index, const QORBaseUnknown_var& element);
  void AddMissingAttributes(const QORBaseUnknown_var& oldElement, const QORBaseUnknown_var& newElement);
};
