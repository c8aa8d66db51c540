using System.Diagnostics;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;

namespace Play;

/// <content>Steps on the farm. After each click or drag, wait for its effect.</content>
internal sealed partial class Steps
{
    private void DragPlant()
    {
        (double X, double Y) meadow = (0.5, 0.78);
        using var game = Start();
        var plant = FindTomato(game);
        game.Press(plant.X, plant.Y);
        game.Drag(meadow.X, meadow.Y);
        var dragged = Keep("drag", game.Look());
        Check(!dragged.Has(IsRed, plant.X, plant.Y), "the plant is still on its tile");
        Check(dragged.TryFind(IsRed, new Rect(0.35f, 0.65f, 0.3f, 0.15f), out _), "the plant is not where the mouse is");
        game.Release();
    }

    private void TakeUpAgain()
    {
        (double X, double Y) meadow = (0.5, 0.78);
        using var game = Start();
        var plant = FindTomato(game);
        game.Press(plant.X, plant.Y);
        game.Drag(meadow.X, meadow.Y);
        game.Minimise();
        Thread.Sleep(500);
        game.Release();
        game.Activate();
        game.WaitFor("the plant at home", () => game.Look().Has(IsRed, plant.X, plant.Y));
        game.Press(plant.X, plant.Y);
        game.Drag(meadow.X, meadow.Y);
        Check(!Keep("again", game.Look()).Has(IsRed, plant.X, plant.Y), "the plant cannot be picked up");
        game.Release();
    }

    private void Learn()
    {
        (double X, double Y) sickle = (0.906, 0.927), firstPlant = (0.5, 0.526), secondPlant = (0.33, 0.615), grass = (0.6, 0.75);
        using var game = Start();
        void Await(string lesson)
        {
            game.WaitFor($"the lesson '{lesson}'", () => game.Lesson == lesson);
            Thread.Sleep(500);
            Keep($"lesson-{lesson}", game.Look());
        }

        Await(Lessons.Harvest);
        game.Press(sickle.X, sickle.Y);
        game.Drag(secondPlant.X, secondPlant.Y);
        game.Drag(firstPlant.X, firstPlant.Y);
        game.Release();
        Await(Lessons.Merge);
        game.WaitFor("the hand of the lesson", () => game.Look().TryFind(IsCuff, Field, out _));
        game.Resize(450, 800);
        game.Press(secondPlant.X, secondPlant.Y);
        game.Drag(grass.X, grass.Y);
        Thread.Sleep(1500);
        var held = Keep("held", game.Look());
        Check(held.Has(static color => color is { R: > 0.8f, G: < 0.4f }, grass.X, grass.Y - 0.04), "the plant in the hand is in the dark");
        Check(!held.TryFind(IsCuff, Field, out _), "the hand of the lesson goes on");
        game.Drag(firstPlant.X, firstPlant.Y);
        game.Release();
        game.WaitFor("the discovery", () => game.Menu == MenuType.ItemDiscovered);
        game.Click(0.5, 0.643);
        Await(Lessons.Order);
        game.Click(0.115, 0.183);
        Await(Lessons.Delivery);
        game.Click(0.2, 0.488);
        Await(Lessons.Seed);
        game.Click(0.254, 0.92);
        Await("Goodbye1");
        Check(!game.Log.Contains("[Banner]", StringComparison.Ordinal), "the banner comes during a lesson");
        var (veiled, meadow) = (game.Look(), new Rect(0.2f, 0.72f, 0.6f, 0.08f));
        game.Click(0.5, 0.8);
        game.WaitFor("the farm without a veil", () => game.Look().LightOf(meadow) > 1.3 * veiled.LightOf(meadow));
        game.WaitFor("the banner", () => game.Log.Contains("[Banner]", StringComparison.Ordinal));
        Keep("over", game.Look());
    }

    /// <summary>Plays all lessons by doing only what their animated hand shows.</summary>
    private void LearnInFirstWindow()
    {
        var lessons = WideWindow.FindLessons();
        using var game = new PlayedProgram(screen, Path.Combine(folder, "new")).WaitForPicture();
        game.WaitFor("the question", () => game.Output.Contains("The dialog TOSDialog is open", StringComparison.Ordinal));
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

        game.WaitFor("the last words", () => game.Lesson == Lessons.Goodbye);
        Keep("wide-over", game.Look());
    }

    private void Harvest()
    {
        (double X, double Y) harvester = (0.905, 0.925);
        using var game = Start();
        var tomato = FindTomato(game);

        // Otherwise, the lesson would start in the middle of the harvest.
        game.WaitFor("the first lesson", () => game.Lesson == Lessons.Harvest);
        game.Press(harvester.X, harvester.Y);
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
        (double X, double Y) sickle = (0.906, 0.927), plant = (0.5, 0.435), other = (0.5, 0.7);
        GrownFarm.Store(folder);
        using var game = StartGrownFarm(out var farm);
        game.Press(sickle.X, sickle.Y);
        Thread.Sleep(1000);
        game.Drag(other.X, other.Y);
        game.Release();
        Thread.Sleep(500);
        Check(Keep("harvested", game.Look()).Change(farm, Field) < 0.5, "the sickle has moved the farm");

        game.Press(plant.X, plant.Y);
        game.Drag(other.X, other.Y);
        Thread.Sleep(500);
        var light = Keep("carried", game.Look()).LightOf(Field) / farm.LightOf(Field);
        Check(light is > 0.93 and < 1.1, $"the farm has {light:P0} of its light");
        game.Release();
    }

    /// <summary>Returns whether a colour is the orange of the sleeve of the lessons' animated hand.</summary>
    private static bool IsCuff(Color color) => color is { R: > 0.95f, G: > 0.55f and < 0.7f, B: < 0.35f };

    private PlayedProgram StartGrownFarm(out Picture farm, bool isWide = false)
    {
        var game = isWide
            ? new PlayedProgram(screen, folder, new ProcessStartInfo(PlayedProgram.ProgramFile), WideWindow.Shape).WaitForPicture()
            : Start();
        game.WaitFor("the farm", () => game.Output.Contains("can be played", StringComparison.Ordinal));
        Thread.Sleep(1000);
        farm = Keep("grown", game.Look());
        return game;
    }
}
