using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    public static class Animal
    {
        private static Entity? _currentAnimal;

        static Animal() => ProcessState.OnReset(static () => _currentAnimal = null);

        public static void SetCurrentAnimal(Entity? item) => _currentAnimal = item;

        /// <summary>The pen whose panel was opened last.</summary>
        public static Entity? GetCurrentAnimal() => _currentAnimal;

        /// <summary>Opens the panel of an animal pen.</summary>
        public static void EnableInfoPanel(Entity item) => SetCurrentAnimal(item);

        public static void UpdateInfoPanel()
        {
        }
    }
}
