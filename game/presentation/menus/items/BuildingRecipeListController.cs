using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>Begins what the player chooses from the recipes of a building, and finishes it for a video.</summary>
public sealed class BuildingRecipeListController
{
    private const float UntilListed = 0.1f;

    /// <summary>What is seen of the line before, so that nobody takes the first one in view for the first of all.</summary>
    private const float Above = 44;

    /// <summary>Seconds after a dish was begun in which a tap there is one more for the dish, and not for the video that now stands in its place.</summary>
    private const float SecondTap = 1;
    private readonly ListComponentBinding _list;
    private readonly VideoOffer _faster;

    private bool _isOffering;
    private float _begun = -SecondTap;

    public BuildingRecipeListController(ListComponentBinding list)
    {
        _list = list;
        _faster = new VideoOffer(static () => RewardedSurfaces.RecipeAcceleration, ShowFaster);
        list.OnItemClickEvent += StartCrafting;
        list.OnListItemsCreatedEvent += ShowButtons;
    }

    /// <summary>Finishes whatever the chosen building is doing.</summary>
    public static void FinishWork()
    {
        if (UiUtils.Building.GetCurrentBuilding() is not { hasBuilding: true } building)
        {
            return;
        }

        var data = building.building.data;
        if (data.id is "bakery" or "juicery")
        {
            AnalyticsUtils.SendUIEvent($"rewarded_{data.id}_{(data.isUnderConstruction ? "construction" : "crafting")}", "building_menu");
        }

        GameServices.PlayEffect("uitap");
        BuildingUtils.AccelerateBuilding(building);
    }

    public void OnShow()
    {
        // Many tap where they tapped last, so the dishes are where they were, wherever somebody has left the list.
        var list = _list.Object.Get<ScrollView>()!;
        list.Stop();
        list.Content!.AnchoredPosition = default;
        Tweens.CallAfter(UntilListed, ShowAwaited, list.Object);
        _faster.Open();
    }

    public void OnHide()
    {
        _isOffering = false;
        _faster.Close();
    }

    /// <summary>Plays a video for the work in progress, whichever line asks for it.</summary>
    public void Accelerate(ListItemButton line)
    {
        if (Time.RealTime - _begun >= SecondTap)
        {
            _faster.Watch(FinishWork);
        }
    }

    /// <summary>Scrolls to the first thing in the list that a customer waits for, unless it is in view.</summary>
    private void ShowAwaited()
    {
        var list = _list.Object.Get<ScrollView>()!;
        var awaited = _list.GetCurrentListItems().Find(static line => UiUtils.uiContext.GetValue<bool>(line.ContextPath + ".isAwaited"));
        if (awaited?.Object.Get<Rectangle>() is { } first && !list.IsInView(first))
        {
            var (area, length) = (first.Area, list.Object.Get<Rectangle>()!.Size.Y);
            list.ScrollIntoView(first, area with { Y = area.Top + Above - length, Height = length });
        }
    }

    /// <summary>A button of which hardly anything is seen is touched by mistake, often by who taps a building twice. It comes into view instead.</summary>
    private void StartCrafting(ListItemButton line)
    {
        var (list, button) = (_list.Object.Get<ScrollView>()!, line.button!.Object.Get<Rectangle>()!);
        if (!list.IsInView(button, button.Area with { Y = button.Area.Center.Y, Height = 0 }))
        {
            var row = line.Object.Get<Rectangle>()!;
            list.ScrollIntoView(row, row.Area);
        }
        else if (UiUtils.Building.GetCurrentBuilding() is { hasBuilding: true } building
            && UiUtils.uiContext.GetValue<RecipeData>(line.ContextPath + ".recipe") is { } recipe)
        {
            BuildingUtils.StartCrafting(building, recipe);
            _begun = Time.RealTime;
            UiUtils.Building.UpdateBuildingMenu(building);
        }
    }

    private bool ShowFaster()
    {
        _isOffering = true;
        ShowButtons();
        return true;
    }

    private void ShowButtons()
    {
        foreach (var line in _list.GetCurrentListItems())
        {
            ((ListItemButton)line).secondaryButton?.Object.SetActive(_isOffering);
        }
    }
}
