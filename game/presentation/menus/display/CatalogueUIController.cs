using System.Numerics;
using MenuSystem;
using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>Buys the seeds that are tapped on the shelf.</summary>
public sealed class CatalogueUIController
{
    private readonly Rectangle _shelf;

    public CatalogueUIController(ListComponentBinding list)
    {
        _shelf = list.Object.Get<Rectangle>()!;
        list.OnItemClickEvent += Buy;
        Touch.FingerUp += ShowHow;
    }

    private static void Buy(ListItemButton item)
    {
        var id = UiUtils.uiContext.GetValue<string>(item.ContextPath + ".id");
        if (string.IsNullOrEmpty(id) || UiUtils.uiContext.GetValue<string>(item.ContextPath + ".type") != "crop")
        {
            return;
        }

        if (PlayerUtils.game.player.softCurrency < CropUtils.GetCropConfig(id).purchaseCost[0])
        {
            Refuse(item);
            return;
        }

        CropUtils.BuyCrop(id, 1, true);
    }

    /// <summary>Whoever drags a seed to a field learns that it finds one by itself.</summary>
    private void ShowHow(Finger finger)
    {
        if (!_shelf.Object.ActiveInHierarchy || Main.GetInstance().menuManager.activeMenu?.type != MenuType.InGame)
        {
            return;
        }

        var shelf = _shelf.OnScreen(_shelf.Area);
        if (shelf.Contains(finger.StartPosition) && finger.Position.Y > shelf.Top + shelf.Height)
        {
            FloatingTextManager.SayOver(new Vector3(Camera.Main.ScreenToWorld(finger.Position), 0), "Just tap a seed!");
        }
    }

    /// <summary>So small a thing is not worth a window: the price shakes, and the purse blushes.</summary>
    private static void Refuse(ListItemButton item)
    {
        GameServices.PlayEffect("uiinactivetap");
        item.Object.GetInChildren<Gesture>()?.Refuse();
        AnimationUtils.Purse?.Refuse();
    }
}
