using System.Numerics;

namespace Nexo;

/// <summary>Raises events for the fingers on the screen.</summary>
/// <remarks>
/// In the first frame of a touch, <see cref="FingerDown"/> and <see cref="FingerUpdated"/> are raised. Each later frame raises
/// <see cref="FingerUpdated"/>, and the last frame only raises <see cref="FingerUp"/>.
/// </remarks>
public static class Touch
{
    private static readonly List<Finger> Fingers = [];

    static Touch() => StaticState.OnReset(Fingers.Clear);

    public static event Action<Finger>? FingerDown
    {
        add => CurrentState.FingerDown += value;
        remove => CurrentState.FingerDown -= value;
    }

    public static event Action<Finger>? FingerUpdated
    {
        add => CurrentState.FingerUpdated += value;
        remove => CurrentState.FingerUpdated -= value;
    }

    public static event Action<Finger>? FingerUp
    {
        add => CurrentState.FingerUp += value;
        remove => CurrentState.FingerUp -= value;
    }

    /// <summary>Raised when the player scrolls outside the UI, with the distance in notches to the right and up.</summary>
    public static event Action<Vector2>? WheelTurned
    {
        add => CurrentState.WheelTurned += value;
        remove => CurrentState.WheelTurned -= value;
    }

    /// <summary>Whether several fingers can be used at the same time.</summary>
    public static bool IsMultiTouchEnabled
    {
        get => CurrentState.IsMultiTouchEnabled;
        set => CurrentState.IsMultiTouchEnabled = value;
    }

    /// <summary>Whether at least one finger is on the screen.</summary>
    /// <remarks>Fingers that were put down while a <see cref="Modal"/> was open do not count.</remarks>
    public static bool IsTouched => Fingers.Count > 0;

    private static State CurrentState => Stage.Current.Touch;

    internal static void Process()
    {
        foreach (var input in HostInput.Events)
        {
            HandleInput(input);
        }

        RaiseEvents();
    }

    /// <summary>
    /// Ends all touches, because their release may not be received. Called when the game is paused or loses the focus, and when an overlay
    /// closes.
    /// </summary>
    internal static void ReleaseAll()
    {
        foreach (var finger in Fingers)
        {
            finger.IsCanceled = true;
            finger.IsLifted = true;
        }

        RaiseEvents();
    }

    private static void HandleInput(in InputEvent input)
    {
        if (input.Kind == InputKind.Wheel)
        {
            if (!Modal.IsOpen && !EventSystem.IsUiAt(input.Point))
            {
                SafeInvoker.Raise(CurrentState.WheelTurned, input.Wheel);
            }

            return;
        }

        var finger = FindFinger(input.PointerId);
        if (finger == null)
        {
            var startsTouch = input.Kind == InputKind.PointerDown && !Modal.IsOpen && !EventSystem.WasAccidental(input.PointerId);
            if (startsTouch)
            {
                var isOverUi = EventSystem.WasUiPressed(input.PointerId);
                Fingers.Add(new Finger(input.PointerId, input.Point, isOverUi));
            }

            return;
        }

        if (input.Kind is InputKind.PointerMoved or InputKind.PointerUp)
        {
            finger.Position = input.Point;
        }

        finger.IsCanceled = input.Kind == InputKind.PointerCanceled;
        finger.IsLifted = finger.IsCanceled || input.Kind == InputKind.PointerUp;
    }

    private static void RaiseEvents()
    {
        for (var i = 0; i < Fingers.Count; i++)
        {
            RaiseEvents(Fingers[i]);
        }

        Fingers.RemoveAll(static finger => finger.IsLifted);
    }

    private static void RaiseEvents(Finger finger)
    {
        // A lifted finger is never new, because its press and its release are in different frames.
        if (finger.IsLifted)
        {
            SafeInvoker.Raise(CurrentState.FingerUp, finger);
            return;
        }

        if (finger.IsNew)
        {
            finger.IsNew = false;
            SafeInvoker.Raise(CurrentState.FingerDown, finger);
        }

        SafeInvoker.Raise(CurrentState.FingerUpdated, finger);
    }

    private static Finger? FindFinger(int id)
    {
        foreach (var finger in Fingers)
        {
            if (finger.Id == id && !finger.IsLifted)
            {
                return finger;
            }
        }

        return null;
    }

    /// <summary>The touch event handlers and settings of the game or of one overlay.</summary>
    internal sealed class State
    {
        public Action<Finger>? FingerDown { get; set; }

        public Action<Finger>? FingerUpdated { get; set; }

        public Action<Finger>? FingerUp { get; set; }

        public Action<Vector2>? WheelTurned { get; set; }

        public bool IsMultiTouchEnabled { get; set; } = true;
    }
}
