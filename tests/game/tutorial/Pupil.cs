using System.Numerics;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;

namespace Game.Tests.Tutorial;

/// <summary>Plays the game and does nothing but what the hand of each lesson shows.</summary>
internal sealed class Pupil(PlayedGame game)
{
    private static readonly Vector2 Middle = new(Screen.Width / 2f, Screen.Height / 2f);

    /// <summary>From the tip of the drawn finger to the middle of what it points at.</summary>
    private static readonly Vector2 Pointing = new(-24, 55);

    /// <summary>The lesson on screen.</summary>
    public static TutorialData? Lesson => Main.tutorialController is { isRunning: true } lessons ? lessons.activeTutorial : null;

    /// <summary>Waits for the next lesson, and closes what comes up meanwhile.</summary>
    public TutorialData? Await(double seconds = 5)
    {
        for (var left = seconds; left > 0 && Lesson == null; left -= 0.25)
        {
            if (game.OpenMenu != MenuType.InGame && game.Menus.activeMenu!.Object.GetAllInChildren<Button>() is [.., var close])
            {
                game.Host.Tap(close.Object);
            }

            game.Host.Run(0.25);
        }

        return Lesson;
    }

    /// <summary>Does what the lesson shows.</summary>
    public void Obey(TutorialData lesson, double pause = 0.1)
    {
        if (lesson.animation == "dragging_finger")
        {
            game.Host.Drag(Middle + lesson.animationPosition, Middle + lesson.endAnimationPosition, 0.6);
        }
        else
        {
            var turned = Matrix3x2.CreateRotation(float.DegreesToRadians(lesson.animationRotation));
            game.Host.Tap(Middle + lesson.animationPosition + Vector2.Transform(Pointing, turned));
        }

        game.Host.Run(pause);
    }

    /// <summary>Follows so many lessons, or all that are shown one after another; gives their names.</summary>
    public List<string> Follow(int count = 20)
    {
        var had = new List<string>();
        while (had.Count < count && Await() is { } lesson)
        {
            had.Add(lesson.id);
            Obey(lesson);
        }

        return had;
    }
}
