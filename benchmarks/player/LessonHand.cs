using System.Numerics;
using Nexo;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Performs the tap or drag that the animated hand in a lesson shows. Used by simulated players and by tests.</summary>
internal static class LessonHand
{
    private const double ReadingSeconds = 0.8;
    private static readonly Vector2 ScreenCenter = new(Screen.Width / 2f, Screen.Height / 2f);

    /// <summary>The offset from the position of the hand to the tip of its finger, in screen units.</summary>
    private static readonly Vector2 FingertipOffset = new(-24, 55);

    /// <summary>Performs the gesture that the hand shows: a drag or a tap.</summary>
    public static void PerformGesture(this HeadlessHost host, TutorialData lesson)
    {
        if (lesson.dismissWhen == "tap_anywhere")
        {
            host.Run(ReadingSeconds);
        }

        var (from, to) = GetGesture(lesson);
        if (to == null)
        {
            host.Tap(from);
        }
        else
        {
            host.Drag(from, to.Value, seconds: 0.6);
        }
    }

    /// <summary>Returns the start and end of the drag that the hand shows. If the hand shows a tap, the end is null.</summary>
    public static (Vector2 From, Vector2? To) GetGesture(TutorialData lesson)
    {
        var handPosition = ScreenCenter + lesson.animationPosition;
        if (lesson.animation == "dragging_finger")
        {
            return (handPosition, ScreenCenter + lesson.endAnimationPosition);
        }

        var rotation = Matrix3x2.CreateRotation(float.DegreesToRadians(lesson.animationRotation));
        return (handPosition + Vector2.Transform(FingertipOffset, rotation), null);
    }
}
