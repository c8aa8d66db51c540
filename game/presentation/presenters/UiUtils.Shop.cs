/*
 * Fills the crop catalogue and the shop's building, decoration and animal lists from the
 * game-balancing data. Both follow the same path: a ListValueBuilder writes the list, then the
 * child node at each entry's position receives its values, and UpdatePriceOrLock adds the price or
 * the required level. The three shop lists share one set of nodes, so a newly shown type writes
 * over the previous one. The current tabs are static fields that are null until a tab is chosen
 * and again after a reset.
 */
using Nexo;
using Vrelworks.DataBinding.Core;

namespace Vrelworks.Orchado;

/// <content>Provides the values of the seed shelf and the shop.</content>
public static partial class UiUtils
{
    private const string CropTab = "catalogue_cropTab";
    private const string NoTab = "none";
    /// <summary>
    /// Null means that no tab has been chosen, which GetCurrentCatalogueTab reports as NoTab. The
    /// reset in the static constructor of UiUtils clears it.
    /// </summary>
    private static string? currentCatalogueTab;

    /// <summary>
    /// Records every tab but fills a list only for CropTab. UpdateContext passes CropTab, so a full
    /// update also makes that the current tab.
    /// </summary>
    public static void UpdateCatalogueItems(string type)
    {
        currentCatalogueTab = type;
        if (type == CropTab)
        {
            Crop.UpdateCropCatalogue();
        }
    }

    public static string GetCurrentCatalogueTab() => currentCatalogueTab ?? NoTab;

    public static void SetCurrentCatalogueTab(string type) => currentCatalogueTab = type;

    /// <summary>Sets an item's price, or the level that unlocks the item.</summary>
    private static void UpdatePriceOrLock(DataNode itemNode, bool isUnlocked, int price, int unlockLevel)
    {
        if (isUnlocked)
        {
            itemNode.SetValue("price", price);
            itemNode.SetValue("state", "unlocked");
            itemNode.SetValue("image.color", Color.White);
        }
        else
        {
            itemNode.SetValue("desc", "locked");
            itemNode.SetValue("state", "locked");
            itemNode.SetValue("image.color", lockedImageColor);
            itemNode.SetValue("unlockLevel", unlockLevel);
        }
    }

    public static partial class Crop
    {
        private const string CatalogueItemPath = "catalogue.item";

        public static void UpdateCropCatalogue()
        {
            var crops = ConfigUtils.config.crops;
            // With no crops, the method returns before the list is written, so the list keeps its
            // earlier content.
            if (crops.Count == 0)
            {
                return;
            }

            var listBuilder = new ListValueBuilder(CatalogueItemPath);
            listBuilder.Add(first: 0, end: crops.Count);
            listBuilder.Write(uiContext, "catalogue.content");
            var index = 0;
            foreach (var (id, crop) in crops)
            {
                // The index follows the dictionary's enumeration order and must match the range
                // written above. With three crops, the children 0, 1 and 2 are filled.
                var cropNode = uiContext.GetDataNode(CatalogueItemPath).GetChildNode(index);
                index++;
                cropNode.SetValue("id", id);
                cropNode.SetValue("image", CropVisualFactory.Instance.GetFruitImage(id));
                cropNode.SetValue("type", "crop");
                UpdatePriceOrLock(cropNode, CropUtils.IsCropInStock(id), crop.purchaseCost[0], crop.stockLevel[0]);

                // A new array would count as a change, so keep the old one if it has the same content.
                var oldData = cropNode.FindDataNode("data").GetValue<string[]>();
                // The pattern rejects null and arrays of another length before the ID is read.
                // Comparing the second element is enough, because the first is "crop" in the
                // arrays written here.
                if (oldData is not { Length: 2 } || oldData[1] != id)
                {
                    cropNode.SetValue("data", new[] { "crop", id });
                }
            }
        }
    }

    public static class Shop
    {
        public const string SHOP_CONTENT_KEY = "shop.popup.list.content";
        public const string SHOP_ITEM_KEY = "shop.popup.list.item.{0}";

        private const string ShopItemPath = "shop.popup.list.item";
        private const int MaxShownProducts = 4;
        private static string? currentTab;

        /// <summary>
        /// Runs before the first use of the tab field or the event. Clearing the event on a reset
        /// also drops its subscribers, so they must subscribe again afterwards.
        /// </summary>
        static Shop() => StaticState.OnReset(static () =>
        {
            currentTab = null;
            OnTabChanged = null;
        });

        public delegate void OnTabChangedDelegate(string type);

