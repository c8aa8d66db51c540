using MenuSystem;
using Nexo;
using Nexo.Entities;
using Vrelworks.DataBinding.Core;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    /// <summary>The menu of a building with its recipes.</summary>
    public static class Building
    {
        private const string RecipeItem = "building.popup.list.item";
        private static Entity? _currentBuilding;

        static Building() => ProcessState.OnReset(static () => _currentBuilding = null);

        public static void SetCurrentBuilding(Entity? item) => _currentBuilding = item;

        /// <summary>The building whose menu was opened last.</summary>
        public static Entity? GetCurrentBuilding() => _currentBuilding;

        /// <summary>Opens the menu of a building.</summary>
        public static void EnableBuildingPanel(Entity item)
        {
            SetCurrentBuilding(item);
            AnalyticsUtils.SendUIEvent("building_info", "ingame_menu");
            Present(MenuType.Building);
            UpdateBuildingMenu(item);
        }

        /// <summary>Refreshes the menu if it is that of the building.</summary>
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
                ui.SetValue("building.popup.panelSize", 1150);
                ui.SetValue("building.popup.state", "construction");
                ui.SetValue("building.popup.image", BuildingVisualFactory.Instance.GetBuildingSprite(data.id, 1));
                UpdateBuildingMenuTimer(building, null);
                return;
            }

            ui.SetValue("building.popup.state", "ready");
            var offered = WriteRecipes(building, config.recipes);
            ui.SetValue("building.popup.panelSize", data.id == "bakery" && offered <= 2 ? 770 : 1400);
        }

        /// <summary>Refreshes the countdown of the construction, or that of a recipe.</summary>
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
                var item = uiContext.GetDataNode(RecipeItem).GetChildNode(ColumnOf(recipe, config.recipes, data.level - 1));
                var left = (data.activeAmount * recipe.requiredTime) - data.timer;
                item.SetValue("timer", FormatTime(FarmTime.ToWaitingTime(left)));
                item.SetValue("timerProgress", data.timer / recipe.requiredTime);
                item.SetValue("progress", 1 - (left / (recipe.outputAmount[0] * recipe.requiredTime)));
            }
        }

        /// <summary>Lists the recipes whose first ingredient can be grown, and tells how many there are.</summary>
        private static int WriteRecipes(Entity building, RecipeData[,] recipes)
        {
            var row = building.building.data.level - 1;
            var list = new ListText(RecipeItem);
            var offered = 0;
            for (var column = 0; column < recipes.GetLength(1); column++)
            {
                if (IsOffered(recipes[row, column]))
                {
                    list.Add(column);
                    offered++;
                }
            }

            list.Write(uiContext, "building.popup.list", "");
            for (var column = 0; column < recipes.GetLength(1); column++)
            {
                var item = uiContext.GetDataNode(RecipeItem).GetChildNode(column);
                if (IsOffered(recipes[row, column]))
                {
                    WriteRecipe(item, building, recipes[row, column]);
                }
                else
                {
                    item.SetValue("isSelectable", true);
                    item.SetValue("state", "selectable");
                }
            }

            return offered;
        }

        private static void WriteRecipe(DataNode item, Entity building, RecipeData recipe)
        {
            item.SetValue("title", ProductUtils.GetProductConfig(recipe.outputId[0]).name);
            item.SetValue("inputAmount", recipe.inputAmount[0]);
            item.FindDataNode("stock").SetText($"{ProductUtils.GetNumberOfProduct(recipe.inputId[0])} of {recipe.inputAmount[0]}");
            item.FindDataNode("createText").SetText($"Create x{recipe.outputAmount[0]}");
            item.SetValue("inputImage", ProductVisualFactory.Instance.GetProductImage(recipe.inputId[0]));
            item.SetValue("outputImage", ProductVisualFactory.Instance.GetProductImage(recipe.outputId[0]));
            item.SetValue("recipe", recipe);
            var waiting = Order.FindWaiting(recipe.outputId[0], out var missing);
            item.SetValue("isAwaited", waiting != null);
            if (waiting != null)
            {
                item.FindDataNode("missing").SetText($"{missing}");
                item.SetValue("awaitedBy", CustomerVisualFactory.Instance.GetCustomer(waiting.customer).image);
            }

            item.SetValue("craftableState", ProductUtils.GetNumberOfProduct(recipe.inputId[0]) < recipe.inputAmount[0] ? "false" : "true");
            var active = building.building.data.activeRecipe;
            if (active?.id == recipe.id)
            {
                item.SetValue("state", "crafting");
                UpdateBuildingMenuTimer(building, active);
            }
            else
            {
                item.SetValue("isSelectable", active == null);
                item.SetValue("state", "selectable");
            }
        }

        private static bool IsOffered(RecipeData recipe) => CropUtils.IsCropInStock(recipe.inputId[0]);

        private static int ColumnOf(RecipeData recipe, RecipeData[,] recipes, int row)
        {
            for (var column = 0; column < recipes.GetLength(1); column++)
            {
                if (recipes[row, column].id == recipe.id)
                {
                    return column;
                }
            }

            return 0;
        }
    }
}
