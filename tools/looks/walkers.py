"""The pedestrians: one light figure in many clothes, and its walk."""

from .shapes import *

HIPS, KNEE, SHOULDER = 0.92, 0.5, 1.42  # heights
HIP_X, SHOULDER_X = 0.095, 0.225
SIDES = (("Left", -1), ("Right", 1))
PALE, TAN, BROWN, DARK = "#f0c8a8", "#d9a277", "#a86f48", "#6f4630"

# name: height, skin, hair, top, legs, and what else sets the figure apart
PEOPLE = {
    "Clerk": (1.03, PALE, "#3a2a20", "#39445e", "#39445e", {"case"}),
    "Student": (0.99, BROWN, "#17130f", "#e0b23a", "#35507e", {"backpack"}),
    "Shopper": (0.95, TAN, "#5a3420", "#d9506a", "#f0e6d2", {"skirt", "long hair", "bag"}),
    "Docker": (1.05, DARK, "#17130f", "#f2761b", "#2e3a4c", {"cap", "stout"}),
    "Tourist": (1.0, PALE, "#c9a05a", "#3fb6c4", "#d8c79c", {"shorts", "short sleeves", "hat"}),
    "Runner": (0.96, DARK, "#17130f", "#b5e04a", "#23252c", {"shorts", "short sleeves", "long hair"}),
    "Grandfather": (0.96, PALE, "#d5d5d2", "#7d6a4e", "#55585e", {"hat", "stout"}),
    "Grandmother": (0.91, TAN, "#e2e0dc", "#7a5aa0", "#3b3348", {"skirt", "bag"}),
    "Sailor": (1.02, TAN, "#2a1d16", "#f3f1ea", "#1f3a66", {"cap", "short sleeves"}),
    "Painter": (0.97, PALE, "#b4502a", "#2f7d5b", "#5b86b8", {"long hair", "backpack"}),
    "Waitress": (0.97, BROWN, "#1e1612", "#f3f1ea", "#b3302c", {"skirt", "long hair", "short sleeves"}),
    "Schoolboy": (0.76, TAN, "#4a3020", "#c9362f", "#35507e", {"shorts", "backpack", "cap"}),
}


def skeleton():
    bones = [("Hips", "", (0, HIPS, 0))]
    for side, sign in SIDES:
        bones += [(side + "Arm", "Hips", (sign * SHOULDER_X, SHOULDER, 0)), (side + "Thigh", "Hips", (sign * HIP_X, HIPS, 0)),
                  (side + "Shin", side + "Thigh", (sign * HIP_X, KNEE, 0))]
    return [{"Name": name, "Parent": parent, "Position": at} for name, parent, at in bones]


