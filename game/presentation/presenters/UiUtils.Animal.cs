/*
 * Writes the values of the animal pen menu into uiContext. EnableInfoPanel stores the pen in
 * _currentAnimal, fills in the values and then opens the menu. UpdateInfoPanel takes no argument
 * and works on the stored pen, so it can be called again to refresh the menu. It computes the
 * remaining food once and hands the results to UpdateButtons and UpdateProduction. Levels start at
 * 1 but the config arrays start at 0, so lookups use the level minus 1.
 */
using System.Numerics;
using MenuSystem;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    /// <summary>Provides the values that the menu of an animal pen displays.</summary>
    public static class Animal
    {
        /// <summary>
        /// The minimum production time that is shown as a countdown, in seconds. A shorter countdown would restart too often to be
        /// readable.
        /// </summary>
        private const float MinShownTime = 10;

        /// <summary>
        /// The background is 685 high when the storage is full, because neither the feed button nor
        /// the accelerate button is shown then. Otherwise it is 880 high.
        /// </summary>
        private const int PanelWidth = 599;
        private const int PanelHeight = 880;
        private const int FullPenPanelHeight = 685;
        private static Entity? _currentAnimal;

        /// <summary>
        /// Forgets the stored pen when the static state is reset, so that no entity from before the
        /// reset stays referenced here.
        /// </summary>
        static Animal() => StaticState.OnReset(static () => _currentAnimal = null);

        public static void SetCurrentAnimal(Entity? item) => _currentAnimal = item;

        /// <summary>
        /// Returns the pen whose menu was opened last. If the player has closed the menu with a click, returns the board instead.
        /// </summary>
        public static Entity? GetCurrentAnimal() => _currentAnimal;

        /// <summary>Opens the menu of an animal pen.</summary>
        public static void EnableInfoPanel(Entity item)
        {
            // The pen must be stored first, because UpdateInfoPanel reads _currentAnimal and would
            // otherwise show the previous pen or return early.
            SetCurrentAnimal(item);
            UpdateInfoPanel();
            OpenMenu(MenuType.AnimalInfo);
        }

        public static void UpdateInfoPanel()
        {
            // The stored entity can be null or something without an animal, such as the board
            // after the menu was closed. The menu then keeps its old values.
            if (_currentAnimal is not { hasAnimal: true, animal.data: var animal })
            {
                return;
            }

            var config = AnimalUtils.GetAnimalConfig(animal.id);
            var levelIndex = animal.level - 1;
            var feedingDuration = config.activeInterval[levelIndex];
            // The timer counts up. With a feeding time of 100 and a timer of 25, 75 is left and
            // the food meter shows 0.75.
            var feedingTimeLeft = feedingDuration - animal.generalTimer;

            // The timer is 0 until the animals are fed. The food meter is then empty, although the whole feeding time is left.
            var remainingFoodFraction = animal.generalTimer == 0 ? 0 : feedingTimeLeft / feedingDuration;
            UpdateButtons(animal, AnimalUtils.IsStorageFull(animal), remainingFoodFraction);
            // Passes on the time left instead of the fraction. At a timer of 0 the fraction is 0
            // but the whole time is left, so the menu shows the yield and not "Out of food".
            UpdateProduction(animal, config, hasFeedingTimeLeft: feedingTimeLeft > 0);

            var ui = uiContext;
            ui.SetValue("animalInfoPanel.title", config.penNames[levelIndex]);
            ui.SetValue("animalInfoPanel.image", AnimalVisualFactory.Instance.GetPreviewSprite(animal.id, animal.level));
            ui.SetText("animalInfoPanel.reward", $"+{config.sellReward[levelIndex]}");
            ui.SetValue("animalInfoPanel.infotext", config.description);
            ui.SetText("animalInfoPanel.productAmountText", $"{animal.productAmount}/{config.capacity[levelIndex]}");
            ui.SetValue("animalInfoPanel.foodTypeImage", ProductVisualFactory.Instance.GetProductImage(config.animalFeed));
            ui.SetValue("animalInfoPanel.productTypeImage", ProductVisualFactory.Instance.GetProductImage(config.productId));

            var feedCost = config.feedCost[levelIndex];
            var storedFeed = ProductUtils.GetNumberOfProduct(config.animalFeed);
            ui.SetValue("animalInfoPanel.foodCostText", feedCost);
            ui.SetValue("animalInfoPanel.foodStock", storedFeed);
            ui.SetValue("animalInfoPanel.isFoodInStock", storedFeed >= feedCost);
            ui.SetValue("animalInfoPanel.foodMeter", remainingFoodFraction);
        }

        private static void UpdateButtons(AnimalGridData animal, bool isFull, float remainingFoodFraction)
        {
            // A timer of 0 counts as hungry because the fraction is then 0, and so does a timer
            // that has reached the feeding time. A full pen or one under construction is never
            // hungry.
            var isHungry = !isFull && !animal.isUnderConstruction && remainingFoodFraction <= 0;
            // Excluding hungry pens keeps the two buttons from appearing together. A pen under
            // construction is not hungry, so it can get the accelerate button unless its storage
            // is full.
            var canAccelerate = !isFull && !isHungry && GameServices.GetAdManager().CanShowRewardedVideo();
            uiContext.SetValue("animalInfoPanel.feedButtonContainer", isHungry);
            uiContext.SetValue("animalInfoPanel.accelerateButtonContainer", canAccelerate);
            uiContext.SetValue("animalInfoPanel.backgroundSize", new Vector2(PanelWidth, isFull ? FullPenPanelHeight : PanelHeight));
        }

        private static void UpdateProduction(AnimalGridData animal, in AnimalConfigData config, bool hasFeedingTimeLeft)
        {
            var levelIndex = animal.level - 1;
            var isUnderConstruction = animal.isUnderConstruction;
            var hasProducts = animal.productAmount > 0;
            var ui = uiContext;
            ui.SetValue("animalInfoPanel.harvestableText.active", isUnderConstruction || hasProducts);
            ui.SetValue("animalInfoPanel.productinfo.active", !isUnderConstruction);
            ui.SetValue("animalInfoPanel.harvestableText.text", isUnderConstruction ? "Under Construction" : "Harvestable");

            var productionTime = FarmTime.ToRealSeconds(config.productInterval[levelIndex]);
            var isWaiting = isUnderConstruction || (animal.isActive && !AnimalUtils.IsStorageFull(animal));
            // Construction counts as a long wait whatever the production time is. For active
            // animals with storage space, a production time of 8 seconds sets timerContainer but
            // not isWorthWaiting, and 10 seconds sets both.
            var isLongWait = isUnderConstruction || productionTime >= MinShownTime;
            ui.SetValue("animalInfoPanel.timerContainer", isWaiting);
            ui.SetValue("animalInfoPanel.isWorthWaiting", isWaiting && isLongWait);

            var idleMood = hasProducts ? "Harvestable" : "Is it time for lunch?";
            ui.SetValue("animalInfoPanel.mood", isWaiting ? "" : idleMood);

            // generalTimer measures the construction first and the feeding time later, so the
            // progress towards the next product is read from productTimer.
            var timeLeft = isUnderConstruction
                ? config.constructionTime - animal.generalTimer
                : config.productInterval[levelIndex] - animal.productTimer;
            SetTime("animalInfoPanel.produceTimeLeftText", FarmTime.ToRealSeconds(timeLeft));

            if (isUnderConstruction)
            {
                // The menu does not show this text during construction.
                ui.SetValue("animalInfoPanel.yieldInfo", " ");
            }
            else if (!hasFeedingTimeLeft)
            {
                ui.SetValue("animalInfoPanel.yieldInfo", "Out of food");
            }
            else
            {
                UpdateYieldInfo(config.productId, productionTime);
            }
        }

        /// <summary>Shows how often the animals yield a product.</summary>
        private static void UpdateYieldInfo(string productName, int intervalSeconds)
        {
            const string Path = "animalInfoPanel.yieldInfo";
            // For example, 90 seconds become "1 minutes 30 seconds", 120 seconds show minutes
            // only, and 45 seconds show seconds only.
            var minutes = intervalSeconds / 60;
            var seconds = intervalSeconds % 60;
            if (minutes == 0)
            {
                uiContext.SetText(Path, $"1 {productName} every {seconds} seconds");
            }
            else if (seconds == 0)
            {
                uiContext.SetText(Path, $"1 {productName} every {minutes} minutes ");
            }
            else
            {
                uiContext.SetText(Path, $"1 {productName} every {minutes} minutes {seconds} seconds");
            }
        }
    }
}
