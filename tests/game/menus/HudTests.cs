using System.Numerics;
using Nexo;
using Vrelworks.DataBinding.NexoComponents;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>Tests the layout of the HUD, its messages and its level button.</summary>
public sealed class HudTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    /// <summary>The message that floats above an item or a button of the HUD.</summary>
    private static SceneObject FloatingMessage => SceneObject.Find("saying")!;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void NoButtonCoversTheFields()
    {
        var ordersBottom = GetScreenY(SceneObject.Find("orders")!, static area => area.Y);
        var shelfTop = GetScreenY(SceneObject.Find("shelf")!, static area => area.Top);
        Assert.True(shelfTop + 5 < ordersBottom);
        for (var y = shelfTop + 5; y < ordersBottom; y += 30)
        {
            for (var x = 5; x < Screen.Width; x += 30)
            {
                Assert.Empty(EventSystem.RaycastAll(new Vector2(x, y)));
            }
        }

        static float GetScreenY(SceneObject element, Func<Rect, float> getEdge)
        {
            var edge = getEdge(element.Get<UiTransform>()!.Area);
            return Camera.Main.WorldToScreen(Vector2.Transform(new Vector2(0, edge), element.WorldMatrix)).Y;
        }
    }

    /// <summary>
    /// The boost from a video doubles the multiplier that the player owns. There is no image for a multiplier of 8, so the image for 4 is
    /// shown.
    /// </summary>
    [Theory]
    [InlineData(1, "ui/collectX2")]
    [InlineData(2, "ui/collectX4")]
    [InlineData(4, "ui/collectX4")]
    public void ARunningBoostShowsTheMultiplierOfTheHarvester(int permanentMultiplier, string expectedSpriteName)
    {
        _game.Player.permanentHarvestMultiplier = permanentMultiplier;
        _game.Pool.ReplaceHarvestAccelerate(90);
        UiUtils.UpdateHarvestAccelerate();
        _game.Host.RunFrames(2);

        var button = _game.GetMenu<InGameMenu>().HarvestAccelerateButton.Object;
        var spriteNames = button.GetAllInChildren<Image>().Select(static image => image.Sprite?.Name ?? "");
        Assert.Equal(expectedSpriteName, Assert.Single(spriteNames, static name => name.Contains("collect", StringComparison.Ordinal)));
    }

    /// <summary>A wide window also shows items beside the portrait screen. Messages about these items appear there as well.</summary>
    [Fact]
    public void AMessageAppearsAboveItsItem()
    {
        Rendering.SetWindow(1600, 900);
        _game.Host.Run(1);
        foreach (var itemX in new[] { -9f, 0, 8 })
        {
            FloatingTextManager.ShowAbove(new Vector3(itemX, 0, 0), "No room there!");
            _game.Host.RunFrames(2);
            Assert.Equal(itemX, FloatingMessage.Position.X, 0.1f);
        }
    }

    [Theory]
    [InlineData(600, 960)]
    [InlineData(1600, 900)]
    public void ALongMessageStaysInTheWindow(int width, int height)
    {
        Rendering.SetWindow(width, height);
        _game.Host.Run(1);

        // Items at the left and the right edge of the farm.
        foreach (var itemX in new[] { InGameLayout.HorizontalLimits.Left, InGameLayout.HorizontalLimits.Right })
        {
            FloatingTextManager.ShowAbove(new Vector3(itemX, 0, 0), "Someone is on the way!");
            _game.Host.RunFrames(2);
            var transform = FloatingMessage.Get<UiTransform>()!;
            var messageArea = transform.ToScreen(transform.Area);
            Assert.InRange(messageArea.X, -InGameLayout.SideSpace, messageArea.Right);
            Assert.InRange(messageArea.Right, messageArea.X, Screen.Width + InGameLayout.SideSpace);
        }
    }

    /// <summary>Each order keeps the experience that it was worth when it was created.</summary>
    /// <param name="missingXp">
    /// The experience until the next level. Negative for farms with an older balance that have more than they need.
    /// </param>
    /// <param name="openOrderXp">The experience that the open orders are worth. New orders are worth 6.</param>
    [Theory]
    [InlineData(42, 5, 5, 5, 5, 5, 5, 5, 5, 5, 5)]
    [InlineData(42, 5, 5, 5)]
    [InlineData(7, 9, 6)]
    [InlineData(-3, 6)]
    public void TheLevelButtonShowsHowManyCustomersAreMissing(int missingXp, params int[] openOrderXp)
    {
        var player = _game.Player;
        var openOrders = player.orders.activeOrders;

        // A new order is worth 5 on level 1, and 6 on level 2.
        _game.Config.orders.rewardXp = [5, 6];
        player.xpLevel = 2;
        player.xpAfterCurrentLevel = (ulong)((int)PlayerUtils.xpForNextLevel() - missingXp);
        openOrders.Clear();
        GameServices.GetOrders().bulkGenerate(openOrderXp.Length);
        for (var i = 0; i < openOrderXp.Length; i++)
        {
            openOrders[i].rewardXp = (ulong)openOrderXp[i];
        }

        _game.GetMenu<InGameMenu>().LevelButton.Click();
        _game.Host.RunFrames(2);
        var message = FloatingMessage.GetInChildren<Label>()!.Text;

        // The worst case: the player serves those customers first who grant the least experience.
        var servedCustomerCount = 0;
        while (player.xpLevel == 2)
        {
            if (openOrders.Count == 0)
            {
                GameServices.GetOrders().bulkGenerate(1);
            }

            Serve(openOrders.MinBy(static order => order.rewardXp)!);
            servedCustomerCount++;
        }

        var customers = servedCustomerCount > 1 ? $"{servedCustomerCount} customers" : "a customer";
        Assert.Equal($"Serve {customers} to level up!", message);

        static void Serve(OrderData order)
        {
            foreach (var (product, amount) in order.requirements)
            {
                ProductUtils.AddProduct(product, amount);
            }

            Assert.True(GameServices.GetOrders().tryCompleteQuest(order.id));
        }
    }

    /// <summary>Scrolling would cut off the first card without a reason.</summary>
    [Fact]
    public void TheSeedListDoesNotScrollIfTheNewSeedIsVisible()
    {
        var menu = _game.GetMenu<InGameMenu>();
        Rendering.SetWindow(600, 960);
        _game.Host.Run(1.5);
        _game.Player.xpLevel = 5;
        UiUtils.UpdateCatalogueItems("catalogue_cropTab");
        _game.Host.Run(1.5);
        Assert.Equal(0, menu.CatalogueScrollRect.Object.Get<ScrollView>()!.Content!.AnchoredPosition.X, 0.5f);
    }

    /// <summary>The player moves the sickle to the fields more often than anything else, so the way must be short.</summary>
    [Fact]
    public void AWideWindowShowsAllSeedsAndTheSickleNearTheFields()
    {
        const int WindowHeight = 800;
        Rendering.SetWindow(1280, WindowHeight);
        _game.Host.Run(1);
        var seeds = _game.GetMenu<InGameMenu>().CatalogueScrollRect;
        var scrollView = seeds.Object.Get<ScrollView>()!;
        Assert.All(seeds.GetCurrentListItems(), seed => Assert.True(scrollView.IsInView(seed.Object.Get<UiTransform>()!)));

        var sickle = SceneObject.Find("harvester")!.Get<UiTransform>()!;
        var farmCenter = _game.GetScreenPosition(_game.CenterColumn, _game.Config.grid.gridSize.y / 2);
        var distance = Vector2.Distance(sickle.ToScreen(sickle.Area).Center, farmCenter);
        var distanceInPixels = distance * WindowHeight / Screen.Height;
        Assert.InRange(distanceInPixels, 0, 400);
    }

    /// <summary>
    /// The shelf must stay centred, although its seeds and tools are on the left and the boost buttons on the right appear and disappear.
    /// </summary>
    [Theory]
    [InlineData(1024, 768)]
    [InlineData(1280, 800)]
    [InlineData(2560, 1080)]
    public void TheShelfIsCenteredInAWideWindow(int width, int height)
    {
        Rendering.SetWindow(width, height);
        _game.Host.Run(1);
        var board = SceneObject.Find("board")!.Get<UiTransform>()!;
        Assert.Equal(Screen.Width / 2f, board.ToScreen(board.Area).Center.X, 0.5f);
    }

    [Fact]
    public void TheShelfReachesTheLowerEdgeOfAVeryNarrowWindow()
    {
        Rendering.SetWindow(180, 1080);
        _game.Host.Run(0.1);
        var foot = SceneObject.Find("foot")!.Get<UiTransform>()!;
        Assert.True(foot.ToScreen(foot.Area).Y < Rendering.Window.Y);
    }

    [Fact]
    public void TheNewestSeedIsVisibleAtEveryWindowSize()
    {
        _game.Player.xpLevel = 20;
        UiUtils.UpdateCatalogueItems("catalogue_cropTab");
        var list = _game.GetMenu<InGameMenu>().CatalogueScrollRect;
        var scrollView = list.Object.Get<ScrollView>()!;
        var scrollPositions = new List<float>();
        foreach (var (width, height) in new[] { (1900, 700), (1200, 900), (560, 900), (1200, 900), (1900, 700) })
        {
            Rendering.SetWindow(width, height);
            _game.Host.Run(1.5);
            var newestSeed = list.GetCurrentListItems().FindLast(IsUnlocked)!;
            Assert.True(scrollView.IsInView(newestSeed.Object.Get<UiTransform>()!));

            scrollPositions.Add(scrollView.Content!.AnchoredPosition.X);
        }

        // A window that returns to an earlier size shows the same part of the list again.
        Assert.Equal(scrollPositions[0], scrollPositions[4], 0.1f);
        Assert.Equal(scrollPositions[1], scrollPositions[3], 0.1f);

        static bool IsUnlocked(ListItemComponentBinding seed) =>
            UiUtils.uiContext.GetValue<string>(seed.ContextPath + ".state") == "unlocked";
    }
}
