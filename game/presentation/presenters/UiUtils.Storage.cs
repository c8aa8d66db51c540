using Vrelworks.DataBinding.Core;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    private const string StorageItemPath = "storage.popup.list.item";

    /// <summary>Updates the list of products in the storage. Harvested products are listed first.</summary>
    /// <remarks>The harvested products are in the reverse of the order in which they are saved.</remarks>
    public static void UpdateStorage()
    {
        var products = new List<ProductData>();
        foreach (var product in game!.player.products.Values)
        {
            var isHarvested = ProductUtils.GetProductConfig(product.id).type == "basic";
            var index = isHarvested ? 0 : products.Count;
            products.Insert(index, product);
        }

        var list = new ListValueBuilder(StorageItemPath);
        for (var i = 0; i < products.Count; i++)
        {
            if (products[i].amount > 0)
            {
                list.Add(i);
            }
        }

        list.Write(uiContext, "storage.popup.list.content");
        if (list.IsEmpty)
        {
            return;
        }

        var items = uiContext.GetDataNode(StorageItemPath);
        for (var i = 0; i < products.Count; i++)
        {
            var item = items.GetChildNode(i);
            item.SetValue("name", ProductUtils.GetProductConfig(products[i].id).name);
            item.SetValue("value", products[i].amount);
            item.SetValue("sprite", ProductVisualFactory.Instance.GetProductImage(products[i].id));
        }
    }
}
