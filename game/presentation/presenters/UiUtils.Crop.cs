/*
 * Fills the "itemInfoPanel" values in uiContext for the entity held in _currentCrop, which the
 * update methods read instead of taking a parameter. Opening the menu stores the entity first,
 * then writes the values and the timer, and opens the menu last. A general update method chooses
 * between the writer for crops and the one for unidentified crops. Both write to the same keys, so
 * what one of them changes, the other has to set again.
 */
using System.Numerics;
using MenuSystem;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    /// <summary>Provides the values that the crop menu and the seed shelf display.</summary>
    public static partial class Crop
    {
        /// <summary>
        /// Levels start at 1, so arrays in the configuration are read at level - 1, and a crop at
        /// this level has index 0.
        /// </summary>
        private const int SeedLevel = 1;
        private const float PanelWidth = 600;
        private const float PanelHeight = 606;
        /// <summary>
        /// Leaves 152 more units than PanelHeight, used while the accelerate button is shown.
        /// </summary>
        private const float PanelHeightWithVideoButton = 758;

        /// <summary>
        /// The number of the image that shows an unidentified seed. Images 1 and 2 show unidentified crops that can be merged.
        /// </summary>
        private const int UnidentifiedSeedImage = 3;

        private static readonly Vector2 UnidentifiedCropPanelSize = new(599, 600);
        private static Entity? _currentCrop;

        /// <summary>
        /// Registers the reset before the field can first be used, so that an entity from before a
        /// reset is not kept as the current crop.
        /// </summary>
        static Crop() => StaticState.OnReset(static () => _currentCrop = null);

        /// <summary>
        /// Only stores the entity and leaves the displayed values as they are. After null,
        /// UpdateItemInfoPanel and UpdateItemInfoPanelTimer do nothing.
        /// </summary>
        public static void SetCurrentCrop(Entity? item) => _currentCrop = item;

        /// <summary>
        /// Returns the crop whose menu was opened last. If the player has closed the menu with a click, returns the board instead.
        /// </summary>
        public static Entity? GetCurrentCrop() => _currentCrop;

        /// <summary>Opens the menu of a crop. Also works for unidentified crops.</summary>
        public static void EnableItemInfoPanel(Entity item)
        {
            SetCurrentCrop(item);
            UpdateItemInfoPanel();
            // UpdateItemInfoPanel does not write the time of a crop, so without this call the menu
            // would open with the time written last.
            UpdateItemInfoPanelTimer();
            AnalyticsUtils.SendUIEvent("plant_info", "ingame_menu");
            OpenMenu(MenuType.ItemInfo);
        }

        /// <summary>
        /// Checks hasCrop first, so an entity with both components is shown as a crop. With
        /// neither, or with null, the panel keeps its values.
        /// </summary>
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

        /// <summary>Updates the displayed time until the seed sprouts or the plant is full of fruit.</summary>
        public static void UpdateItemInfoPanelTimer()
        {
            if (_currentCrop is { hasCrop: true, crop.data: var crop })
            {
                // The remaining time is in farm time and has to be converted, because the menu
                // shows real seconds.
                SetTime("itemInfoPanel.timer", FarmTime.ToRealSeconds(CropUtils.GetRemainingFillTime(crop)));
            }
        }

        /// <summary>
        /// Requires that _currentCrop is set and has a crop, which UpdateItemInfoPanel checks
        /// before calling. The "!" only silences the compiler, so a direct call with null throws.
        /// </summary>
        public static void UpdateItemInfoPanelForCrop()
        {
            var selectedCrop = _currentCrop!;
            var crop = selectedCrop.crop.data;
            var config = CropUtils.GetCropConfig(crop);
            var levelIndex = crop.level - 1;
            var isUnknown = selectedCrop.isUnidentifiedSeed;
            var isSeed = crop.level <= SeedLevel;
            // A seed counts as growing whatever its fruit amount. A plant grows until it is full:
            // with a capacity of 10, it is growing at 9 but not at 10, which hides the timer and
            // the accelerate button.
            var isGrowing = isSeed || crop.fruitAmount < config.capacity[levelIndex];
            // The ad manager is asked only if the crop is growing, because && stops at the first
            // false.
            var canAccelerate = isGrowing && GameServices.GetAdManager().CanShowRewardedVideo();
            var panelHeight = canAccelerate ? PanelHeightWithVideoButton : PanelHeight;
            var reward = config.sellReward[levelIndex];

            var ui = uiContext;
            // Exactly one of the two image containers is active. An unknown crop uses the single
            // image at any level, as a seed does.
            ui.SetValue("itemInfoPanel.imageContainer.single", isUnknown || isSeed);
            ui.SetValue("itemInfoPanel.imageContainer.multiple", !isUnknown && !isSeed);
            ui.SetValue("itemInfoPanel.accelerateButtonContainer", canAccelerate);
            ui.SetValue("itemInfoPanel.backgroundSize", new Vector2(PanelWidth, panelHeight));
            ui.SetValue("itemInfoPanel.timerContainer", isGrowing);

            var unknownName = ConfigUtils.config.unidentifiedCrop.plantNameWhileIdentifying;
            ui.SetValue("itemInfoPanel.title", isUnknown ? unknownName : config.plantNames[levelIndex]);
            UpdateFruitInfo(crop, config, isUnknown);
            var plantImage = isUnknown ? GetImage("unidentified", UnidentifiedSeedImage) : GetImage(crop.id, crop.level);
            ui.SetValue("itemInfoPanel.plantImage", plantImage);
            ui.SetValue("itemInfoPanel.reward", reward);

            // Reset the values that the menu of an unidentified crop may have changed.
            ui.SetValue("itemInfoPanel.harvestInfoContainer", true);
            ui.SetValue("itemInfoPanel.sellButtonContainer", true);
            // A reward of 0 turns the button into "destroy" and hides the reward.
            ui.SetValue("itemInfoPanel.sellText", reward > 0 ? "sell" : "destroy");
            ui.SetValue("itemInfoPanel.rewardInfo", reward > 0);
            UpdateCropLevelsForInfoPanel();
        }

        /// <summary>
        /// Requires that _currentCrop has an unidentified crop. Its fruit, yield and reward values
        /// are fixed, as only the title, the image and the timer's visibility depend on the entity.
        /// </summary>
        public static void UpdateItemInfoPanelForUnidentifiedCrop()
        {
            var selectedCrop = _currentCrop!;
            var crop = selectedCrop.unidentifiedCrop.data;
            var ui = uiContext;
            ui.SetValue("itemInfoPanel.fruit.active", false);
            ui.SetValue("itemInfoPanel.secret.active", true);
            ui.SetValue("itemInfoPanel.accelerateButtonContainer", false);
            ui.SetValue("itemInfoPanel.harvestInfoContainer", false);
            ui.SetValue("itemInfoPanel.timerContainer", selectedCrop.isUnidentifiedSeed);
            ui.SetValue("itemInfoPanel.imageContainer.single", true);
            ui.SetValue("itemInfoPanel.imageContainer.multiple", false);
            ui.SetValue("itemInfoPanel.title", ConfigUtils.config.unidentifiedCrop.plantNames[crop.level - 1]);
            ui.SetValue("itemInfoPanel.plantImage", GetImage(crop.id, crop.level));
            ui.SetValue("itemInfoPanel.sellButtonContainer", true);
            ui.SetValue("itemInfoPanel.sellText", "destroy");
            ui.SetValue("itemInfoPanel.rewardInfo", false);
            // UpdateItemInfoPanelTimer skips entities without a crop, so this text stays in place
            // when the timer is updated.
            ui.SetValue("itemInfoPanel.timer", "??:??");
            ui.SetValue("itemInfoPanel.backgroundSize", UnidentifiedCropPanelSize);
            ui.SetValue("itemInfoPanel.yieldInfo", "A strange seed. Merge it and maybe something will happen?");
            ui.SetValue("itemInfoPanel.reward", 0);
            // The menu hides blank texts.
            ui.SetValue("itemInfoPanel.fruitInfo", "\t");
            ui.SetValue("itemInfoPanel.harvestInfo", "\t");
        }

        /// <summary>
        /// Writes the fruit, yield and harvest texts for UpdateItemInfoPanelForCrop. Unknown crops
        /// leave early, before crop.id is written into the yield text or used for the product
        /// image, so the menu does not reveal what is growing.
        /// </summary>
        private static void UpdateFruitInfo(CropGridData crop, in CropConfigData config, bool isUnknown)
        {
            var levelIndex = crop.level - 1;
            var isSeed = crop.level <= SeedLevel;
            var hasFruit = crop.fruitAmount >= 1;
            var ui = uiContext;
            ui.SetValue("itemInfoPanel.fruit.active", !isUnknown && !isSeed);
            ui.SetValue("itemInfoPanel.secret.active", isUnknown);
            if (isUnknown)
            {
                // The menu hides blank texts.
                ui.SetValue("itemInfoPanel.fruitInfo", hasFruit ? "A budding, unknown plant. What could it be?" : " ");
                ui.SetValue("itemInfoPanel.yieldInfo", "\t");
                ui.SetValue("itemInfoPanel.harvestInfo", hasFruit ? "Harvestable!" : " ");
                return;
            }

            var interval = FarmTime.ToRealSeconds(config.yieldInterval[levelIndex]);
            // For example, a yield of 2 with an interval of 30 real seconds gives "2", the crop's
            // id and "per 30 sec".
            ui.SetText("itemInfoPanel.yieldInfo", $"{config.yield[levelIndex]} {crop.id} per {interval} sec");
            if (isSeed)
            {
                ui.SetValue("itemInfoPanel.fruitInfo", " ");
            }
            else
            {
                ui.SetText("itemInfoPanel.fruitInfo", $"{crop.fruitAmount}/{config.capacity[levelIndex]}");
                ui.SetValue("itemInfoPanel.fruit.image", ProductVisualFactory.Instance.GetProductImage(crop.id));
            }

            var waitingText = isSeed ? "Your plant is growing,\nplease wait..." : "Wait for harvest!";
            // Having fruit takes precedence over waiting: a plant with 1 of 10 fruits is already
            // "Harvestable!", although its timer is still shown.
            ui.SetValue("itemInfoPanel.harvestInfo", hasFruit ? "Harvestable!" : waitingText);
        }

        /// <summary>
        /// The level selects the image. For the id "unidentified", callers can pass an image number
        /// instead, such as UnidentifiedSeedImage.
        /// </summary>
        internal static Sprite GetImage(string id, int level) => CropVisualFactory.Instance.GetCropImage(id, level, hasSeedBoost: false);
    }
}
