"""The stunts. Each is one pose, which its clips go into, sway in and leave. They are made for the riding camera: what
tells one from another must stand out of the rider's outline as seen from behind."""

from .postures import HOLDS, flying
from .riders import FOREARM, HIPS, SHOULDER, SIDES, UPPER_ARM, WAIST
from .shapes import *

ARCHETYPES = {"Street": ("Courier", "Ironside"), "Cross": ("Wasp", "Dunlin"), "Sport": ("Thunderhead", "Nightjar")}
ENTER_SECONDS, LOOP_SECONDS, EXIT_SECONDS = 0.26, 0.7, 0.22
REACH = 0.88 * (UPPER_ARM + FOREARM)  # from the shoulders to the grips, as seen from the side
OVERSHOOT = 1.08
BIKE_PIVOT = (0, 0.85, 0)  # what a bike swings about


def arm(side, swing, spread, elbow=-8):
    """A hand off its grip. Degrees: swung back, spread from the body, and bent."""
    sign = dict(SIDES)[side]
    return {side + "Arm": (swing, 0, sign * spread), side + "Forearm": (elbow, 0, 0), "IKWeightHand" + side[0]: 0}


def leg(side, swing, spread, knee=6, twist=0):
    sign = dict(SIDES)[side]
    return {side + "Thigh": (swing, sign * twist, sign * spread), side + "Shin": (knee, 0, 0), "IKWeightFoot" + side[0]: 0}


def both(limb, *angles):
    return limb("Left", *angles) | limb("Right", *angles)


def torso(hips, chest=(0, 0, 0), head=(0, 0, 0), shift=None):
    return {"Hips": hips, "Chest": chest, "Head": head, **({"Shift": shift} if shift else {})}


def on_the_bars(grips, pitch, arms, head):
    """A straight body, pitched that far, on arms that rise from the grips at that angle above the way back."""
    shoulders = (0, grips[1] + REACH * math.sin(math.radians(arms)), grips[2] - REACH * math.cos(math.radians(arms)))
    return torso((pitch, 0, 0), head=(head, 0, 0), shift=add(shoulders, pitched((0, HIPS - SHOULDER, 0), pitch)))


def within_reach(pose, grips):
    """Moved towards the grips until a hand that holds on gets there."""
    hips, chest = pose["Hips"][0], pose["Chest"][0]
    shoulders = add(pose["Shift"], add(pitched((0, WAIST - HIPS, 0), hips), pitched((0, SHOULDER - WAIST, 0), hips + chest)))
    way = (0, grips[1] - shoulders[1], grips[2] - shoulders[2])
    share = max(1 - REACH / math.hypot(*way), 0) if pose["IKWeightHandR"] else 0
    return pose | {"Shift": add(pose["Shift"], tuple(share * part for part in way))}


def stunts(grips):
    """By code: the rider's pose, what the sway adds to it, and the bike's pitch, yaw and roll. `grips` is their way from the seat."""
    return {
        "one_hander": (torso((14, -12, -6), (6, -22, -8), (-14, -35, 0), (0.03, 0.2, 0.14)) | arm("Left", 0, 150),
                       {"LeftArm": (0, 0, 16)}, (-4, 6, -14)),
        "can_can": (torso((20, 0, -32), (16, 0, 22), (-28, 0, 10), (-0.1, 0.34, 0.12)) | leg("Left", -28, 78) | leg("Right", -50, -52),
                    {"LeftThigh": (0, 0, -9), "RightThigh": (0, 0, 9)}, (0, -8, -20)),
        "no_hander": (torso((-6, 0, 0), (-10, 0, 0), (-8, 0, 0), (0, 0.18, 0.08)) | both(arm, 8, 98),
                      {"LeftArm": (0, 0, -9), "RightArm": (0, 0, 9)}, (-14, 0, 0)),
        "heel_clicker": (torso((-14, 0, 0), (62, 0, 0), (-30, 0, 0), (0, 0.42, 0.2)) | both(leg, -146, 46)
                         | {"LeftShin": (0, 0, 52), "RightShin": (0, 0, -52)},
                         {"LeftShin": (0, 0, 12), "RightShin": (0, 0, -12)}, (6, 0, 0)),
        "seat_stand": (torso((2, 0, 0), (-4, 0, 0), (-6, 0, 0), (0, 0.8, 0.02)) | both(arm, 0, 138) | both(leg, -10, -1, 16),
                       {"Chest": (0, 0, 6)}, (-3, 0, 0)),
        "swallow": (on_the_bars(grips, 104, 54, -75) | both(leg, 24, 28, 24),
                    {"LeftThigh": (0, 0, -8), "RightThigh": (0, 0, 8)}, (-10, 0, 0)),
        "no_footer": (torso((24, 0, 0), (22, 0, 0), (-38, 0, 0), (0, 0.3, 0.08)) | both(leg, -30, 80),
                      {"LeftThigh": (0, 0, -8), "RightThigh": (0, 0, 8)}, (0, 0, 0)),
        "handstand": (on_the_bars(grips, 160, 92, -55) | both(leg, 14, 3, 10),
                      {"LeftThigh": (12, 0, 0), "RightThigh": (-12, 0, 0)}, (10, 0, 0)),
        "tabletop": (torso((22, 28, 38), (12, -10, -16), (-26, -18, -18), (-0.12, 0.1, 0)), {"Head": (0, -8, 0)}, (0, 32, 58)),
    }


