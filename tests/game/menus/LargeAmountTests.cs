using System.Numerics;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>Tests that large amounts fit into cards and panels, because gold and stock grow for months.</summary>
public sealed class LargeAmountTests : IDisposable
{
    private const int Stock = 12_345_678;

    /// <summary>The width of the border of panels, in world units.</summary>
    private const float BorderWidth = 0.1f;

    private readonly HeadlessGame _game = new();

    public LargeAmountTests()
    {
        _game.Player.xpLevel = 50;
        _game.Player.softCurrency = int.MaxValue;
        _game.BuyAllTiles();
        foreach (var product in _game.Config.products.Keys)
        {
            ProductUtils.AddRemoveProduct(product, Stock);
        }

        UiUtils.UpdateContext();
        _game.Host.Run(1.5);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void LargeAmountsFitIntoTheHud()
    {
        var order = _game.Player.orders.activeOrders[0];
        order.requirements = new Dictionary<string, int> { ["tomato"] = 684, ["grape"] = Stock, ["potato"] = 2 * Stock };
        order.rewardGold = 14_789_000;
        TestFarm.UpdateOrderCards();
        var card = _game.GetMenu<InGameMenu>().OrderScrollRect.GetCurrentListItems()[0].Object;
        _game.Host.Tap(card);
        _game.Host.Run(0.7);
        AssertNumbersFit();

        var reward = card.GetInChildren<Label>()!.Object;
        var productImages = GetProductImages(card).ToList();
        Assert.Equal(order.requirements.Count, productImages.Count);
        Assert.All(productImages, image => Assert.False(Overlap(reward, image.Object)));
    }

    /// <summary>In a wide window, the font does not shrink enough to make space for everything.</summary>
    [Fact]
    public void ALargeRewardFitsBesideTheProductsInAWideWindow()
    {
        Rendering.SetWindow(1280, 800);
        var order = _game.Player.orders.activeOrders[0];
        order.requirements = new Dictionary<string, int> { ["tomato"] = 684, ["grape"] = 2 * Stock, ["potato"] = 1 };
        order.rewardGold = 888_800;
        TestFarm.UpdateOrderCards();
        _game.Host.Run(0.7);

        var card = _game.GetMenu<InGameMenu>().OrderScrollRect.GetCurrentListItems()[0].Object;
        var reward = card.GetAllInChildren<Label>().Single(
            static label => label.Object.ActiveInHierarchy && label.Text.EndsWith("888.8k", StringComparison.Ordinal));

        // The text is centred in its area, which may be wider or narrower than the text. The text shrinks to its smallest size if
        // necessary.
        var area = GetWorldArea(reward.Object);
        var worldUnitsPerUnit = area.Width / reward.Object.Get<UiTransform>()!.Size.X;
        var smallestTextWidth = reward.GetCaretPosition(reward.Text.Length) * reward.MinFontSize / reward.FontSize * worldUnitsPerUnit;
        var textLeft = area.Center.X - (smallestTextWidth / 2);
        var textRight = area.Center.X + (smallestTextWidth / 2);
        var firstProductLeft = GetProductImages(card).Min(static image => GetWorldArea(image.Object).X);
        Assert.InRange(textLeft, GetWorldArea(card).X, area.Center.X);
        Assert.InRange(textRight, area.Center.X, firstProductLeft);
    }

    [Theory]
    [InlineData(MenuType.Storage)]
    [InlineData(MenuType.Shop)]
    [InlineData(MenuType.DailyChallenge)]
    public void LargeAmountsFitIntoMenus(MenuType menu)
    {
        _game.ShowMenu(menu);
        AssertNumbersFit();
    }

    [Fact]
    public void LargePricesFitIntoThePanelOfAPlant()
    {
        _game.Config.crops["tomato"].sellReward[10] = Stock;
        UiUtils.Crop.EnableItemInfoPanel(_game.PlaceOnEmptyTiles(size: 1, cell => _game.AddCrop("tomato", level: 11, cell.x, cell.y)));
        _game.WaitForMenuAnimation();

        // Shows the button for a video as well, which takes up space.
        _game.GetMenu<ItemInfoMenu>().AccelerateButton.Object.SetActive(true);
        UiUtils.uiContext.SetValue("itemInfoPanel.accelerateButtonContainer", true);
        AssertNumbersFit();

        // The question whether to sell the plant shows the price as well.
        _game.Tap(_game.GetMenu<ItemInfoMenu>().SellButton);
        _game.WaitForMenuAnimation();
        AssertNumbersFit();
    }

    private static IEnumerable<Image> GetProductImages(SceneObject card) =>
        card.GetAllInChildren<Image>().Where(static image => image.Object.Name == "wish");

    private static Rect GetWorldArea(SceneObject element)
    {
        var area = element.Get<UiTransform>()!.Area;
        var corner = Vector2.Transform(new Vector2(area.X, area.Y), element.WorldMatrix);
        var end = Vector2.Transform(new Vector2(area.Right, area.Top), element.WorldMatrix);
        return new Rect(corner.X, corner.Y, end.X - corner.X, end.Y - corner.Y);
    }

    private static bool Overlap(SceneObject a, SceneObject b)
    {
        var one = GetWorldArea(a);
        var other = GetWorldArea(b);
        return one.X < other.Right && other.X < one.Right && one.Y < other.Top && other.Y < one.Top;
    }

    /// <summary>
    /// Asserts that every text with a large number is inside the panel, card or button that contains it, and each of these inside its own
    /// container.
    /// </summary>
    private void AssertNumbersFit()
    {
        const float RoundingError = 0.01f;
        var largeNumbers = _game.Menus.Object.GetAllInChildren<Label>().Where(static label => label.Text.Count(char.IsDigit) > 2).ToList();
        Assert.NotEmpty(largeNumbers);
        foreach (var text in largeNumbers)
        {
            var element = text.Object;
            while (FindContainer(element) is { } container)
            {
                var inner = GetWorldArea(element);
                var outer = GetWorldArea(container);
                var minDistance = element == text.Object ? BorderWidth : -RoundingError;
                var fits = inner.X >= outer.X + minDistance && inner.Right <= outer.Right - minDistance;
                Assert.True(fits, $"'{text.Text}' does not fit into '{container.Name}'.");

                element = container;
            }
        }

        // Elements of a scrolling list may extend beyond its visible part.
        static SceneObject? FindContainer(SceneObject element)
        {
            var parent = element.Parent;
            while (parent != null && parent.Get<ScrollView>() == null && parent.Get<Image>() is not { IsTouchable: true })
            {
                parent = parent.Parent;
            }

            return parent?.Get<ScrollView>() == null ? parent : null;
        }
    }
}
