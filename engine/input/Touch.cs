using System.Numerics;

namespace Nexo;

/// <summary>
/// Fingers on the screen. In the frame of a touch a finger is down and then held, in each later frame held, and in the frame of
/// its release only up.
/// </summary>
public static class Touch
{
    private static readonly List<Finger> Fingers = [];

    static Touch() => ProcessState.OnReset(() =>
    {
        Fingers.Clear();
        FingerDown = FingerHeld = FingerUp = null;
        WheelTurned = null;
        AllowsSeveral = true;
    });

    public static event Action<Finger>? FingerDown;

    public static event Action<Finger>? FingerHeld;

    public static event Action<Finger>? FingerUp;

    /// <summary>A wheel or trackpad was turned where nothing of the interface lies: notches to the right and away from the hand.</summary>
    public static event Action<Vector2>? WheelTurned;

    /// <summary>Whether a second finger counts while another one touches the screen.</summary>
    public static bool AllowsSeveral { get; set; } = true;

    /// <summary>Whether a finger is on the screen.</summary>
    public static bool IsTouched => Fingers.Count > 0;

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
            if (!EventSystem.IsInterfaceAt(input.Point))
            {
                Guard.Raise(WheelTurned, input.Wheel);
            }

            return;
        }

        var finger = Find(input.Pointer);
        if (finger == null)
        {
            if (input.Kind == InputKind.PointerDown)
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
            Guard.Raise(FingerUp, finger);
            return;
        }

        if (finger.IsNew)
        {
            finger.IsNew = false;
            Guard.Raise(FingerDown, finger);
        }

        Guard.Raise(FingerHeld, finger);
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
}
