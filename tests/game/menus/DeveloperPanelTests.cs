/*
 * Checks that the developer key opens and closes the console, that its fields and buttons change
 * the player's gold, and that a simulated overlay pauses the farm until it ends. Each test gets
 * its own farm, with the console initialized but still closed, so it has to press the key first.
 */
using Kit;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

public sealed class DeveloperPanelTests : IDisposable
{
    private readonly RunningFarm _farm = new();

    public DeveloperPanelTests()
    {
        DebugOptions.Create();
        DeveloperPanel.Initialize();
    }

    public void Dispose() => _farm.Dispose();

    [Fact]
    public void TheDeveloperKeyOpensAConsoleThatChangesTheGame()
    {
        Press(Key.DeveloperConsole);
        _farm.Host.Tap(SceneObject.Find("SetCoin")!.GetInChildren<TextField>()!.Object);

        // The field accepts only digits, and the backspace key deletes the last one.
        _farm.Host.Type("32x19");
        // The letter is dropped, which leaves 3219. Backspace makes that 321, and Enter applies
        // it.
        _farm.Host.PressKeys(Key.Backspace, Key.Enter);
        Assert.Equal(321, _farm.Player.softCurrency);

        _farm.Host.Tap(SceneObject.Find("Add_100000_Coin")!);
        Assert.Equal(100321, _farm.Player.softCurrency);
        Assert.Contains("100321", SceneObject.Find("SetCoin")!.GetAllInChildren<Label>().Select(static label => label.Text));

        Press(Key.DeveloperConsole);
        Assert.Null(SceneObject.Find("SetCoin"));
    }

    [Fact]
    public void ATestOverlayCountsDownWhileTheFarmIsPaused()
    {
        Press(Key.DeveloperConsole);
        Tap("House style");
        Tap("Simulated overlay");

        // The overlay closes by itself after 30 seconds.
        _farm.Host.Run(9.5);
        // After 9.5 seconds, 20.5 remain, which the overlay rounds up to 21.
        Assert.Contains("21", Scene.FindAll<Label>().Select(static label => label.Text));
        Assert.True(GameLoop.IsPaused);

        // Makes 30.5 seconds in total, just past the end.
        _farm.Host.Run(21);
        Assert.False(GameLoop.IsPaused);

        // This time the player closes the overlay early.
        Tap("Simulated overlay");
        _farm.Host.Run(1);
        Tap("Back to the farm");
        Assert.False(GameLoop.IsPaused);
    }

    private void Tap(string name) => _farm.Host.Tap(SceneObject.Find(name)!);

    private void Press(Key key)
    {
        HostInput.Add(new InputEvent(InputKind.Key, Key: key));
        // The key event is only queued, so a frame must run to handle it.
        _farm.Host.RunFrames();
    }
}
