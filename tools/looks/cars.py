"""The cars of the traffic. Each is a painted shell in white, which the game tints, and a trim that keeps its colours."""

from .shapes import *

PAINT = "#ffffff"
GLASS, BLACK, GREY, CHROME = lacquer("#27394f"), plastic("#1d1f24"), plastic("#3a3e46"), metal("#cdd2da")
HEADLAMP, TAIL_LAMP, AMBER = lamp("#fff6dc"), lamp("#d8281f"), lamp("#f7a823")
CLOSE = 1.1  # metres around a car that count as dangerously close


class Car:
    """`side` is the shell below the windows, as points (z, y) from the rear sill forwards and back over the top."""

    def __init__(self, name, width, side, axles, wheel=0.33):
        self.name, self.width, self.axles, self.wheel = name, width, axles, wheel
        self.rear, self.front = min(z for z, _ in side), max(z for z, _ in side)
        self.height = max(y for _, y in side)
        self.paint, self.trim = Model(), Model()
        self.paint.plate(PAINT, side, width, bevel=0.09)
        sill = side[0][1]
        self.trim.box(BLACK, (0, sill, (self.front + self.rear) / 2), (width - 0.2, 0.16, self.front - self.rear - 0.3))
        for z in (self.rear + 0.08, self.front - 0.08):
            self.trim.box(GREY, (0, sill + 0.1, z), (width - 0.04, 0.2, 0.28), 0.05)
            self.trim.box(plastic("#f2efe2"), (0, sill + 0.13, z + math.copysign(0.14, z)), (0.46, 0.11, 0.02), far=False)
        for z in axles:
            arch = [(at[2], at[1]) for at in arc((0, wheel - 0.02, z), wheel + 0.09, 0, 180)]
            self.trim.plate(BLACK, arch, width + 0.012, bevel=0, far=False)

    def cabin(self, windows, pillars=(), inset=0.1):
        """`windows` are the corners of their side view: rear and front at the bottom, then front and rear at the top."""
        rear, front, front_top, rear_top = windows
        width, top = self.width - 2 * inset, front_top[1]
        self.height = max(self.height, top + 0.05)
        self.trim.plate(GLASS, windows, width, bevel=0.03)
        self.paint.box(PAINT, (0, top + 0.005, (front_top[0] + rear_top[0]) / 2), (width + 0.03, 0.09, front_top[0] - rear_top[0] + 0.1), 0.04)
        for (low_z, low_y), (high_z, high_y), radius in ((front, front_top, 0.045), (rear, rear_top, 0.065)):
            x = width / 2 - 0.025
            self.paint.tube(PAINT, [(x, low_y - 0.02, low_z), (x, high_y, high_z)], radius, sides=5, Mirror=True, far=False)
        for z in pillars:
            self.paint.box(PAINT, (0, (top + rear[1]) / 2, z), (width + 0.02, top - rear[1], 0.1), far=False)
        self.paint.box(PAINT, (self.width / 2 + 0.05, front[1] + 0.1, front[0] - 0.3), (0.18, 0.11, 0.08), Mirror=True, far=False)

    def lamps(self, head, tail, tall=False):
        """At those heights."""
        x = self.width / 2 - 0.3
        self.trim.box(HEADLAMP, (x, head, self.front - 0.04), (0.36, 0.13, 0.11), Mirror=True, far=True)
        self.trim.box(BLACK, (0, head - 0.01, self.front - 0.04), (2 * x - 0.46, 0.15, 0.1), far=False)
        size = (0.14, 0.42, 0.1) if tall else (0.38, 0.13, 0.1)
        self.trim.box(TAIL_LAMP, (x + 0.1 * tall, tail, self.rear + 0.03), size, Mirror=True, far=True)

    def handles(self, height, *places):
        for z in places:
            self.trim.box(BLACK, (0, height, z), (self.width + 0.03, 0.035, 0.17), far=False)

    def axle(self):
        """Both wheels of one, about its middle."""
        wheels, x = Model(), self.width / 2 - 0.1
        with wheels.all(Mirror=True):
            wheels.axle(BLACK, (x, 0, 0), self.wheel, 0.24, sides=14)
            wheels.axle(CHROME, (x + 0.115, 0, 0), self.wheel * 0.62, 0.03, sides=10)
            for pitch in (0, 90):
                wheels.box(GREY, (x + 0.125, 0, 0), (0.02, self.wheel * 1.05, 0.07), pitch=pitch)
        return wheels.shapes

    def write(self):
        def visual(part, shapes, material):
            mesh = write_mesh(f"meshes/cars/{self.name}{part}", shapes)
            return [{"Type": "MeshVisual", "Mesh": mesh, "Material": "materials/" + material}]

        still = Model()
        for z in self.axles:
            still.axle(BLACK, (0, self.wheel, z), self.wheel, self.width + 0.03)
        axle = visual("Axle", self.axle(), "Finishes")
        looks = [node("Paint", components=visual("Paint", self.paint.shapes, "Paint")),
                 node("Trim", components=visual("Trim", self.trim.shapes, "Finishes")),
                 node("FarPaint", components=visual("FarPaint", coarse(self.paint.shapes), "Paint")),
                 node("FarTrim", components=visual("FarTrim", coarse(self.trim.shapes + still.shapes), "Finishes")),
                 *(node(name, Position=(0, self.wheel, z), components=axle) for name, z in zip(("RearAxle", "FrontAxle"), self.axles))]

        def box(margin):
            return [{"Type": "BoxCollider", "Center": (0, (self.height + 0.2) / 2, (self.front + self.rear) / 2),
                     "Size": (self.width + 2 * margin, self.height - 0.2, self.front - self.rear + margin)}]

        write(f"templates/traffic/cars/{self.name}", node(
            self.name, node("Looks", *looks), node("Close", components=box(CLOSE)), Template="templates/traffic/CarSkin",
            components=[{"Type": "CarSkin", "WheelRadius": self.wheel}, *box(0)]))


