using System.Numerics;
using Nexo;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Reads the hand of a lesson as a player does.</summary>
internal static class LessonHand
{
    private const double ReadingSeconds = 0.8;
    private static readonly Vector2 Middle = new(Screen.Width / 2f, Screen.Height / 2f);

    /// <summary>From the tip of the drawn finger onto what it points at.</summary>
    private static readonly Vector2 Pointing = new(-24, 55);

    /// <summary>Does what the hand shows: drags from one place to the other, or taps what it points at.</summary>
    public static void Obey(this HeadlessHost host, TutorialData lesson)
    {
        if (lesson.dismissWhen == "tap_anywhere")
        {
            host.Run(ReadingSeconds);
        }

        var (from, to) = WayOf(lesson);
        if (to is { } end)
        {
            host.Drag(from, end, 0.6);
        }
        else
        {
            host.Tap(from);
        }
    }

    /// <summary>From where the hand drags to where, or what it taps.</summary>
    public static (Vector2 From, Vector2? To) WayOf(TutorialData lesson)
    {
        if (lesson.animation == "dragging_finger")
        {
            return (Middle + lesson.animationPosition, Middle + lesson.endAnimationPosition);
        }

        var turned = Matrix3x2.CreateRotation(float.DegreesToRadians(lesson.animationRotation));
        return (Middle + lesson.animationPosition + Vector2.Transform(Pointing, turned), null);
    }
}
