using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    public static class Crop
    {
        private static Entity? _currentCrop;

        static Crop() => ProcessState.OnReset(static () => _currentCrop = null);

        public static void SetCurrentCrop(Entity? item) => _currentCrop = item;

        /// <summary>The crop whose panel was opened last.</summary>
        public static Entity? GetCurrentCrop() => _currentCrop;

        /// <summary>Opens the panel of a crop, known or not.</summary>
        public static void EnableItemInfoPanel(Entity item) => SetCurrentCrop(item);

        public static void UpdateItemInfoPanel()
        {
        }

        public static void UpdateItemInfoPanelTimer()
        {
        }
    }
}
