using System.Numerics;
using MenuSystem;
using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>Controls the seed shelf, where the player buys seeds by tapping them.</summary>
public sealed class CatalogueUIController
{
    private readonly Rectangle _shelf;
    private readonly ListComponentBinding _list;

    /// <summary>
    /// The number of unlocked seeds when the shelf was last shown. The first time counts as one seed, so that the shelf starts at the
    /// newest seed, which players buy most.
    /// </summary>
    private int _open = 1;

    public CatalogueUIController(ListComponentBinding list)
    {
        _list = list;
        _shelf = list.Object.Get<Rectangle>()!;
        list.OnItemClickEvent += Buy;
        Touch.FingerUp += ShowHow;
    }

    private List<ListItemComponentBinding> OpenSeeds =>
        _list.GetCurrentListItems().FindAll(static seed => UiUtils.uiContext.GetValue<string>(seed.ContextPath + ".state") == "unlocked");

    private static void Buy(ListItemButton item)
    {
        var id = UiUtils.uiContext.GetValue<string>(item.ContextPath + ".id");
        if (string.IsNullOrEmpty(id) || UiUtils.uiContext.GetValue<string>(item.ContextPath + ".type") != "crop")
        {
            return;
        }

        var price = CropUtils.GetCropConfig(id).purchaseCost[0];
        if (PlayerUtils.game.player.softCurrency < price)
        {
            Refuse(item);
        }

        var plant = CropUtils.BuyCrop(id, level: 1, spendCoin: true);
        if (plant != null && !CameraInputController.IsInView(plant.viewPosition))
        {
            AnimationUtils.CreateSowingAnimation(id, item.Object.Position, plant.viewPosition);
        }
    }

    /// <summary>Scrolls to the newest seed if one was unlocked since the last call.</summary>
    public void ShowNewSeed()
    {
        var unlockedCount = OpenSeeds.Count;
        if (unlockedCount > _open)
        {
            ShowNewest();
        }

        _open = unlockedCount;
    }

    /// <summary>Scrolls back to the first seed, or to the newest one if the shelf is too short to show all seeds.</summary>
    public void Rearrange()
    {
        var shelf = _shelf.Object.Get<ScrollView>()!;
        shelf.Stop();
        shelf.Content!.AnchoredPosition = Vector2.Zero;
        ShowNewest();
    }

    private void ShowNewest()
    {
        var shelf = _shelf.Object.Get<ScrollView>()!;
        var newest = OpenSeeds.LastOrDefault()?.Object.Get<Rectangle>();
        if (newest != null && !shelf.IsInView(newest))
        {
            shelf.Reveal(newest, newest.Area);
        }
    }

    /// <summary>Explains that seeds are planted by tapping if the player drags one from the shelf onto the farm.</summary>
    private void ShowHow(Finger finger)
    {
        if (!_shelf.Object.ActiveInHierarchy || Main.GetInstance().menuManager.activeMenu?.type != MenuType.InGame)
        {
            return;
        }

        var shelf = _shelf.OnScreen(_shelf.Area);
        var isDragToFarm = shelf.Contains(finger.StartPosition) && finger.Position.Y > shelf.Top + shelf.Height;
        if (isDragToFarm)
        {
            var position = new Vector3(Camera.Main.ScreenToWorld(finger.Position), 0);
            FloatingTextManager.SayOver(position, "Just tap a seed!");
        }
    }

    /// <summary>
    /// Shakes the seed's price and the player's gold counter, which are both visible behind the "not enough gold" dialog.
    /// </summary>
    private static void Refuse(ListItemButton item)
    {
        item.Object.GetInChildren<Gesture>()?.Refuse();
        AnimationUtils.Purse?.Refuse();
    }
}
