using MenuSystem;
using Nexo;
using Nexo.Entities;
using Vrelworks.DataBinding.Core;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    /// <summary>Provides the values that the building menu displays.</summary>
    public static class Building
    {
        private const int PanelHeight = 1400;
        private const int PanelHeightForFewRecipes = 770;
        private const int PanelHeightDuringConstruction = 1150;
        private const string RecipeItemPath = "building.popup.list.item";
        private static Entity? _currentBuilding;

        static Building() => ProcessState.OnReset(static () => _currentBuilding = null);

        public static void SetCurrentBuilding(Entity? item) => _currentBuilding = item;

        /// <summary>Returns the building whose menu was opened last.</summary>
        public static Entity? GetCurrentBuilding() => _currentBuilding;

        /// <summary>Opens the menu of a building.</summary>
        public static void EnableBuildingPanel(Entity item)
        {
            SetCurrentBuilding(item);
            AnalyticsUtils.SendUIEvent("building_info", "ingame_menu");
            OpenMenu(MenuType.Building);
            UpdateBuildingMenu(item);
        }

        /// <summary>Updates the menu if it shows the given building.</summary>
        public static void UpdateBuildingMenu(Entity building)
        {
            if (building != _currentBuilding || !building.hasBuilding)
            {
                return;
            }

            var data = building.building.data;
            var config = BuildingUtils.GetBuildingConfig(data.id);
            var isWorking = data.isUnderConstruction || data.activeRecipe != null;
            var ui = uiContext;
            ui.SetValue("building.reward", config.sellPrice[data.level - 1]);
            ui.SetValue("building.popup.title", config.names[data.level - 1]);
            ui.SetValue("building.accelerateButtonContainer", isWorking && GameServices.GetAdManager().CanShowRewardedVideo());
            if (data.isUnderConstruction)
            {
                ui.SetValue("building.popup.panelSize", PanelHeightDuringConstruction);
                ui.SetValue("building.popup.state", "construction");
                ui.SetValue("building.popup.image", BuildingVisualFactory.Instance.GetBuildingSprite(data.id, 1));
                UpdateBuildingMenuTimer(building, recipe: null);
                return;
            }

            ui.SetValue("building.popup.state", "ready");
            var recipeCount = UpdateRecipes(building, config.recipes);
            var hasFewRecipes = data.id == "bakery" && recipeCount <= 2;
            ui.SetValue("building.popup.panelSize", hasFewRecipes ? PanelHeightForFewRecipes : PanelHeight);
        }

        /// <summary>
        /// Updates the countdown in the building menu, which shows the remaining time of a recipe or of the construction.
        /// </summary>
        public static void UpdateBuildingMenuTimer(Entity building, RecipeData? recipe)
        {
            if (building != _currentBuilding || !building.hasBuilding)
            {
                return;
            }

            var data = building.building.data;
            var config = BuildingUtils.GetBuildingConfig(data.id);
            if (data.isUnderConstruction)
            {
                SetTime("building.popup.timer", FarmTime.ToWaitingTime(config.constructionTime - data.timer));
                uiContext.SetValue("building.popup.timerProgress", data.timer / config.constructionTime);
            }
            else if (recipe != null)
            {
                var recipeIndex = GetRecipeIndex(recipe, config.recipes, data.level - 1);
                var item = uiContext.GetDataNode(RecipeItemPath).GetChildNode(recipeIndex);
                var totalTime = recipe.outputAmount[0] * recipe.requiredTime;
                var timeLeft = (data.activeAmount * recipe.requiredTime) - data.timer;
                item.SetValue("timer", FormatTime(FarmTime.ToWaitingTime(timeLeft)));
                item.SetValue("timerProgress", data.timer / recipe.requiredTime);
                item.SetValue("progress", 1 - (timeLeft / totalTime));
            }
        }

        /// <summary>
        /// Fills the building menu with the recipes whose first ingredient is unlocked. Returns the number of these recipes.
        /// </summary>
        /// <param name="recipes">The recipes of the building, by level and index.</param>
        private static int UpdateRecipes(Entity building, RecipeData[,] recipes)
        {
            var levelIndex = building.building.data.level - 1;
            var recipeCount = recipes.GetLength(1);
            var list = new ListValueBuilder(RecipeItemPath);
            var availableCount = 0;
            for (var i = 0; i < recipeCount; i++)
            {
                if (IsAvailable(recipes[levelIndex, i]))
                {
                    list.Add(i);
                    availableCount++;
                }
            }

            list.Write(uiContext, "building.popup.list", emptyValue: "");
            for (var i = 0; i < recipeCount; i++)
            {
                var item = uiContext.GetDataNode(RecipeItemPath).GetChildNode(i);
                if (IsAvailable(recipes[levelIndex, i]))
                {
                    UpdateRecipe(item, building, recipes[levelIndex, i]);
                }
                else
                {
                    item.SetValue("isSelectable", true);
                    item.SetValue("state", "selectable");
                }
            }

            return availableCount;
        }

        private static void UpdateRecipe(DataNode item, Entity building, RecipeData recipe)
        {
            var ingredientId = recipe.inputId[0];
            var requiredAmount = recipe.inputAmount[0];
            var productId = recipe.outputId[0];
            var storedAmount = ProductUtils.GetNumberOfProduct(ingredientId);
            item.SetValue("title", ProductUtils.GetProductConfig(productId).name);
            item.SetValue("inputAmount", requiredAmount);
            item.FindDataNode("stock").SetText($"{storedAmount} of {requiredAmount}");
            item.FindDataNode("createText").SetText($"Create x{recipe.outputAmount[0]}");
            item.SetValue("inputImage", ProductVisualFactory.Instance.GetProductImage(ingredientId));
            item.SetValue("outputImage", ProductVisualFactory.Instance.GetProductImage(productId));
            item.SetValue("recipe", recipe);

            var waitingOrder = Order.FindWaitingOrder(productId, out var missingAmount);
            item.SetValue("isAwaited", waitingOrder != null);
            if (waitingOrder != null)
            {
                item.FindDataNode("missing").SetText($"{missingAmount}");
                item.SetValue("awaitedBy", CustomerVisualFactory.Instance.GetCustomer(waitingOrder.customer).image);
            }

            item.SetValue("craftableState", storedAmount < requiredAmount ? "false" : "true");
            var activeRecipe = building.building.data.activeRecipe;
            if (activeRecipe?.id == recipe.id)
            {
                item.SetValue("state", "crafting");
                UpdateBuildingMenuTimer(building, activeRecipe);
            }
            else
            {
                item.SetValue("isSelectable", activeRecipe == null);
                item.SetValue("state", "selectable");
            }
        }

        private static bool IsAvailable(RecipeData recipe) => CropUtils.IsCropInStock(recipe.inputId[0]);

        /// <summary>Returns the index of a recipe among the recipes of a level, or 0 if it is not one of them.</summary>
        private static int GetRecipeIndex(RecipeData recipe, RecipeData[,] recipes, int levelIndex)
        {
            for (var i = 0; i < recipes.GetLength(1); i++)
            {
                if (recipes[levelIndex, i].id == recipe.id)
                {
                    return i;
                }
            }

            return 0;
        }
    }
}
