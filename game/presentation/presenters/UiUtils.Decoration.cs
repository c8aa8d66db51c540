using MenuSystem;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    /// <summary>Provides the values that the decoration menu displays.</summary>
    public static class Decoration
    {
        private static Entity? _currentDecoration;

        static Decoration() => StaticState.OnReset(static () => _currentDecoration = null);

        public static void SetCurrentDecoration(Entity? item) => _currentDecoration = item;

        /// <summary>
        /// Returns the decoration whose menu was opened last. If the player has closed the menu with a click, returns the board instead.
        /// </summary>
        public static Entity? GetCurrentDecoration() => _currentDecoration;

        /// <summary>Opens the menu of a decoration.</summary>
        public static void EnableInfoPanel(Entity item)
        {
            SetCurrentDecoration(item);
            UpdateInfoPanel();
            OpenMenu(MenuType.DecorationInfo);
        }

        public static void UpdateInfoPanel()
        {
            if (_currentDecoration is not { hasDecoration: true, decoration.data.id: var id })
            {
                return;
            }

            var config = DecorationUtils.GetDecorationConfig(id);
            uiContext.SetValue("decoration.popup.title", config.name);
            uiContext.SetValue("decoration.popup.image", DecorationVisualFactory.Instance.GetDecorationSprite(id));
            uiContext.SetText("decoration.popup.reward", $"+{config.sellPrice}");
            uiContext.SetValue("decoration.popup.infotext", config.description);
        }
    }
}
