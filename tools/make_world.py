#!/usr/bin/env python3
"""Writes the world "Worlds/Varnholt": assets/meshes/world/*.json and assets/templates/world/Town.json.

A round valley. A ring road and two avenues part it into the town (north), the stunt park (south-east) and the green
with its dirt track (south-west). x is east, z is north, lengths are metres, headings degrees clockwise from north.
The same script always gives the same files.
"""

import json
import math
import random
from pathlib import Path

ASSETS = Path(__file__).resolve().parent.parent / "assets"
NOTICE = "// Written by tools/make_world.py.\n"

RING, RING_WIDTH = 190, 20
PLAZA, ISLAND = 36, 12
AVENUE_WIDTH, STREET_WIDTH, PAVEMENT = 16, 11, 4
CROSS = 92  # how far the cross streets are from the avenues
BANK, BANK_WIDTH, BANK_HEIGHT = 228, 22, 6
WALL = BANK + BANK_WIDTH + 3
PARK = (20, -128, 128, -20)  # west, south, east, north
TRACK, TRACK_RADIUS, TRACK_WIDTH = (-78, -78), 52, 12
POND_RADIUS = 11
HOUSE = 12  # the side of every house
ROUND = 96  # sides of the large circles

# Surfaces lie in steps too low to feel and high enough not to flicker.
GRASS_Y, PAVEMENT_Y, ROAD_Y = -0.04, -0.02, 0
# The materials of the ground's sections; a bike tells the kind of ground by them.
PAVED, GRASS, DIRT, SAND = range(4)
GROUND_MATERIALS = ["materials/Asphalt", "materials/Grass", "materials/Gravel", "materials/Sand"]

ASPHALT, PAVING, CONCRETE, EARTH = "#5d616c", "#cfc9bd", "#a9adb3", "#b08a5c"
WHITE, YELLOW, ORANGE, TEAL, SLATE, CREAM = "#f3efe2", "#e9c558", "#f2761b", "#2f9c94", "#39414d", "#efd9a7"
RED = "#d9543c"
GREENS, FIR_GREENS = ["#86b062", "#7ea95c"], ["#3f7f52", "#4b8d58", "#38714c"]

# The stunt park's runs from north to south, ever bolder towards the east: x and colour.
TABLES, HUMPS, BIG_TABLE, CONTAINERS, LAUNCH = 32, 50, 70, 92, 115
PARK_RUNS = [(TABLES, TEAL), (HUMPS, YELLOW), (BIG_TABLE, ORANGE), (CONTAINERS, ORANGE), (LAUNCH, ORANGE)]

dice = random.Random(12)


# Shapes and objects

def shape(kind, color, **fields):
    return {"Kind": kind, "Color": color, **fields}


def box(color, position, size, **fields):
    return shape("Box", color, Position=position, Size=size, **fields)


def band(color, inner, outer, y, center=(0, 0), sides=ROUND, **fields):
    """A flat ring, or a disc if `inner` is 0."""
    return shape("Lathe", color, Position=[center[0], y, center[1]], Outline=[[outer, 0], [inner, 0]], Sides=sides,
                 **fields)


def around(count, degrees=None):
    return {"Count": count, "Turn": [0, degrees or 360 / count, 0]}


def along(count, x=0, y=0, z=0):
    return {"Count": count, "Move": [x, y, z]}


def polar(radius, heading, center=(0, 0)):
    return (center[0] + radius * math.sin(math.radians(heading)), center[1] + radius * math.cos(math.radians(heading)))


class Frame:
    """A place and a heading to build from: `right` and `ahead` are as a rider there sees them."""

    def __init__(self, place, heading):
        self.place, self.heading = place, heading

    def at(self, right, ahead):
        return polar(right, self.heading + 90, polar(ahead, self.heading, self.place))

    def pose(self, right=0, y=0, ahead=0):
        x, z = self.at(right, ahead)
        return {"Position": [x, y, z], "Rotation": [0, self.heading % 360, 0]}

    def box(self, color, right, y, ahead, size, **fields):
        return shape("Box", color, **self.pose(right, y, ahead), Size=size, **fields)

    def step(self, ahead):
        x, z = polar(ahead, self.heading)
        return {"x": x, "z": z}

    def put(self, template, y=0):
        return {"Template": "templates/world/" + template, **self.pose(y=y)}


