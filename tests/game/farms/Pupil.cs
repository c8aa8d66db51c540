using Benchmarks;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;

namespace Game.Tests.Tutorial;

/// <summary>Plays the tutorial by doing only what the hand of each lesson shows.</summary>
internal sealed class Pupil(PlayedGame game)
{
    /// <summary>The lesson on the screen, or null if there is none.</summary>
    public static TutorialData? Lesson => Main.tutorialController is { isRunning: true } lessons ? lessons.activeTutorial : null;

    /// <summary>Waits for the next lesson and closes menus that open meanwhile. Returns null if no lesson appears in time.</summary>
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

    /// <summary>Does what the hand of the lesson shows.</summary>
    public void Obey(TutorialData lesson, double pause = 0.1)
    {
        game.Host.Obey(lesson);
        game.Host.Run(pause);
    }

    /// <summary>Completes lessons until none appears or the maximum number is reached, and returns their IDs.</summary>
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
