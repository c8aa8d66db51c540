using System.Numerics;

namespace Nexo;

/// <summary>What happened at a device since the last frame.</summary>
public enum InputKind
{
    PointerDown,
    PointerMoved,
    PointerUp,

    /// <summary>The device was taken away (lost focus or capture); counts as a release, never as a click.</summary>
    PointerLost,

    /// <summary>The mouse is no longer over the window. What it has pressed goes on.</summary>
    PointerLeft,
    Wheel,
    Key,
    Text,

    /// <summary>What an input method is going to write, as far as it is known.</summary>
    Composition,
}

/// <summary>One event of a device.</summary>
/// <param name="Pointer">0 for the mouse; fingers count from 1.</param>
/// <param name="Point">In screen units from the lower left corner.</param>
/// <param name="Wheel">Notches to the right and away from the hand; a trackpad gives fractions.</param>
/// <param name="Caret">Where the player is in what an input method composes.</param>
/// <param name="Seen">The number of the picture that the player saw then; see <see cref="Drawing.Number"/>.</param>
public readonly record struct InputEvent(
    InputKind Kind,
    int Pointer = 0,
    Vector2 Point = default,
    Vector2 Wheel = default,
    KeyPress Key = default,
    string Text = "",
    int Caret = 0,
    int Seen = int.MaxValue);

/// <summary>Takes the events of the devices from the host, between frames, in their order.</summary>
public static class HostInput
{
    /// <summary>So many pictures after a click, the menu that it opens lies over the button, and a button that it switches off is off.</summary>
    private const int PicturesToAnswer = 2;

    private static readonly List<InputEvent> Waiting = [];
    private static readonly List<int> Turned = [];
    private static readonly List<int> Pressed = [];
    private static Vector2? _mouse;

    /// <summary>The number of the picture until which clicks wait.</summary>
    private static int _heldUntil;

    static HostInput() => ProcessState.OnReset(static () =>
    {
        Forget();
        (_mouse, _heldUntil) = (null, 0);
    });

    /// <summary>A key was pressed, and nothing that has the focus or lies over the game has used it; raised at the beginning of a frame.</summary>
    public static event Action<Key>? KeyPressed
    {
        add => Own.KeyPressed += value;
        remove => Own.KeyPressed -= value;
    }

    /// <summary>To where the mouse points; none while something is pressed, once it has left the window, and since a finger was used in its place.</summary>
    internal static Vector2? Mouse => Pressed.Count == 0 ? _mouse : null;

    /// <summary>What the running frame deals with.</summary>
    internal static List<InputEvent> Events { get; } = [];

    private static State Own => Stage.Current.Input;

    public static void Add(in InputEvent input)
    {
        Waiting.Add(input);
        _mouse = input switch
        {
            { Kind: InputKind.PointerLeft } or { Pointer: > 0 } => null,
            { Kind: InputKind.PointerMoved } => input.Point,
            _ => _mouse,
        };
    }

    /// <summary>Lets clicks wait until what is about to appear is seen, and can take them. A key that clicks does so by itself.</summary>
    public static void HoldClicks() => _heldUntil = Drawing.Number + PicturesToAnswer;

    /// <summary>
    /// Takes the events for a frame. In one frame a pointer goes down or up only once: what follows waits for the next one, so
    /// that a tap which was faster than a frame is still seen as pressed, and a quick drag takes what lay under the finger at first.
    /// The next click waits until the answer to the last one is seen: a key that bounces buys nothing twice.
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
    }

    /// <summary>Gives keys and text to what has the focus, unless it came up after them.</summary>
    internal static void TakeTyped(in InputEvent input)
    {
        if (!Focus.WasIn(input.Seen))
        {
            return;
        }

        if (input.Kind == InputKind.Key)
        {
            Take(input.Key);
        }
        else if (Focus.Writer is { } writer)
        {
            Guard.Run(typed => Write(writer, typed), input);
        }
    }

    /// <summary>Ends all presses now, because their real release will not be seen.</summary>
    internal static void ReleaseAll()
    {
        Forget();
        EventSystem.ReleaseAll();
        Touch.ReleaseAll();
    }

    /// <summary>A key that is held down does one thing, except where it moves or removes.</summary>
    private static void Take(KeyPress press)
    {
        if (press is { IsRepeated: true, Key: Key.Back or Key.Developer or Key.Enter or Key.Space })
        {
            return;
        }

        if (press.Key is Key.Enter or Key.Space)
        {
            HoldClicks();
        }

        if (press.Key == Key.Developer || !Focus.Take(press))
        {
            Guard.Raise(Own.KeyPressed, press.Key);
        }
    }

    private static void Write(ITextReceiver writer, in InputEvent typed)
    {
        if (typed.Kind == InputKind.Text)
        {
            writer.OnText(typed.Text);
        }
        else
        {
            writer.OnComposition(typed.Text, typed.Caret);
        }
    }

    private static void Forget()
    {
        Waiting.Clear();
        Events.Clear();
        Pressed.Clear();
    }

    private static bool Fits(in InputEvent input)
    {
        if (input.Kind == InputKind.PointerMoved)
        {
            return !Turned.Contains(input.Pointer) || !Pressed.Contains(input.Pointer);
        }

        var mayClick = input.Kind == InputKind.PointerUp || Confirms(input);

        // A key that is not meant for what has just opened does not wait: that may be gone again by then, and the key would count.
        if (mayClick && (Drawing.Number < _heldUntil || Events.Exists(Confirms)) && !Focus.IsStray(input.Key))
        {
            return false;
        }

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

    private static bool Confirms(InputEvent input) => input is { Kind: InputKind.Key, Key: { Key: Key.Enter or Key.Space, IsRepeated: false } };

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

    /// <summary>Who hears of the keys on a stage.</summary>
    internal sealed class State
    {
        public Action<Key>? KeyPressed { get; set; }
    }
}
