using Benchmarks;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;

namespace Game.Tests.Tutorial;

/// <summary>Plays the game and does nothing but what the hand of each lesson shows.</summary>
internal sealed class Pupil(PlayedGame game)
{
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
        game.Host.PerformGesture(lesson);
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
