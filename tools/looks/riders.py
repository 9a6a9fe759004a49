"""The two riders. They are modelled standing with hanging arms, and share their bones' names and lengths."""

from .shapes import *

HIPS, WAIST, SHOULDER, NECK = 0.93, 1.03, 1.43, 1.5  # heights
THIGH = SHIN = 0.42
UPPER_ARM, FOREARM = 0.29, 0.28
HIP_X, SHOULDER_X = 0.09, 0.19
SIDES = (("Left", -1), ("Right", 1))


def skeleton(shoulder_x):
    bones = [("Seat", "", (0, HIPS, 0)), ("Hips", "Seat", (0, HIPS, 0)), ("Chest", "Hips", (0, WAIST, 0)), ("Head", "Chest", (0, NECK, 0))]
    for side, sign in SIDES:
        arm, leg = sign * shoulder_x, sign * HIP_X
        bones += [(side + "Arm", "Chest", (arm, SHOULDER, 0)), (side + "Forearm", side + "Arm", (arm, SHOULDER - UPPER_ARM, 0)),
                  (side + "Hand", side + "Forearm", (arm, SHOULDER - UPPER_ARM - FOREARM, 0)),
                  (side + "Thigh", "Hips", (leg, HIPS, 0)), (side + "Shin", side + "Thigh", (leg, HIPS - THIGH, 0)),
                  (side + "Foot", side + "Shin", (leg, HIPS - THIGH - SHIN, 0))]
    return bones


def bend(bone, start, end):
    return {"Bone": bone, "From": (0, start, 0), "To": (0, end, 0)}


