using MenuSystem;
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;

namespace Game.Tests.Menus;

/// <summary>Extension methods for using menus in tests.</summary>
internal static class MenuPlayer
{
    extension(PlayedGame game)
    {
        public T Menu<T>()
            where T : Menu => game.Menus.Object.GetInChildren<T>(true)!;

        /// <summary>Opens a menu and waits until its animation has ended.</summary>
        public void Open(MenuType type)
        {
            game.Menus.PresentMenu(type);
            game.Host.Run(0.7);
        }

        public void Tap(Component part) => game.Host.Tap(part.Object);

        /// <summary>Taps the first visible object with the given name.</summary>
        public void Tap(string name) => game.Host.Tap(SceneObject.Find(name) ?? throw new ArgumentException($"There is no '{name}' to tap."));

        /// <summary>Returns the texts of all visible labels in the menus.</summary>
        public List<string> Texts() => [.. game.Menus.Object.GetAllInChildren<Label>().Select(static label => label.Text)];

        /// <summary>Creates an item on empty tiles. The size is its width and height in cells.</summary>
        public Entity Put(int size, Func<IntVector2, Entity> create)
        {
            var place = GridUtils.GetRandomEmptyTileWithSize(game.Pool.gridEntity!, IntVector2.one * size);
            var item = create(place);
            game.Host.RunFrames(2);
            return item;
        }
    }
}
