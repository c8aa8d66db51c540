/*
 * Opens menus and info panels of a headless game and checks two things: that the values their
 * bindings read by path are present, and that the texts, buttons and lists stay inside their
 * panel. OpenActions maps a readable name to the code that brings a menu into a certain state, and
 * both theories take their cases from its keys, so a new entry is tested without further code.
 * xUnit creates a new instance for each case, so each action starts from the fresh game that the
 * constructor prepares. A test runs the action, lets the host run for a second and then inspects
 * the active menu.
 */
using MenuSystem;
using Nexo;
using Nexo.Entities;
using Vrelworks.DataBinding.NexoComponents;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>Tests that every value that a menu reads by name exists, because the compiler cannot check these names.</summary>
public sealed class MenuBindingTests : IDisposable
{
    /// <summary>
    /// The tests run an action once and then read the active menu, so an action must not close what
    /// it opens. The names "display" and "order" have a meaning in the tests: there, the HUD has to
    /// stay the active menu.
    /// </summary>
    private static readonly Dictionary<string, Action<HeadlessGame>> OpenActions = new()
    {
        ["display"] = static _ => { },
        ["order"] = static game => game.Host.Tap(game.GetMenu<InGameMenu>().OrderScrollRect.GetCurrentListItems()[0].Object),
        ["storage"] = static game => game.Menus.PresentMenu(MenuType.Storage),
        ["shop"] = static game => game.Menus.PresentMenu(MenuType.Shop),
        ["settings"] = static game => game.Menus.PresentMenu(MenuType.Settings),
        ["credits"] = static game => game.Menus.PresentMenu(MenuType.Credits),
        ["challenge"] = static game => game.Menus.PresentMenu(MenuType.DailyChallenge),
        ["new level"] = static game => PlayerUtils.AddXp(1_000_000),
        ["boost of seeds"] = static _ => UiUtils.Rewarded.ShowRewardedBoostMenu("seed"),
        ["boost of harvests"] = static _ => UiUtils.Rewarded.ShowRewardedBoostMenu("harvest"),
        ["refusal"] = static _ => ErrorPopups.ShowNotEnoughGold(),
        ["photo"] = static _ => Screenshot.Instance().Take(),
        ["plant"] = static game => UiUtils.Crop.EnableItemInfoPanel(PlaceTomato(game, level: 3)),
        ["discovery"] = static game => CropUtils.UpgradeCrop(PlaceTomato(game, level: 5), amount: 1),
        ["decoration"] = static game =>
            UiUtils.Decoration.EnableInfoPanel(game.PlaceOnEmptyTiles(size: 1, cell => game.AddDecoration("gnome", cell.x, cell.y))),
        ["idle pen"] = static game => OpenPen(game, static _ => { }),
        ["fed pen"] = static game => OpenPen(game, static pen => pen.isActive = true),
        ["unfinished pen"] = static game => OpenPen(game, static pen => pen.isUnderConstruction = true),
        ["idle bakery"] = static game => OpenBakery(game, static _ => { }),
        ["busy bakery"] = static game => OpenBakery(game, static bakery =>
            BuildingUtils.StartCrafting(bakery, BuildingUtils.GetBuildingConfig("bakery").recipes[0, 0])),
        ["unfinished bakery"] = static game => OpenBakery(game, static bakery => bakery.building.data.isUnderConstruction = true),
    };

    private readonly HeadlessGame _game = new(configure: static () => new Services.TestShop().Install(), hasAds: true);

    /// <summary>
    /// Runs before each case, so a panel opened in one case cannot affect the next one.
    /// </summary>
    public MenuBindingTests()
    {
        _game.Player.xpLevel = 50;
        _game.BuyAllTiles();
        ProductUtils.AddRemoveProduct("wheat", 500);
        _game.WaitForRewardedVideo();
        GameServices.GetDailyChallenge().CreateNewDailyChallenge();
        // Comes after the changes to level, land and stock, so that the context is updated from
        // the final state.
        UiUtils.UpdateContext();
        _game.Host.Run(1.5);
    }

    /// <summary>
    /// MemberData needs a public static member. It passes the names on, and the private dictionary
    /// keeps the delegates.
    /// </summary>
    public static TheoryData<string> Menus => [.. OpenActions.Keys];

    /// <summary>
    /// Except drops three of the 21 names, so 18 remain. The two entries that stay on the HUD have
    /// to be left out because the test casts the active menu to WindowMenu.
    /// </summary>
    public static TheoryData<string> MenusWithPanels => [.. OpenActions.Keys.Except(["display", "order", "credits"])];

    public void Dispose() => _game.Dispose();