class Street(Frame):
    def __init__(self, place, heading, length, width, is_built_up):
        super().__init__(place, heading)
        self.length, self.width, self.is_built_up = length, width, is_built_up

    def clearance(self, point):
        east, north = point[0] - self.place[0], point[1] - self.place[1]
        sine, cosine = polar(1, self.heading)
        ahead, right = east * sine + north * cosine, east * cosine - north * sine
        return max(abs(right) - self.width / 2, -ahead, ahead - self.length)


CHORD = math.sqrt(RING**2 - CROSS**2)
STREETS = [Street(polar(PLAZA - 4, heading), heading, RING - PLAZA + 4, AVENUE_WIDTH, heading != 180)
           for heading in (0, 90, 180, 270)]
STREETS += [Street((-CHORD, CROSS), 90, 2 * CHORD, STREET_WIDTH, True)]
STREETS += [Street((x, 0), 0, CHORD, STREET_WIDTH, True) for x in (-CROSS, CROSS)]
# The dirt way from the west avenue over the pond to the ring.
POND_WAY = Street((TRACK[0], 0), 180, math.sqrt(RING**2 - TRACK[0]**2), TRACK_WIDTH, False)
# From the avenues across the grass into the stunt park; those from the north give its big jumps their run-up.
PARK_LANES = [Street((7, z), 90, 14, 20, False) for z in (-46, -102)]
PARK_LANES += [Street((x, -7), 180, 14, width, False) for x, width in ((42, 28), (93, 58))]


def road_clearance(point, besides=None):
    """How far a point is from the nearest asphalt."""
    radius = math.hypot(*point)
    streets = [street.clearance(point) for street in STREETS if street is not besides]
    return min(abs(radius - RING) - RING_WIDTH / 2, radius - PLAZA, *streets)


def playground_clearance(point):
    west, south, east, north = PARK
    park = max(west - point[0], south - point[1], point[0] - east, point[1] - north)
    track = abs(math.dist(point, TRACK) - TRACK_RADIUS) - TRACK_WIDTH / 2
    return min(park - 14, track, POND_WAY.clearance(point), math.dist(point, TRACK) - POND_RADIUS - 4)


# The ground

def ground():
    stripe = BANK / 19
    shapes = [band(GREENS[index % 2], index * stripe, (index + 1) * stripe, GRASS_Y, Material=GRASS)
              for index in range(19)]
    # What lies on top comes first, so that the pixels below it are never shaded.
    for color, y, margin in ((ASPHALT, ROAD_Y, 0), (PAVING, PAVEMENT_Y, PAVEMENT)):
        half = RING_WIDTH / 2 + margin / 2
        shapes += [band(color, RING - half, RING + half, y), band(color, 0, PLAZA + margin, y, sides=48)]
        shapes += [street.box(color, 0, y - 0.1, street.length / 2, [street.width + 2 * margin, 0.2, street.length])
                   for street in STREETS]
    west, south, east, north = PARK
    shapes.append(box(CONCRETE, [(west + east) / 2, -0.11, (south + north) / 2], [east - west, 0.2, north - south]))
    shapes += [lane.box(CONCRETE, 0, -0.11, lane.length / 2, [lane.width, 0.2, lane.length]) for lane in PARK_LANES]

    dirt_y = (GRASS_Y + PAVEMENT_Y) / 2
    shapes += [
        band(EARTH, TRACK_RADIUS - TRACK_WIDTH / 2, TRACK_RADIUS + TRACK_WIDTH / 2, dirt_y, TRACK, 48, Material=DIRT),
        POND_WAY.box(EARTH, 0, dirt_y - 0.1, POND_WAY.length / 2, [TRACK_WIDTH, 0.2, POND_WAY.length], Material=DIRT),
        band("#e6d5a3", 0, POND_RADIUS + 4, PAVEMENT_Y, TRACK, 32, Material=SAND),
        band("#4f9ccf", 0, POND_RADIUS, ROAD_Y, TRACK, 32, Material=SAND),
    ]
    # The valley's edge is a banked curve that can be ridden, and that turns a rider back.
    bank = [[BANK + BANK_WIDTH * part / 6, GRASS_Y + BANK_HEIGHT * (part / 6)**2] for part in range(6, -1, -1)]
    shapes.append(shape("Lathe", GREENS[1], Outline=[[WALL + 4, bank[0][1]]] + bank, Sides=ROUND, Material=GRASS))
    return shapes


