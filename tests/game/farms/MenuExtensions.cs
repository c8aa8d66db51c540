using System.Numerics;
using MenuSystem;
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;

namespace Game.Tests.Menus;

/// <summary>Extension methods for using and checking menus in tests.</summary>
internal static class MenuExtensions
{
    extension(HeadlessGame game)
    {
        public T GetMenu<T>()
            where T : Menu => game.Menus.Object.GetInChildren<T>(includeInactive: true)!;

        /// <summary>Opens a menu and waits until its animation has ended.</summary>
        public void ShowMenu(MenuType type)
        {
            game.Menus.PresentMenu(type);
            game.Host.Run(0.7);
        }

        public void Tap(Component component) => game.Host.Tap(component.Object);

        /// <summary>Taps the first visible object with the given name.</summary>
        public void Tap(string name) =>
            game.Host.Tap(SceneObject.Find(name) ?? throw new ArgumentException($"There is no '{name}' to tap."));

        /// <summary>Taps the button on the right of the open popup, which confirms a question or closes a message.</summary>
        public void ConfirmPopup() => game.Tap("custompopup.button2");

        /// <summary>Returns the texts of all visible labels in the menus.</summary>
        public List<string> GetVisibleTexts() => [.. game.Menus.Object.GetAllInChildren<Label>().Select(static label => label.Text)];

        /// <summary>Creates an item on empty tiles. The size is its width and height in cells.</summary>
        public Entity PlaceOnEmptyTiles(int size, Func<IntVector2, Entity> createItem)
        {
            var cell = GridUtils.GetRandomEmptyTileWithSize(game.Pool.gridEntity!, IntVector2.one * size);
            var item = createItem(cell);
            game.Host.RunFrames(2);
            return item;
        }
    }

    extension(Label label)
    {
        /// <summary>Returns whether the text fits its label at its smallest size.</summary>
        public bool FitsAtSmallestSize()
        {
            var smallestText = new TextBlock
            {
                Text = label.Text,
                Size = label.MinFontSize,
                Wraps = label.Wraps,
                IsPlainText = label.IsPlainText,
            };
            const float RoundingError = 0.5f;
            var availableSize = label.UiTransform.Size + new Vector2(RoundingError);
            var requiredSize = smallestText.Measure(availableSize.X);
            return requiredSize.X <= availableSize.X && requiredSize.Y <= availableSize.Y;
        }
    }
}
