using System.Numerics;

namespace Nexo;

/// <summary>The keys that mean something to the engine.</summary>
public enum Key
{
    /// <summary>Escape on a keyboard, the back key of a phone.</summary>
    Back,
    Backspace,
    Enter,
    Developer,
}

/// <summary>What happened at a device since the last frame.</summary>
public enum InputKind
{
    PointerDown,
    PointerMoved,
    PointerUp,

    /// <summary>The device was taken away (lost focus or capture); counts as a release, never as a click.</summary>
    PointerLost,
    Wheel,
    Key,
    Text,
}

/// <summary>One event of a device. Points are screen units from the lower left corner; the mouse is pointer 0, fingers count from 1.</summary>
public readonly record struct InputEvent(InputKind Kind, int Pointer = 0, Vector2 Point = default, Vector2 Wheel = default, Key Key = default, string Text = "");

/// <summary>Takes the events of the devices from the host, between frames, in their order.</summary>
public static class HostInput
{
    static HostInput() => ProcessState.OnReset(Events.Clear);

    internal static List<InputEvent> Events { get; } = [];

    public static void Add(in InputEvent input) => Events.Add(input);
}
