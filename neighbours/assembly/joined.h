#pragma once
// Who joins components rigidly wants them to lie still against each other. Where one of them got another size,
// constraints between them say anew how they lie, and their joints keep that.
#include <functional>

#include "neighbours/kinematics/rigid_joints.h"
#include "products/model.h"

namespace neighbours {
// Moves the component alone until these constraints hold. False: they can't, and it stays.
using Adjust =
    std::function<bool(const QORListValQORBaseUnknown_var& constraints, const QORBaseUnknown_var& component)>;

// Each component goes along with the one that it is constrained to, so that frames keep their form, and then gives way
// to all that have their place. A body in which constraints contradict each other stays as it is.
void AdjustJoined(products::Feature& reference, const std::vector<kinematics::Body>& bodies, const Adjust& adjust);

// Joints that keep apart what constraints would bring together. Empty when all constraints cannot even hold without
// them.
QORUnicodeString ListJointsInTheWay(products::Feature& reference, const std::function<bool()>& solve);
}  // namespace neighbours
