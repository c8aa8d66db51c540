using System.Diagnostics;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;

namespace Play;

/// <content>Steps on the farm. After each click or drag, wait for its effect.</content>
internal sealed partial class Steps
{
    private static readonly (double X, double Y) Meadow = (0.5, 0.78);

    private void DragPlant()
    {
        using var game = Start();
        var plant = FindTomato(game);
        game.Press(plant.X, plant.Y);
        game.Drag(Meadow.X, Meadow.Y);
        var screenshot = Keep("drag", game.Look());
        Check(!screenshot.Has(IsRed, plant.X, plant.Y), "the plant is still on its tile");
        Check(screenshot.TryFind(IsRed, new Rect(0.35f, 0.65f, 0.3f, 0.15f), out _), "the plant is not where the mouse is");
        game.Release();
    }

    private void TakeUpAgain()
    {
        using var game = Start();
        var plant = FindTomato(game);
        game.Press(plant.X, plant.Y);
        game.Drag(Meadow.X, Meadow.Y);
        game.Minimise();
        Thread.Sleep(500);
        game.Release();
        game.Activate();
        game.WaitFor("the plant on its tile", () => game.Look().Has(IsRed, plant.X, plant.Y));
        game.Press(plant.X, plant.Y);
        game.Drag(Meadow.X, Meadow.Y);
        Check(!Keep("again", game.Look()).Has(IsRed, plant.X, plant.Y), "the plant cannot be picked up");
        game.Release();
    }

    private void Learn()
    {
        (double X, double Y) firstPlant = (0.5, 0.526);
        (double X, double Y) secondPlant = (0.33, 0.615);
        using var game = Start();
        WaitForLesson(game, Lessons.Harvest);
        game.Press(Sickle.X, Sickle.Y);
        game.Drag(secondPlant.X, secondPlant.Y);
        game.Drag(firstPlant.X, firstPlant.Y);
        game.Release();

        WaitForLesson(game, Lessons.Merge);
        game.WaitFor("the animated hand of the lesson", () => game.Look().TryFind(IsCuff, Field, out _));
        game.Resize(450, 800);
        HoldPlantDuringLesson(game, secondPlant);
        game.Drag(firstPlant.X, firstPlant.Y);
        game.Release();
        game.WaitFor("the discovery", () => game.Menu == MenuType.ItemDiscovered);
        game.Click(0.5, 0.643);

        WaitForLesson(game, Lessons.Order);
        game.Click(0.115, 0.183);
        WaitForLesson(game, Lessons.Delivery);
        game.Click(0.2, 0.488);
        WaitForLesson(game, Lessons.Seed);
        game.Click(0.254, 0.92);
        WaitForLesson(game, "Goodbye1");
        Check(!game.Log.Contains("[Banner]", StringComparison.Ordinal), "the banner appears during a lesson");
        EndLessons(game);
    }

    private void WaitForLesson(PlayedProgram game, string lesson)
    {
        game.WaitFor($"the lesson '{lesson}'", () => game.Lesson == lesson);
        Thread.Sleep(500);
        Keep($"lesson-{lesson}", game.Look());
    }

    /// <summary>Drags a plant and checks that it is visible and that the lesson stops showing its animated hand.</summary>
    private void HoldPlantDuringLesson(PlayedProgram game, (double X, double Y) plant)
    {
        (double X, double Y) grass = (0.6, 0.75);
        game.Press(plant.X, plant.Y);
        game.Drag(grass.X, grass.Y);
        Thread.Sleep(1500);
        var screenshot = Keep("held", game.Look());
        Check(screenshot.Has(static color => color is { R: > 0.8f, G: < 0.4f }, grass.X, grass.Y - 0.04), "the dragged plant is darkened");
        Check(!screenshot.TryFind(IsCuff, Field, out _), "the hand of the lesson is still shown");
    }

    private void EndLessons(PlayedProgram game)
    {
        var meadow = new Rect(0.2f, 0.72f, 0.6f, 0.08f);
        var darkBrightness = game.Look().LightOf(meadow);
        game.Click(0.5, 0.8);
        game.WaitFor("the farm without a dark overlay", () => game.Look().LightOf(meadow) > 1.3 * darkBrightness);
        game.WaitForLog("the banner", "[Banner]");
        Keep("over", game.Look());
    }

