using System.Numerics;
using Nexo;
using Vrelworks.Orchado;

namespace Game.Tests.Tutorial;

/// <summary>Plays the game and does nothing but what the hand of each lesson shows.</summary>
internal sealed class Pupil(PlayedGame game)
{
    private static readonly Vector2 Middle = new(Screen.Width / 2f, Screen.Height / 2f);

    /// <summary>The lesson on screen.</summary>
    public static TutorialData? Lesson => Main.tutorialController is { isRunning: true } lessons ? lessons.activeTutorial : null;

    /// <summary>Waits for the next lesson, closing what else comes up.</summary>
    public TutorialData? Await(double seconds = 5)
    {
        for (var left = seconds; left > 0 && Lesson == null; left -= 0.25)
        {
            game.Menus.HandleBackButton();
            game.Host.Run(0.25);
        }

        return Lesson;
    }

    /// <summary>Does what the lesson shows.</summary>
    public void Obey(TutorialData lesson)
    {
        if (lesson.animation == "dragging_finger")
        {
            game.Host.Drag(Middle + lesson.animationPosition, Middle + lesson.endAnimationPosition, 0.6);
        }
        else
        {
            game.Host.Tap(Middle + lesson.animationPosition);
        }

        game.Host.Run(0.5);
    }

    /// <summary>Follows the lessons until one is done, or until none is left to be shown.</summary>
    public List<string> Follow(string? last = null)
    {
        var had = new List<string>();
        while (had.Count < 40 && !had.Contains(last ?? "") && Await() is { } lesson)
        {
            had.Add(lesson.id);
            Obey(lesson);
        }

        return had;
    }
}
