#pragma once
// Operators that make wires on and between bodies. Their results are empty when there is nothing to make.
#include <memory>
#include <optional>

#include "NumKit/QORMathDirection.h"
#include "geometry/operators/QORGeoOperator.h"

// The edges of all wires, connected where they meet. What lies on its neighbour does not continue it and stays apart.
class QORHybWireAssembly : public QORTopOperator {
 public:
  QORHybWireAssembly(const QORGeoFactory_var& factory, const QORListValQORBody_var& wires, QORZRKJournalList* journal)
      : QORTopOperator(factory, journal), wires(wires) {}

 protected:
  void perform() override;

 private:
  QORListValQORBody_var wires;
};

// Vertices and wires of a body, seen on a support: along a direction, or square to it. Of several images only those
// that face the source count. The vertices of points are made from points on the surface.
class QORHybProject : public QORTopOperator {
 public:
  QORHybProject(const QORGeoFactory_var& factory, const QORBody_var& body, const QORBody_var& support,
                const QORMathDirection* direction, QORZRKJournalList* journal)
      : QORTopOperator(factory, journal),
        body(body),
        support(support),
        direction(direction ? std::optional(*direction) : std::nullopt) {}

 protected:
  void perform() override;

 private:
  QORBody_var body, support;
  std::optional<QORMathDirection> direction;
};

// Wires that lie on a support, or nearly so, become wires of curves on its surfaces.
class QORLayDownOperator : public QORHybProject {
 public:
  QORLayDownOperator(const QORGeoFactory_var& factory, const QORBody_var& wires, const QORBody_var& support,
                     QORZRKJournalList* journal = nullptr)
      : QORHybProject(factory, wires, support, nullptr, journal) {}
};

// The wires along which two bodies cross. Each edge comes from the two faces that meet in it.
class QORHybIntersect : public QORTopOperator {
 public:
  QORHybIntersect(const QORGeoFactory_var& factory, const QORBody_var& first, const QORBody_var& second,
                  QORZRKJournalList* journal)
      : QORTopOperator(factory, journal), first(first), second(second) {}

 protected:
  void perform() override;

 private:
  QORBody_var first, second;
};

// The flat faces within closed wires; wires within others are holes.
class QORShellFromClosedWire : public QORTopOperator {
 public:
  QORShellFromClosedWire(const QORGeoFactory_var& factory, const QORBody_var& wire, QORZRKJournalList* journal)
      : QORTopOperator(factory, journal), wire(wire) {}

 protected:
  void perform() override;

 private:
  QORBody_var wire;
};

// A profile drawn along a guide. It stands where it comes nearest to the guide and turns with it, no more than it must.
// On every face the first parameter is that of the profile's curve, the second that of the guide's.
class QORFrFTopologicalSweep : public QORTopOperator {
 public:
  QORFrFTopologicalSweep(const QORGeoFactory_var& factory, const QORBody_var& profile, const QORBody_var& guide,
                         QORZRKJournalList* journal)
      : QORTopOperator(factory, journal), profile(profile), guide(guide) {}

 protected:
  void perform() override;

 private:
  QORBody_var profile, guide;
};

QORHybWireAssembly* CreateHybWireAssembly(const QORGeoFactory_var& factory, const QORListValQORBody_var& wires,
                                          QORZRKJournalList* journal = nullptr);
QORHybProject* CreateHybProject(const QORGeoFactory_var& factory, const QORBody_var& body, const QORBody_var& support,
                                const QORMathDirection* direction = nullptr, QORZRKJournalList* journal = nullptr);
QORHybIntersect* CreateHybIntersect(const QORGeoFactory_var& factory, const QORBody_var& first,
                                    const QORBody_var& second, QORZRKJournalList* journal = nullptr);
QORShellFromClosedWire* CreateShellFromClosedWire(const QORGeoFactory_var& factory, const QORBody_var& wire,
                                                  QORZRKJournalList* journal = nullptr);
QORFrFTopologicalSweep* CreateFrFTopologicalSweep(const QORGeoFactory_var& factory, const QORBody_var& profile,
                                                  const QORBody_var& guide, QORZRKJournalList* journal = nullptr,
                                                  int skill = 1, int option = 4);

namespace qor {
// Runs an operator, reads its result and deletes it.
template <class Operator>
QORBody_var ResultOf(Operator* made) {
  std::unique_ptr<Operator> one(made);
  return one ? one->GetResult() : QORBody_var();
}
}  // namespace qor
