"""Short ways to write the shapes of a ShapeMesh, and to put assets into files. x is right, y up, z forward; metres."""

import json
import math
from contextlib import contextmanager
from pathlib import Path

ASSETS = Path(__file__).resolve().parents[2] / "assets"
NOTICE = "// Written by tools/make_looks.py.\n"


def finish(code):
    """Colours carry their finish in their alpha: see shaders/Finishes."""
    return lambda color: color + code


plastic, lacquer, metal, lamp, cloth, suit = map(finish, ("ff", "e0", "c0", "a0", "20", "00"))
FRONT, MIDDLE, REAR = "#ffffff80", "#ffffff60", "#ffffff40"


def add(a, b):
    return tuple(p + q for p, q in zip(a, b))


def subtract(a, b):
    return tuple(p - q for p, q in zip(a, b))


def mix(a, b, share):
    return tuple(p + (q - p) * share for p, q in zip(a, b))


def mirrored(point):
    return (-point[0], *point[1:])


def pitched(point, degrees):
    """Turned about x; a positive angle lowers the nose."""
    x, y, z = point
    cos, sin = math.cos(math.radians(degrees)), math.sin(math.radians(degrees))
    return (x, y * cos - z * sin, y * sin + z * cos)


def arc(center, radius, start, end, points=7, x=0):
    """Around a hub, in degrees from straight ahead over the top."""
    angles = (math.radians(start + (end - start) * i / (points - 1)) for i in range(points))
    return [(x, center[1] + radius * math.sin(a), center[2] + radius * math.cos(a)) for a in angles]


def moved(shape, offset, pitch=0):
    """The shape pitched about the origin and then shifted. Shapes here never yaw, so the pitches simply add up."""
    x, y, z = shape.get("Rotation", (0, 0, 0))
    assert y == 0
    result = {**shape, "Position": add(pitched(shape.get("Position", (0, 0, 0)), pitch), offset), "Rotation": (x + pitch, y, z)}
    if "Repeat" in shape:
        result["Repeat"] = [{**copies, "Move": pitched(copies.get("Move", (0, 0, 0)), pitch)} for copies in shape["Repeat"]]
    return result


class Model:
    """A list of shapes. Each method also takes the members of a shape by name, and `far=False` for a detail that the
    far model does without, or `far=True` for a small thing that it keeps. `near` and `middle` say the same of the other
    two models."""

    def __init__(self):
        self.shapes = []
        self._common = {}

    @contextmanager
    def all(self, **members):
        """Gives these members to every shape that is added meanwhile."""
        before, self._common = self._common, {**self._common, **members}
        yield
        self._common = before

    def shape(self, kind, color, bulk, **members):
        """`bulk` is its second largest side, by which the middle and the far model choose."""
        self.shapes.append({"Kind": kind, "Color": color, "bulk": bulk, "near": True, "middle": bulk >= 0.014, "far": bulk >= 0.11,
                            **self._common, **members})

    def box(self, color, at, size, bevel=0, pitch=0, roll=0, **more):
        self.shape("Box", color, sorted(size)[1], Position=at, Size=size, Bevel=bevel, Rotation=(pitch, 0, roll), **more)

    def ball(self, color, at, radii, pitch=0, sides=12, **more):
        radii = radii if isinstance(radii, tuple) else (radii,) * 3
        self.shape("Sphere", color, 2 * sorted(radii)[1], Position=at, Radius=1, Scale=radii, Rotation=(pitch, 0, 0), Sides=sides, **more)

    def drum(self, color, at, radius, height, pitch=0, roll=0, bevel=0, sides=12, **more):
        """A cylinder along y, unless it is turned."""
        self.shape("Cylinder", color, 1.4 * radius, Position=at, Radius=radius, Height=height, Bevel=bevel,
                   Rotation=(pitch, 0, roll), Sides=sides, **more)

    def axle(self, color, at, radius, width, **more):
        """A cylinder along x."""
        self.drum(color, at, radius, width, roll=90, **more)

    def cone(self, color, start, end, radius, end_radius, **more):
        """Between two points of equal x."""
        _, rise, run = subtract(end, start)
        self.drum(color, mix(start, end, 0.5), radius, math.hypot(rise, run), math.degrees(math.atan2(run, rise)),
                  TopRadius=end_radius, **more)

    def tube(self, color, path, radius, steps=1, sides=7, **more):
        self.shape("Tube", color, 2 * radius, Path=path, Radius=radius, Steps=steps, Sides=sides, **more)

    def band(self, color, path, width, thickness, steps=1, **more):
        """A tube in the plane x = 0 that is pressed flat: a mudguard, a stripe."""
        self.shape("Tube", color, width, Path=path, Radius=thickness / 2, Scale=(width / thickness, 1, 1), Steps=steps, Sides=8, **more)

    def plate(self, color, outline, width, x=0, bevel=0.01, **more):
        """A side view of points (z, y). Off the middle it is on both sides."""
        bulk = min(max(axis) - min(axis) for axis in zip(*outline))
        self.shape("Prism", color, bulk, **{"Outline": outline, "Width": width, "Position": (x, 0, 0), "Bevel": bevel, "Mirror": x != 0, **more})

    def hull(self, color, sections, roundness=0.6, taper=0, x=0, steps=2, sides=16, **more):
        """A smooth body along z, through sections (z, bottom, top, width). Off the middle it is on both sides."""
        cuts = [{"Center": (0, (low + high) / 2, z), "Size": (width, high - low), "Taper": taper} for z, low, high, width in sections]
        self._loft(color, cuts, roundness, steps, sides, {"Position": (x, 0, 0), "Mirror": x != 0, **more})

    def column(self, color, sections, roundness=0.8, x=0, steps=2, sides=14, **more):
        """The same upright, through sections (y, z, width, depth)."""
        cuts = [{"Center": (0, -z, y), "Size": (width, depth)} for y, z, width, depth in sorted(sections)]
        self._loft(color, cuts, roundness, steps, sides, {"Position": (x, 0, 0), "Rotation": (-90, 0, 0), **more})

    def _loft(self, color, cuts, roundness, steps, sides, more):
        self.shape("Loft", color, max(max(cut["Size"]) for cut in cuts), Sections=cuts, Roundness=roundness, Steps=steps, Sides=sides, **more)


