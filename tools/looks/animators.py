"""The graphs of the animators of riders and bikes. Both have the same layer of stunts on top."""

from .shapes import write

BUTTONS = range(3)
FIRST_STUNT_ID = 2


def parameters(kind, *names):
    return [{"Name": name, "Kind": kind} for name in names]


def to(state, *when, **more):
    return {"To": state, **({"When": when} if when else {}), **more}


def state(name, clip, *transitions, **more):
    return {"Name": name, **({"Clip": clip} if clip else {}), **more, "Transitions": transitions}


def blend(name, by, points, *transitions):
    return state(name, None, *transitions, BlendBy=by, Blend=[{"Clip": clip, "At": at} for at, clip in points.items()])


def clip_of(button, phase):
    return f"button_{button}_{phase}"


def stunt_layer():
    """Its clips are empty places, which the equipped stunts fill."""
    ends = [{"Type": "StuntEndStateMachineTrigger"}]
    starts = [to(f"Enter{button}", f"StuntID == {button + FIRST_STUNT_ID}", Duration=0.12) for button in BUTTONS]
    # A drop that comes when there is nothing to drop must not wait for the next stunt.
    states = [state("None", None, to("None", "DropStunt"), *starts), state("Dropped", None, *starts, to("None", ExitTime=0.2), Signals=ends)]
    for button in BUTTONS:
        stunt = button + FIRST_STUNT_ID
        leaves = to("Dropped", "DropStunt"), to(f"Exit{button}", f"StuntID != {stunt}", Duration=0.08)
        states += [state(f"Enter{button}", clip_of(button, "enter"), *leaves, to(f"Loop{button}", ExitTime=1, Duration=0.05),
                         Signals=[{"Type": "SuntStartStateMachineTrigger", "StuntID": stunt}]),
                   state(f"Loop{button}", clip_of(button, "loop"), *leaves, Signals=[{"Type": "StuntDemoTrigger"}]),
                   state(f"Exit{button}", clip_of(button, "exit"), to("Dropped", "DropStunt"), *starts, to("None", ExitTime=1, Duration=0.12), Signals=ends)]
    return {"Name": "Stunts", "States": states}


def controller(clips, listed, layers):
    stunt_clips = {clip_of(button, phase): None for button in BUTTONS for phase in ("enter", "loop", "exit")}
    return {"Type": "AnimatorController", "Clips": clips | stunt_clips,
            "Parameters": listed + parameters("Int", "StuntID") + parameters("Trigger", "DropStunt"), "Layers": layers + [stunt_layer()]}


def write_animators(poses, holds):
    """`poses` are those of a rider for whom no bike has its own."""
    def additive(name, *states):
        return {"Name": name, "Additive": True, "States": states}

    def gesture(name):
        return state(name, name, to("Still", ExitTime=1))

    fly, walk = to("Fly", "InAir", Duration=0.35), to("Stand", "OnFoot", Duration=0)
    seat = {"Name": "Seat", "States": [
        blend("Ride", "Speed", {25: "Sit", 95: "Tuck"}, walk, fly, to("Halt", "Speed < 1", "WheelLift < 1", Duration=0.35)),
        state("Halt", "Halt", walk, fly, to("Ride", "Speed > 4", Duration=0.35)),
        state("Fly", "Fly", walk, to("Ride", "!InAir", Duration=0.18)),
        state("Stand", "Stand", to("Run", "!IsIdle")),
        state("Run", "Run", to("Stand", "IsIdle"))]}
    layers = [seat,
              additive("Lean", blend("Lean", "Lean", {-1: "LeanLeft", 0: "Neutral", 1: "LeanRight"})),
              additive("Steering", blend("Steering", "Horizontal", {-1: "SteerLeft", 0: "Neutral", 1: "SteerRight"})),
              additive("Lift", blend("Lift", "WheelLift", {-40: "Wheelie", 0: "Neutral", 30: "Stoppie"})),
              additive("Braking", state("Rolling", None, to("Braking", "Vertical < -0.1", "Speed > 8", Duration=0.3)),
                       state("Braking", "Brace", to("Rolling", "Vertical > -0.1", Duration=0.4), to("Rolling", "Speed < 4", Duration=0.4))),
              additive("Gestures", state("Still", None, to("Settle", "GetOnBike"), to("Nod", "GearSwitch", Duration=0.05),
                                         to("LookRound", "RareIdle", "Speed < 1"), to("Still", "RareIdle")),
                       gesture("Settle"), gesture("Nod"), state("LookRound", "LookRound", to("Still", ExitTime=1), to("Still", "Speed > 1")))]
    shared = ("Stand", "Run", "SteerLeft", "SteerRight", "Wheelie", "Stoppie", "Brace", "Settle", "Nod", "LookRound")
    clips = poses | {"Neutral": None} | {name: "animations/rider/clips/" + name for name in shared}
    listed = (parameters("Float", "Speed", "Vertical", "Horizontal", "Lean", "WheelLift", "FootDown", *holds)
              + parameters("Bool", "InAir", "OnFoot", "IsIdle") + parameters("Trigger", "GetOnBike", "RareIdle", "GearSwitch"))
    write("animations/rider/Rider", controller(clips, listed, layers))
    write("animations/bike/Bike", controller({}, [], []))
