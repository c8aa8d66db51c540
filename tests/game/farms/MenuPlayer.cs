using MenuSystem;
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;

namespace Game.Tests.Menus;

/// <summary>What a player does in menus.</summary>
internal static class MenuPlayer
{
    extension(PlayedGame game)
    {
        public T Menu<T>()
            where T : Menu => game.Menus.Object.GetInChildren<T>(true)!;

        /// <summary>Opens a menu and waits until it stands still.</summary>
        public void Open(MenuType type)
        {
            game.Menus.PresentMenu(type);
            game.Host.Run(0.7);
        }

        public void Tap(Component part) => game.Host.Tap(part.Object);

        /// <summary>Taps the first thing of that name that can be seen.</summary>
        public void Tap(string name) => game.Host.Tap(SceneObject.Find(name) ?? throw new ArgumentException($"There is no '{name}' to tap."));

        /// <summary>Everything that can be read now.</summary>
        public List<string> Texts() => [.. game.Menus.Object.GetAllInChildren<Label>().Select(static label => label.Text)];

        /// <summary>Puts something on the first free place.</summary>
        public Entity Put(int size, Func<IntVector2, Entity> create)
        {
            var place = GridUtils.GetRandomEmptyTileWithSize(game.Pool.gridEntity!, IntVector2.one * size);
            var item = create(place);
            game.Host.RunFrames(2);
            return item;
        }
    }
}