def markings():
    def line(color, radius, width=0.25):
        return band(color, radius - width / 2, radius + width / 2, ROAD_Y)

    shapes = [line(YELLOW, RING - 0.3, 0.2), line(YELLOW, RING + 0.3, 0.2), line(WHITE, RING + RING_WIDTH / 2 - 0.6),
              line(YELLOW, ISLAND + 0.8)]
    shapes += [box(WHITE, [0, 0, RING + side * RING_WIDTH / 4], [4, 0.004, 0.2], Repeat=[around(108)])
               for side in (-1, 1)]
    shapes.append(box(WHITE, [0, 0, (ISLAND + PLAZA) / 2], [2.4, 0.004, 0.2], Repeat=[around(24)]))
    for street in STREETS:
        dashes = [ahead for ahead in range(2, int(street.length), 8) if road_clearance(street.at(0, ahead), street) > 8]
        for start in (ahead for ahead in dashes if ahead - 8 not in dashes):
            count = next(count for count in range(1, len(dashes) + 1) if start + 8 * count not in dashes)
            shapes.append(street.box(WHITE, 0, 0, start, [0.2, 0.004, 3.4], Repeat=[along(count, **street.step(8))]))
    for distance in (PLAZA + 3, RING - RING_WIDTH / 2 - 3):
        shapes.append(box(WHITE, [-6.6, 0, distance], [0.6, 0.004, 3.2], Repeat=[along(12, x=1.2), around(4)]))
    # Arrows on the run-ups of the stunt park, in the colours of the jumps that they lead to.
    for x, color in PARK_RUNS:
        strokes = [Frame((x + side * 0.9, PARK[3] - 4), 180 + side * 45) for side in (-1, 1)]
        shapes += [stroke.box(color, 0, ROAD_Y, 0, [0.7, 0.004, 3.2], Repeat=[along(4, z=-5)]) for stroke in strokes]
    # The chequered line under the gate.
    for row in range(3):
        shapes.append(box(WHITE, [row - 1, 0, -RING - 9.5 + row % 2], [1, 0.004, 1], Repeat=[along(10, z=2)]))
    return shapes


# Ramps. A profile is a side view, as points (ahead, height) from the rider's left to right.

def curve(start, length, height, bend=1.5, parts=6):
    return [[start + length * part / parts, height * (part / parts)**bend] for part in range(parts + 1)]


def slope_down(start, length, height):
    return [[2 * start + length - ahead, y] for ahead, y in reversed(curve(start, length, height, 1.3))]


def solid(frame, color, width, profile, **fields):
    outline = [[profile[0][0], -0.3]] + profile + [[profile[-1][0], -0.3]]
    return shape("Prism", color, **frame.pose(y=GRASS_Y), Outline=outline, Width=width, **fields)


def ramp(frame, color, width, profile):
    """With pale edges, which show its line from afar."""
    edges = [Frame(frame.at(side * (width / 2 + 0.2), 0), frame.heading) for side in (-1, 1)]
    return [solid(frame, color, width, profile)] + [solid(edge, WHITE, 0.4, profile) for edge in edges]


def table(frame, color, width, rise, top, height):
    """Can be taken from both ends."""
    return ramp(frame, color, width, curve(0, rise, height, 1.3) + slope_down(rise + top, rise, height))


def gap_jump(frame, width, rise, gap, height):
    take_off = ramp(frame, ORANGE, width, curve(0, rise, height, 1.3))
    return take_off + ramp(frame, TEAL, width + 3, slope_down(rise + gap, 3 * rise, 0.8 * height))


def humps(frame, color, width, count, length, height, **fields):
    profile = [[length * part / 8, height * math.sin(math.pi * part / 8)**2] for part in range(8 * count + 1)]
    return [solid(frame, color, width, profile, **fields)]


