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

        if (lesson.animation == "dragging_finger")
        {
            host.Drag(Middle + lesson.animationPosition, Middle + lesson.endAnimationPosition, 0.6);
        }
        else
        {
            var turned = Matrix3x2.CreateRotation(float.DegreesToRadians(lesson.animationRotation));
            host.Tap(Middle + lesson.animationPosition + Vector2.Transform(Pointing, turned));
        }
    }
}
