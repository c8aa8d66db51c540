using System.Numerics;
using MenuSystem;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    /// <summary>The panel of a crop, known or not, and the list of seeds.</summary>
    public static partial class Crop
    {
        private static Entity? _currentCrop;

        static Crop() => ProcessState.OnReset(static () => _currentCrop = null);

        public static void SetCurrentCrop(Entity? item) => _currentCrop = item;

        /// <summary>The crop whose panel was opened last.</summary>
        public static Entity? GetCurrentCrop() => _currentCrop;

        /// <summary>Opens the panel of a crop, known or not.</summary>
        public static void EnableItemInfoPanel(Entity item)
        {
            SetCurrentCrop(item);
            UpdateItemInfoPanel();
            UpdateItemInfoPanelTimer();
            AnalyticsUtils.SendUIEvent("plant_info", "ingame_menu");
            Present(MenuType.ItemInfo);
        }

        public static void UpdateItemInfoPanel()
        {
            if (_currentCrop is { hasCrop: true })
            {
                UpdateItemInfoPanelForCrop();
            }
            else if (_currentCrop is { hasUnidentifiedCrop: true })
            {
                UpdateItemInfoPanelForUnidentifiedCrop();
            }
        }

        /// <summary>Seconds until a seed sprouts or a plant is full.</summary>
        public static void UpdateItemInfoPanelTimer()
        {
            if (_currentCrop is { hasCrop: true, crop.data: var crop })
            {
                SetTime("itemInfoPanel.timer", FarmTime.ToWaitingTime(CropUtils.GetRemainingFillTime(crop)));
            }
        }

        public static void UpdateItemInfoPanelForCrop()
        {
            var selected = _currentCrop!;
            var crop = selected.crop.data;
            var config = CropUtils.GetCropConfig(crop);
            var at = crop.level - 1;
            var isUnknown = selected.isUnidentifiedSeed;
            var isGrowing = crop.level < 2 || crop.fruitAmount < config.capacity[at];
            var canAccelerate = isGrowing && GameServices.GetAdManager().CanShowRewardedVideo();
            var reward = config.sellReward[at];
            var ui = uiContext;
            ui.SetValue("itemInfoPanel.imageContainer.single", isUnknown || crop.level < 2);
            ui.SetValue("itemInfoPanel.imageContainer.multiple", !isUnknown && crop.level > 1);
            ui.SetValue("itemInfoPanel.accelerateButtonContainer", canAccelerate);
            ui.SetValue("itemInfoPanel.backgroundSize", new Vector2(600, canAccelerate ? 758 : 606));
            ui.SetValue("itemInfoPanel.timerContainer", isGrowing);
            ui.SetValue("itemInfoPanel.title", isUnknown ? ConfigUtils.config.unidentifiedCrop.plantNameWhileIdentifying : config.plantNames[at]);
            WriteFruit(crop, config, isUnknown);
            ui.SetValue("itemInfoPanel.plantImage", isUnknown ? GetImage("unidentified", 3) : GetImage(crop.id, crop.level));
            ui.SetValue("itemInfoPanel.reward", reward);

            // An unidentified crop may have left these as it needs them.
            ui.SetValue("itemInfoPanel.harvestInfoContainer", true);
            ui.SetValue("itemInfoPanel.sellButtonContainer", true);
            ui.SetValue("itemInfoPanel.sellText", reward > 0 ? "sell" : "destroy");
            ui.SetValue("itemInfoPanel.rewardInfo", reward > 0);
            UpdateCropLevelsForInfoPanel();
        }

        public static void UpdateItemInfoPanelForUnidentifiedCrop()
        {
            var selected = _currentCrop!;
            var crop = selected.unidentifiedCrop.data;
            var ui = uiContext;
            ui.SetValue("itemInfoPanel.fruit.active", false);
            ui.SetValue("itemInfoPanel.secret.active", true);
            ui.SetValue("itemInfoPanel.accelerateButtonContainer", false);
            ui.SetValue("itemInfoPanel.harvestInfoContainer", false);
            ui.SetValue("itemInfoPanel.timerContainer", selected.isUnidentifiedSeed);
            ui.SetValue("itemInfoPanel.imageContainer.single", true);
            ui.SetValue("itemInfoPanel.imageContainer.multiple", false);
            ui.SetValue("itemInfoPanel.title", ConfigUtils.config.unidentifiedCrop.plantNames[crop.level - 1]);
            ui.SetValue("itemInfoPanel.plantImage", GetImage(crop.id, crop.level));
            ui.SetValue("itemInfoPanel.sellButtonContainer", true);
            ui.SetValue("itemInfoPanel.sellText", "destroy");
            ui.SetValue("itemInfoPanel.rewardInfo", false);
            ui.SetValue("itemInfoPanel.timer", "??:??");
            ui.SetValue("itemInfoPanel.backgroundSize", new Vector2(599, 600));
            ui.SetValue("itemInfoPanel.yieldInfo", "A strange seed. Merge it and maybe something will happen?");
            ui.SetValue("itemInfoPanel.reward", 0);
            ui.SetValue("itemInfoPanel.fruitInfo", "\t");
            ui.SetValue("itemInfoPanel.harvestInfo", "\t");
        }

        private static void WriteFruit(CropGridData crop, in CropConfigData config, bool isUnknown)
        {
            var at = crop.level - 1;
            var hasFruit = crop.fruitAmount >= 1;
            var ui = uiContext;
            ui.SetValue("itemInfoPanel.fruit.active", !isUnknown && crop.level > 1);
            ui.SetValue("itemInfoPanel.secret.active", isUnknown);
            if (isUnknown)
            {
                ui.SetValue("itemInfoPanel.fruitInfo", hasFruit ? "A budding, unknown plant. What could it be?" : " ");
                ui.SetValue("itemInfoPanel.yieldInfo", "\t");
                ui.SetValue("itemInfoPanel.harvestInfo", hasFruit ? "Harvestable!" : " ");
                return;
            }

            ui.SetText("itemInfoPanel.yieldInfo", $"{config.yield[at]} {crop.id} per {FarmTime.ToWaitingTime(config.yieldInterval[at])} sec");
            if (crop.level > 1)
            {
                ui.SetText("itemInfoPanel.fruitInfo", $"{crop.fruitAmount}/{config.capacity[at]}");
                ui.SetValue("itemInfoPanel.fruit.image", ProductVisualFactory.Instance.GetProductImage(crop.id));
            }
            else
            {
                ui.SetValue("itemInfoPanel.fruitInfo", " ");
            }

            var waiting = crop.level < 2 ? "Your plant is growing,\nplease wait..." : "Wait for harvest!";
            ui.SetValue("itemInfoPanel.harvestInfo", hasFruit ? "Harvestable!" : waiting);
        }

        private static Sprite GetImage(string id, int level) => CropVisualFactory.Instance.GetCropImage(id, level, false);
    }
}
