"""How a rider sits on each bike. The torso bends until the hands reach the grips; the limbs are left to the solver."""

from .riders import FOREARM, HIPS, SHOULDER, SHOULDER_X, SIDES, UPPER_ARM, WAIST
from .shapes import *

HIPS_SHARE = 0.45  # of the torso's bend; the rest is the chest's
HEAD_SHARE = 0.85  # of it that the head takes back, to keep the eyes on the road
FLY_SHIFT, FLY_CROUCH = (0, 0.16, 0.02), 0.04  # in the air: the way from the seat, and the share by which the arms reach less
HOLDS = ("IKWeightHandL", "IKWeightHandR", "IKWeightFootL", "IKWeightFootR", "IKWeightPelvis")


def bend_for(bike, shift, reach):
    """The degrees at which the wrist is that share of the arm's length from the shoulder."""
    def distance(bend):
        shoulder = add(pitched((SHOULDER_X, WAIST - HIPS, 0), bend * HIPS_SHARE), pitched((0, SHOULDER - WAIST, 0), bend))
        return math.dist(add(add(bike.pelvis, shift), shoulder), bike.wrist())

    return next((bend for bend in range(-10, 85) if distance(bend) <= reach * (UPPER_ARM + FOREARM)), 85)


def seated(bike, shift, reach, roll=0):
    """The turn of each joint."""
    bend = bend_for(bike, shift, reach)
    turns = {"Hips": (bend * HIPS_SHARE, 0, roll), "Chest": (bend * (1 - HIPS_SHARE), 0, -1.5 * roll), "Head": (-bend * HEAD_SHARE, 0, roll / 2)}
    for side, sign in SIDES:
        turns |= {side + "Arm": (-45, 0, sign * 15), side + "Forearm": (-35, 0, 0),
                  side + "Thigh": (-70 - bend * HIPS_SHARE, sign * 15, 0), side + "Shin": (95, 0, 0)}
    return turns


def flying(bike):
    """Where stunts begin and end."""
    return seated(bike, FLY_SHIFT, bike.reach[0] - FLY_CROUCH) | {"Shift": FLY_SHIFT} | dict.fromkeys(HOLDS, 1)


def pose(bike, shift, reach, roll=0, foot_down=0):
    joints = [{"Joint": joint, "Rotation": [(0, *turn)]} for joint, turn in seated(bike, shift, reach, roll).items()]
    joints[0]["Position"] = [(0, *shift)]
    values = {**dict.fromkeys(HOLDS, 1), "FootDown": foot_down}
    return {"Type": "AnimationClip", "Joints": joints, "Parameters": [{"Parameter": name, "Value": [(0, value)]} for name, value in values.items()]}


def lean(bike, side, sign):
    """Added to the seat: the rider hangs into the turn with the inner knee out, and keeps the head upright."""
    hang = bike.hang * sign
    return {"Type": "AnimationClip", "Joints": [
        {"Joint": "Hips", "Position": [(0, 0.085 * hang, -0.012 * bike.hang, 0)], "Rotation": [(0, 2, 0, -7 * hang)]},
        {"Joint": "Chest", "Rotation": [(0, 5 * bike.hang, 7 * hang, -5 * hang)]},
        {"Joint": "Head", "Rotation": [(0, -4, 12 * sign, 14 * sign + 10 * hang)]},
        {"Joint": side + "KneeHint", "Position": [(0, 0.75 * hang * bike.hang, -0.1 * bike.hang, 0)]}]}


def poses_on(bike):
    at_ease, tucked = bike.reach
    # The higher the seat, the farther the rider slips off it to reach the ground.
    slip = max(0.02, (bike.pelvis[1] - 0.84) * 0.75)
    return {"Halt": pose(bike, (-slip, -slip * 0.55, 0.02), at_ease, 3 + slip * 45, 1),
            "Sit": pose(bike, (0, 0, 0), at_ease),
            "Tuck": pose(bike, bike.tuck_shift, tucked),
            "Fly": pose(bike, FLY_SHIFT, at_ease - FLY_CROUCH),
            **{"Lean" + side: lean(bike, side, sign) for side, sign in SIDES}}


def write_postures(bike):
    write(f"animations/rider/{bike.name}", {"Type": "AnimatorController", "Base": "animations/rider/Rider", "Clips": poses_on(bike)})
