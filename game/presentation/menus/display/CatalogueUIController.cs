using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>Buys the seeds that are tapped on the shelf.</summary>
public sealed class CatalogueUIController
{
    public CatalogueUIController(ListComponentBinding list) => list.OnItemClickEvent += Buy;

    private static void Buy(ListItemButton item)
    {
        var id = UiUtils.uiContext.GetValue<string>(item.ContextPath + ".id");
        if (!string.IsNullOrEmpty(id) && UiUtils.uiContext.GetValue<string>(item.ContextPath + ".type") == "crop")
        {
            CropUtils.BuyCrop(id, 1, true);
        }
    }
}
