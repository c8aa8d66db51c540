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
        /// Updates the row with all levels of the crop. The current level is centred. Item i shows level i + 1. The first and last
        /// items are empty, so that the lowest and highest levels can be centred too.
        /// </summary>
        public static void UpdateCropLevelsForInfoPanel()
        {
            if (_currentCrop is not { hasCrop: true, crop.data: var crop })
            {
                return;
            }

            var highest = CropUtils.GetCropConfig(crop).maxLevel;
            var firstItem = crop.level <= 2 ? 0 : 1;
            var endItem = crop.level == highest ? highest + 1 : highest;
            var list = new ListValueBuilder(LevelItemPath);
            list.Add(firstItem, endItem);
            list.Write(uiContext, "itemInfoPanel.cropLevels.content");

            var discovered = CropUtils.GetDiscoveredLevel(crop.id);
            for (var i = 0; i <= highest; i++)
            {
                var item = uiContext.GetDataNode(LevelItemPath).GetChildNode(i);
                var isEmpty = i == 0 || i == highest;
                if (isEmpty)
                {
                    item.SetValue("image.color", Color.Clear);
                    item.SetValue("state", "unlocked");
                }
                else
                {
                    UpdateLevel(item, crop, i + 1, discovered);
                }
            }

            var center = crop.level <= 2 ? 2 * LevelWidth : 3 * LevelWidth;
            uiContext.SetValue("itemInfoPanel.cropLevels.contentPosition", new Vector2(center - (LevelWidth * crop.level), 0));
        }

        private static void UpdateLevel(DataNode item, CropGridData crop, int level, int discovered)
        {
            var isCurrent = crop.level == level;
            var isLocked = !isCurrent && discovered < level;
            var otherState = isLocked ? "locked" : "unlocked";
            item.SetValue("image.color", isLocked ? lockedImageColor : Color.White);
            item.SetValue("image.scale", isCurrent ? new Vector3(1.4f, 1.4f, 1) : Vector3.One);
            item.SetValue("state", isCurrent ? "active" : otherState);
            item.SetValue("image", isLocked ? CropVisualFactory.Instance.GetSilhouetteSprite(crop.id, level) : GetImage(crop.id, level));

            // Level 1 is the seed, but players count from the first plant.
            item.FindDataNode("text").SetText($"{level - 1}");
        }
    }
}