    /// <summary>Plays all lessons by doing only what their animated hand shows.</summary>
    private void LearnInFirstWindow()
    {
        var lessons = WideWindow.FindLessons();
        using var game = new PlayedProgram(screen, Path.Combine(folder, "new")).WaitForPicture();
        WaitForTerms(game);
        Thread.Sleep(1000);
        game.Click(NewPlayer.Accept.X, NewPlayer.Accept.Y);
        foreach (var (lesson, from, to) in lessons)
        {
            game.WaitFor($"the lesson '{lesson}'", () => game.Lesson == lesson);
            Thread.Sleep(700);
            Keep($"wide-{lesson}", game.Look());
            game.Press(from.X, from.Y);
            if (to is { } end)
            {
                game.Drag(end.X, end.Y);
            }

            game.Release();
            if (lesson == Lessons.Merge)
            {
                game.WaitFor("the discovery", () => game.Menu == MenuType.ItemDiscovered);
                Thread.Sleep(1500);
                game.Click(WideWindow.Aside.X, WideWindow.Aside.Y);
            }
        }

        game.WaitFor("the last lesson", () => game.Lesson == Lessons.Goodbye);
        Keep("wide-over", game.Look());
    }

    private void Harvest()
    {
        using var game = Start();
        var tomato = FindTomato(game);

        // Otherwise, the lesson would start in the middle of the harvest.
        game.WaitFor("the first lesson", () => game.Lesson == Lessons.Harvest);
        game.Press(Sickle.X, Sickle.Y);
        game.Drag(0.33, 0.615);
        game.Drag(tomato.X, tomato.Y);
        game.Drag(0.5, 0.526);

        Keep("harvest", game.Look());
        game.Release();
        Thread.Sleep(1000);
        game.Close();
        game.WaitForEnd();
        using (new HeadlessHost(dataFolder: folder))
        {
            Check(Preferences.GetText("player").Contains("\"products\":{\"tomato\"", StringComparison.Ordinal), "there is no tomato in the storage");
        }

        using var again = Start();
        FindTomato(again);
        Keep("again", again.Look());
    }

    private void Hesitate()
    {
        (double X, double Y) plant = (0.5, 0.435);
        (double X, double Y) otherPlant = (0.5, 0.7);
        GrownFarm.Store(folder);
        using var game = StartGrownFarm(out var farm);
        game.Press(Sickle.X, Sickle.Y);
        Thread.Sleep(1000);
        game.Drag(otherPlant.X, otherPlant.Y);
        game.Release();
        Thread.Sleep(500);
        Check(Keep("harvested", game.Look()).Change(farm, Field) < 0.5, "the sickle has moved the farm");

        game.Press(plant.X, plant.Y);
        game.Drag(otherPlant.X, otherPlant.Y);
        Thread.Sleep(500);
        var relativeBrightness = Keep("carried", game.Look()).LightOf(Field) / farm.LightOf(Field);
        Check(relativeBrightness is > 0.93 and < 1.1, $"the farm has {relativeBrightness:P0} of its brightness");
        game.Release();
    }

    /// <summary>Returns whether a colour is the orange of the sleeve of the lessons' animated hand.</summary>
    private static bool IsCuff(Color color) => color is { R: > 0.95f, G: > 0.55f and < 0.7f, B: < 0.35f };

    /// <summary>Starts the game with a farm that was saved by <see cref="GrownFarm"/>, and takes a screenshot of the farm.</summary>
    private PlayedProgram StartGrownFarm(out Picture farm, bool isWide = false)
    {
        var game = isWide
            ? new PlayedProgram(screen, folder, new ProcessStartInfo(PlayedProgram.ProgramFile), WideWindow.Shape).WaitForPicture()
            : Start();
        game.WaitForFarm();
        Thread.Sleep(1000);
        farm = Keep("grown", game.Look());
        return game;
    }
}
