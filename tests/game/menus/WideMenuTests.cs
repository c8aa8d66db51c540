using System.Numerics;
using Kit;
using MenuSystem;
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>Menus in a window that is wider than high.</summary>
public sealed class WideMenuTests : IDisposable
{
    private readonly PlayedGame _game = new();

    public void Dispose() => _game.Dispose();

    /// <summary>Whoever bakes looks at the customers, and at every dish at once. A touch there only closes the oven.</summary>
    [Theory]
    [InlineData(1280, 800)]
    [InlineData(1024, 768)]
    public void AnOvenShowsAllDishesBelowTheCustomers(int width, int height)
    {
        _game.Player.xpLevel = 40;
        _game.BuyAllTiles();
        var oven = _game.Build("bakery", _game.Middle, 2);
        oven.building.data.isUnderConstruction = false;
        Drawing.SetWindow(width, height);
        UiUtils.Building.EnableBuildingPanel(oven);
        _game.Host.Run(1);

        var dishes = _game.Menu<BuildingMenu>().listScrollView;
        Assert.Equal(14, dishes.GetCurrentListItems().Count);
        Assert.All(dishes.GetCurrentListItems(), dish => Assert.True(dishes.Object.Get<ScrollView>()!.IsInView(dish.Object.Get<Rectangle>()!)));
        Assert.All(dishes.GetCurrentListItems(), dish => Assert.True(PartOf(dish.Object, "column").Right <= PartOf(dish.Object, "create").X));
        var sheet = SheetOf<BuildingMenu>();
        Assert.InRange(sheet.Top, 0, Screen.Height - InGameLayout.CoveredInsets.Top);
        Assert.InRange(sheet.Y, 0, Screen.Height);

        var customer = AreaOf(_game.Menu<InGameMenu>().OrderScrollRect.GetCurrentListItems()[0].Object.Get<Rectangle>()!);
        _game.Host.Tap(customer.Center);
        _game.Host.Run(0.5);
        Assert.Equal(MenuType.InGame, _game.OpenMenu);
        Assert.False(_game.Menu<InGameMenu>().IsOrderTooltipOpen);
    }

    [Fact]
    public void ABuildingSiteIsAsWideAsItsWordsNeedAlsoAfterAnOven()
    {
        Drawing.SetWindow(1280, 800);
        _game.Player.xpLevel = 40;
        _game.BuyAllTiles();
        var (oven, site) = (_game.Build("bakery", _game.Middle - 3, 2), _game.Build("bakery", _game.Middle + 1, 2));
        (oven.building.data.isUnderConstruction, site.building.data.isUnderConstruction) = (false, true);
        var before = WidthFor(site);
        Assert.True(WidthFor(oven) > 2 * before);
        Assert.Equal(before, WidthFor(site));

        float WidthFor(Entity building)
        {
            UiUtils.Building.EnableBuildingPanel(building);
            _game.Host.Run(1);
            return UiExtensions.GetSheet(_game.Menu<BuildingMenu>().Object).Size.X;
        }
    }

    /// <summary>The window may be pulled while they pass.</summary>
    [Fact]
    public void TheNamesOfTheCreditsPassBesideTheFarm()
    {
        _game.Open(MenuType.Credits);
        _game.Host.Run(0.5);
        Drawing.SetWindow(1280, 800);
        _game.Host.Run(0.5);
        var credits = _game.Menu<CreditsMenu>();
        Assert.True(AreaOf(credits.Credits.Rectangle).X > PartOf(credits.Object, "title/farm").Right);
    }

    /// <summary>Also when the window gets wide while the sheet is open.</summary>
    [Theory]
    [InlineData(-2, 1280, 800)]
    [InlineData(1, 540, 960)]
    public void WhatAPlantIsStandsBesideIt(int column, int width, int height)
    {
        _game.BuyAllTiles();
        Drawing.SetWindow(width, height);
        _game.Host.Run(1);
        var cell = new IntVector2(_game.Middle + column, 3);
        UiUtils.Crop.EnableItemInfoPanel(CropUtils.CreateCropEntity(_game.Pool, cell, CropUtils.CreateCropData("tomato", 2, false)));
        _game.Host.Run(1);
        Drawing.SetWindow(1280, 800);
        _game.Host.Run(1);
        var sheet = SheetOf<ItemInfoMenu>();
        var plant = _game.PointOf(cell.x, cell.y).X;
        Assert.False(plant > sheet.X && plant < sheet.Right);
        Assert.Equal(column < 0, sheet.Center.X > plant);
        Assert.InRange(sheet.X, Drawing.Window.X, Drawing.Window.Right - sheet.Width);
    }

