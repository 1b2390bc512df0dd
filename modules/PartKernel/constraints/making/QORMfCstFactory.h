#pragma once
// Makes the constraints of a part, in its container of features. All ways to make one end in BuildCst: the elements are
// checked, put into blocs that a driving constraint can move, and tied to a new constraint feature.
#include <array>

#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstData.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "features/QORIContainer.h"
#include "knowledge/QORICkeParm.h"

class QORMfCstFactory : public qor::Answers<qor::Object, QORICstFactory> {
  QOR_CLASS(QORMfCstFactory, QORBaseUnknown)
  QORICst_var CreateConstraint(int type, const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                               const QORICkeParm_var& value, QORUnicodeString mode) override;
  QORICst_var CreateStdConstraint(int type, const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                  const QORBaseUnknown_var& element3, double value, QORUnicodeString mode) override;
  QORICst_var CreateStdConstraint(int type, const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                  double value, QORUnicodeString mode) override;
  QORICst_var CreateStdConstraint(int type, const QORBaseUnknown_var& element1, double value,
                                  QORUnicodeString mode) override;
  QORICst_var CreateUserConstraint(const QORBaseUnknown_var& userType, const QORBaseUnknown_var& element1,
                                   const QORBaseUnknown_var& element2, const QORBaseUnknown_var& element3, double value,
                                   QORUnicodeString mode) override;
  QORICst_var CreateUserConstraint(const QORBaseUnknown_var& userType, const QORBaseUnknown_var& element1,
                                   const QORBaseUnknown_var& element2, const QORBaseUnknown_var& element3,
                                   const QORICkeParm_var& value, QORUnicodeString mode) override;
  QORICst_var CreateUserConstraint(const QORBaseUnknown_var& userType, const QORBaseUnknown_var& element1,
                                   const QORBaseUnknown_var& element2, double value, QORUnicodeString mode) override;
  QORICst_var CreateUserConstraint(const QORBaseUnknown_var& userType, const QORBaseUnknown_var& element1,
                                   const QORBaseUnknown_var& element2, const QORICkeParm_var& value,
                                   QORUnicodeString mode) override;
  QORICst_var CreateUserConstraint(const QORBaseUnknown_var& userType, const QORBaseUnknown_var& element1, double value,
                                   QORUnicodeString mode) override;
  QORICst_var CreateUserConstraint(const QORBaseUnknown_var& userType, const QORBaseUnknown_var& element1,
                                   const QORICkeParm_var& value, QORUnicodeString mode) override;
  QORICst_var CreatePossibleConstraint(const QORMfPossibleCst* possible, QORUnicodeString mode) override;

  QORIBloc_var BuildBloc(QORBaseUnknown_var element) override;
  QORIBloc_var BuildBlocAncestry(QORBaseUnknown_var object) override;
  QORIBloc_var BuildBlocs(int type, QORBaseUnknown_var element1, QORBaseUnknown_var element2,
                          QORBaseUnknown_var element3, QORIBloc_var& bloc1, QORIBloc_var& bloc2,
                          QORIBloc_var& bloc3) override;

 protected:
  // What a constraint is made from. Elements and blocs that it has not are empty.
  struct Plan {
    int type = 0;  // its code, when there is no type feature yet
    QORICstData_var data{};
    int count = 0;  // of elements that the caller gave
    std::array<QORBaseUnknown_var, 3> elements{};
    double value = 0;
    QORICkeParm_var parameter{};  // takes the place of the first value
    QORUnicodeString mode{};

    QORIBloc_var root{};
    std::array<QORIBloc_var, 3> blocs{};
    QORListValQORBaseUnknown_var values{};

    int Dimension() const;
    bool IsMeasured() const;
    bool IsDriving() const;
  };

  QORIContainer_var GetCstContainer() const;
  virtual QORICst_var InstanciateCstSpec(const Plan& plan) const;         // the bare feature
  virtual void LinkCst(const QORICst_var& constraint, const Plan& plan);  // puts it where it belongs

 private:
  QORICst_var Create(Plan plan);  // builds and announces it
  QORICst_var BuildCst(Plan& plan);
  int Refusal(Plan& plan);  // the number of the reason why there can be no such constraint, 0: there can
  void PlaceMeasured(const QORICst_var& constraint);

  QORICstData_var ObjectCstType(int type) const;
  QORListValQORBaseUnknown_var CreateCkeParm(const Plan& plan) const;

  void LinkBlocs(const QORIBloc_var& a, const QORIBloc_var& b);
  void LinkElems(const QORICst_var& constraint, const Plan& plan);

  QORICst_var InstanciateCst(const Plan& plan);
  void InstanciateCstAttr(const QORICst_var& constraint, const Plan& plan) const;
  void InstanciateCstElems(const QORICst_var& constraint, const Plan& plan) const;
  void InstanciateCstEvt(const QORICst_var& constraint) const;
};
