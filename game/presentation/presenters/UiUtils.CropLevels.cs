using System.Numerics;
using Nexo;
using Vrelworks.DataBinding.Core;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    public static partial class Crop
    {
        private const string LevelItem = "itemInfoPanel.cropLevels.item";
        private const float LevelWidth = 190;

        /// <summary>
        /// Updates the row with all levels of the crop, in which the current level is centred. Item i shows level i + 1. The first and last items are
        /// empty, so that the lowest and highest levels can be centred too.
        /// </summary>
        public static void UpdateCropLevelsForInfoPanel()
        {
            if (_currentCrop is not { hasCrop: true, crop.data: var crop })
            {
                return;
            }

            var highest = CropUtils.GetCropConfig(crop).maxLevel;
            var first = crop.level <= 2 ? 0 : 1;
            var end = crop.level == highest ? highest + 1 : highest;
            var list = new ListText(LevelItem);
            list.Add(first, end);
            list.Write(uiContext, "itemInfoPanel.cropLevels.content");
            var discovered = CropUtils.GetDiscoveredLevel(crop.id);
            for (var i = 0; i <= highest; i++)
            {
                var item = uiContext.GetDataNode(LevelItem).GetChildNode(i);
                if (i == 0 || i == highest)
                {
                    item.SetValue("image.color", Color.Clear);
                    item.SetValue("state", "unlocked");
                }
                else
                {
                    WriteLevel(item, crop, i + 1, discovered);
                }
            }

            var middle = crop.level <= 2 ? 2 * LevelWidth : 3 * LevelWidth;
            uiContext.SetValue("itemInfoPanel.cropLevels.contentPosition", new Vector2(middle - (LevelWidth * crop.level), 0));
        }

        private static void WriteLevel(DataNode item, CropGridData crop, int level, int discovered)
        {
            var isOwn = crop.level == level;
            var isLocked = !isOwn && discovered < level;
            item.SetValue("image.color", isLocked ? lockedImageColor : Color.White);
            item.SetValue("image.scale", isOwn ? new Vector3(1.4f, 1.4f, 1) : Vector3.One);
            item.SetValue("state", isOwn ? "active" : isLocked ? "locked" : "unlocked");
            item.SetValue("image", isLocked ? CropVisualFactory.Instance.GetShape(crop.id, level) : GetImage(crop.id, level));
            item.FindDataNode("text").SetText($"{level - 1}");
        }
    }
}
