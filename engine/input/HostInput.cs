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

/// <summary>One event of a device.</summary>
/// <param name="Pointer">0 for the mouse; fingers count from 1.</param>
/// <param name="Point">In screen units from the lower left corner.</param>
/// <param name="Wheel">Notches to the right and away from the hand; a trackpad gives fractions.</param>
public readonly record struct InputEvent(
    InputKind Kind,
    int Pointer = 0,
    Vector2 Point = default,
    Vector2 Wheel = default,
    Key Key = default,
    string Text = "");

/// <summary>Takes the events of the devices from the host, between frames, in their order.</summary>
public static class HostInput
{
    private static readonly List<InputEvent> Waiting = [];
    private static readonly List<int> Turned = [];
    private static readonly List<int> Pressed = [];

    static HostInput() => ProcessState.OnReset(Forget);

    /// <summary>A key was pressed; raised at the beginning of a frame.</summary>
    public static event Action<Key>? KeyPressed
    {
        add => Own.KeyPressed += value;
        remove => Own.KeyPressed -= value;
    }

    /// <summary>Text was typed, with the input method of its language; raised at the beginning of a frame.</summary>
    public static event Action<string>? TextTyped
    {
        add => Own.TextTyped += value;
        remove => Own.TextTyped -= value;
    }

    /// <summary>Whether anyone listens to <see cref="TextTyped"/>; the host opens input methods only then.</summary>
    public static bool IsTextWanted => Own.TextTyped != null;

    /// <summary>What the running frame deals with.</summary>
    internal static List<InputEvent> Events { get; } = [];

    private static State Own => Stage.Current.Keys;

    public static void Add(in InputEvent input) => Waiting.Add(input);

    /// <summary>
    /// Takes the events for a frame. In one frame a pointer goes down or up only once: what follows waits for the next one, so
    /// that a tap which was faster than a frame is still seen as pressed.
    /// </summary>
    internal static void BeginFrame()
    {
        Events.Clear();
        if (Waiting.Count == 0)
        {
            return;
        }

        Turned.Clear();
        var taken = 0;
        for (; taken < Waiting.Count && Fits(Waiting[taken]); taken++)
        {
            if (Counts(Waiting[taken]))
            {
                Events.Add(Waiting[taken]);
            }
        }

        Waiting.RemoveRange(0, taken);
        RaiseTyped();
    }

    /// <summary>Ends all presses now, because their real release will not be seen.</summary>
    internal static void ReleaseAll()
    {
        Forget();
        EventSystem.ReleaseAll();
        Touch.ReleaseAll();
    }

    private static void Forget()
    {
        Waiting.Clear();
        Events.Clear();
        Pressed.Clear();
    }

    private static bool Fits(in InputEvent input)
    {
        if (input.Kind is not (InputKind.PointerDown or InputKind.PointerUp or InputKind.PointerLost))
        {
            return true;
        }

        if (Turned.Contains(input.Pointer))
        {
            return false;
        }

        Turned.Add(input.Pointer);
        return true;
    }

    /// <summary>Follows which pointers are pressed; a second one may have to stay out.</summary>
    private static bool Counts(in InputEvent input)
    {
        switch (input.Kind)
        {
            case InputKind.PointerDown when !Touch.AllowsSeveral && Pressed.Count > 0:
                return false;
            case InputKind.PointerDown:
                Pressed.Add(input.Pointer);
                return true;
            case InputKind.PointerUp or InputKind.PointerLost:
                return Pressed.Remove(input.Pointer);
            default:
                return true;
        }
    }

    private static void RaiseTyped()
    {
        foreach (var input in Events)
        {
            if (input.Kind == InputKind.Key)
            {
                Guard.Raise(Own.KeyPressed, input.Key);
            }
            else if (input.Kind == InputKind.Text)
            {
                Guard.Raise(Own.TextTyped, input.Text);
            }
        }
    }

    /// <summary>Who hears of the keys on a stage.</summary>
    internal sealed class State
    {
        public Action<Key>? KeyPressed { get; set; }

        public Action<string>? TextTyped { get; set; }
    }
}
