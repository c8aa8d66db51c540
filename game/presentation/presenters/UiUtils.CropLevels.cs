using System.Numerics;
using Nexo;
using Vrelworks.DataBinding.Core;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    public static partial class Crop
    {
        private const string LevelItemPath = "itemInfoPanel.cropLevels.item";
        private const float LevelWidth = 190;

        /// <summary>
        /// Updates the row with the levels of the crop, in which the current level is centred. Level 1, the seed, is not shown.
        /// </summary>
        /// <remarks>
        /// Item i shows level i + 1. The items before the lowest and after the highest shown level are empty, so that these levels can be
        /// centred too.
        /// </remarks>
        public static void UpdateCropLevelsForInfoPanel()
        {
            if (_currentCrop is not { hasCrop: true, crop.data: var crop })
            {
                return;
            }

            var maxLevel = CropUtils.GetCropConfig(crop).maxLevel;

            // An empty item is included only if the current level is next to it.
            var firstItem = crop.level <= 2 ? 0 : 1;
            var endItem = crop.level == maxLevel ? maxLevel + 1 : maxLevel;
            var listBuilder = new ListValueBuilder(LevelItemPath);
            listBuilder.Add(firstItem, endItem);
            listBuilder.Write(uiContext, "itemInfoPanel.cropLevels.content");

            var discoveredLevel = CropUtils.GetDiscoveredLevel(crop.id);
            for (var i = 0; i <= maxLevel; i++)
            {
                var levelNode = uiContext.GetDataNode(LevelItemPath).GetChildNode(i);
                var isPlaceholder = i == 0 || i == maxLevel;
                if (isPlaceholder)
                {
                    levelNode.SetValue("image.color", Color.Clear);
                    levelNode.SetValue("state", "unlocked");
                }
                else
                {
                    UpdateLevelItem(levelNode, crop, i + 1, discoveredLevel);
                }
            }

            // Three levels are visible, so the current one is centred when a single item is to the left of it.
            var itemsBeforeCurrent = crop.level - 1 - firstItem;
            var scrollPosition = (1 - itemsBeforeCurrent) * LevelWidth;
            uiContext.SetValue("itemInfoPanel.cropLevels.contentPosition", new Vector2(scrollPosition, 0));
        }

        private static void UpdateLevelItem(DataNode levelNode, CropGridData crop, int level, int discoveredLevel)
        {
            var isCurrent = crop.level == level;
            var isLocked = !isCurrent && discoveredLevel < level;
            var stateIfNotCurrent = isLocked ? "locked" : "unlocked";
            levelNode.SetValue("image.color", isLocked ? lockedImageColor : Color.White);
            levelNode.SetValue("image.scale", isCurrent ? new Vector3(1.4f, 1.4f, 1) : Vector3.One);
            levelNode.SetValue("state", isCurrent ? "active" : stateIfNotCurrent);
            var image = isLocked ? CropVisualFactory.Instance.GetSilhouetteSprite(crop.id, level) : GetImage(crop.id, level);
            levelNode.SetValue("image", image);

            // Level 1 is the seed, but players count from the first plant.
            levelNode.FindDataNode("text").SetText($"{level - 1}");
        }
    }
}
