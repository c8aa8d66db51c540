using System.Numerics;
using MenuSystem;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    /// <summary>The panel of an animal pen.</summary>
    public static class Animal
    {
        /// <summary>In seconds: nobody reads a clock that starts anew sooner.</summary>
        private const float ShortestWait = 10;

        private static Entity? _currentAnimal;

        static Animal() => ProcessState.OnReset(static () => _currentAnimal = null);

        public static void SetCurrentAnimal(Entity? item) => _currentAnimal = item;

        /// <summary>The pen whose panel was opened last.</summary>
        public static Entity? GetCurrentAnimal() => _currentAnimal;

        /// <summary>Opens the panel of an animal pen.</summary>
        public static void EnableInfoPanel(Entity item)
        {
            SetCurrentAnimal(item);
            UpdateInfoPanel();
            Present(MenuType.AnimalInfo);
        }

        public static void UpdateInfoPanel()
        {
            if (_currentAnimal is not { hasAnimal: true, animal.data: var animal })
            {
                return;
            }

            var config = AnimalUtils.GetAnimalConfig(animal.id);
            var at = animal.level - 1;
            var foodLeft = config.activeInterval[at] - animal.generalTimer;
            var foodMeter = animal.generalTimer == 0 ? 0 : foodLeft / config.activeInterval[at];
            WriteButtons(animal, AnimalUtils.IsStorageFull(animal), foodMeter);
            WriteWork(animal, config, foodLeft > 0);
            var ui = uiContext;
            ui.SetValue("animalInfoPanel.title", config.penNames[at]);
            ui.SetValue("animalInfoPanel.image", AnimalVisualFactory.Instance.GetPreviewSprite(animal.id, animal.level));
            ui.SetText("animalInfoPanel.reward", $"+{config.sellReward[at]}");
            ui.SetValue("animalInfoPanel.infotext", config.description);
            ui.SetText("animalInfoPanel.productAmountText", $"{animal.productAmount}/{config.capacity[at]}");
            ui.SetValue("animalInfoPanel.foodTypeImage", ProductVisualFactory.Instance.GetProductImage(config.animalFeed));
            ui.SetValue("animalInfoPanel.productTypeImage", ProductVisualFactory.Instance.GetProductImage(config.productId));
            ui.SetValue("animalInfoPanel.foodCostText", config.feedCost[at]);
            var stock = ProductUtils.GetNumberOfProduct(config.animalFeed);
            ui.SetValue("animalInfoPanel.foodStock", stock);
            ui.SetValue("animalInfoPanel.isFoodInStock", stock >= config.feedCost[at]);
            ui.SetValue("animalInfoPanel.foodMeter", foodMeter);
        }

        private static void WriteButtons(AnimalGridData animal, bool isFull, float foodMeter)
        {
            var isHungry = !isFull && !animal.isUnderConstruction && foodMeter <= 0;
            var canAccelerate = !isFull && !isHungry && GameServices.GetAdManager().CanShowRewardedVideo();
            uiContext.SetValue("animalInfoPanel.feedButtonContainer", isHungry);
            uiContext.SetValue("animalInfoPanel.accelerateButtonContainer", canAccelerate);
            uiContext.SetValue("animalInfoPanel.backgroundSize", new Vector2(599, isFull ? 685 : 880));
        }

        private static void WriteWork(AnimalGridData animal, in AnimalConfigData config, bool hasFood)
        {
            var at = animal.level - 1;
            var isBuilding = animal.isUnderConstruction;
            var ui = uiContext;
            ui.SetValue("animalInfoPanel.harvestableText.active", isBuilding || animal.productAmount > 0);
            ui.SetValue("animalInfoPanel.productinfo.active", !isBuilding);
            ui.SetValue("animalInfoPanel.harvestableText.text", isBuilding ? "Under Construction" : "Harvestable");
            var isWaiting = isBuilding || (animal.isActive && !AnimalUtils.IsStorageFull(animal));
            ui.SetValue("animalInfoPanel.timerContainer", isWaiting);
            ui.SetValue("animalInfoPanel.isWorthWaiting", isWaiting && (isBuilding || FarmTime.ToWaitingTime(config.productInterval[at]) >= ShortestWait));
            ui.SetValue("animalInfoPanel.mood", isWaiting ? "" : animal.productAmount > 0 ? "Harvestable" : "Is it time for lunch?");
            SetTime(
                "animalInfoPanel.produceTimeLeftText",
                FarmTime.ToWaitingTime(isBuilding ? config.constructionTime - animal.generalTimer : config.productInterval[at] - animal.productTimer));
            if (isBuilding || !hasFood)
            {
                ui.SetValue("animalInfoPanel.yieldInfo", isBuilding ? " " : "Out of food");
            }
            else
            {
                WriteYield(config.productId, FarmTime.ToWaitingTime(config.productInterval[at]));
            }
        }

        private static void WriteYield(string product, int interval)
        {
            const string Path = "animalInfoPanel.yieldInfo";
            switch (interval / 60, interval % 60)
            {
                case (0, var seconds):
                    uiContext.SetText(Path, $"1 {product} every {seconds} seconds");
                    break;
                case (var minutes, 0):
                    uiContext.SetText(Path, $"1 {product} every {minutes} minutes ");
                    break;
                case var (minutes, seconds):
                    uiContext.SetText(Path, $"1 {product} every {minutes} minutes {seconds} seconds");
                    break;
            }
        }
    }
}
