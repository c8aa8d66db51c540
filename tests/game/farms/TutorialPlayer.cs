using Benchmarks;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;

namespace Game.Tests.Tutorial;

/// <summary>Plays the tutorial by doing only what the hand of each lesson shows.</summary>
internal sealed class TutorialPlayer(HeadlessGame game)
{
    /// <summary>The lesson on the screen, or null if there is none.</summary>
    public static TutorialData? CurrentLesson => Main.tutorialController is { isRunning: true } lessons ? lessons.activeTutorial : null;

    /// <summary>Waits for the next lesson and closes menus that open in the meantime. Returns null if no lesson appears in time.</summary>
    public TutorialData? WaitForLesson(double timeoutSeconds = 5)
    {
        const double CheckInterval = 0.25;
        for (var remainingSeconds = timeoutSeconds; remainingSeconds > 0 && CurrentLesson == null; remainingSeconds -= CheckInterval)
        {
            // The last button of a menu closes it.
            if (game.ActiveMenu != MenuType.InGame && game.Menus.activeMenu!.Object.GetAllInChildren<Button>() is [.., var closeButton])
            {
                game.Host.Tap(closeButton.Object);
            }

            game.Host.Run(CheckInterval);
        }

        return CurrentLesson;
    }

    /// <summary>Does what the hand of the lesson shows.</summary>
    public void CompleteLesson(TutorialData lesson, double secondsAfter = 0.1)
    {
        game.Host.PerformGesture(lesson);
        game.Host.Run(secondsAfter);
    }

    /// <summary>Completes lessons until none appears or the maximum number is reached, and returns their IDs.</summary>
    public List<string> CompleteLessons(int maxCount = 20)
    {
        var lessonIds = new List<string>();
        while (lessonIds.Count < maxCount && WaitForLesson() is { } lesson)
        {
            lessonIds.Add(lesson.id);
            CompleteLesson(lesson);
        }

        return lessonIds;
    }
}
