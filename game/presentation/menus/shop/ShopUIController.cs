using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>Buys the items that the player taps in the shop.</summary>
public sealed class ShopUIController
{
    public ShopUIController(ListComponentBinding list) => list.OnItemClickEvent += BuyItem;

    /// <summary>Buys an item. If successful, closes the shop to show the new item on the farm.</summary>
    private static void BuyItem(ListItemButton item)
    {
        var id = UiUtils.uiContext.GetValue<string>(item.ContextPath + ".id");
        if (string.IsNullOrEmpty(id))
        {
            return;
        }

        var isBought = UiUtils.uiContext.GetValue<string>(item.ContextPath + ".type") switch
        {
            "building" => BuildingUtils.BuyBuilding(id),
            "decoration" => DecorationUtils.BuyDecoration(id),
            "animal" => AnimalUtils.BuyAnimal(id),
            _ => false,
        };
        if (isBought)
        {
            Main.GetInstance().menuManager.Pop();
        }
    }
}
