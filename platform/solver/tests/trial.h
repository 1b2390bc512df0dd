#pragma once
// A session with bodies and constraints between them, a record of what the solver tells, and random systems.
#include <array>
#include <map>
#include <memory>
#include <random>
#include <utility>
#include <vector>

#include "solver/QORSolverConstraint.h"
#include "solver/QORSolverNodes.h"
#include "solver/QORSolverSession.h"
#include "solver/callbacks.h"
#include "solver/vectors.h"

namespace trial {
using solver::Motion, solver::Point;

struct Key {  // stands for an object of the caller
  int references = 0;
};

inline void* Hold(Key* key) {
  ++key->references;
  return key;
}

struct Told {
  std::map<void*, std::vector<Motion>> moves;
  std::vector<void*> failed;
  std::vector<int> statuses;
  int reports = 0;
};

inline Told told;

struct Refused {};  // thrown when constraints cannot hold, as callers do

inline void HearMove(const double (*m)[4], void* key) {
  auto row = [&](int i) { return Point(m[i][0], m[i][1], m[i][2]); };
  told.moves[key].push_back({row(0), row(1), row(2), {m[0][3], m[1][3], m[2][3]}});
}

inline QOR_CONTINUE_SOLVE HearFailure(void*, int& count, void**& keys, QOR_dim_status*& statuses) {
  ++told.reports;
  told.failed.assign(keys, keys + count);
  told.statuses.assign(statuses, statuses + count);
  delete[] std::exchange(keys, nullptr);
  delete[] std::exchange(statuses, nullptr);
  throw Refused();
}

class Session {
 public:
  Session() {
    QORSolverSession::Reserve(0.001, 1000.0000000000001, 1);
    SetQORSolverTransform(HearMove);
    SetQORSolverConstraintStatus(HearFailure);
    SetQORSolverReserveConstraint([](void* key) { Hold(static_cast<Key*>(key)); });
    for (auto set : {SetQORSolverFreeConstraint, SetQORSolverFreeNode, SetQORSolverFreeLeaf})
      set([](void* key) { --static_cast<Key*>(key)->references; });
    root = new QORSolverSet(Hold(NewKey()));
  }

  ~Session() { QORSolverSession::Release(); }

  Key* NewKey() { return keys.emplace_back(std::make_unique<Key>()).get(); }

  // A rigid body with a key of its own.
  QORSolverSet* NewBody(int fixed = 0) {
    auto* body = new QORSolverSet(Hold(NewKey()));
    body->SetFix(fixed);
    root->AddNode(body);
    return body;
  }

  template <class Leaf>
  QORSolverNode* Add(QORSolverSet* body, const Point& p, const Point& d = {}, double size = 0) {
    bool round = std::is_same_v<Leaf, QORSolverSphere>;
    double numbers[] = {p.x, p.y, p.z, round ? size : d.x, d.y, d.z, size};
    auto* leaf = new Leaf(Hold(NewKey()), numbers);
    body->AddNode(leaf);
    return leaf;
  }

  QORSolverNode* AddPoint(QORSolverSet* body, const Point& p) { return Add<QORSolverPoint>(body, p); }

  QORSolverNode* AddLine(QORSolverSet* body, const Point& p, const Point& d) { return Add<QORSolverLine>(body, p, d); }

  QORSolverNode* AddPlane(QORSolverSet* body, const Point& p, const Point& n) {
    return Add<QORSolverPlane>(body, p, n);
  }

  QORSolverConstraint* Tie(int type, QORSolverNode* a, QORSolverNode* b, std::optional<double> value = {}) {
    auto* constraint = new QORSolverConstraint(NewKey(), type, a, b);
    if (value) constraint->SetValue(*value);
    root->Activate(constraint, 1);
    return constraint;
  }

  // Both turn about the same upright line and keep their height.
  void Hinge(QORSolverSet* a, QORSolverSet* b, const Point& at) {
    const Point up(0, 0, 1);
    Tie(QORSolverCoincidence, AddLine(a, at, up), AddLine(b, at, up));
    Tie(QORSolverCoincidence, AddPlane(a, at, up), AddPlane(b, at, up))->SetAlign(1);
  }

  void Solve() {
    told = {};
    root->Evaluate(QORSolverSet::Solution);
  }