def ramps():
    shapes = table(Frame((TABLES, -52), 180), TEAL, 7, 8, 6, 1.2)
    shapes += table(Frame((TABLES, -92), 180), TEAL, 7, 8, 6, 1.2)
    shapes += humps(Frame((HUMPS, -52), 180), YELLOW, 7, 4, 12, 0.6)
    shapes += table(Frame((BIG_TABLE, -50), 180), ORANGE, 9, 14, 18, 3)
    shapes += gap_jump(Frame((CONTAINERS, -50), 180), 8, 14, 17, 3)
    shapes += [box(color, [CONTAINERS, 1, -68 - 3 * index], [7, 2, 2.4], Bevel=0.06)
               for index, color in enumerate(["#c9705a", "#5f86ad", YELLOW, "#6fa9ab"])]
    shapes += ramp(Frame((LAUNCH, -44), 180), ORANGE, 10, curve(0, 22, 6, 1.4))
    # One on each side of the south avenue, and some on the ring's outer lane.
    shapes += table(Frame((5.5, -96), 0), ORANGE, 3.6, 9, 4, 1.5)
    shapes += table(Frame((-5.5, -110), 180), TEAL, 3.6, 9, 4, 1.5)
    for heading in (45, 135, 225, 315):
        middle = Frame(polar(RING + 7.4, heading), heading - 90)
        shapes += table(Frame(middle.at(0, -13), middle.heading), ORANGE, 4, 11, 4, 1.8)
    # The green: over the pond, and humps on the dirt track.
    shapes += gap_jump(Frame((TRACK[0], TRACK[1] + POND_RADIUS + 11), 180), 7, 13, 2 * POND_RADIUS - 4, 2.8)
    for heading in (60, 120, 240, 300):
        middle = Frame(polar(TRACK_RADIUS, heading, TRACK), heading + 90)
        shapes += humps(Frame(middle.at(0, -8), middle.heading), "#a07a4e", TRACK_WIDTH, 1, 16, 1.2, Material=1)
    return shapes


# What stands

def landmarks():
    dial = {"Position": [0, 24, 3.05], "Rotation": [90, 0, 0], "Sides": 20, "Repeat": [around(4)]}
    tower = [
        shape("Lathe", PAVING, Outline=[[ISLAND, -0.05], [ISLAND - 1.5, 0.25]], Sides=32),
        shape("Lathe", GREENS[0], Outline=[[ISLAND - 1.5, 0.25], [0, 0.8]], Sides=32),
        box("#b9b0a0", [0, 1.5, 0], [7.4, 3, 7.4], Bevel=0.15),
        box("#c9705a", [0, 12, 0], [5.4, 18, 5.4]),
        box(CREAM, [2.6, 12, 2.6], [0.7, 18, 0.7], Repeat=[around(4)]),
        box(SLATE, [0, 7, 2.7], [1, 2.6, 0.1], Repeat=[along(3, y=5), around(4)]),
        box(CREAM, [0, 24, 0], [6, 6, 6]),
        box(WHITE, [0, 21, 0], [6.8, 0.5, 6.8], Repeat=[along(2, y=6)]),
        shape("Cylinder", SLATE, Radius=2.3, Height=0.1, **dial),
        shape("Cylinder", WHITE, Radius=2.05, Height=0.2, **dial),
        box(SLATE, [0, 24.7, 3.2], [0.2, 1.7, 0.06], Repeat=[around(4)]),
        box(SLATE, [-0.5, 24, 3.2], [1.2, 0.24, 0.06], Repeat=[around(4)]),
        shape("Cylinder", "#2f7f78", Position=[0, 31.7, 0], Rotation=[0, 45, 0], Radius=4.6, TopRadius=0, Height=9,
              Sides=4),
    ]
    span = RING_WIDTH + 6
    gate = [
        box(SLATE, [0, 4.5, -RING - span / 2], [0.9, 9, 0.9], Repeat=[along(2, z=span)]),
        box(ORANGE, [0, 8.6, -RING], [1.1, 2.2, span + 1.4], Bevel=0.1),
        box(WHITE, [0, 8.25, -RING - 11.2], [1.2, 0.7, 0.7], Repeat=[along(17, z=1.4)]),
        box(WHITE, [0, 8.95, -RING - 10.5], [1.2, 0.7, 0.7], Repeat=[along(16, z=1.4)]),
    ]
    return tower + gate


