/*
 * Checks where the shelf, the orders, the seed list and the floating answers lie at various window
 * sizes, and what the boost and level buttons tell the player. A test changes player data, the
 * config or the window, lets the game run so that the scene can follow, and then reads positions,
 * pictures or texts from the scene. xUnit creates an instance, and with it a new game, for each
 * test case.
 */
using System.Numerics;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>What stands around the farm.</summary>
public sealed class DisplayTests : IDisposable
{
    private readonly PlayedGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void NoButtonLiesOverTheFields()
    {
        var (orders, shelf) = (SceneObject.Find("orders")!, SceneObject.Find("shelf")!);
        // Heights on the screen grow upwards, so the fields lie between the top of the shelf and
        // the lower edge of the orders.
        var (above, below) = (EdgeOf(orders, static area => area.Y), EdgeOf(shelf, static area => area.Top));
        for (var y = below + 5; y < above; y += 30)
        {
            for (var x = 5; x < Screen.Width; x += 30)
            {
                // Raycasts at points 30 units apart must hit nothing. The lowest row is 5 units
                // above the shelf, so the shelf itself does not count.
                Assert.Empty(EventSystem.RaycastAll(new Vector2(x, y)));
            }
        }

        static float EdgeOf(SceneObject part, Func<Rect, float> edge) =>
            Camera.Main.WorldToScreen(Vector2.Transform(new Vector2(0, edge(part.Get<Rectangle>()!.Area)), part.WorldMatrix)).Y;
    }

    /// <summary>Whoever buys the quadruple harvest while a video's boost runs gets eight times as much, and not less than before.</summary>
    [Theory]
    [InlineData(1, "ui/collectX2")]
    [InlineData(2, "ui/collectX4")]
    [InlineData(4, "ui/collectX4")]
    public void ABoostThatRunsShowsWhatTheHarvesterDoes(int owned, string picture)
    {
        // The boost doubles what the player owns: 1 becomes 2 and 2 becomes 4. An owned 4 becomes
        // 8, for which the picture for 4 is expected.
        _game.Player.permanentHarvestMultiplier = owned;
        _game.Pool.ReplaceHarvestAccelerate(90);
        UiUtils.UpdateHarvestAccelerate();
        _game.Host.RunFrames(2);
        var pictures = _game.Menu<InGameMenu>().HarvestAccelerateButton.Object.GetAllInChildren<Image>().Select(static image => image.Sprite?.Name);
        // Exactly one picture below the button may have such a name. An image without a sprite
        // gives null, which the comparison with true leaves out.
        Assert.Equal(picture, Assert.Single(pictures, static name => name?.Contains("collect", StringComparison.Ordinal) == true));
    }

    /// <summary>A wide window has much room beside the screen of the design, and what stands there is answered there.</summary>
    [Fact]
    public void AnAnswerStandsOverWhatItIsAbout()
    {
        Drawing.SetWindow(1600, 900);
        _game.Host.Run(1);
        foreach (var place in new[] { -9f, 0, 8 })
        {
            FloatingTextManager.ShowAbove(new Vector3(place, 0, 0), "No room there!");
            _game.Host.RunFrames(2);
            Assert.Equal(place, SceneObject.Find("saying")!.Position.X, 0.1f);
        }
    }

    [Theory]
    [InlineData(600, 960)]
    [InlineData(1600, 900)]
    public void ALongAnswerStaysInTheWindow(int width, int height)
    {
        Drawing.SetWindow(width, height);
        _game.Host.Run(1);
        foreach (var edge in new[] { InGameLayout.HorizontalLimits.Left, InGameLayout.HorizontalLimits.Right })
        {
            FloatingTextManager.ShowAbove(new Vector3(edge, 0, 0), "Someone is on the way!");
            _game.Host.RunFrames(2);
            var paper = SceneObject.Find("saying")!.Get<Rectangle>()!;
            var (left, right) = (paper.ToScreen(paper.Area).X, paper.ToScreen(paper.Area).Right);
            // The opposite edge of the paper is one bound in both checks, so they also fail if
            // left and right are swapped. The paper may exceed the window by SideSpace at most.
            Assert.InRange(left, -InGameLayout.SideSpace, right);
            Assert.InRange(right, left, Screen.Width + InGameLayout.SideSpace);
        }
    }

