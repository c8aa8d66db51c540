using System.Numerics;
using MenuSystem;
using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>Controls the seed shelf, where the player buys seeds by tapping them.</summary>
public sealed class CatalogueUIController
{
    private readonly UiTransform _shelfTransform;
    private readonly ListComponentBinding _seedList;

    /// <summary>
    /// The number of unlocked seeds when the shelf was last shown. Initially 1, so that the shelf first scrolls to the newest seed, which
    /// players buy most.
    /// </summary>
    private int _lastUnlockedCount = 1;

    public CatalogueUIController(ListComponentBinding list)
    {
        _seedList = list;
        _shelfTransform = list.Object.Get<UiTransform>()!;
        list.OnItemClickEvent += BuySeed;
        Touch.FingerUp += ShowPlantingHint;
    }

    private List<ListItemComponentBinding> UnlockedSeeds => _seedList.GetCurrentListItems().FindAll(IsUnlocked);

    private static bool IsUnlocked(ListItemComponentBinding seed) =>
        UiUtils.uiContext.GetValue<string>(seed.ContextPath + ".state") == "unlocked";

    private static void BuySeed(ListItemButton item)
    {
        var cropId = UiUtils.uiContext.GetValue<string>(item.ContextPath + ".id");
        if (string.IsNullOrEmpty(cropId) || UiUtils.uiContext.GetValue<string>(item.ContextPath + ".type") != "crop")
        {
            return;
        }

        var levelOnePrice = CropUtils.GetCropConfig(cropId).purchaseCost[0];
        if (PlayerUtils.game.player.softCurrency < levelOnePrice)
        {
            ShowMissingGold(item);
        }

        // If there is not enough gold, BuyCrop shows a dialog and returns null.
        var plant = CropUtils.BuyCrop(cropId, level: 1, spendCoin: true);
        if (plant != null && !CameraInputController.IsInView(plant.viewPosition))
        {
            AnimationUtils.CreateSowingAnimation(cropId, item.Object.Position, plant.viewPosition);
        }
    }

    /// <summary>Scrolls to the newest seed if one was unlocked since the last call.</summary>
    public void ScrollToNewSeed()
    {
        var unlockedCount = UnlockedSeeds.Count;
        if (unlockedCount > _lastUnlockedCount)
        {
            ScrollToNewest();
        }

        _lastUnlockedCount = unlockedCount;
    }

    /// <summary>Scrolls back to the first seed. If the newest unlocked seed is not visible then, scrolls to that one.</summary>
    public void ResetScrolling()
    {
        var shelf = _shelfTransform.Object.Get<ScrollView>()!;
        shelf.Stop();
        shelf.Content!.AnchoredPosition = Vector2.Zero;
        ScrollToNewest();
    }

    private void ScrollToNewest()
    {
        var shelf = _shelfTransform.Object.Get<ScrollView>()!;
        var newestSeed = UnlockedSeeds.LastOrDefault()?.Object.Get<UiTransform>();
        if (newestSeed != null && !shelf.IsInView(newestSeed))
        {
            shelf.ScrollIntoView(newestSeed, newestSeed.Area);
        }
    }

    /// <summary>If the player drags a seed from the shelf onto the farm, explains that seeds are planted by tapping.</summary>
    private void ShowPlantingHint(Finger finger)
    {
        if (!_shelfTransform.Object.ActiveInHierarchy || Main.GetInstance().menuManager.activeMenu?.type != MenuType.InGame)
        {
            return;
        }

        var shelfArea = _shelfTransform.ToScreen(_shelfTransform.Area);
        var isDragToFarm = shelfArea.Contains(finger.StartPosition) && finger.Position.Y > shelfArea.Top + shelfArea.Height;
        if (isDragToFarm)
        {
            var worldPosition = new Vector3(Camera.Main.ScreenToWorld(finger.Position), 0);
            FloatingTextManager.ShowAbove(worldPosition, "Just tap a seed!");
        }
    }

    /// <summary>
    /// Shakes the seed's price and the player's gold counter, which are both visible behind the "not enough gold" dialog.
    /// </summary>
    private static void ShowMissingGold(ListItemButton item)
    {
        item.Object.GetInChildren<FeedbackAnimation>()?.PlayError();
        AnimationUtils.GoldCounter?.PlayError();
    }
}