def hatchback():
    car = Car("Hatchback", 1.7, [(-1.8, 0.26), (1.85, 0.26), (1.87, 0.7), (1.6, 0.84), (0.95, 0.95), (-1.8, 1.0)], (-1.15, 1.2), 0.31)
    car.cabin([(-1.72, 0.97), (1.0, 0.92), (0.3, 1.46), (-1.35, 1.46)], [-0.4])
    car.lamps(0.65, 0.83)
    car.handles(0.82, -0.22)
    return car


def saloon(name="Saloon"):
    car = Car(name, 1.8, [(-2.25, 0.27), (2.25, 0.27), (2.27, 0.72), (1.95, 0.85), (0.95, 0.95), (-1.5, 0.98), (-2.25, 0.93)], (-1.35, 1.42))
    car.cabin([(-1.55, 0.96), (1.0, 0.93), (0.3, 1.43), (-0.95, 1.43)], [-0.28])
    car.lamps(0.66, 0.76)
    car.handles(0.83, -0.1, -1.0)
    return car


def taxi():
    car = saloon("Taxi")
    car.trim.box(BLACK, (0, 1.49, -0.3), (0.72, 0.04, 0.26), far=False)
    car.trim.box(lamp("#fff3c2"), (0, 1.59, -0.3), (0.64, 0.18, 0.2), 0.03, far=True)
    for letter in (-0.21, -0.07, 0.07, 0.21):
        car.trim.box(BLACK, (letter, 1.59, -0.3), (0.08, 0.09, 0.21), far=False)
    for y, z in ((0.7, -0.85), (0.6, -0.75)):
        car.trim.box(BLACK, (0, y, z), (car.width + 0.01, 0.1, 0.1), Repeat=[{"Count": 9, "Move": (0, 0, 0.2)}], far=False)
    return car


def estate():
    car = Car("Estate", 1.82, [(-2.3, 0.29), (2.25, 0.29), (2.27, 0.76), (1.95, 0.9), (1.0, 0.99), (-2.3, 1.02)], (-1.4, 1.42), 0.34)
    car.cabin([(-2.22, 1.0), (1.05, 0.97), (0.4, 1.52), (-1.95, 1.52)], [-0.2, -1.2])
    car.lamps(0.7, 0.78, tall=True)
    car.handles(0.87, -0.02, -1.0)
    car.trim.tube(CHROME, [(0.62, 1.55, 0.15), (0.62, 1.63, 0), (0.62, 1.63, -1.65), (0.62, 1.55, -1.8)], 0.022, sides=4, Mirror=True)
    return car