        /// <summary>Raised when the game changes the shop's tab.</summary>
        public static event OnTabChangedDelegate? OnTabChanged;

        /// <summary>Fills the shop's list with all items of a type.</summary>
        /// <param name="type">"building", "decoration" or "animal".</param>
        public static void UpdateShopList(string type)
        {
            // Stored before the type is checked, so an unknown type becomes the current tab while
            // the list stays as it was.
            currentTab = type;
            switch (type)
            {
                case "building":
                    UpdateBuildingList();
                    break;
                case "decoration":
                    UpdateDecorationList();
                    break;
                case "animal":
                    UpdateAnimalList();
                    break;
            }
        }

        public static string GetCurrentTab() => currentTab ?? NoTab;

        /// <summary>
        /// Only records the tab. It neither raises OnTabChanged nor fills the list.
        /// </summary>
        public static void SetCurrentTab(string type) => currentTab = type;

        /// <summary>Shows a tab of the shop as selected. The caller must also call <see cref="UpdateShopList"/>.</summary>
        public static void UpdateTabs(string type) => OnTabChanged?.Invoke(type);

        public static void UpdateBuildingList() => UpdateList("building", ConfigUtils.config.buildings, static (node, id, building) =>
        {
            node.SetValue("name", id);
            node.SetValue("image", BuildingVisualFactory.Instance.GetBuildingSprite(id, 1));
            node.SetValue("info", building.names[0]);
            node.SetValue("size", building.gridSize);
            // The first dimension of the recipes is fixed at 0 and the second is walked through,
            // so the number of recipes is GetLength(1), not Length. For a 3 by 4 array that gives
            // the indexes 0 to 3, where Length would give 12. Each recipe contributes only its
            // first output.
            var recipeIndexes = Enumerable.Range(0, building.recipes.GetLength(1));
            var productIds = recipeIndexes.Select(recipeIndex => building.recipes[0, recipeIndex].outputId[0]);
            UpdateProducts(node, [.. productIds]);
            UpdatePriceOrLock(node, BuildingUtils.IsBuildingUnlocked(id), building.purchaseCost, building.unlockLevel);
        });

        public static void UpdateDecorationList() => UpdateList("decoration", ConfigUtils.config.decoration, static (node, id, item) =>
        {
            node.SetValue("name", item.name);
            node.SetValue("image", DecorationVisualFactory.Instance.GetDecorationSprite(id));
            UpdatePriceOrLock(node, DecorationUtils.IsDecorationUnlocked(id), item.purchaseCost, item.unlockLevel);
        });

        public static void UpdateAnimalList() => UpdateList("animal", ConfigUtils.config.animals, static (node, id, animal) =>
        {
            node.SetValue("name", animal.name);
            node.SetValue("image", AnimalVisualFactory.Instance.GetFence(id).previewSprites[0]);
            node.SetValue("info", animal.description);
            node.SetValue("size", animal.gridSize);
            UpdateProducts(node, [animal.productId]);
            UpdatePriceOrLock(node, AnimalUtils.IsAnimalUnlocked(id), animal.purchaseCost, animal.unlockLevel);
        });

        /// <summary>Shows the products of a building or an animal, up to the maximum that fits on its card.</summary>
        private static void UpdateProducts(DataNode itemNode, string[] productIds)
        {
            // Visits all four places even if there are fewer products, because the node may have
            // shown another item before. Two products turn places 0 and 1 on and 2 and 3 off; of
            // six products, only the first four appear.
            for (var i = 0; i < MaxShownProducts; i++)
            {
                itemNode.SetValue($"product.{i}.active", i < productIds.Length);
                if (i < productIds.Length)
                {
                    itemNode.SetValue($"product.{i}.image", ProductVisualFactory.Instance.GetProductImage(productIds[i]));
                }
            }
        }

        /// <summary>Updates the shop's list with one item for each entry in the game-balancing data.</summary>
        private static void UpdateList<T>(string type, Dictionary<string, T> entries, Action<DataNode, string, T> updateItem)
        {
            if (entries.Count == 0)
            {
                return;
            }

            var listBuilder = new ListValueBuilder(ShopItemPath);
            listBuilder.Add(first: 0, end: entries.Count);
            listBuilder.Write(uiContext, SHOP_CONTENT_KEY);
            var index = 0;
            foreach (var (id, entry) in entries)
            {
                var itemNode = uiContext.GetDataNode(ShopItemPath).GetChildNode(index);
                index++;
                itemNode.SetValue("id", id);
                itemNode.SetValue("type", type);
                updateItem(itemNode, id, entry);
            }
        }
    }
}