    /// <summary>Whoever came at another level brings what he brought then.</summary>
    /// <param name="missing">Experience until the next level; a farm of an older balance may have more than it needs.</param>
    /// <param name="waiting">What those who wait bring. Whoever comes now brings 6.</param>
    [Theory]
    [InlineData(42, 5, 5, 5, 5, 5, 5, 5, 5, 5, 5)]
    [InlineData(42, 5, 5, 5)]
    [InlineData(7, 9, 6)]
    [InlineData(-3, 6)]
    public void TheStarKnowsHowManyCustomersFillIt(int missing, params int[] waiting)
    {
        var (player, orders, served) = (_game.Player, GameServices.GetOrders(), 0);
        _game.Config.orders.rewardXp = [5, 6];
        player.xpLevel = 2;
        // The subtraction is done in int because missing can be negative: with -3, the player gets
        // 3 more than the level needs.
        player.xpAfterCurrentLevel = (ulong)((int)PlayerUtils.xpForNextLevel() - missing);
        player.orders.activeOrders.Clear();
        orders.bulkGenerate(waiting.Length);
        player.orders.activeOrders.Zip(waiting).ToList().ForEach(static order => order.First.rewardXp = (ulong)order.Second);

        _game.Menu<InGameMenu>().LevelButton.Click();
        _game.Host.RunFrames(2);
        var said = SceneObject.Find("saying")!.GetInChildren<Label>()!.Text;
        // Plays on until the level changes and counts. With 42 missing and three orders of 5,
        // these give 15, and five new ones of 6 cover the remaining 27, so the answer must be 8.
        for (; player.xpLevel == 2; served++)
        {
            if (player.orders.activeOrders.Count == 0)
            {
                orders.bulkGenerate(1);
            }

            // The smallest reward goes first, which gives the highest count: for 7 missing points,
            // 6 and then 9 are two customers, while 9 alone would be one.
            var order = player.orders.activeOrders.MinBy(static order => order.rewardXp)!;
            Array.ForEach([.. order.requirements], static wish => ProductUtils.AddProduct(wish.Key, wish.Value));
            Assert.True(orders.tryCompleteQuest(order.id));
        }

        Assert.Equal(served > 1 ? $"Serve {served} customers to level up!" : "Serve a customer to level up!", said);
    }

    /// <summary>Otherwise the first card is cut for nothing.</summary>
    [Fact]
    public void TheShelfStaysWhereItIsWhenTheNewSeedIsSeen()
    {
        var menu = _game.Menu<InGameMenu>();
        Drawing.SetWindow(600, 960);
        _game.Host.Run(1.5);
        _game.Player.xpLevel = 5;
        UiUtils.UpdateCatalogueItems("catalogue_cropTab");
        // Gives a scroll animation the time to move the list; without this, the check could pass
        // before the list moves.
        _game.Host.Run(1.5);
        Assert.Equal(0, menu.CatalogueScrollRect.Object.Get<ScrollView>()!.Content!.AnchoredPosition.X, 0.5f);
    }

    /// <summary>The way from the sickle to the fields is the one that a hand goes most.</summary>
    [Fact]
    public void AWideWindowHasAllSeedsAtOnceAndTheSickleNearTheFields()
    {
        Drawing.SetWindow(1280, 800);
        _game.Host.Run(1);
        var seeds = _game.Menu<InGameMenu>().CatalogueScrollRect;
        Assert.All(seeds.GetCurrentListItems(), seed => Assert.True(seeds.Object.Get<ScrollView>()!.IsInView(seed.Object.Get<Rectangle>()!)));

        var sickle = SceneObject.Find("harvester")!.Get<Rectangle>()!;
        var way = Vector2.Distance(sickle.ToScreen(sickle.Area).Center, _game.PointOf(_game.Middle, _game.Config.grid.gridSize.y / 2));
        // Converts the distance from screen units to pixels of the window, which is 800 high.
        Assert.InRange(way * 800 / Screen.Height, 0, 400);
    }

    /// <summary>Its seeds and tools stand to the left, and the signs for boosts come and go at the right.</summary>
    [Theory]
    [InlineData(1024, 768)]
    [InlineData(1280, 800)]
    [InlineData(2560, 1080)]
    public void TheShelfLiesInTheMiddleOfAWideWindow(int width, int height)
    {
        Drawing.SetWindow(width, height);
        _game.Host.Run(1);
        var board = SceneObject.Find("board")!.Get<Rectangle>()!;
        Assert.Equal(Screen.Width / 2f, board.ToScreen(board.Area).Center.X, 0.5f);
    }

    [Fact]
    public void TheNewestSeedIsAtHandInEachWindow()
    {
        _game.Player.xpLevel = 20;
        UiUtils.UpdateCatalogueItems("catalogue_cropTab");
        var list = _game.Menu<InGameMenu>().CatalogueScrollRect;
        var places = new List<float>();
        // The sizes come back in reverse order, so 1200 x 900 is entered once from a wider and
        // once from a narrower window.
        foreach (var (width, height) in new[] { (1900, 700), (1200, 900), (560, 900), (1200, 900), (1900, 700) })
        {
            Drawing.SetWindow(width, height);
            _game.Host.Run(1.5);
            var newest = list.GetCurrentListItems().FindLast(static seed => UiUtils.uiContext.GetValue<string>(seed.ContextPath + ".state") == "unlocked")!;
            Assert.True(list.Object.Get<ScrollView>()!.IsInView(newest.Object.Get<Rectangle>()!));
            places.Add(list.Object.Get<ScrollView>()!.Content!.AnchoredPosition.X);
        }

        // A window that gets its old shape back shows what it showed.
        Assert.Equal(places[0], places[4], 0.1f);
        Assert.Equal(places[1], places[3], 0.1f);
    }
}
