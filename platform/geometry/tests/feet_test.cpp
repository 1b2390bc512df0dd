// What is added at the feet of walls, as far as these and the plate below reach.
#include "operations.h"

// The feet of a block were cut before, and the plate ends close to one of them. What is rounded there ends flush with
// the plate, and round each corner of the block in the middle. The volume was summed up over the distance from the
// feet.
TEST_F(Operations, FeetThatWereCutBeforeAreRoundedRoundTheCorners) {
  const QORBody_var plate = qor::CreateBox(factory, {0, -3, -10}, {100, 60, 0}),
                    block = qor::CreateBox(factory, {30, 0, 0}, {70, 20, 20}),
                    both = qor::CombineBodies(factory, qor::Combination::Add, plate, block),
                    cut = qor::ChamferEdges(factory, both,
                                            EdgesAt(both, {{50, 0, 0}, {70, 10, 0}, {50, 20, 0}, {30, 10, 0}}), 2);
  const auto feet = EdgesAt(cut, {{50, -2, 0}, {72, 10, 0}, {50, 22, 0}, {28, 10, 0}});
  EXPECT_NEAR(qor::QuickVolumeOf(qor::FilletEdges(factory, cut, feet, 5)) - qor::QuickVolumeOf(cut), 71.7441, 1e-3);
}
