using System.Numerics;

namespace Nexo;

/// <summary>The kind of an input event.</summary>
public enum InputKind
{
    PointerDown,
    PointerMoved,
    PointerUp,

    /// <summary>
    /// The system has cancelled a touch, for example because it recognised a gesture. Counts as a release but never as a click.
    /// </summary>
    PointerCanceled,

    /// <summary>The mouse has left the window. A pressed button stays pressed.</summary>
    PointerLeft,
    Wheel,
    Key,
    Text,

    /// <summary>The text that an input method is composing has changed.</summary>
    Composition,
}

/// <summary>An input event from the host.</summary>
/// <param name="PointerId">0 for the mouse, or the number of the finger, starting at 1.</param>
/// <param name="Point">The position in screen units, from the lower left corner.</param>
/// <param name="Wheel">The scrolled distance in notches, to the right and up. Trackpads send fractions.</param>
/// <param name="Caret">The position of the caret in the text that an input method is composing.</param>
/// <param name="VisibleFrame">
/// The number of the frame that was visible at the time of the event; see <see cref="Rendering.FrameNumber"/>.
/// </param>
public readonly record struct InputEvent(
    InputKind Kind,
    int PointerId = 0,
    Vector2 Point = default,
    Vector2 Wheel = default,
    KeyPress Key = default,
    string Text = "",
    int Caret = 0,
    int VisibleFrame = int.MaxValue);

/// <summary>Receives input events from the host between frames, and passes them on in order.</summary>
public static class HostInput
{
    /// <summary>The number of frames after which the effect of a click is visible, such as an opened menu or a disabled button.</summary>
    internal const int FramesUntilResponse = 2;

    private static readonly List<InputEvent> PendingEvents = [];
    private static readonly List<int> ChangedPointers = [];
    private static readonly List<int> PressedPointers = [];
    private static Vector2? _mousePosition;

    /// <summary>The number of the frame until which clicks are delayed.</summary>
    private static int _clicksDelayedUntilFrame;

    static HostInput() => StaticState.OnReset(static () =>
    {
        ClearEvents();
        _mousePosition = null;
        _clicksDelayedUntilFrame = 0;
    });

    /// <summary>
    /// Raised at the start of a frame when a key was pressed that neither the focused element nor an open dialog has handled.
    /// </summary>
    public static event Action<Key>? KeyPressed
    {
        add => CurrentState.KeyPressed += value;
        remove => CurrentState.KeyPressed -= value;
    }

    /// <summary>
    /// The position of the mouse, or null if the mouse is outside the window, if a button is pressed, or if a finger was used last.
    /// </summary>
    internal static Vector2? MousePosition => PressedPointers.Count == 0 ? _mousePosition : null;

    /// <summary>The events of the current frame.</summary>
    internal static List<InputEvent> Events { get; } = [];

    private static State CurrentState => Stage.Current.Input;

    public static void Add(in InputEvent input)
    {
        PendingEvents.Add(input);
        if (input.Kind == InputKind.PointerLeft || input.PointerId > 0)
        {
            // The mouse is outside the window, or the player uses a finger instead.
            _mousePosition = null;
        }
        else if (input.Kind == InputKind.PointerMoved)
        {
            _mousePosition = input.Point;
        }
    }

    /// <summary>
    /// Delays clicks until the changes of this frame are visible, so that the player does not click something that they have not seen.
    /// </summary>
    /// <remarks>Not needed for the Enter and Space keys, which do this automatically.</remarks>
    public static void DelayClicks() => _clicksDelayedUntilFrame = Rendering.FrameNumber + FramesUntilResponse;

    /// <summary>Moves the queued events that this frame can handle to <see cref="Events"/>.</summary>
    /// <remarks>
    /// Each pointer is pressed or released at most once per frame, and later events wait for the next frame. A tap that is shorter than a
    /// frame is therefore still visible, and a fast drag starts at the correct object. After Enter or Space, the next click waits until
    /// the effect of the key is visible, so that a bouncing key does not buy anything twice.
    /// </remarks>
    internal static void BeginFrame()
    {
        Events.Clear();
        if (PendingEvents.Count == 0)
        {
            return;
        }

        ChangedPointers.Clear();
        var acceptedCount = 0;
        while (acceptedCount < PendingEvents.Count && TryAccept(PendingEvents[acceptedCount]))
        {
            var input = PendingEvents[acceptedCount];
            acceptedCount++;
            if (TryUpdatePressedPointers(input))
            {
                Events.Add(input);
            }
        }

        PendingEvents.RemoveRange(0, acceptedCount);
    }