    [Theory]
    [MemberData(nameof(Menus))]
    public void EveryBoundValueOfAMenuExists(string menu)
    {
        OpenActions[menu](_game);
        _game.Host.Run(1);

        // Only these two elements belong to the HUD.
        Assert.Equal(menu is "display" or "order", _game.ActiveMenu == MenuType.InGame);

        // Searches inactive elements too, because NeedsValue decides which of them count. It has
        // to filter first, since the next step dereferences the context of each binding that is
        // left.
        var missingValues = _game.Menus.activeMenu!.Object.GetAllInChildren<ComponentBinding>(includeInactive: true)
            .Where(NeedsValue)
            .Where(static binding => binding.context!.GetValue(binding.ContextPath) == null)
            .Select(static binding => binding.ContextPath);
        Assert.Empty(missingValues);

        static bool NeedsValue(ComponentBinding binding)
        {
            // Bindings of these two kinds, or without a path, are not expected to find a value at
            // their path.
            if (binding is ListItemComponentBinding or ButtonListenerBinding || binding.ContextPath.Length == 0)
            {
                return false;
            }

            // An element that its own value has hidden is inactive, but its value must exist as well.
            var canHideItself = binding is GameObjectToggleBinding or StateBinding;
            // Asks for the parent because a toggle whose value is false has switched off its own
            // element. If the parent is hidden as well, the binding is skipped.
            return binding.IsActive || (canHideItself && binding.Object.Parent!.ActiveInHierarchy);
        }
    }

    [Theory]
    [MemberData(nameof(MenusWithPanels))]
    public void EveryElementFitsIntoItsPanel(string menu)
    {
        OpenActions[menu](_game);
        _game.Host.Run(1);
        // The menu stays open while the window changes from portrait to wide formats, so each size
        // after the first also tests the layout after resizing.
        foreach (var (width, height) in new[] { (540, 960), (1000, 800), (1024, 768), (1920, 1080) })
        {
            Rendering.SetWindow(width, height);
            _game.Host.Run(1);
            // Takes the parent of the close button as the panel. An action that ends in a menu of
            // another kind fails at this cast.
            var panel = ((WindowMenu)_game.Menus.activeMenu!).CloseButton.Object.Parent!.Get<UiTransform>()!;
            var elements = GetElements(panel).ToList();
            // Without any elements, the check below would pass without having compared anything.
            Assert.NotEmpty(elements);

            var overflowingElements = elements
                .Where(element => !IsWithin(panel, element))
                .Select(element => $"{element.Object.Name} at {width} x {height}");
            Assert.Empty(overflowingElements);
        }
    }

    /// <summary>
    /// Returns the texts, buttons and lists of a panel. Leaves out its title and close button, which extend beyond the panel, and the
    /// contents of lists, which are clipped.
    /// </summary>
    private static IEnumerable<UiTransform> GetElements(UiTransform panel) =>
        from element in panel.Object.Children
        where element.Get<UiTransform>() is { IgnoresLayout: false }
        from area in element.GetAllInChildren<UiTransform>()
        where area.Object.Get<Label>() != null || area.Object.Get<Button>() != null || area.Object.Get<ScrollView>() != null
        where area.Object.Parent!.GetInParents<ScrollView>() == null
        select area;

    /// <summary>
    /// Compares both areas in screen coordinates, because each is given in the local coordinates of
    /// its own element. With a panel that starts at 100, an element at 99.5 still passes, but one
    /// at 98.5 does not.
    /// </summary>
    private static bool IsWithin(UiTransform panel, UiTransform element)
    {
        const float Rounding = 1;
        var outer = panel.ToScreen(panel.Area);
        var inner = element.ToScreen(element.Area);
        return inner.X >= outer.X - Rounding && inner.Right <= outer.Right + Rounding
            && inner.Y >= outer.Y - Rounding && inner.Top <= outer.Top + Rounding;
    }

    private static Entity PlaceTomato(HeadlessGame game, int level) =>
        game.PlaceOnEmptyTiles(size: 1, cell => game.AddCrop("tomato", level, cell.x, cell.y));

    /// <summary>
    /// Changes the data of the pen before the panel opens, so the panel is built from the state to
    /// be tested.
    /// </summary>
    private static void OpenPen(HeadlessGame game, Action<AnimalGridData> configure)
    {
        var pen = game.PlaceOnEmptyTiles(size: 2, cell => game.AddAnimalPen("cow", cell.x, cell.y));
        configure(pen.animal.data);
        UiUtils.Animal.EnableInfoPanel(pen);
    }

    /// <summary>
    /// Follows the same order as OpenPen: the bakery is already crafting or unfinished when its
    /// panel opens.
    /// </summary>
    private static void OpenBakery(HeadlessGame game, Action<Entity> configure)
    {
        var bakery = game.PlaceOnEmptyTiles(size: 2, cell => game.AddBuilding("bakery", cell.x, cell.y));
        configure(bakery);
        UiUtils.Building.EnableBuildingPanel(bakery);
    }
}