def barrier():
    """Shows where the boundary is, with arrows where a road leads straight at it."""
    length = 2 * math.pi * WALL / ROUND
    shapes = [Frame((0, 0), index * 360 / ROUND).box(color, 0, BANK_HEIGHT + 0.5, WALL + 0.3, [length, 1.2, 0.5],
                                                     Repeat=[around(ROUND // 2)])
              for index, color in enumerate((WHITE, RED))]
    y, z = BANK_HEIGHT + 3.2, WALL + 0.5
    shapes.append(box(RED, [0, y, z], [30, 4.2, 0.3], Repeat=[around(4)]))
    shapes += [shape("Panel", WHITE, Position=[3, y + side * 0.72, z - 0.3], Rotation=[0, 0, side * 45],
                     Size=[0.75, 2.8, 0], Mirror=True, Repeat=[along(4, x=3.2), around(4)]) for side in (-1, 1)]
    return shapes


def woods():
    shapes = []
    for index in range(230):
        heading = index * 360 / 230 + dice.uniform(-0.6, 0.6)
        x, z = polar(WALL + dice.uniform(8, 30), heading)
        height = dice.uniform(9, 17)
        shapes.append(shape("Lathe", dice.choice(FIR_GREENS), Position=[x, BANK_HEIGHT - 0.1, z], Sides=5,
                            Outline=[[height * 0.26, 0], [0, height]], Rotation=[0, dice.uniform(0, 72), 0]))
    return shapes


def hills():
    shapes = [band(GREENS[0], WALL + 3, 900, BANK_HEIGHT - 0.1, sides=ROUND)]
    for index in range(26):
        x, z = polar(dice.uniform(345, 390), 40 + index * 280 / 25)
        shapes.append(shape("Sphere", dice.choice(["#6f9f58", "#5f9153", "#7aa85d"]), Position=[x, 0, z], Sides=14,
                            Radius=dice.uniform(60, 80), Scale=[1, dice.uniform(0.35, 0.65), 1]))
    return shapes


def mountains():
    snow_line, shapes = 105, []
    for index in range(22):
        x, z = polar(dice.uniform(520, 600), 48 + index * 264 / 21)
        height, radius = dice.uniform(85, 170), dice.uniform(125, 160)
        peak = {"Position": [x, 0, z], "Rotation": [0, dice.uniform(0, 72), 0], "Sides": 5}
        rock_top = [radius * max(1 - snow_line / height, 0), min(snow_line, height)]
        shapes.append(shape("Lathe", dice.choice(["#566b7c", "#4b6074"]), Outline=[[radius, 0], rock_top], **peak))
        if height > snow_line:
            shapes.append(shape("Lathe", "#ffffff", Outline=[rock_top, [0, height]], **peak))
    return shapes


def skyline():
    """The big city to the north. Only the side that faces the valley has windows."""
    storey, shapes = 7, []
    for index in range(22):
        heading = -32 + index * 3
        frame = Frame(polar(dice.uniform(340, 470), heading), 0)
        height, side = dice.uniform(65, 135) - 1.2 * abs(heading), dice.uniform(20, 30)
        color = dice.choice(["#5d7ba6", "#7d90ad", "#4f6c96"])
        shapes.append(frame.box(color, 0, height / 2, 0, [side, height, side]))
        shapes.append(frame.box(color, 0, height + 2, 0, [side / 2, 4, side / 2]))
        shapes.append(shape("Panel", "#b4cde6", **frame.pose(0, 2 * storey, -side / 2 - 1), Size=[side - 4, 2.6, 0],
                            Repeat=[along(int(height / storey) - 2, y=storey)]))
    return shapes


def horizon():
    """Seen and never reached."""
    return barrier() + woods() + hills() + mountains() + skyline()


def boundary():
    """Thick, and far higher than any jump."""
    thickness, height, count = 20, 200, 48
    return [box(WHITE, [0, height / 2 - 10, WALL + thickness / 2], [2 * math.pi * (WALL + thickness) / count, height,
                                                                   thickness], Repeat=[around(count)])]


def houses():
    frames = []
    setback = PAVEMENT + HOUSE / 2
    for street in (street for street in STREETS if street.is_built_up):
        for side in (-1, 1):
            ahead = 0
            while ahead < street.length:
                center = street.at(side * (street.width / 2 + setback), ahead)
                is_free = all(max(abs(center[0] - x), abs(center[1] - z)) >= HOUSE + 0.6 for x, z in
                              (frame.at(0, HOUSE / 2) for frame in frames))
                if is_free and center[1] > 0 and road_clearance(center) > setback - 0.01 and \
                        PLAZA + setback + 3 < math.hypot(*center) < RING - RING_WIDTH / 2 - setback - 3:
                    frames.append(Frame(street.at(side * (street.width / 2 + PAVEMENT), ahead),
                                        street.heading + side * 90))
                ahead += 0.2
    return frames


def house_kinds(frames):
    """Tall towards the middle of the town, and never two alike side by side."""
    kind = None
    for frame in frames:
        is_central = math.hypot(*frame.place) < 105
        choices = ["Teal", "Brick", "Cream"] if is_central else ["Cream", "Rose", "Brick"]
        kind = dice.choice([choice for choice in choices if choice != kind])
        yield kind + "House"


def lamps():
    frames = [Frame(polar(RING - RING_WIDTH / 2 - 1.2, heading), heading + 180) for heading in range(5, 360, 10)]
    frames = [frame for frame in frames if min(way.clearance(frame.place) for way in STREETS + [POND_WAY]) > 2]
    frames += [Frame(polar(PLAZA + 2, heading), heading) for heading in range(0, 360, 30) if heading % 90]
    for street in STREETS:
        for index, ahead in enumerate(range(26, int(street.length) - 12, 22)):
            side = 1 if index % 2 else -1
            place = street.at(side * (street.width / 2 + 1), ahead)
            if road_clearance(place, street) > 3 and min(way.clearance(place) for way in PARK_LANES + [POND_WAY]) > 2:
                frames.append(Frame(place, street.heading + side * 90))
    return frames


def trees(house_frames):
    taken = [frame.at(0, HOUSE / 2) for frame in house_frames]
    places = [polar(RING + RING_WIDTH / 2 + 7, heading) for heading in range(3, 360, 6) if 8 < heading % 90 < 82]
    places += [(-AVENUE_WIDTH / 2 - PAVEMENT - 2, -z) for z in range(48, 175, 14)]
    places += [polar(PLAZA + PAVEMENT + 4, heading) for heading in range(0, 360, 15) if 20 < heading % 90 < 70
               and not 90 < heading < 180]
    for _ in range(520):
        place = polar(RING * math.sqrt(dice.random()), dice.uniform(0, 360))
        if road_clearance(place) > PAVEMENT + 3 and playground_clearance(place) > 5 and \
                all(math.dist(place, other) > 12 for other in taken + places):
            places.append(place)
    return [{"Template": "templates/world/" + dice.choice(["Tree", "Tree", "Fir"]), "Position": [x, GRASS_Y, z],
             "Scale": [round(dice.uniform(1.1, 1.7), 1)] * 3} for x, z in places]


# Files

def tidy(value):
    if isinstance(value, float):
        return int(round(value, 3)) if round(value, 3).is_integer() else round(value, 3)
    if isinstance(value, dict):
        return {name: tidy(member) for name, member in value.items()}
    return [tidy(item) for item in value] if isinstance(value, (list, tuple)) else value


def write(address, head, items):
    lines = ",\n".join("    " + json.dumps(tidy(item)) for item in items)
    (ASSETS / (address + ".json")).write_text(f"{NOTICE}{{ {head}: [\n{lines}\n] }}\n")


def mesh_object(name, shapes, layer, materials=None, is_solid=True, casts_shadows=True):
    address = "meshes/world/" + name
    write(address, '"Type": "ShapeMesh", "Shapes"', shapes)
    components = [{"Type": "MeshCollider", "Mesh": address}] if is_solid else []
    if materials:
        components.append({"Type": "MeshVisual", "Mesh": address, "Material": materials[0],
                           "FurtherMaterials": materials[1:], "CastsShadows": casts_shadows})
    return {"Name": name, "Layer": layer, "Components": components}


def main():
    matte = ["materials/Matte"]
    house_frames = houses()
    objects = [
        mesh_object("Ground", ground(), "Road", GROUND_MATERIALS, casts_shadows=False),
        mesh_object("Markings", markings(), "Effects", ["materials/Marking"], is_solid=False, casts_shadows=False),
        mesh_object("Ramps", ramps(), "Ramp", matte + ["materials/Gravel"]),
        mesh_object("Landmarks", landmarks(), "Building", matte),
        mesh_object("Horizon", horizon(), "Effects", matte, is_solid=False, casts_shadows=False),
        mesh_object("Boundary", boundary(), "Boundary"),
    ]
    objects += [frame.put(kind, PAVEMENT_Y) for frame, kind in zip(house_frames, house_kinds(house_frames))]
    objects += [frame.put("Lamp", PAVEMENT_Y) for frame in lamps()]
    objects += trees(house_frames)
    write("templates/world/Town", '"Name": "Town", "Static": true, "Children"', objects)


if __name__ == "__main__":
    main()
