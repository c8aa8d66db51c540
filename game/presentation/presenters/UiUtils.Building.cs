using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    public static class Building
    {
        private static Entity? _currentBuilding;

        static Building() => ProcessState.OnReset(static () => _currentBuilding = null);

        public static void SetCurrentBuilding(Entity? item) => _currentBuilding = item;

        /// <summary>The building whose menu was opened last.</summary>
        public static Entity? GetCurrentBuilding() => _currentBuilding;

        /// <summary>Opens the menu of a building.</summary>
        public static void EnableBuildingPanel(Entity item) => SetCurrentBuilding(item);

        public static void UpdateBuildingMenu(Entity building)
        {
        }

        public static void UpdateBuildingMenuTimer(Entity building, RecipeData? recipe)
        {
        }
    }
}
