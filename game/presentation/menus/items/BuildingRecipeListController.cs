using System.Numerics;
using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>Begins what the player chooses from the recipes of a building, and finishes it for a video.</summary>
public sealed class BuildingRecipeListController
{
    private const float UntilListed = 0.1f;
    private readonly ListComponentBinding _list;
    private readonly VideoOffer _faster;
    private bool _isOffering;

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
        // All buildings share the list.
        var list = _list.Object.Get<ScrollView>()!;
        list.Stop();
        list.Content!.AnchoredPosition = Vector2.Zero;
        Tweens.Call(UntilListed, ShowAwaited, list.Object);
        _faster.Open();
    }

    public void OnHide()
    {
        _isOffering = false;
        _faster.Close();
    }

    /// <summary>Plays a video for the work in progress, whichever line asks for it.</summary>
    public void Accelerate(ListItemButton line) => _faster.Watch(FinishWork);

    /// <summary>Scrolls to the first thing that a customer waits for.</summary>
    private void ShowAwaited()
    {
        var awaited = _list.GetCurrentListItems().FirstOrDefault(static line => UiUtils.uiContext.GetValue<bool>(line.ContextPath + ".isAwaited"));
        if (awaited?.Object.Get<Rectangle>() is { } line)
        {
            var below = _list.Object.Get<Rectangle>()!.Size.Y - line.Size.Y;
            _list.Object.Get<ScrollView>()!.Reveal(line, line.Area with { Y = line.Area.Y - below, Height = line.Size.Y + below });
        }
    }

    private static void StartCrafting(ListItemButton line)
    {
        if (UiUtils.Building.GetCurrentBuilding() is { hasBuilding: true } building
            && UiUtils.uiContext.GetValue<RecipeData>(line.ContextPath + ".recipe") is { } recipe)
        {
            BuildingUtils.StartCrafting(building, recipe);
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