  // The constraints that cannot hold, by number; empty when all hold.
  std::vector<int> Clashes(const std::vector<QORSolverConstraint*>& constraints) {
    std::vector<int> clashes;
    try {
      Solve();
    } catch (Refused) {
      for (size_t i = 0; i < constraints.size(); ++i)
        if (std::count(told.failed.begin(), told.failed.end(), constraints[i]->GetKey())) clashes.push_back(int(i));
      if (clashes.size() < told.failed.size()) clashes.push_back(-1);
    }
    return clashes;
  }

  QORSolverSet* root;
  std::vector<std::unique_ptr<Key>> keys;
};

struct Read {
  explicit Read(const QORSolverConstraint* constraint) {
    constraint->GetInformation(type, specified, current, orientation, side, invalid, several, extra);
  }

  int type, orientation, side, invalid, several, extra;
  double specified, current;
};

inline void Throw(QORSolverSet* body, const Motion& motion) {  // its leaves, as if they had been loaded there
  for (QORSolverNode* leaf : body->GetChildren()) {
    const double* m = leaf->GetMath();
    Point p = motion({m[0], m[1], m[2]}), d = motion.Turn({m[3], m[4], m[5]});
    bool sphere = leaf->GetType() == QORSolverTypeSphere;
    double moved[7] = {p.x, p.y, p.z, sphere ? m[3] : d.x, d.y, d.z, m[6]};
    leaf->SetMath(moved);
  }
}

// Bodies that are tied as they stand, then thrown about: a solution exists.
struct Puzzle {
  Puzzle(unsigned seed, int count, double turn, double shift) : random(seed) {
    std::vector<QORSolverSet*> bodies = {session.NewBody(1)};
    for (int i = 0; i < count; ++i) {
      bodies.push_back(session.NewBody());
      for (int ties = Choose(4) + 1; ties > 0; --ties) Connect(bodies[Choose(int(bodies.size()) - 1)], bodies.back());
    }
    for (size_t i = 1; i < bodies.size(); ++i) {
      Motion thrown = Motion::Rotation(Number(0, turn) * Direction(), Somewhere());
      thrown.shift = thrown.shift + Number(0, shift) * Direction();
      Throw(bodies[i], thrown);
    }
  }

  bool IsSolved() {
    try {
      session.Solve();
    } catch (Refused) {
      return false;
    }
    return std::ranges::all_of(ties, [](auto* tie) { return Read(tie).invalid == 0; });
  }

  Session session;
  std::vector<QORSolverConstraint*> ties;

 private:
  int Choose(int count) { return int(random() % count); }

  double Number(double from, double to) { return std::uniform_real_distribution(from, to)(random); }

  Point Somewhere() { return {Number(-50, 50), Number(-50, 50), Number(-50, 50)}; }

  Point Direction() { return solver::Unit(Somewhere()); }

  void Connect(QORSolverSet* a, QORSolverSet* b) {
    Point p = Somewhere(), d = Direction(), e = solver::Unit(Cross(d, Direction())), q = p + Number(-50, 50) * e;
    int sense = Choose(2) ? 1 : -1;
    auto tie = [&](int type, QORSolverNode* first, QORSolverNode* second, std::optional<double> value = {}) {
      ties.push_back(session.Tie(type, first, second, value));
      return ties.back();
    };
    switch (Choose(8)) {
      case 0:
        return tie(QORSolverCoincidence, session.AddPlane(a, p, d), session.AddPlane(b, q, sense * d))->SetAlign(sense);
      case 1: {
        double gap = Number(0, 40);
        auto* distance =
            tie(QORSolverDistance, session.AddPlane(a, p, d), session.AddPlane(b, q + sense * gap * d, sense * d), gap);
        distance->SetHalfSpace(sense, 1);
        return distance->SetAlign(sense);
      }
      case 2:
        return tie(QORSolverCoincidence, session.AddLine(a, p, e), session.AddLine(b, q, sense * e))->SetAlign(sense);
      case 3:
        return void(tie(QORSolverCoincidence, session.AddPoint(a, p), session.AddPoint(b, p)));
      case 4:
        return void(tie(QORSolverCoincidence, session.AddPoint(a, q), session.AddLine(b, p, e)));
      case 5:
        return void(tie(QORSolverPerpendicular, session.AddLine(a, p, d), session.AddLine(b, Somewhere(), e)));
      case 6:
        return void(tie(QORSolverDistance, session.AddPoint(a, p), session.AddPoint(b, q), Length(q - p)));
      case 7:
        return tie(QORSolverTangency, session.AddPlane(a, p, d), session.Add<QORSolverCylinder>(b, q + 5 * d, e, 5))
            ->SetOrientation(-1);
    }
  }

  std::mt19937 random;
};
}  // namespace trial