def model(is_female):
    rider = Model()
    shoulder_x, girth = (0.168, 0.88) if is_female else (SHOULDER_X, 1)
    trim, trousers = ("#e2407c", "#2a2633") if is_female else ("#f4f2ec", "#27365a")
    accent = "#e2407c" if is_female else "#f2761b"
    shell = "#2b2238" if is_female else "#f4f2ec"
    dark, boots = plastic("#1f2127"), plastic("#e9e4d8" if is_female else "#3b2a1e")
    waist, chest, hips = (0.245, 0.325, 0.345) if is_female else (0.3, 0.385, 0.335)

    rider.column(cloth(trousers), [(0.83, -0.005, 0.18, 0.12), (0.87, -0.01, hips - 0.02, 0.21), (0.94, -0.01, hips, 0.235), (1.04, 0, waist - 0.005, 0.19 * girth)], 0.75, Bone="Hips")
    with rider.all(Bone="Hips", Blend=bend("Chest", 0.98, 1.2)):
        depth = lambda metres: metres * (0.94 if is_female else 1)
        torso = [(1.0, 0, waist + 0.035, depth(0.225)), (1.1, 0, waist, depth(0.205)), (1.22, 0.008, (waist + chest) / 2, depth(0.235)),
                 (1.34, 0.01, chest, depth(0.26)), (1.43, 0, chest, depth(0.215)), (1.485, -0.005, chest * 0.68, 0.16), (1.51, -0.005, 0.13, 0.12)]
        rider.column(suit("#ffffff"), torso, 0.72, sides=16, far_sides=8)
        rider.column(dark, [(0.985, 0, waist + 0.045, depth(0.235)), (1.03, 0, waist + 0.035, depth(0.228))], 0.72, sides=16, far=False)
        # A band around the chest, and the armour down the spine.
        rider.column(plastic(trim), [(1.3, 0.01, chest - 0.002, depth(0.266)), (1.36, 0.009, chest + 0.012, depth(0.264))], 0.72, sides=16, far_sides=8)
        rider.column(plastic(accent if not is_female else "#2b2238"), [(1.265, 0.009, chest - 0.016, depth(0.256)), (1.29, 0.01, chest - 0.005, depth(0.263))], 0.72, sides=16, far=False)
        for y, z, width in ((1.075, -0.098, 0.085), (1.14, -0.098, 0.1), (1.21, -0.104, 0.115)):
            rider.box(dark, (0, y, depth(z)), (width, 0.058, 0.03), 0.012, -4)
        rider.tube(metal("#c9ced6"), [(0, y, z + d / 2 + 0.002) for y, z, _, d in torso[:-1]], 0.005, sides=4)
    with rider.all(Bone="Chest"):
        rider.drum(dark, (0, 1.515, 0), 0.066, 0.08, 8, bevel=0.015, sides=10)

    with rider.all(Bone="Head"):
        center = (0, 1.645, 0.012)
        rider.ball(lacquer(shell), center, (0.126, 0.135, 0.146), sides=18, far_sides=7)
        rider.column(lacquer(shell), [(1.52, 0.05, 0.15, 0.23), (1.55, 0.042, 0.21, 0.29), (1.6, 0.028, 0.24, 0.295), (1.64, 0.012, 0.24, 0.27)], 0.95, sides=18, far=False)
        rider.column(dark, [(1.51, 0.05, 0.14, 0.22), (1.527, 0.048, 0.172, 0.255)], 0.95, sides=16, far=False)
        visor = [(1.6, 0.078, 0.2, 0.2), (1.615, 0.064, 0.25, 0.232), (1.665, 0.052, 0.257, 0.236), (1.705, 0.05, 0.23, 0.205), (1.72, 0.055, 0.17, 0.16)]
        rider.column(metal("#f0a43a") if is_female else lacquer("#141c30"), visor, 0.9, sides=18)
        ridge = lambda start, end, lift: [(0, center[1] + (0.135 + lift) * math.sin(a), center[2] + (0.148 + lift) * math.cos(a))
                                          for a in (math.radians(start + (end - start) * i / 9) for i in range(10))]
        rider.band(lacquer(accent), ridge(36, 205, -0.003), 0.075, 0.02)
        rider.box(lacquer(accent), (0, 1.565, 0.178), (0.05, 0.05, 0.024), 0.01)
        if is_female:
            hair = cloth("#c9772e")
            rider.ball(cloth(accent), (0, 1.535, -0.118), 0.026, sides=8)
            rider.column(hair, [(1.55, -0.11, 0.04, 0.04), (1.49, -0.145, 0.075, 0.06), (1.41, -0.16, 0.08, 0.055), (1.32, -0.158, 0.045, 0.035), (1.26, -0.15, 0.008, 0.008)], 1, sides=8, Blend=bend("Chest", 1.54, 1.44))

    def limb(color, x, sections, **more):
        rider.column(color, [(y, z, width * girth, depth * girth) for y, z, width, depth in sections], 0.95, x, sides=12, far_sides=4, **{"far": True, **more})

    for side, sign in SIDES:
        x = sign * shoulder_x
        with rider.all(Bone=side + "Arm"):
            limb(plastic(trim), x, [(1.488, 0, 0.03, 0.04), (1.47, 0, 0.1, 0.11), (1.42, 0, 0.136, 0.146), (1.34, 0, 0.128, 0.138)], far=False)
            limb(suit("#ffffff"), x, [(1.43, 0, 0.118, 0.126), (1.3, 0, 0.116, 0.126), (1.14, 0, 0.098, 0.102)])
        with rider.all(Bone=side + "Forearm"):
            rider.ball(suit("#ffffff"), (x, 1.14, 0), 0.051 * girth, sides=12, far=False)
            rider.ball(dark, (x, 1.11, -0.028 * girth), (0.04 * girth, 0.062, 0.034), sides=8, far=False)
            limb(suit("#ffffff"), x, [(1.14, 0, 0.096, 0.098), (1.05, 0, 0.1, 0.102), (0.9, 0, 0.07, 0.072)])
            rider.drum(dark, (x, 0.895, 0), 0.036 * girth, 0.085, sides=10, TopRadius=0.047 * girth)
        with rider.all(Bone=side + "Hand"):
            rider.box(dark, (x, 0.805, 0.004), (0.088 * girth, 0.115, 0.066), 0.026)
            rider.box(plastic(accent), (x, 0.795, 0.036), (0.066 * girth, 0.035, 0.014), 0.006)

        x = sign * HIP_X
        with rider.all(Bone=side + "Thigh"):
            rider.ball(cloth(trousers), (x, HIPS, -0.004), (0.088, 0.095, 0.1), sides=10, far=False)
            limb(cloth(trousers), x, [(0.93, 0, 0.185, 0.2), (0.76, 0.004, 0.172, 0.185), (0.51, 0, 0.124, 0.13)])
            rider.tube(cloth(trim), [(x + sign * width * girth, y, 0) for y, width in ((0.9, 0.088), (0.76, 0.082), (0.54, 0.061))], 0.01, sides=4)
        with rider.all(Bone=side + "Shin"):
            rider.ball(cloth(trousers), (x, 0.51, 0), 0.066 * girth, sides=10, far=False)
            rider.ball(dark, (x, 0.485, 0.035), (0.054 * girth, 0.075, 0.045), sides=8, far=False)
            limb(cloth(trousers), x, [(0.51, 0, 0.12, 0.125), (0.39, -0.008, 0.122, 0.135), (0.28, -0.004, 0.1, 0.11)])
            limb(boots, x, [(0.32, -0.005, 0.122, 0.135), (0.2, 0, 0.104, 0.114), (0.08, 0, 0.096, 0.108)])
        with rider.all(Bone=side + "Foot"):
            outline = [(-0.068, 0.02, 0.09, 0.05), (-0.04, 0.012, 0.135, 0.092), (0.04, 0.012, 0.125, 0.096), (0.13, 0.012, 0.075, 0.1), (0.19, 0.015, 0.055, 0.06)]
            rider.hull(boots, outline, 0.6, sides=10, Position=(x, 0, 0), far_sides=4)
            rider.box(dark, (x, 0.011, 0.06), (0.098, 0.022, 0.26), 0.008)
    return rider, skeleton(shoulder_x)


JACKETS = {"Female": "#f1eee6", "Male": "#149db4"}


def write_rider(gender):
    """The meshes, and the skin that lays them over templates/riders/Skin."""
    rider, bones = model(gender == "Female")
    listed = [{"Name": name, "Parent": parent, "Position": at} for name, parent, at in bones]
    paths = {"": "#Body"}
    for name, parent, _ in bones:
        paths[name] = f"{paths[parent]}/{name}"

    def visual(level, shapes, **members):
        return [{"Type": "SkinnedVisual", "Mesh": write_mesh(f"meshes/riders/{gender}{level}", shapes, Skeleton=listed), **members}]

    coarser = [node(level, components=visual(level, shapes, Bones=[paths[name] for name, _, _ in bones]))
               for level, shapes in (("Middle", middle(rider.shapes)), ("Far", coarse(rider.shapes)))]
    write(f"templates/riders/{gender}", node(gender, node("Body", *coarser, components=visual("", near(rider.shapes))), Template="templates/riders/Skin",
                                            components=[{"Type": "PlayerCharacterSkin", "GenderType": gender, "Jacket": JACKETS[gender]}]))
