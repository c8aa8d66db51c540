using System.Numerics;
using Kit;
using MenuSystem;
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>Tests menus in a window that is wider than it is high.</summary>
public sealed class WideMenuTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    public void Dispose() => _game.Dispose();

    /// <summary>The player needs to see the customers and all recipes at the same time. A tap on a customer only closes the menu.</summary>
    [Theory]
    [InlineData(1280, 800)]
    [InlineData(1024, 768)]
    public void ABakeryShowsAllRecipesBelowTheCustomers(int width, int height)
    {
        // This level unlocks all recipes.
        _game.Player.xpLevel = 40;
        _game.BuyAllTiles();
        var bakery = _game.AddBuilding("bakery", _game.CenterColumn, 2);
        bakery.building.data.isUnderConstruction = false;
        Rendering.SetWindow(width, height);
        UiUtils.Building.EnableBuildingPanel(bakery);
        _game.Host.Run(1);

        var list = _game.GetMenu<BuildingMenu>().listScrollView;
        var recipes = list.GetCurrentListItems().ConvertAll(static recipe => recipe.Object);
        Assert.Equal(_game.Config.buildings["bakery"].recipes.GetLength(1), recipes.Count);
        Assert.All(recipes, recipe => Assert.True(list.Object.Get<ScrollView>()!.IsInView(recipe.Get<UiTransform>()!)));

        // The button does not cover the ingredients.
        Assert.All(recipes, static recipe => Assert.True(FindArea(recipe, "column").Right <= FindArea(recipe, "create").X));

        // The customers are above the panel.
        var panel = GetPanelArea<BuildingMenu>();
        Assert.InRange(panel.Top, 0, Screen.Height - InGameLayout.CoveredInsets.Top);
        Assert.InRange(panel.Y, 0, Screen.Height);

        var customer = GetScreenArea(_game.GetMenu<InGameMenu>().OrderScrollRect.GetCurrentListItems()[0].Object.Get<UiTransform>()!);
        _game.Host.Tap(customer.Center);
        _game.Host.Run(0.5);
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
        Assert.False(_game.GetMenu<InGameMenu>().IsOrderTooltipOpen);
    }

    [Fact]
    public void ThePanelOfAConstructionSiteKeepsItsWidthAfterABakeryWasOpen()
    {
        Rendering.SetWindow(1280, 800);
        _game.Player.xpLevel = 40;
        _game.BuyAllTiles();
        var bakery = _game.AddBuilding("bakery", _game.CenterColumn - 3, 2);
        var constructionSite = _game.AddBuilding("bakery", _game.CenterColumn + 1, 2);
        bakery.building.data.isUnderConstruction = false;
        constructionSite.building.data.isUnderConstruction = true;
        var widthBefore = GetPanelWidth(constructionSite);
        Assert.True(GetPanelWidth(bakery) > 2 * widthBefore);
        Assert.Equal(widthBefore, GetPanelWidth(constructionSite));

        float GetPanelWidth(Entity building)
        {
            UiUtils.Building.EnableBuildingPanel(building);
            _game.Host.Run(1);
            return UiExtensions.GetSheet(_game.GetMenu<BuildingMenu>().Object).Size.X;
        }
    }

    /// <summary>The window may be resized while the credits are scrolling.</summary>
    [Fact]
    public void TheCreditsScrollBesideTheFarm()
    {
        _game.ShowMenu(MenuType.Credits);
        _game.Host.Run(0.5);
        Rendering.SetWindow(1280, 800);
        _game.Host.Run(0.5);
        var credits = _game.GetMenu<CreditsMenu>();
        Assert.True(GetScreenArea(credits.Credits.UiTransform).X > FindArea(credits.Object, "title/farm").Right);
    }

    /// <summary>The panel also moves beside the plant if the window becomes wide while the panel is open.</summary>
    [Theory]
    [InlineData(-2, 1280, 800)]
    [InlineData(1, 540, 960)]
    public void ThePanelOfAPlantIsBesideThePlant(int columnFromCenter, int width, int height)
    {
        _game.BuyAllTiles();
        Rendering.SetWindow(width, height);
        _game.Host.Run(1);
        var cell = new IntVector2(_game.CenterColumn + columnFromCenter, 3);
        UiUtils.Crop.EnableItemInfoPanel(_game.AddCrop("tomato", level: 2, cell.x, cell.y));
        _game.Host.Run(1);
        Rendering.SetWindow(1280, 800);
        _game.Host.Run(1);
        var panel = GetPanelArea<ItemInfoMenu>();
        var plantX = _game.GetScreenPosition(cell.x, cell.y).X;
        Assert.False(plantX > panel.X && plantX < panel.Right);

        // The panel is on the side with more space.
        var isPlantLeftOfCenter = columnFromCenter < 0;
        Assert.Equal(isPlantLeftOfCenter, panel.Center.X > plantX);
        Assert.InRange(panel.X, Rendering.Window.X, Rendering.Window.Right - panel.Width);
    }

    /// <summary>The meadow beside a small farm is empty, so there is space for the panel on either side of a plant.</summary>
    [Theory]
    [InlineData(-1)]
    [InlineData(1)]
    public void ThePanelOfAPlantIsOnTheMeadow(int columnFromCenter)
    {
        Rendering.SetWindow(1280, 800);
        _game.Host.Run(1);
        var cell = new IntVector2(_game.CenterColumn + columnFromCenter, 3);
        UiUtils.Crop.EnableItemInfoPanel(_game[cell.x, cell.y] ?? _game.AddCrop("tomato", level: 2, cell.x, cell.y));
        _game.Host.Run(1);

        // The panel is on the same side of the plant as the nearest meadow.
        var distanceToPanel = GetPanelArea<ItemInfoMenu>().Center.X - _game.GetScreenPosition(cell.x, cell.y).X;
        Assert.Equal(columnFromCenter, MathF.Sign(distanceToPanel));
    }

    /// <summary>
    /// The camera may stop slightly to the left or to the right of the farm's centre. This must not decide where the menu opens.
    /// </summary>
    [Theory]
    [InlineData(-0.0001f)]
    [InlineData(0.0001f)]
    public void TheLevelUpMenuIsAlwaysOnTheSameSide(float distanceFromCenter)
    {
        Rendering.SetWindow(1280, 800);
        _game.Host.Run(1);
        Camera.Main.Object.Position += new Vector3(distanceFromCenter, 0, 0);
        _game.ShowMenu(MenuType.LevelUp);
        _game.Host.Run(1);
        Assert.True(GetPanelArea<LevelUpMenu>().Right < Screen.Width / 2f);
    }

    /// <summary>If the farm fills the window, there is no meadow for the panel, so it must not cover the plant.</summary>
    [Theory]
    [InlineData(-7)]
    [InlineData(0)]
    [InlineData(7)]
    public void ADiscoveredPlantIsVisibleBesideItsPanel(int columnFromCenter)
    {
        _game.BuyAllTiles();
        Rendering.SetWindow(1280, 800);
        _game.Host.Run(1);
        var x = _game.CenterColumn + columnFromCenter;
        var y = 2;
        CropUtils.SetDiscoveredLevel("grape", level: 8);
        CropUtils.UpgradeCrop(_game.AddCrop("grape", level: 8, x, y), amount: 1);
        _game.Host.Run(1);
        var panel = GetPanelArea<ItemDiscoveredMenu>();
        var plantX = _game.GetScreenPosition(x, y).X;
        var tileWidth = _game.GetScreenPosition(x + 1, y).X - plantX;

        // The panel begins beside the plant's tile, at most half a tile away from it.
        var distanceToPanel = MathF.Max(panel.X - plantX, plantX - panel.Right);
        Assert.InRange(distanceToPanel, tileWidth / 2, tileWidth);
    }

    /// <summary>While a web page or a video covers the game, no further frame is processed that could move the seeds.</summary>
    [Fact]
    public void SeedsAreInPlaceImmediatelyAfterTheWindowBecomesWide()
    {
        var list = _game.GetMenu<InGameMenu>().CatalogueScrollRect;
        var scrollView = list.Object.Get<ScrollView>()!;
        var lastSeed = list.GetCurrentListItems()[^1].Object.Get<UiTransform>()!;
        scrollView.ScrollIntoView(lastSeed, lastSeed.Area);
        _game.Host.Run(1);
        Rendering.SetWindow(1280, 800);
        var initialPositions = GetSeedPositions();
        _game.Host.Run(1);
        Assert.All(GetSeedPositions(), (x, i) => Assert.Equal(x, initialPositions[i], 1f));

        List<float> GetSeedPositions() =>
            list.GetCurrentListItems().ConvertAll(static seed => GetScreenArea(seed.Object.Get<UiTransform>()!).Center.X);
    }

    /// <summary>Animations move the gold display, and the window may be resized at any time.</summary>
    [Fact]
    public void TheGoldDisplayStaysBesideTheLevelWhenTheWindowIsResized()
    {
        var goldDisplay = AnimationUtils.GoldCounter!;
        var levelButton = _game.GetMenu<InGameMenu>().LevelButton;
        var initialDistance = GetDistance();
        goldDisplay.PlayError();
        _game.Host.RunFrames(5);
        Rendering.SetWindow(1280, 800);
        _game.Host.Run(1);
        Assert.Equal(initialDistance, GetDistance(), 0.1f);

        Rendering.SetWindow(1024, 768);
        goldDisplay.PlayReceived();
        _game.Host.Run(1);
        Assert.Equal(initialDistance, GetDistance(), 0.1f);

        float GetDistance()
        {
            var levelArea = GetScreenArea(levelButton.Object.Get<UiTransform>()!);
            var goldArea = GetScreenArea(goldDisplay.Object.Get<UiTransform>()!);
            return levelArea.X - goldArea.X;
        }
    }

    private static Rect FindArea(SceneObject root, string name) =>
        GetScreenArea(root.GetAllInChildren<UiTransform>().First(element => element.Object.Name == name));

    private Rect GetPanelArea<T>()
        where T : Menu => FindArea(_game.GetMenu<T>().Object, "sheet");

    private static Rect GetScreenArea(UiTransform element) => element.ToScreen(element.Area);
}