def mixed(start, end, share):
    if isinstance(start, dict):
        return {key: mixed(value, end.get(key, value), share) for key, value in start.items()}
    return tuple(mixed(a, b, share) for a, b in zip(start, end)) if isinstance(start, tuple) else start + (end - start) * share


def rider_clip(poses):
    """From poses by their seconds."""
    def keys(name):
        return [(time, *pose[name]) for time, pose in poses.items()]

    joints = [{"Joint": name, "Rotation": keys(name)} for name in poses[0] if name != "Shift" and name not in HOLDS]
    joints[0]["Position"] = keys("Shift")
    holds = [{"Parameter": name, "Value": [(time, min(max(pose[name], 0), 1)) for time, pose in poses.items()]} for name in HOLDS]
    return {"Joints": joints, "Parameters": holds}


def bike_clip(turns):
    def shift(turn):
        pitch, yaw, roll = turn
        x, y, z = pitched((-BIKE_PIVOT[1] * math.sin(math.radians(roll)), BIKE_PIVOT[1] * math.cos(math.radians(roll)), 0), pitch)
        sine, cosine = math.sin(math.radians(yaw)), math.cos(math.radians(yaw))
        return -(x * cosine + z * sine), BIKE_PIVOT[1] - y, x * sine - z * cosine

    return {"Joints": [{"Joint": "Root", "Rotation": [(time, *turn) for time, turn in turns.items()],
                        "Position": [(time, *shift(turn)) for time, turn in turns.items()]}]}


def phases(clip, rest, held, swayed):
    def of(poses, **more):
        return {"Type": "AnimationClip", **more, **clip(poses)}

    def way(seconds, *shares):
        return {seconds * step / (len(shares) - 1): mixed(rest, held, share) for step, share in enumerate(shares)}

    return {"EnterClip": of(way(ENTER_SECONDS, 0, 0.65, OVERSHOOT, 1)),
            "LoopClip": of({0: held, LOOP_SECONDS / 2: swayed, LOOP_SECONDS: held}, Loop=True, Eased=True),
            "ExitClip": of(way(EXIT_SECONDS, 1, 0.4, 0))}


def write_stunts(all_bikes):
    for archetype, names in ARCHETYPES.items():
        first, second = (bike for bike in all_bikes if bike.name in names)
        rest = mixed(flying(first), flying(second), 0.5)
        # The lower of the two: arms can bend for grips that are nearer, but not grow.
        grips = min((tuple(w - p for w, p in zip(bike.wrist(), bike.pelvis)) for bike in (first, second)), key=lambda way: way[1])
        listed = []
        for code, (pose, sway, turn) in stunts(grips).items():
            held = within_reach(rest | pose, grips)
            swayed = held | {joint: add(held[joint], more) for joint, more in sway.items()}
            listed.append({"StuntCode": code, "CharacterClips": phases(rider_clip, rest, held, swayed),
                           "BikeClips": phases(bike_clip, (0, 0, 0), turn, add(turn, (-2, 0, 1.5)))})
        write(f"BikeArchetypes/{archetype}.asset", {"Type": "BikeTypePreset", "StuntAnimations": listed})
