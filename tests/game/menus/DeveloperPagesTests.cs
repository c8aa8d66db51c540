using System.Diagnostics;
using Kit;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>What developers do to the world around the farm.</summary>
public sealed class DeveloperPagesTests : IDisposable
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);
    private readonly PlayedGame _game = new();

    public DeveloperPagesTests()
    {
        DeveloperPanel.Listen();
        _game.Host.PressKeys(Key.Developer);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void APlayerIsSignedInAndExpiredAndForgotten()
    {
        Tap("Session");
        _game.Host.Tap(SceneObject.Find("Player")!.GetInChildren<TextField>()!.Object);
        _game.Host.Type("123");
        Tap("Sign in");
        See("Player 123 is signed in.");

        Tap("Expire the session");
        See("The next request finds the session expired.");
        Tap("Services");
        Click("Impersonate");
        Click("Call");
        See("SessionExpired");

        Tap("Session");
        Tap("Sign out");
        See("Nobody");
    }

    [Fact]
    public void TimeThatIsSkippedPassesOnTheFarmAndAtTheServers()
    {
        var plant = _game.Pool.GetGroup(GameMatcher.Crop).Entities[0];
        plant.crop.data.fruitAmount = 0;
        var (before, servers) = (Clock.UtcNow, _game.World.Now);
        Tap("Network, clock");
        Tap("A day later");
        See("The clocks of the servers are set as well.");
        Assert.InRange((Clock.UtcNow - before).TotalHours, 24, 24.1);
        Assert.InRange((_game.World.Now - servers).TotalHours, 24, 24.1);
        Assert.True(plant.crop.data.fruitAmount > 0);

        Tap("The real time");
        Assert.InRange((Clock.UtcNow - before).TotalHours, 0, 0.1);
    }

    [Fact]
    public void EveryOperationOfEveryServiceCanBeCalled()
    {
        Tap("Session");
        Tap("Sign in");
        See("is signed in.");
        Tap("Services");
        var services = OpenServices().Count;
        var failures = new List<string>();
        for (var service = 0; service < services; service++)
        {
            OpenServices()[service].Click();
            _game.Host.Frame(2);
            foreach (var operation in SceneObject.Find("actions")!.Children.Select(static button => button.Name).ToArray())
            {
                Click(operation);
                Click("Call");
                RunUntil(static () => Answer is not ("" or "..."));
                if (!Answer.StartsWith("After", StringComparison.Ordinal))
                {
                    failures.Add($"{operation}: {Answer}");
                }

                Click("All operations");
            }
        }

        Assert.Equal([], failures);
    }

    private static string Answer => SceneObject.Find("answer")!.Get<Label>()!.Text;

    private static IEnumerable<string> Texts() => Scene.All<Label>().Select(static label => label.Text);

    private void Tap(string name) => _game.Host.Tap(SceneObject.Find(name) ?? throw new InvalidOperationException($"There is no '{name}'."));

    /// <summary>For what may have to be scrolled into view first.</summary>
    private static void Click(string name) => SceneObject.Find(name)!.Get<Button>()!.Click();

    private static List<Button> OpenServices()
    {
        SceneObject.Find("Service")!.GetInChildren<DropDown>()!.Open();
        return SceneObject.Find("choices")!.GetAllInChildren<Button>();
    }

    private void See(string text) => RunUntil(() => Texts().Any(seen => seen.Contains(text, StringComparison.Ordinal)));

    /// <summary>Waits for the servers, which work in real time.</summary>
    private void RunUntil(Func<bool> isReached)
    {
        var step = _game.Host.Step;
        _game.Host.Step = 0.001;
        for (var watch = Stopwatch.StartNew(); !isReached(); Thread.Yield())
        {
            Assert.True(watch.Elapsed < Patience, $"It never happened. There are: {string.Join(" | ", Texts())}");
            _game.Host.Frame();
        }

        _game.Host.Step = step;
    }
}
