using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>Starts the recipes that the player selects in a building, and completes them if the player watches a video.</summary>
public sealed class BuildingRecipeListController
{
    private const float ScrollDelay = 0.1f;

    /// <summary>
    /// How much of the previous row stays visible when the list scrolls to a recipe, in canvas units. It shows the player that there are
    /// more rows above.
    /// </summary>
    private const float VisiblePreviousRow = 44;

    /// <summary>
    /// How long taps on the video button of a recipe are ignored after the recipe was started, in seconds. The video button replaces the
    /// start button, so these taps were meant for the start button.
    /// </summary>
    private const float TapProtectionTime = 1;
    private readonly ListComponentBinding _recipeList;
    private readonly VideoOffer _speedUpOffer;

    private float _startedAt = -TapProtectionTime;

    public BuildingRecipeListController(ListComponentBinding list)
    {
        _recipeList = list;
        _speedUpOffer = new VideoOffer(static () => RewardedSurfaces.RecipeAcceleration, ShowSpeedUpOffer);
        list.OnItemClickEvent += StartCrafting;
        list.OnListItemsCreatedEvent += UpdateVideoButtons;
    }

    /// <summary>Immediately completes the selected building's construction or current recipe.</summary>
    public static void CompleteWork()
    {
        if (UiUtils.Building.GetCurrentBuilding() is not { hasBuilding: true } building)
        {
            return;
        }

        var buildingData = building.building.data;
        // Events are defined only for these buildings.
        if (buildingData.id is "bakery" or "juicery")
        {
            var work = buildingData.isUnderConstruction ? "construction" : "crafting";
            AnalyticsUtils.SendUIEvent($"rewarded_{buildingData.id}_{work}", "building_menu");
        }

        GameServices.PlayEffect("uitap");
        BuildingUtils.AccelerateBuilding(building);
    }

    public void OnShow()
    {
        // Hides the buttons if the last video has been used since the list was created.
        UpdateVideoButtons();
        _speedUpOffer.Open();
    }

    public void OnHide() => _speedUpOffer.Close();

    /// <summary>Scrolls to the top, and from there to the first product that a customer is waiting for.</summary>
    public void ResetScrolling()
    {
        // Always start at the top, because many players tap at the position that they remember.
        var scrollView = _recipeList.Object.Get<ScrollView>()!;
        scrollView.Stop();
        scrollView.Content!.AnchoredPosition = default;
        Tweens.CallAfter(ScrollDelay, ScrollToAwaitedProduct, scrollView.Object);
    }

    /// <summary>Shows a rewarded video, and completes the recipe in progress when the player has watched it.</summary>
    public void Accelerate(ListItemButton item)
    {
        if (Time.RealTime - _startedAt >= TapProtectionTime)
        {
            _speedUpOffer.PlayVideo(CompleteWork);

            // The buttons appear again when the next video has been loaded.
            UpdateVideoButtons();
        }
    }

    /// <summary>Scrolls to the first product that a customer is waiting for, unless it is already visible.</summary>
    private void ScrollToAwaitedProduct()
    {
        var scrollView = _recipeList.Object.Get<ScrollView>()!;
        var awaitedItem = _recipeList.GetCurrentListItems()
            .Find(static item => UiUtils.uiContext.GetValue<bool>(item.ContextPath + ".isAwaited"));
        if (awaitedItem?.Object.Get<UiTransform>() is { } row && !scrollView.IsInView(row))
        {
            // The shown area is as high as the list. It starts with the end of the previous row, followed by the row itself.
            var listHeight = scrollView.Object.Get<UiTransform>()!.Size.Y;
            var shownArea = row.Area with { Y = row.Area.Top + VisiblePreviousRow - listHeight, Height = listHeight };
            scrollView.ScrollIntoView(row, shownArea);
        }
    }

    /// <summary>
    /// Starts a recipe. If its button is mostly out of view, the tap was probably a mistake, such as a double tap on the building. Then the
    /// list scrolls to the recipe instead.
    /// </summary>
    private void StartCrafting(ListItemButton item)
    {
        var scrollView = _recipeList.Object.Get<ScrollView>()!;
        var button = item.button!.Object.Get<UiTransform>()!;
        var buttonCenterLine = button.Area with { Y = button.Area.Center.Y, Height = 0 };
        var isMostlyVisible = scrollView.IsInView(button, buttonCenterLine);
        if (!isMostlyVisible)
        {
            var row = item.Object.Get<UiTransform>()!;
            scrollView.ScrollIntoView(row, row.Area);
            return;
        }

        if (UiUtils.Building.GetCurrentBuilding() is not { hasBuilding: true } building)
        {
            return;
        }

        var recipe = UiUtils.uiContext.GetValue<RecipeData>(item.ContextPath + ".recipe");
        if (recipe == null)
        {
            return;
        }

        BuildingUtils.StartCrafting(building, recipe);
        _startedAt = Time.RealTime;
        UiUtils.Building.UpdateBuildingMenu(building);
    }

    /// <summary>Shows the video buttons of recipes in progress. Always returns true, even if no recipe is in progress.</summary>
    private bool ShowSpeedUpOffer()
    {
        UpdateVideoButtons();
        return true;
    }

    /// <summary>Shows the video button of each recipe if a video is available, and hides it otherwise.</summary>
    private void UpdateVideoButtons()
    {
        var canWatchVideo = GameServices.GetAdManager().CanShowRewardedVideo();
        foreach (var item in _recipeList.GetCurrentListItems())
        {
            ((ListItemButton)item).secondaryButton?.Object.SetActive(canWatchVideo);
        }
    }
}
