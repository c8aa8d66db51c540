/*
 * Opens each sample menu in a headless engine and uses it the way a player would, with taps, wheel
 * turns and drags. Each test calls Open, which builds the menu from its template below a fresh
 * canvas, and then checks the state or the events of the component that Open returns.
 */
using System.Numerics;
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
        var boughtItems = new List<string>();
        menu.Bought += boughtItems.Add;
        _host.Tap(SceneObject.Find("Tomato")!);
        // The harvester is still outside the visible part of the list, so this tap must not buy
        // it. After the wheel turn below, the same tap does.
        _host.Tap(SceneObject.Find("Harvester")!);
        Assert.Equal(["Tomato"], boughtItems);

        HostInput.Add(new InputEvent(InputKind.Wheel, Point: new(540, 960), Wheel: new(0, -10)));
        _host.Run(1);
        _host.Tap(SceneObject.Find("Harvester")!);
        Assert.Equal(["Tomato", "Harvester"], boughtItems);
    }

    [Fact]
    public void TheFarmDisplayDoesNotCoverTheFarmAndScrollsItsSeeds()
    {
        var display = Open<FarmDisplay>(FarmDisplay.Build);
        var farm = new Vector2(540, 960);
        // The shelf reaches from -40 to 270 and its list leaves out 60 at the bottom and 30 at the
        // top, so the list covers 20 to 240, with 130 in its middle.
        var seedList = new Vector2(540, 130);
        Assert.Empty(EventSystem.RaycastAll(farm));
        Assert.NotEmpty(EventSystem.RaycastAll(seedList));

        _host.Drag(seedList + new Vector2(260, 0), seedList - new Vector2(240, 0));
        _host.Run(2);

        // The last seed is on the screen now, which extends from -5.4 to 5.4.
        var pumpkinX = SceneObject.Find("pumpkin")!.Position.X;
        Assert.InRange(pumpkinX, -3, 3);

        // The row of orders has not moved.
        Assert.Equal(0, display.Orders.Velocity.X);
    }

    /// <summary>
    /// Runs a second before it returns, so that the menu has had its first frames when a test taps
    /// or measures it.
    /// </summary>
    private T Open<T>(Func<SceneObject> template)
        where T : Component
    {
        var canvas = Ui.Canvas("interface").AddToScene();
        var menu = Templates.Instantiate(template, canvas);
        _host.Run(1);
        return menu.Get<T>()!;
    }
}
