using System.Numerics;

namespace Nexo;

/// <summary>The kind of an input event.</summary>
public enum InputKind
{
    PointerDown,
    PointerMoved,
    PointerUp,

    /// <summary>The press was cancelled, for example because the window lost focus. Counts as a release but never as a click.</summary>
    PointerLost,

    /// <summary>The mouse has left the window. A pressed button stays pressed.</summary>
    PointerLeft,
    Wheel,
    Key,
    Text,

    /// <summary>The text that an input method is composing has changed.</summary>
    Composition,
}

/// <summary>An input event from the host.</summary>
/// <param name="Pointer">0 for the mouse, or the number of the finger, starting at 1.</param>
/// <param name="Point">The position in screen units, from the lower left corner.</param>
/// <param name="Wheel">The scrolled distance in notches, to the right and up. Trackpads send fractions.</param>
/// <param name="Caret">The position of the caret in the text that an input method is composing.</param>
/// <param name="Seen">The number of the frame that was visible at the time of the event; see <see cref="Drawing.Number"/>.</param>
public readonly record struct InputEvent(
    InputKind Kind,
    int Pointer = 0,
    Vector2 Point = default,
    Vector2 Wheel = default,
    KeyPress Key = default,
    string Text = "",
    int Caret = 0,
    int Seen = int.MaxValue);

/// <summary>Receives input events from the host between frames, and passes them on in order.</summary>
public static class HostInput
{
    /// <summary>The number of frames after which the effect of a click is visible, such as an opened menu or a disabled button.</summary>
    private const int PicturesToAnswer = 2;

    private static readonly List<InputEvent> Waiting = [];
    private static readonly List<int> Turned = [];
    private static readonly List<int> Pressed = [];
    private static Vector2? _mouse;

    /// <summary>The number of the frame until which clicks are delayed.</summary>
    private static int _heldUntil;

    static HostInput() => ProcessState.OnReset(static () =>
    {
        Forget();
        _mouse = null;
        _heldUntil = 0;
    });

    /// <summary>
    /// Raised at the start of a frame when a key was pressed that neither the focused element nor an open dialog has handled.
    /// </summary>
    public static event Action<Key>? KeyPressed
    {
        add => Own.KeyPressed += value;
        remove => Own.KeyPressed -= value;
    }

    /// <summary>
    /// The position of the mouse, or null while a button is pressed, outside the window, or after a finger has touched the screen.
    /// </summary>
    internal static Vector2? Mouse => Pressed.Count == 0 ? _mouse : null;

    /// <summary>The events of the current frame.</summary>
    internal static List<InputEvent> Events { get; } = [];

    private static State Own => Stage.Current.Input;

    public static void Add(in InputEvent input)
    {
        Waiting.Add(input);
        if (input.Kind == InputKind.PointerLeft || input.Pointer > 0)
        {
            // The mouse is outside the window, or the player uses a finger instead.
            _mouse = null;
        }
        else if (input.Kind == InputKind.PointerMoved)
        {
            _mouse = input.Point;
        }
    }

    /// <summary>
    /// Delays clicks until the changes of this frame are visible, so that the player does not click something that they have not seen.
    /// </summary>
    /// <remarks>Not needed for the Enter and Space keys, which do this automatically.</remarks>
    public static void HoldClicks() => _heldUntil = Drawing.Number + PicturesToAnswer;

    /// <summary>Selects the events for the next frame.</summary>
    /// <remarks>
    /// Each pointer is pressed or released at most once per frame, and later events wait for the next frame. A tap that is shorter than a
    /// frame is therefore still visible, and a fast drag starts at the correct object. The next click waits until the effect of the last
    /// one is visible, so that a bouncing key does not buy anything twice.
    /// </remarks>
    internal static void BeginFrame()
    {
        Events.Clear();
        if (Waiting.Count == 0)
        {
            return;
        }

        Turned.Clear();
        var acceptedCount = 0;
        while (acceptedCount < Waiting.Count && Fits(Waiting[acceptedCount]))
        {
            var input = Waiting[acceptedCount];
            acceptedCount++;
            if (Counts(input))
            {
                Events.Add(input);
            }
        }

        Waiting.RemoveRange(0, acceptedCount);
    }

    /// <summary>Passes keys and text to the focused element, unless that element appeared after the input.</summary>
    internal static void TakeTyped(in InputEvent input)
    {
        if (!Focus.WasIn(input.Seen))
        {
            return;
        }

        if (input.Kind == InputKind.Key)
        {
            Take(input.Key);
            return;
        }

        var receiver = Focus.Writer;
        if (receiver != null)
        {
            Guard.Run(typed => Write(receiver, typed), input);
        }
    }

    /// <summary>Ends all presses immediately, because the engine will not receive their release.</summary>
    internal static void ReleaseAll()
    {
        Forget();
        EventSystem.ReleaseAll();
        Touch.ReleaseAll();
    }

    /// <summary>Handles a key. Held keys only repeat if they move the caret or delete text.</summary>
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

    private static void Write(ITextReceiver receiver, in InputEvent input)
    {
        if (input.Kind == InputKind.Text)
        {
            receiver.OnText(input.Text);
        }
        else
        {
            receiver.OnComposition(input.Text, input.Caret);
        }
    }

    private static void Forget()
    {
        Waiting.Clear();
        Events.Clear();
        Pressed.Clear();
    }

    /// <summary>Returns whether an event can be handled in this frame, and remembers which pointers it presses or releases.</summary>
    private static bool Fits(in InputEvent input)
    {
        if (input.Kind == InputKind.PointerMoved)
        {
            // A pointer that was pressed in this frame can only move in the next frame.
            return !Turned.Contains(input.Pointer) || !Pressed.Contains(input.Pointer);
        }

        var isClick = input.Kind == InputKind.PointerUp || Confirms(input);
        var mustWait = isClick && (Drawing.Number < _heldUntil || Events.Exists(Confirms));

        // Keys that are not meant for a newly opened element are not delayed, because they would count again after that element has closed.
        if (mustWait && !Focus.IsStray(input.Key))
        {
            return false;
        }

        var isPressOrRelease = input.Kind is InputKind.PointerDown or InputKind.PointerUp or InputKind.PointerLost;
        if (!isPressOrRelease)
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

    private static bool Confirms(InputEvent input) =>
        input is { Kind: InputKind.Key, Key: { Key: Key.Enter or Key.Space, IsRepeated: false } };

    /// <summary>
    /// Updates the list of pressed pointers. Returns false if the event must be ignored, such as a second finger without multi-touch.
    /// </summary>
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

    /// <summary>The key event handlers of one stage.</summary>
    internal sealed class State
    {
        public Action<Key>? KeyPressed { get; set; }
    }
}
