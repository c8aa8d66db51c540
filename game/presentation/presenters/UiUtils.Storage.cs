/*
 * Sorts the player's products, lists those in stock and fills one node per product. The saved data
 * must be loaded before the call.
 */
using Vrelworks.DataBinding.Core;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    private const string StorageItemPath = "storage.popup.list.item";

    /// <summary>
    /// Updates the list of products in the storage. Harvested products are listed first, in reverse of their saved order.
    /// </summary>
    public static void UpdateStorage()
    {
        var products = new List<ProductData>();
        foreach (var product in game!.player.products.Values)
        {
            var isHarvested = ProductUtils.GetProductConfig(product.id).type == "basic";
            // Inserting at 0 reverses the harvested products, while the others are appended.
            // Harvested A, other X, harvested B, other Y become B, A, X, Y.
            var index = isHarvested ? 0 : products.Count;
            products.Insert(index, product);
        }

        var listBuilder = new ListValueBuilder(StorageItemPath);
        for (var i = 0; i < products.Count; i++)
        {
            // Amounts of 3, 0 and 5 list the indexes 0 and 2. Indexes are not closed up, so they
            // match the nodes filled below.
            if (products[i].amount > 0)
            {
                listBuilder.Add(i);
            }
        }

        listBuilder.Write(uiContext, "storage.popup.list.content");
        // Checked only after the write, so that an empty storage also empties the displayed list.
        if (listBuilder.IsEmpty)
        {
            return;
        }

        var productNodes = uiContext.GetDataNode(StorageItemPath);
        for (var i = 0; i < products.Count; i++)
        {
            var productNode = productNodes.GetChildNode(i);
            productNode.SetValue("name", ProductUtils.GetProductConfig(products[i].id).name);
            productNode.SetValue("value", products[i].amount);
            productNode.SetValue("sprite", ProductVisualFactory.Instance.GetProductImage(products[i].id));
        }
    }
}
