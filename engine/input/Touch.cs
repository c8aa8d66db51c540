using System.Numerics;

namespace Nexo;

/// <summary>
/// Fingers on the screen. In the frame of a touch a finger is down and then held, in each later frame held, and in the frame of
/// its release only up.
/// </summary>
public static class Touch
{
    private static readonly List<Finger> Fingers = [];

    static Touch() => ProcessState.OnReset(Fingers.Clear);

    public static event Action<Finger>? FingerDown
    {
        add => Own.FingerDown += value;
        remove => Own.FingerDown -= value;
    }

    public static event Action<Finger>? FingerHeld
    {
        add => Own.FingerHeld += value;
        remove => Own.FingerHeld -= value;
    }

    public static event Action<Finger>? FingerUp
    {
        add => Own.FingerUp += value;
        remove => Own.FingerUp -= value;
    }

    /// <summary>A wheel or trackpad was turned where nothing of the interface lies: notches to the right and away from the hand.</summary>
    public static event Action<Vector2>? WheelTurned
    {
        add => Own.WheelTurned += value;
        remove => Own.WheelTurned -= value;
    }

    /// <summary>Whether a second finger counts while another one touches the screen.</summary>
    public static bool AllowsSeveral
    {
        get => Own.AllowsSeveral;
        set => Own.AllowsSeveral = value;
    }

    /// <summary>Whether a finger is on the screen.</summary>
    public static bool IsTouched => Fingers.Count > 0;

    private static State Own => Stage.Current.Touch;

    internal static void Process()
    {
        foreach (var input in HostInput.Events)
        {
            Take(input);
        }

        Report();
    }

    /// <summary>Lifts all fingers, because their real release will not be seen.</summary>
    internal static void ReleaseAll()
    {
        foreach (var finger in Fingers)
        {
            finger.IsLifted = finger.IsLost = true;
        }

        Report();
    }

    private static void Take(in InputEvent input)
    {
        if (input.Kind == InputKind.Wheel)
        {
            if (!Modal.IsOpen && !EventSystem.IsInterfaceAt(input.Point))
            {
                Guard.Raise(Own.WheelTurned, input.Wheel);
            }

            return;
        }

        var finger = Find(input.Pointer);
        if (finger == null)
        {
            if (input.Kind == InputKind.PointerDown && !Modal.IsOpen && !EventSystem.WasStray(input.Pointer))
            {
                Fingers.Add(new Finger(input.Pointer, input.Point, EventSystem.WasInterfacePressed(input.Pointer)));
            }

            return;
        }

        if (input.Kind is InputKind.PointerMoved or InputKind.PointerUp)
        {
            finger.Position = input.Point;
        }

        finger.IsLost = input.Kind == InputKind.PointerLost;
        finger.IsLifted = finger.IsLost || input.Kind == InputKind.PointerUp;
    }

    private static void Report()
    {
        for (var i = 0; i < Fingers.Count; i++)
        {
            Report(Fingers[i]);
        }

        Fingers.RemoveAll(static f => f.IsLifted);
    }

    private static void Report(Finger finger)
    {
        if (finger.IsLifted)
        {
            Guard.Raise(Own.FingerUp, finger);
            return;
        }

        if (finger.IsNew)
        {
            finger.IsNew = false;
            Guard.Raise(Own.FingerDown, finger);
        }

        Guard.Raise(Own.FingerHeld, finger);
    }

    private static Finger? Find(int id)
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

    /// <summary>Who hears of the fingers on a stage.</summary>
    internal sealed class State
    {
        public Action<Finger>? FingerDown { get; set; }

        public Action<Finger>? FingerHeld { get; set; }

        public Action<Finger>? FingerUp { get; set; }

        public Action<Vector2>? WheelTurned { get; set; }

        public bool AllowsSeveral { get; set; } = true;
    }
}