def coupe():
    car = Car("Coupe", 1.86, [(-2.1, 0.22), (2.15, 0.22), (2.17, 0.58), (1.7, 0.74), (0.7, 0.85), (-1.6, 0.9), (-2.1, 0.86)], (-1.3, 1.35))
    car.cabin([(-1.75, 0.88), (0.75, 0.83), (-0.05, 1.24), (-0.75, 1.24)], inset=0.15)
    car.lamps(0.54, 0.7)
    car.handles(0.74, -0.45)
    car.trim.box(BLACK, (0, 1.05, -1.95), (1.6, 0.035, 0.26), pitch=8, far=False)
    car.trim.box(BLACK, (0.55, 0.95, -1.93), (0.04, 0.2, 0.14), Mirror=True, far=False)
    return car


def pickup():
    car = Car("Pickup", 1.9, [(-2.5, 0.4), (2.45, 0.4), (2.47, 1.0), (2.25, 1.12), (1.2, 1.18), (-2.5, 1.18)], (-1.5, 1.55), 0.4)
    car.cabin([(-0.45, 1.16), (1.25, 1.15), (0.75, 1.78), (-0.38, 1.78)])
    car.lamps(0.9, 0.9, tall=True)
    car.handles(1.02, -0.1)
    car.trim.box(BLACK, (0, 1.18, -1.5), (1.6, 0.02, 1.75))
    car.trim.box(cloth("#b98a52"), (-0.3, 1.36, -1.0), (0.75, 0.36, 0.7), 0.02)
    car.trim.drum(lacquer("#2f6db3"), (0.4, 1.4, -1.85), 0.28, 0.44, sides=10)
    return car


def van():
    side = [(-2.5, 0.32), (2.45, 0.32), (2.47, 0.95), (2.2, 1.15), (1.7, 1.27), (0.55, 1.27), (0.55, 2.2), (-2.5, 2.2)]
    car = Car("Van", 1.96, side, (-1.5, 1.6), 0.36)
    car.cabin([(0.5, 1.25), (1.78, 1.24), (1.15, 2.02), (0.5, 2.02)], inset=0.06)
    car.paint.plate(PAINT, [(0.4, 2.02), (1.2, 2.02), (0.55, 2.2), (0.4, 2.2)], 1.82, bevel=0.03)
    car.lamps(0.86, 1.05, tall=True)
    car.handles(1.1, 0.75, 0.2)
    car.trim.box(GLASS, (0.4, 1.7, -2.5), (0.62, 0.5, 0.02), Mirror=True)
    car.trim.box(BLACK, (0, 1.3, -2.5), (0.025, 1.6, 0.02), far=False)
    for color, y, height in (("#f2761b", 1.5, 0.26), ("#27365a", 1.3, 0.08)):
        car.trim.box(lacquer(color), (0, y, -1.0), (car.width + 0.012, height, 2.6))
    return car


def bus():
    car = Car("Bus", 2.3, [(-3.9, 0.34), (3.9, 0.34), (3.9, 1.42), (-3.9, 1.42)], (-2.1, 2.4), 0.46)
    car.cabin([(-3.84, 1.36), (3.86, 1.36), (3.72, 2.5), (-3.8, 2.5)], [-2.6, -1.35, -0.1, 1.15, 2.4], inset=0.04)
    car.height = 2.85
    car.trim.box(lacquer("#f3f1ea"), (0, 2.66, -0.04), (2.28, 0.38, 7.66), 0.12)
    car.trim.box(plastic("#c5c9cf"), (0, 2.92, -1.2), (1.4, 0.18, 1.9), 0.06, far=False)
    car.trim.box(lacquer("#f3f1ea"), (0, 1.2, 0), (2.315, 0.12, 7.6))
    for z in (3.8, -3.88):
        car.trim.box(BLACK, (0, 2.65, z), (1.5, 0.22, 0.02), far=False)
        car.trim.box(AMBER, (-0.55, 2.65, z), (0.22, 0.13, 0.04), far=False)
        car.trim.box(AMBER, (0.15, 2.65, z), (0.9, 0.08, 0.04), far=False)
    for z in (3.25, -0.72):
        car.trim.box(GREY, (1.15, 1.42, z), (0.03, 2.02, 0.95), far=False)
        car.trim.box(GLASS, (1.16, 1.5, z - 0.22), (0.03, 1.7, 0.36), Repeat=[{"Count": 2, "Move": (0, 0, 0.44)}], far=False)
    car.lamps(0.8, 0.95, tall=True)
    return car


ALL = (hatchback, saloon, taxi, estate, coupe, pickup, van, bus)
