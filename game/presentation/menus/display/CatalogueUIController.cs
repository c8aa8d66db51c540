using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>Buys the seeds that are tapped on the shelf.</summary>
public sealed class CatalogueUIController
{
    public CatalogueUIController(ListComponentBinding list) => list.OnItemClickEvent += Buy;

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

    /// <summary>So small a thing is not worth a window: the price shakes, and the purse blushes.</summary>
    private static void Refuse(ListItemButton item)
    {
        GameServices.PlayEffect("uiinactivetap");
        item.Object.GetInChildren<Gesture>()?.Refuse();
        AnimationUtils.Purse?.Refuse();
    }
}