def model(skin, hair, top, legs, traits):
    figure = Model()
    skin, hair, top, legs = map(cloth, (skin, hair, top, legs))
    waist = 0.4 if "stout" in traits else 0.3

    def column(color, sections, x=0, sides=6, **more):
        figure.column(color, sections, 0.85, x, steps=1, sides=sides, **more)

    with figure.all(Bone="Hips"):
        column(top, [(0.93, 0, waist + 0.05, waist * 0.75), (1.12, 0, waist, waist * 0.75), (1.4, 0, 0.41, 0.23), (1.48, 0, 0.24, 0.15)], sides=8)
        column(legs, [(0.55, 0, 0.46, 0.42), (0.96, 0, 0.33, 0.23)] if "skirt" in traits else [(0.8, 0, 0.34, 0.19), (0.95, 0, 0.33, 0.21)], sides=8)
        figure.box(skin, (0, 1.5, 0), (0.09, 0.08, 0.09))
        figure.ball(skin, (0, 1.625, 0.012), (0.098, 0.118, 0.105), sides=8)
        figure.ball(hair, (0, 1.66, -0.018), (0.108, 0.1, 0.11), sides=8)
        figure.shape("Panel", cloth("#2a211c"), 0, Position=(0.037, 1.635, 0.113), Size=(0.022, 0.022, 0), Rotation=(0, 180, 0), Mirror=True)
        if "long hair" in traits:
            figure.box(hair, (0, 1.53, -0.085), (0.19, 0.28, 0.08))
        if "hat" in traits:
            figure.drum(cloth("#d8c79c"), (0, 1.7, 0), 0.19, 0.015, sides=8)
            figure.drum(cloth("#d8c79c"), (0, 1.75, 0), 0.11, 0.1, sides=8)
        if "cap" in traits:
            figure.drum(legs, (0, 1.73, -0.005), 0.112, 0.08, sides=8)
            figure.box(legs, (0, 1.7, 0.13), (0.16, 0.015, 0.12))
        if "backpack" in traits:
            figure.box(cloth("#2b2f3a"), (0, 1.22, -0.18), (0.28, 0.38, 0.16))

    for side, sign in SIDES:
        with figure.all(Bone=side + "Arm"):
            x = sign * SHOULDER_X
            column(top, [(1.16, -0.01, 0.09, 0.1), (1.45, 0, 0.11, 0.12)], x)
            column(skin if "short sleeves" in traits else top, [(0.93, 0.05, 0.065, 0.07), (1.18, -0.01, 0.085, 0.09)], x)
            figure.box(skin, (x, 0.885, 0.06), (0.05, 0.1, 0.07))
            if sign > 0 and traits & {"case", "bag"}:
                figure.box(cloth("#3b2a1e" if "case" in traits else "#e9dcb8"), (x + 0.03, 0.69, 0.06), (0.09, 0.3, 0.38))
        x = sign * HIP_X
        column(skin if "skirt" in traits else legs, [(KNEE - 0.03, 0, 0.12, 0.13), (HIPS, 0, 0.16, 0.18)], x, Bone=side + "Thigh")
        column(skin if traits & {"skirt", "shorts"} else legs, [(0.06, 0, 0.085, 0.09), (KNEE + 0.02, 0, 0.115, 0.125)], x, Bone=side + "Shin")
        figure.box(plastic("#2a2624"), (x, 0.04, 0.05), (0.1, 0.08, 0.25), Bone=side + "Shin")
    return figure.shapes


def gait(seconds, swing):
    """Two steps in that time, with the thighs swinging by so many degrees."""
    def keys(value):
        return [[seconds * i / 8, *value(2 * math.pi * i / 8)] for i in range(9)]

    joints = [{"Joint": "Hips", "Position": keys(lambda a: (0, HIPS - swing * 0.0007 * (1 + math.cos(2 * a)), 0))}]
    for side, sign in SIDES:
        joints += [{"Joint": side + "Thigh", "Rotation": keys(lambda a: (sign * swing * math.cos(a) - swing * 0.2, 0, 0))},
                   {"Joint": side + "Shin", "Rotation": keys(lambda a: (swing * (0.2 + 1.7 * max(0, sign * math.sin(a + 0.6))), 0, 0))},
                   {"Joint": side + "Arm", "Rotation": keys(lambda a: (-sign * swing * 0.8 * math.cos(a), 0, sign * 4))}]
    return {"Type": "AnimationClip", "Loop": True, "Joints": joints}


def write_walkers():
    blend = [{"Clip": "Stand"}, {"Clip": "Stroll", "At": 1}, {"Clip": "Hurry", "At": 2}]
    write("animations/Pedestrian", {
        "Type": "AnimatorController",
        "Clips": {"Stand": gait(1.2, 0), "Stroll": gait(1.2, 20), "Hurry": gait(0.85, 28)},
        "Parameters": [{"Name": "Speed"}, {"Name": "IsMoving", "Kind": "Bool"}],
        "Layers": [{"States": [
            {"Name": "Walking", "BlendBy": "Speed", "Blend": blend, "Transitions": [{"To": "Standing", "When": ["!IsMoving"], "Duration": 0.3}]},
            {"Name": "Standing", "Clip": "Stand", "Transitions": [{"To": "Walking", "When": ["IsMoving"], "Duration": 0.2}]}]}]})
    for name, (height, *looks) in PEOPLE.items():
        mesh = write_mesh(f"meshes/pedestrians/{name}", model(*looks), Skeleton=skeleton())
        body = node("Body", Scale=(height,) * 3, components=[{"Type": "SkinnedVisual", "Mesh": mesh}])
        write(f"templates/traffic/pedestrians/{name}", node(name, body, Template="templates/traffic/Pedestrian"))
