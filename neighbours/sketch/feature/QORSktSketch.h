#pragma once
// A sketch: what people draw on a plane. It consists of elements, constraints between them, an axis system that carries
// its place in space, and a solve manager. Its result is the profile that shapes are drawn from.
#include <cstdint>

#include "PartFacets/interfaces/QORISlidingSketch.h"
#include "PartKernel/elements/QORMfGeometricalElement.h"
#include "PartKernel/interfaces/QORIAncestry.h"
#include "features/QORIExternalView.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/sketch/place/position.h"

class QORSktSketch
    : public qor::Answers<QORMfGeometricalElement, QORISketch, QORISlidingSketch, QORIAncestry, QORIExternalView> {
  QOR_CLASS(QORSktSketch, QORMfGeometricalElement)
  // Makes the sketch with its axis system and solve manager.
  QORISpecObject* Instanciate(const QORUnicodeString& name, const QORIContainer_var& container, int flag) override;
  int Build() override;
  void SearchByName(const QORUnicodeString& name, QORListValQORISpecObject_var& found) override;  // its elements

  void Open() override { open = 1; }

  void Close(int) override { open = 0; }

  int IsOpen() override { return open; }

  void Refresh() override;
  HRESULT Reevaluate() override;

  void RecordEdition() override {}  // every change is a step of the document's history

  int IsEmpty() override;

  QORBaseUnknown_var GetSupport() override;
  int SetSupport(const QORBaseUnknown_var& support) override;

  HRESULT AttachToPlane(const QORBaseUnknown_var& plane) override;

  QORBaseUnknown_var GetSecondReference() override { return GetSupport(); }

  QORListValQORBaseUnknown_var GetAncestry() const override;  // support, axis, what is projected

  // Support and projected elements. A shape can stand no earlier in its body than the faces and edges among them.
  void CollectExternalElements(QORListValQORISpecObject_var& family, QORListValQORISpecObject_var& externals) override;

  QORListValQORISpecObject_var ListExternalElements() override { return {}; }

  int HasExternalElements() override { return 0; }

  QORI2DAxis_var GetAxis() override;
  void GetPosition(QORMathPoint& origin, QORMathDirection& h, QORMathDirection& v) override;
  QORI2DLine_var GetRevolutionAxis() override;
  QORIBloc_var GetBloc() override;

  void Move(const QORMathTransformation& motion) override;

  // While constraints are solved it stays where it is in space when its support moves in its own plane.
  void BeginSliding() override;
  void EndSliding() override;

 private:
  QORISpecObject_var Axis() const { return neighbours::AxisOf(GetImpl()); }

  QORListValQORISpecObject_var Elements() const;

  void SolveForUser();

  int open = 0;
  bool isDue = false;           // to be solved before the turn of the user ends
  std::uint64_t refusedAt = 0;  // after so many changes of all documents
};
