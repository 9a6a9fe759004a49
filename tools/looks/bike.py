"""What every bike is made of: the parts that move, the pieces that several share, and the writing of its skin."""

import math

from .shapes import *

RUBBER, BLACK, DARK = plastic("#26272c"), plastic("#1c1e23"), plastic("#3a3e47")
CHROME, ALLOY, STEEL, GOLD = metal("#eef1f6"), metal("#b9bfc9"), metal("#666c78"), metal("#e9b44a")
WHITE, JET, GLASS = lacquer("#f4f2ec"), lacquer("#17191f"), lacquer("#22364d")
HEAD_LAMP, TAIL_LAMP, AMBER, DIAL = lamp("#fff6d8"), lamp("#ff2a20"), lamp("#ffa428"), lamp("#7fe3ff")

SLOTS = ("engine", "gearbox", "brakes", "suspension", "nitro")
# The pitch of a hand on its grip, and the way from the grip to the wrist; from a peg to the ankle above it.
HAND_PITCH, TO_WRIST, TO_ANKLE = -68, (0, 0.065, 0), (0, 0.105, -0.05)


class Bike:
    """All shapes are given where they are on the standing bike, except those of a wheel, which are about its hub."""

    def __init__(self, name, paint, front, rear, rake, head_height, pivot):
        """`front` and `rear` are (radius, z) of the wheels, `pivot` is (y, z) of the swing arm."""
        self.name, self.paint, self.rake = name, paint, rake
        self.front_hub, self.rear_hub, self.pivot = (0, *front), (0, *rear), (0, *pivot)
        self.fork_length = (head_height - front[0]) / math.cos(math.radians(rake))
        self.head = self.on_fork(self.fork_length)
        self.body, self.steering, self.slider, self.swingarm, self.front_wheel, self.rear_wheel = (Model() for _ in range(6))
        self.exhausts = []
        # Each bike sets these: the middle between the rider's hips, the right grip and peg, the rack's top, the lamps.
        self.pelvis = self.grip = self.peg = self.rack_top = self.head_lamp = self.tail_lamp = None
        self.foot_pitch = 12
        # The share of the arms' length that the rider needs at ease and at full speed, and how the hips move for that.
        self.reach, self.tuck_shift = (0.9, 0.76), (0, 0, -0.04)
        # How far the rider hangs off in a turn; 1 is a racer.
        self.hang = 0.4

    def on_fork(self, height, x=0, ahead=0):
        """A point along the steering axis, counted from the front hub."""
        return add(self.front_hub, pitched((x, height, ahead), -self.rake))

    def wheel(self, model, radius, width, tyre, rim, spokes, spoke_color=None, knobs=False, disc=0.0):
        """`tyre` is the height of its wall. More than 10 spokes are wires; 0 is a closed disc."""
        inner, spoke_color = radius - tyre, spoke_color or rim
        model.shape("Wheel", RUBBER, 2 * radius, Radius=radius - (0.012 if knobs else 0), InnerRadius=inner, Width=width, Sides=26, middle=False, far=False)
        shoulder = min(tyre, width / 2)
        tread = [(radius - shoulder * (1 - math.cos(a)), width / 2 * math.sin(a)) for a in (math.pi / 4 * i for i in range(-2, 3))]
        model.shape("Lathe", RUBBER, 2 * radius, Rotation=(0, 0, 90), Sides=26, Outline=[(inner, -width / 2), *tread, (inner, width / 2)], near=False, far=False)
        with model.all(near=False, middle=False):
            model.axle(RUBBER, (0, 0, 0), radius, width * 0.8, far_sides=10)
            model.axle(DARK if rim == JET else STEEL, (0, 0, 0), inner * 0.85, width * 0.85, far_sides=7)
        lip = width * 0.42
        model.shape("Lathe", rim, 2 * inner, Rotation=(0, 0, 90), Sides=26, far=False,
                    Outline=[(inner + 0.006, lip + 0.012), (inner - 0.014, lip + 0.008), (inner - 0.028, 0), (inner - 0.014, -lip - 0.008), (inner + 0.006, -lip - 0.012)])
        with model.all(far=False):
            model.axle(STEEL, (0, 0, 0), 0.045, width + 0.04, bevel=0.01, sides=10)
            around = lambda count: [{"Count": count, "Turn": (360 / count, 0, 0)}]
            if spokes == 0:
                model.ball(spoke_color, (0, 0, 0), (lip, inner, inner), sides=14)
            elif spokes > 10:
                for count, radius_of_wire, level in ((spokes, 0.004, "near"), (spokes // 2, 0.006, "middle")):
                    model.tube(spoke_color, [(0.04, 0.02, 0.035), (0, inner - 0.02, 0)], radius_of_wire, sides=3, Repeat=around(count), Mirror=True,
                               **{"near": False, "middle": False, level: True})
            else:
                for side in (1, -1):
                    model.box(spoke_color, (0, inner / 2, side * 0.017), (0.026, inner - 0.03, 0.014), pitch=side * 6, Repeat=around(spokes))
            if knobs:
                model.box(RUBBER, (0, radius - 0.012, 0), (width * 0.42, 0.024, 0.04), Repeat=around(22), middle=False)
                model.box(RUBBER, pitched((width * 0.39, radius - 0.03, 0), 8.2), (width * 0.3, 0.03, 0.04), pitch=8.2, roll=-38, Repeat=around(22), Mirror=True, middle=False)
            if disc:
                outline = [(disc * 0.68, -0.003), (disc, -0.003), (disc, 0.003), (disc * 0.68, 0.003)]
                model.shape("Lathe", ALLOY, 2 * disc, Position=(width / 2 + 0.008, 0, 0), Rotation=(0, 0, 90), Outline=outline, Sides=16, Mirror=True, slot="brakes")
                model.box(BLACK, (width / 2 + 0.008, disc * 0.4, 0), (0.005, disc * 0.66, 0.018), Repeat=around(5), Mirror=True)

    def fork(self, upper, lower, x=0.1, radius=0.027, caliper=lacquer("#c9302a")):
        """Two telescopic legs with their yokes."""
        top = self.fork_length
        self.steering.tube(upper, [self.on_fork(0.27, x), self.on_fork(top + 0.03, x)], radius, sides=10, Mirror=True, slot="suspension", far=True)
        for height in (top, top - 0.17):
            self.steering.box(DARK, self.on_fork(height, 0, -0.005), (2 * x + 0.07, 0.03, 0.085), 0.012, -self.rake)
        self.slider.tube(lower, [self.on_fork(0, x), self.on_fork(0.45, x)], radius * 0.74, sides=8, Mirror=True, slot="suspension")
        self.slider.box(DARK, self.on_fork(0.02, x), (0.045, 0.12, 0.06), 0.012, -self.rake, Mirror=True)
        self.slider.box(caliper, self.on_fork(0.04, x - 0.015, -0.11), (0.04, 0.11, 0.05), 0.012, -self.rake + 15, Mirror=True, slot="brakes")

    def handlebar(self, path, color=ALLOY, grips=BLACK):
        """Its right half, from the middle to the grip."""
        self.grip = path[-1]
        inner, outer = add(self.grip, (-0.06, 0, 0.015)), add(self.grip, (0.07, 0, -0.018))
        self.steering.tube(BLACK, [mirrored(outer), path[0], outer], 0.025, near=False, middle=False, far=True)
        with self.steering.all(Mirror=True):
            self.steering.tube(color, [*path[:-1], inner], 0.012, steps=2)
            self.steering.tube(grips, [inner, outer], 0.019)
            self.steering.box(BLACK, add(inner, (-0.02, 0.005, 0.008)), (0.04, 0.045, 0.05), 0.01)
            self.steering.tube(ALLOY, [add(inner, (-0.02, 0, 0.03)), add(inner, (0.03, -0.005, 0.07)), add(outer, (0, -0.01, 0.075))], 0.006, sides=4)

    def mirrors(self, color, size=(0.062, 0.036), rise=0.17):
        foot = add(self.grip, (-0.09, 0.01, 0.025))
        glass = add(self.grip, (0.02, rise, 0.04))
        with self.steering.all(Mirror=True, far=False):
            self.steering.tube(color, [foot, add(foot, (0.025, rise * 0.7, 0.015)), add(glass, (-0.02, -0.01, 0.008))], 0.006, sides=4)
            self.steering.ball(color, glass, (*size, 0.02), sides=10)
            self.steering.ball(metal("#cfe4f5"), add(glass, (0, 0, -0.012)), (size[0] * 0.86, size[1] * 0.84, 0.011), sides=10)

    def round_lamp(self, model, at, radius, shell, x=0):
        with model.all(Mirror=x != 0):
            at = add(at, (x, 0, 0))
            model.ball(shell, add(at, (0, 0, -radius * 0.45)), (radius, radius, radius * 0.95))
            model.drum(CHROME, at, radius * 1.03, radius * 0.5, 90, bevel=0.006, sides=14, far=False)
            model.ball(HEAD_LAMP, add(at, (0, 0, radius * 0.24)), (radius * 0.88, radius * 0.88, radius * 0.3), far=True)

    def rear_arm(self, color, x, depth=0.08):
        """A swing arm with its chain."""
        (_, top, front), (_, hub, back) = self.pivot, self.rear_hub
        middle = ((front + back) / 2 + 0.08, (top + hub) / 2 + 0.02)
        self.swingarm.plate(color, [(front + 0.04, top + 0.04), (middle[0], middle[1] + depth * 0.7), (back - 0.05, hub + 0.025),
                                    (back - 0.05, hub - 0.025), (middle[0], middle[1] - depth * 0.5), (front + 0.04, top - 0.04)], 0.04, x, far=True)
        self.swingarm.axle(GOLD, self.rear_hub, 0.02, 2 * x + 0.06, sides=6)
        with self.swingarm.all(slot="gearbox", far=False):
            self.swingarm.axle(DARK, add(self.rear_hub, (0.03 - x, 0, 0)), 0.1, 0.008, sides=14)
            for side in (1, -1):
                self.swingarm.tube(GOLD, [(0.03 - x, top + side * 0.04, front + 0.08), (0.03 - x, hub + side * 0.1, back)], 0.007, sides=4)

    def spring(self, color, low, high, radius=0.04):
        """A shock absorber; off the middle there are two."""
        with self.body.all(slot="suspension", Mirror=low[0] != 0, far=False):
            self.body.tube(CHROME, [low, high], radius * 0.45)
            step = tuple(part * 0.1 for part in subtract(high, low))
            self.body.cone(color, mix(low, high, 0.2), mix(low, high, 0.25), radius, radius, sides=8, Repeat=[{"Count": 7, "Move": step}])

    def cylinder(self, foot, pitch, width, color=ALLOY, fins=6):
        """A finned barrel of an engine."""
        up = lambda height: add(foot, pitched((0, height, 0), pitch))
        with self.body.all(slot="engine"):
            self.body.box(BLACK, up(fins * 0.016), (width - 0.04, fins * 0.036, 0.13), 0, pitch)
            self.body.box(color, up(0.02), (width, 0.012, 0.175), 0, pitch, Repeat=[{"Count": fins, "Move": pitched((0, 0.03, 0), pitch)}], far=False)
            self.body.box(color, up(fins * 0.03 + 0.035), (width - 0.015, 0.06, 0.155), 0.02, pitch, far=False)

    def crankcase(self, at, width, cover=ALLOY):
        _, y, z = at
        self.body.plate(DARK, [(z - 0.22, y - 0.09), (z + 0.14, y - 0.12), (z + 0.22, y - 0.02), (z + 0.17, y + 0.11), (z - 0.22, y + 0.12)], width, bevel=0.03, slot="engine")
        self.body.axle(cover, (0, y, z - 0.08), 0.095, width + 0.06, bevel=0.02, sides=14, slot="gearbox", far=False)
        self.body.axle(STEEL, (0, y, z - 0.08), 0.045, width + 0.075, bevel=0.006, sides=10, slot="gearbox")
        self.body.axle(cover, (0, y - 0.02, z + 0.1), 0.058, width + 0.04, bevel=0.015, slot="engine")

    def silencer(self, start, end, radius, color=ALLOY, cap=BLACK, both=False):
        tip = mix(start, end, 1 + 0.05 / math.dist(start, end))
        with self.body.all(slot="nitro", Mirror=both):
            self.body.cone(color, start, end, radius * 0.72, radius, bevel=0.008, far=True, far_sides=5)
            self.body.cone(cap, end, tip, radius, radius * 0.72)
            self.body.cone(plastic("#08090b"), end, mix(end, tip, 1.04), radius * 0.5, radius * 0.5, sides=8)
        self.exhausts += [tip, mirrored(tip)] if both else [tip]

    def pegs(self, at):
        self.peg = at
        self.body.tube(ALLOY, [(0.1, at[1], at[2]), (at[0] + 0.06, at[1], at[2])], 0.014, sides=6, Mirror=True)

    def rack(self, top, color=DARK, half_width=0.11, length=0.26, drop=0.1):
        self.rack_top = top
        _, y, z = top
        front, back, y = z + length / 2, z - length / 2, y - 0.01
        rail = [(half_width, y - drop, front + 0.05), (half_width, y, front - 0.01), (half_width, y, back + 0.04), (half_width - 0.04, y, back), (0, y, back)]
        self.body.tube(color, rail, 0.009, sides=6, Mirror=True)
        self.body.tube(color, [(half_width, y, back + 0.07), (half_width * 0.6, y - drop, back + 0.1)], 0.008, sides=5, Mirror=True)
        self.body.tube(color, [(-half_width, y, back + 0.07), (half_width, y, back + 0.07)], 0.007, sides=5, Repeat=[{"Count": 3, "Move": (0, 0, (length - 0.1) / 2)}])

    def number_plate(self, at, stay):
        """With its indicators, hung from the point `stay`."""
        self.body.band(BLACK, [stay, add(at, (0, 0.05, 0.03))], 0.07, 0.02)
        self.body.box(plastic("#f3e9c6"), at, (0.17, 0.115, 0.008), 0, 20, far=False)
        for x, y, width, color in ((-0.07, 0, 0.022, "#2458b8"), (0.012, 0.022, 0.09, "#55565c"), (0.012, -0.022, 0.115, "#55565c")):
            self.body.box(plastic(color), add(at, pitched((x, y, -0.004), 20)), (width, 0.022 if y else 0.105, 0.004), 0, 20)
        self.body.tube(BLACK, [add(at, (-0.1, 0.08, 0.04)), add(at, (0.1, 0.08, 0.04))], 0.007, sides=4)
        self.body.ball(AMBER, add(at, (0.115, 0.08, 0.035)), (0.028, 0.015, 0.02), sides=6, Mirror=True)

    def wrist(self):
        return add(self.grip, pitched(TO_WRIST, HAND_PITCH))

    def write(self):
        """The meshes, and the skin that lays them over templates/bikes/skins/Skin."""
        def local(point):
            return pitched(subtract(point, self.head), self.rake)

        def visual(part, shapes):
            return {"Type": "MeshVisual", "Mesh": write_mesh(f"meshes/bikes/{self.name}/{part}", shapes)}

        def part(name, mesh, model, *children, origin=(0, 0, 0), pitch=0, **members):
            """One that moves by itself, with its near and its middle model."""
            shift = pitched(subtract((0, 0, 0), origin), pitch)
            shapes = [moved(shape, shift, pitch) for shape in model.shapes]
            return node(name, *children, node("Middle", components=[visual("middle/" + mesh, middle(shapes))]), components=[visual(mesh, near(shapes))], **members)

        def pair(name, point, rotation, place=lambda point: point):
            return [node("Left" + name, Position=place(mirrored(point)), Rotation=rotation), node("Right" + name, Position=place(point), Rotation=rotation)]

        def slot(code):
            shapes = [shape for shape in whole if shape.get("slot") == code]
            first = shapes[0].get("Path", [shapes[0].get("Position")])[0]
            anchor = (0, *reversed(mix(shapes[0]["Outline"][0], shapes[0]["Outline"][2], 0.5))) if shapes[0]["Kind"] == "Prism" else first
            return node(code, node("Anchor", Position=anchor), components=[visual("slots/" + code, [{**shape, "Color": "#ffffff"} for shape in shapes])])

        whole = self.body.shapes + self.steering.shapes + self.slider.shapes + self.swingarm.shapes
        whole += [moved(shape, hub) for model, hub in ((self.front_wheel, self.front_hub), (self.rear_wheel, self.rear_hub))
                  for shape in model.shapes if "Repeat" not in shape]
        ankle = add(self.peg, pitched(TO_ANKLE, self.foot_pitch))
        nozzles = [node(f"Nitro{index + 1}", Position=at, Rotation=(-8, 180, 0)) for index, at in enumerate(self.exhausts)]
        front_wheel = part("FrontWheel", "FrontWheel", self.front_wheel, Position=local(self.front_hub))
        steering = part("Steering", "Steering", self.steering, part("Slider", "Slider", self.slider, front_wheel, origin=self.head, pitch=self.rake),
                        *pair("Handle", self.wrist(), (HAND_PITCH + self.rake, 0, 0), local), origin=self.head, pitch=self.rake)
        rear_wheel = part("RearWheel", "RearWheel", self.rear_wheel, Position=subtract(self.rear_hub, self.pivot))
        root = part("Root", "Body", self.body,
                    node("Head", steering, Position=self.head, Rotation=(-self.rake, 0, 0)),
                    part("Swingarm", "Swingarm", self.swingarm, rear_wheel, origin=self.pivot, Position=self.pivot),
                    node("Far", components=[visual("Far", coarse(whole))]),
                    node("Slots", *map(slot, SLOTS)),
                    node("Pelvis", Position=self.pelvis), *pair("Foot", ankle, (self.foot_pitch, 0, 0)),
                    node("Ground", Position=(-0.4, 0.095, self.pelvis[2] + 0.16)),
                    node("Cargo", Position=self.rack_top), node("Flag", Position=add(self.rack_top, (0.11, -0.01, -0.09))),
                    node("HeadLight", Position=add(self.head_lamp, (0, 0, 0.06))), node("RearLight", Position=add(self.tail_lamp, (0, 0, -0.06))),
                    node("Smoke", Position=self.exhausts[0]), *nozzles)
        skin = {"Type": "PlayerBikeLobbySkin", "FactoryPaint": self.paint, "NitroAnchors": [f"#Root/{nozzle['Name']}" for nozzle in nozzles]}
        sounds = node("Sounds", components=[{"Type": "BikeEngineSound", "Voice": f"sounds/voices/{self.name}"}])
        write(f"templates/bikes/skins/{self.name}", node(self.name, root, sounds, Template="templates/bikes/skins/Skin", components=[skin]))
