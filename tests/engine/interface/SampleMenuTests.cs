using Nexo.Tests.Samples;
using Xunit;

namespace Nexo.Tests;

public sealed class SampleMenuTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void TheSettingsMenuTogglesTheSoundAndCloses()
    {
        var menu = Open<SettingsMenu>(SettingsMenu.Build);
        _host.Tap(menu.Sound.Object);
        Assert.True(menu.Sound.IsOn);
        Assert.False(menu.Music.IsOn);

        _host.Tap(menu.CloseButton.Object);
        Assert.False(menu.Object.ActiveSelf);
    }

    [Fact]
    public void TheShopSellsOnlyItemsThatAreScrolledIntoView()
    {
        var menu = Open<ShopMenu>(ShopMenu.Build);
        var bought = new List<string>();
        menu.Bought += bought.Add;
        _host.Tap(SceneObject.Find("Tomato")!);
        _host.Tap(SceneObject.Find("Harvester")!);
        Assert.Equal(["Tomato"], bought);

        HostInput.Add(new InputEvent(InputKind.Wheel, Point: new(540, 960), Wheel: new(0, -10)));
        _host.Run(1);
        _host.Tap(SceneObject.Find("Harvester")!);
        Assert.Equal(["Tomato", "Harvester"], bought);
    }

    [Fact]
    public void TheFarmDisplayDoesNotCoverTheFarmAndScrollsItsSeeds()
    {
        var display = Open<FarmDisplay>(FarmDisplay.Build);
        Assert.Empty(EventSystem.RaycastAll(new(540, 960)));
        Assert.NotEmpty(EventSystem.RaycastAll(new(540, 130)));

        _host.Drag(new(800, 130), new(300, 130));
        _host.Run(2);
        var pumpkin = SceneObject.Find("pumpkin")!.Position.X;
        Assert.InRange(pumpkin, -3, 3);
        Assert.Equal(0, display.Orders.Velocity.X);
    }

    private T Open<T>(Func<SceneObject> template)
        where T : Component
    {
        var canvas = Ui.Canvas("interface").AddToScene();
        var menu = Templates.Instantiate(template, canvas);
        _host.Run(1);
        return menu.Get<T>()!;
    }
}