    /// <summary>Passes keys and text to the focused element, unless that element appeared after the input.</summary>
    internal static void HandleKeyboardInput(in InputEvent input)
    {
        if (!Focus.WasReceiverVisibleIn(input.VisibleFrame))
        {
            return;
        }

        if (input.Kind == InputKind.Key)
        {
            HandleKey(input.Key);
            return;
        }

        var receiver = Focus.TextReceiver;
        if (receiver != null)
        {
            SafeInvoker.Run(typed => HandleText(receiver, typed), input);
        }
    }

    /// <summary>
    /// Ends all presses immediately, because their release may not be received. Called when the game is paused or loses the focus, and when
    /// an overlay closes.
    /// </summary>
    internal static void ReleaseAll()
    {
        ClearEvents();
        EventSystem.ReleaseAll();
        Touch.ReleaseAll();
    }

    /// <summary>Handles a key. Enter, Space, Escape and the key of the developer console do not repeat while they are held.</summary>
    private static void HandleKey(KeyPress press)
    {
        if (press is { IsRepeated: true, Key: Key.Escape or Key.DeveloperConsole or Key.Enter or Key.Space })
        {
            return;
        }

        // Like a click, Enter and Space can open a window or buy something, so the effect must be visible before the next click.
        if (press.Key is Key.Enter or Key.Space)
        {
            DelayClicks();
        }

        if (press.Key == Key.DeveloperConsole || !Focus.HandleKey(press))
        {
            SafeInvoker.Raise(CurrentState.KeyPressed, press.Key);
        }
    }

    private static void HandleText(ITextReceiver receiver, in InputEvent input)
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

    private static void ClearEvents()
    {
        PendingEvents.Clear();
        Events.Clear();
        PressedPointers.Clear();
    }

    /// <summary>Returns whether an event can be handled in this frame, and records which pointers it presses or releases.</summary>
    private static bool TryAccept(in InputEvent input)
    {
        if (input.Kind == InputKind.PointerMoved)
        {
            // A pointer that was pressed in this frame can only move in the next frame.
            return !ChangedPointers.Contains(input.PointerId) || !PressedPointers.Contains(input.PointerId);
        }

        var isClick = input.Kind == InputKind.PointerUp || IsConfirmation(input);
        var mustWait = isClick && (Rendering.FrameNumber < _clicksDelayedUntilFrame || Events.Exists(IsConfirmation));

        // An accidental key press does not have to wait: it is ignored because the newly opened element has the focus. If it waited, that
        // element might be closed by then, and the key would click another one.
        if (mustWait && !Focus.IsAccidental(input.Key))
        {
            return false;
        }

        var isPressOrRelease = input.Kind is InputKind.PointerDown or InputKind.PointerUp or InputKind.PointerCanceled;
        if (!isPressOrRelease)
        {
            return true;
        }

        if (ChangedPointers.Contains(input.PointerId))
        {
            return false;
        }

        ChangedPointers.Add(input.PointerId);
        return true;
    }

    private static bool IsConfirmation(InputEvent input) =>
        input is { Kind: InputKind.Key, Key: { Key: Key.Enter or Key.Space, IsRepeated: false } };

    /// <summary>
    /// Updates the list of pressed pointers. Returns false if the event must be ignored, such as a second finger without multi-touch.
    /// </summary>
    private static bool TryUpdatePressedPointers(in InputEvent input)
    {
        switch (input.Kind)
        {
            case InputKind.PointerDown when !Touch.IsMultiTouchEnabled && PressedPointers.Count > 0:
                return false;
            case InputKind.PointerDown:
                PressedPointers.Add(input.PointerId);
                return true;
            case InputKind.PointerUp or InputKind.PointerCanceled:
                return PressedPointers.Remove(input.PointerId);
            default:
                return true;
        }
    }

    /// <summary>The key event handlers of the game or of one overlay.</summary>
    internal sealed class State
    {
        public Action<Key>? KeyPressed { get; set; }
    }
}
