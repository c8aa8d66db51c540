using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    public static class Decoration
    {
        private static Entity? _currentDecoration;

        static Decoration() => ProcessState.OnReset(static () => _currentDecoration = null);

        public static void SetCurrentDecoration(Entity? item) => _currentDecoration = item;

        /// <summary>The decoration whose panel was opened last.</summary>
        public static Entity? GetCurrentDecoration() => _currentDecoration;

        /// <summary>Opens the panel of a decoration.</summary>
        public static void EnableInfoPanel(Entity item) => SetCurrentDecoration(item);
    }
}