    /// <summary>The meadow beside a small farm is empty, and there is room for the sheet at either side of a plant.</summary>
    [Theory]
    [InlineData(-1)]
    [InlineData(1)]
    public void WhatAPlantIsStandsOnTheMeadow(int column)
    {
        Drawing.SetWindow(1280, 800);
        _game.Host.Run(1);
        var cell = new IntVector2(_game.Middle + column, 3);
        UiUtils.Crop.EnableItemInfoPanel(_game[cell.x, cell.y] ?? _game.Plant("tomato", 2, cell.x, cell.y));
        _game.Host.Run(1);
        Assert.Equal(column, MathF.Sign(SheetOf<ItemInfoMenu>().Center.X - _game.PointOf(cell.x, cell.y).X));
    }

    /// <summary>The view glides to the middle of the farm, and stops less than a pixel beside it.</summary>
    [Theory]
    [InlineData(-0.0001f)]
    [InlineData(0.0001f)]
    public void ANewLevelStandsOnTheSameSideEachTimeWithAsMuchRoomOnBoth(float fromMiddle)
    {
        Drawing.SetWindow(1280, 800);
        _game.Host.Run(1);
        Camera.Main.Object.Position += new Vector3(fromMiddle, 0, 0);
        _game.Open(MenuType.LevelUp);
        _game.Host.Run(1);
        Assert.True(SheetOf<LevelUpMenu>().Right < Screen.Width / 2f);
    }

    /// <summary>Where the fields fill the window, there is no meadow on which it could be told.</summary>
    [Theory]
    [InlineData(-7)]
    [InlineData(0)]
    [InlineData(7)]
    public void WhatIsDiscoveredIsSeenBesideItsSheet(int column)
    {
        _game.BuyAllTiles();
        Drawing.SetWindow(1280, 800);
        _game.Host.Run(1);
        var (x, y) = (_game.Middle + column, 2);
        CropUtils.SetDiscoveredLevel("grape", 8);
        CropUtils.UpgradeCrop(_game.Plant("grape", 8, x, y), 1);
        _game.Host.Run(1);
        var (sheet, plant, field) = (SheetOf<ItemDiscoveredMenu>(), _game.PointOf(x, y).X, _game.PointOf(x + 1, y).X - _game.PointOf(x, y).X);
        Assert.InRange(MathF.Max(sheet.X - plant, plant - sheet.Right), field / 2, field);
    }

    /// <summary>Below a page or a video no frame comes by that could move them there.</summary>
    [Fact]
    public void AllSeedsAreInTheirPlaceAsSoonAsTheWindowIsWide()
    {
        var seeds = _game.Menu<InGameMenu>().CatalogueScrollRect;
        var (view, last) = (seeds.Object.Get<ScrollView>()!, seeds.GetCurrentListItems()[^1].Object.Get<Rectangle>()!);
        view.ScrollIntoView(last, last.Area);
        _game.Host.Run(1);
        Drawing.SetWindow(1280, 800);
        var places = seeds.GetCurrentListItems().Select(static seed => AreaOf(seed.Object.Get<Rectangle>()!).Center.X).ToArray();
        _game.Host.Run(1);
        Assert.All(seeds.GetCurrentListItems(), (seed, i) => Assert.Equal(AreaOf(seed.Object.Get<Rectangle>()!).Center.X, places[i], 1f));
    }

    /// <summary>The purse shakes and gives way, and the window may be pulled at any time.</summary>
    [Fact]
    public void ThePurseStaysBesideTheLevelInAPulledWindow()
    {
        var purse = AnimationUtils.GoldCounter!;
        float FromLevel() => AreaOf(_game.Menu<InGameMenu>().LevelButton.Object.Get<Rectangle>()!).X - AreaOf(purse.Object.Get<Rectangle>()!).X;
        var before = FromLevel();
        purse.PlayError();
        _game.Host.RunFrames(5);
        Drawing.SetWindow(1280, 800);
        _game.Host.Run(1);
        Assert.Equal(before, FromLevel(), 0.1f);
        Drawing.SetWindow(1024, 768);
        purse.PlayReceived();
        _game.Host.Run(1);
        Assert.Equal(before, FromLevel(), 0.1f);
    }

    private static Rect PartOf(SceneObject all, string name) => AreaOf(all.GetAllInChildren<Rectangle>().First(part => part.Object.Name == name));

    private Rect SheetOf<T>()
        where T : Menu => PartOf(_game.Menu<T>().Object, "sheet");

    private static Rect AreaOf(Rectangle part) => part.ToScreen(part.Area);
}
