/*
 * Writes the values of the building menu into uiContext. EnableBuildingPanel stores the building
 * in _currentBuilding and then fills the menu. UpdateBuildingMenu and UpdateBuildingMenuTimer
 * return early for a building other than the stored one, so they can be called for buildings that
 * are not on display. During construction the menu gets a countdown; afterwards it gets the
 * recipes of the current level, each in a child node numbered by its index in the config. The
 * timer method looks up the same index, so both must keep the same numbering.
 */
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
        /// <summary>
        /// The height of 770 is only for a bakery with at most two available recipes. Other
        /// finished buildings use 1400.
        /// </summary>
        private const int PanelHeight = 1400;
        private const int PanelHeightForFewRecipes = 770;
        private const int PanelHeightDuringConstruction = 1150;
        private const string RecipeItemPath = "building.popup.list.item";
        private static Entity? _currentBuilding;

        /// <summary>
        /// Drops the stored building on a reset of the static state, so that later updates are not
        /// compared with an entity from before it.
        /// </summary>
        static Building() => StaticState.OnReset(static () => _currentBuilding = null);

        public static void SetCurrentBuilding(Entity? item) => _currentBuilding = item;

        /// <summary>
        /// Returns the building whose menu was opened last. If the player has closed the menu with a click, returns the board instead.
        /// </summary>
        public static Entity? GetCurrentBuilding() => _currentBuilding;

        /// <summary>Opens the menu of a building.</summary>
        public static void EnableBuildingPanel(Entity item)
        {
            // The building must be stored before the update, because UpdateBuildingMenu ignores a
            // building that is not the stored one.
            SetCurrentBuilding(item);
            AnalyticsUtils.SendUIEvent("building_info", "ingame_menu");
            OpenMenu(MenuType.Building);
            UpdateBuildingMenu(item);
        }

        /// <summary>Updates the menu if it shows the given building.</summary>
        public static void UpdateBuildingMenu(Entity building)
        {
            // The second check is needed because the stored entity can be one without a building,
            // such as the board, and would pass the first check.
            if (building != _currentBuilding || !building.hasBuilding)
            {
                return;
            }

            var buildingData = building.building.data;
            var config = BuildingUtils.GetBuildingConfig(buildingData.id);
            // An idle building has no countdown to shorten, so it gets no accelerate button even
            // if a video is available.
            var isWorking = buildingData.isUnderConstruction || buildingData.activeRecipe != null;
            var ui = uiContext;
            ui.SetValue("building.reward", config.sellPrice[buildingData.level - 1]);
            ui.SetValue("building.popup.title", config.names[buildingData.level - 1]);
            ui.SetValue("building.accelerateButtonContainer", isWorking && GameServices.GetAdManager().CanShowRewardedVideo());
            if (buildingData.isUnderConstruction)
            {
                ui.SetValue("building.popup.panelSize", PanelHeightDuringConstruction);
                ui.SetValue("building.popup.state", "construction");
                ui.SetValue("building.popup.image", BuildingVisualFactory.Instance.GetBuildingSprite(buildingData.id, 1));
                // The timer method checks for construction before it looks at the recipe, so null
                // is enough here. The recipe nodes keep their values until the construction is
                // over.
                UpdateBuildingMenuTimer(building, recipe: null);
                return;
            }

            ui.SetValue("building.popup.state", "ready");
            var recipeCount = UpdateRecipes(building, config.recipes);
            // The count covers available recipes only, so a bakery with four recipes, two of them
            // available, still gets the small panel.
            var usesSmallPanel = buildingData.id == "bakery" && recipeCount <= 2;
            ui.SetValue("building.popup.panelSize", usesSmallPanel ? PanelHeightForFewRecipes : PanelHeight);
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

            var buildingData = building.building.data;
            var config = BuildingUtils.GetBuildingConfig(buildingData.id);
            // Construction comes first, so a recipe passed during it is ignored. For a finished
            // building without a recipe, nothing is written.
            if (buildingData.isUnderConstruction)
            {
                SetTime("building.popup.timer", FarmTime.ToRealSeconds(config.constructionTime - buildingData.timer));
                uiContext.SetValue("building.popup.timerProgress", buildingData.timer / config.constructionTime);
            }
            else if (recipe != null)
            {
                // The index selects the child node that UpdateRecipes filled for this recipe.
                var recipeIndex = GetRecipeIndex(recipe, config.recipes, buildingData.level - 1);
                var recipeNode = uiContext.GetDataNode(RecipeItemPath).GetChildNode(recipeIndex);
                // The total covers the whole batch, while activeAmount counts the units still to
                // be made, including the current one. With an output of 3, 60 per unit, 2 units
                // remaining and a timer of 15, the total is 180 and 105 is left. timerProgress is
                // then 0.25 for the current unit, and progress is about 0.42 for the batch.
                var totalTime = recipe.outputAmount[0] * recipe.requiredTime;
                var timeLeft = (buildingData.activeAmount * recipe.requiredTime) - buildingData.timer;
                recipeNode.SetValue("timer", FormatTime(FarmTime.ToRealSeconds(timeLeft)));
                recipeNode.SetValue("timerProgress", buildingData.timer / recipe.requiredTime);
                recipeNode.SetValue("progress", 1 - (timeLeft / totalTime));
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
            var listBuilder = new ListValueBuilder(RecipeItemPath);
            var availableCount = 0;
            for (var i = 0; i < recipeCount; i++)
            {
                if (IsAvailable(recipes[levelIndex, i]))
                {
                    // Adds the recipe's own index, not its position among the available ones. If
                    // recipes 0 and 2 are available, the list holds 0 and 2, and node 2 still
                    // belongs to recipe 2.
                    listBuilder.Add(i);
                    availableCount++;
                }
            }

            listBuilder.Write(uiContext, "building.popup.list", emptyValue: "");
            for (var i = 0; i < recipeCount; i++)
            {
                var recipeNode = uiContext.GetDataNode(RecipeItemPath).GetChildNode(i);
                if (IsAvailable(recipes[levelIndex, i]))
                {
                    UpdateRecipe(recipeNode, building, recipes[levelIndex, i]);
                }
                else
                {
                    // The recipe is not displayed, but its old state must not remain.
                    recipeNode.SetValue("isSelectable", true);
                    recipeNode.SetValue("state", "selectable");
                }
            }

            return availableCount;
        }

        /// <summary>
        /// Fills the node of one available recipe. Only the first ingredient and the first product
        /// are read, so further entries in these arrays would not show in the menu.
        /// </summary>
        private static void UpdateRecipe(DataNode recipeNode, Entity building, RecipeData recipe)
        {
            var ingredientId = recipe.inputId[0];
            var requiredAmount = recipe.inputAmount[0];
            var productId = recipe.outputId[0];
            var storedAmount = ProductUtils.GetNumberOfProduct(ingredientId);
            recipeNode.SetValue("title", ProductUtils.GetProductConfig(productId).name);
            recipeNode.SetValue("inputAmount", requiredAmount);
            recipeNode.FindDataNode("stock").SetText($"{storedAmount} of {requiredAmount}");
            recipeNode.FindDataNode("createText").SetText($"Create x{recipe.outputAmount[0]}");
            recipeNode.SetValue("inputImage", ProductVisualFactory.Instance.GetProductImage(ingredientId));
            recipeNode.SetValue("outputImage", ProductVisualFactory.Instance.GetProductImage(productId));
            recipeNode.SetValue("recipe", recipe);

            // isAwaited is written in both cases, because the node keeps the amount and customer
            // image of an earlier order when no order is waiting now.
            var waitingOrder = Order.FindWaitingOrder(productId, out var missingAmount);
            recipeNode.SetValue("isAwaited", waitingOrder != null);
            if (waitingOrder != null)
            {
                recipeNode.FindDataNode("missing").SetText($"{missingAmount}");
                recipeNode.SetValue("awaitedBy", CustomerVisualFactory.Instance.GetCustomer(waitingOrder.customer).image);
            }

            // The state is written as text, not as a bool. A stock that exactly equals the
            // required amount counts as craftable.
            recipeNode.SetValue("craftableState", storedAmount < requiredAmount ? "false" : "true");
            var activeRecipe = building.building.data.activeRecipe;
            if (activeRecipe?.id == recipe.id)
            {
                recipeNode.SetValue("state", "crafting");
                // Fills in the countdown and progress together with the new state, so they do not
                // wait for the next timer update.
                UpdateBuildingMenuTimer(building, activeRecipe);
            }
            else
            {
                // While another recipe is active, this one cannot be selected, because a building
                // holds a single active recipe.
                recipeNode.SetValue("isSelectable", activeRecipe == null);
                recipeNode.SetValue("state", "selectable");
            }
        }

        /// <summary>
        /// Both loops in UpdateRecipes use this check, so the nodes that get filled are the ones in
        /// the list.
        /// </summary>
        private static bool IsAvailable(RecipeData recipe) => CropUtils.IsCropInStock(recipe.inputId[0]);

        /// <summary>Returns the index of a recipe among the recipes of a level, or 0 if it is not one of them.</summary>
        private static int GetRecipeIndex(RecipeData recipe, RecipeData[,] recipes, int levelIndex)
        {
            for (var i = 0; i < recipes.GetLength(1); i++)
            {
                // Compares IDs, so the recipe passed in need not be the same object as the one in
                // the config.
                if (recipes[levelIndex, i].id == recipe.id)
                {
                    return i;
                }
            }

            return 0;
        }
    }
}