def near(shapes):
    return [shape for shape in shapes if shape["near"]]


def middle(shapes):
    """What is seen from some metres. There a pixel is about a centimetre, so no edge may be off by more."""
    tolerance = 0.007

    def plain(shape):
        result = {**shape, "Steps": (shape.get("Steps", 1) + 1) // 2}
        if shape.get("Bevel", 0) <= tolerance * 1.5:
            result["Bevel"] = 0
        if "Sides" in shape:
            result["Sides"] = min(shape["Sides"], max(4, math.ceil(math.pi * math.sqrt(shape["bulk"] / tolerance) / 2)))
        return result

    return [plain(shape) for shape in shapes if shape["middle"]]


def coarse(shapes):
    """What is seen from afar, with few triangles."""
    return [{**shape, "Steps": 1, "Bevel": 0, "Sides": shape.get("far_sides", 4 if shape["Kind"] == "Tube" else 6)}
            for shape in shapes if shape["far"]]


DEFAULTS = {"Position": [0, 0, 0], "Rotation": [0, 0, 0], "Move": [0, 0, 0], "Bevel": 0, "Mirror": False, "Steps": 1, "Taper": 0}


def rounded(value):
    if isinstance(value, dict):
        return {key: rounded(member) for key, member in value.items()}
    if isinstance(value, (list, tuple)):
        return [rounded(item) for item in value]
    if isinstance(value, float):
        return int(round(value, 3)) if round(value, 3).is_integer() else round(value, 3)
    return value


def without_defaults(value):
    """Also drops this tool's own notes, whose names begin with a small letter."""
    if isinstance(value, dict):
        return {key: without_defaults(member) for key, member in value.items() if key[0].isupper() and DEFAULTS.get(key) != member}
    return [without_defaults(item) for item in value] if isinstance(value, list) else value


def text_of(value, indent=""):
    """JSON in which whatever is short stands on one line."""
    line = json.dumps(value)
    if len(line) + len(indent) <= 160 or not isinstance(value, (dict, list)) or (isinstance(value, dict) and "Kind" in value):
        return line
    inner = indent + "  "
    if isinstance(value, list):
        return "[\n" + ",\n".join(inner + text_of(item, inner) for item in value) + f"\n{indent}]"
    return "{\n" + ",\n".join(f'{inner}"{key}": {text_of(member, inner)}' for key, member in value.items()) + f"\n{indent}}}"


def write(address, asset):
    path = ASSETS / (address + ".json")
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text(NOTICE + text_of(rounded(asset)) + "\n")
    return address


def write_mesh(address, shapes, **members):
    return write(address, {"Type": "ShapeMesh", **members, "Shapes": without_defaults(rounded(shapes))})


def node(name, *children, components=(), **members):
    """An object of a template."""
    return {"Name": name, **members, **({"Components": list(components)} if components else {}),
            **({"Children": list(children)} if children else {})}
