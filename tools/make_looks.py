#!/usr/bin/env python3
"""Writes the models of bikes and riders: assets/meshes/bikes and riders, the skins that show them, their animators,
each bike's riding postures, the stunts; and those of cars and pedestrians.
The models themselves are in tools/looks; docs/looks.md explains them. The same script always gives the same files.
"""

import sys

sys.dont_write_bytecode = True

from looks import animators, bikes, cars, postures, riders, stunts, walkers

all_bikes = [make() for make in bikes.ALL]
for bike in all_bikes:
    bike.write()
    postures.write_postures(bike)
for gender in ("Male", "Female"):
    riders.write_rider(gender)
animators.write_animators(postures.poses_on(bikes.wasp()), postures.HOLDS)
stunts.write_stunts(all_bikes)
for make in cars.ALL:
    make().write()
walkers.write_walkers()
