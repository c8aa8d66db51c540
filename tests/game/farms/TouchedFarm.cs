using System.Numerics;
using Nexo;
using Vrelworks.Orchado;

namespace Game.Tests.Views;

/// <summary>Plays the farm with a finger.</summary>
internal static class TouchedFarm
{
    /// <summary>An item is held that far above the finger.</summary>
    private static readonly Vector3 Lift = new(0, 0.75f, 0);

    extension(RunningFarm farm)
    {
        /// <summary>Where a cell is on the screen.</summary>
        public Vector2 PointOf(int x, int y) => farm.PointOf(x, y, Vector3.Zero);

        /// <summary>Where the finger is that holds an item over a cell.</summary>
        public Vector2 FingerOver(int x, int y) => farm.PointOf(x, y, -Lift);

        public void Tap(int x, int y)
        {
            farm.Host.Tap(farm.PointOf(x, y));
            farm.Host.RunFrames(2);
        }

        /// <summary>Drags the item on a cell over another one and lets go.</summary>
        public void Drag(int fromX, int fromY, int toX, int toY)
        {
            farm.Host.Drag(farm.PointOf(fromX, fromY), farm.FingerOver(toX, toY));
            farm.Host.RunFrames(2);
        }

        /// <summary>Picks up the item on a cell and holds it over another one.</summary>
        public void Hold(int fromX, int fromY, int toX, int toY)
        {
            farm.Host.Press(farm.PointOf(fromX, fromY));
            farm.Host.RunFrames();
            farm.Host.Move(farm.FingerOver(toX, toY));
            farm.Host.RunFrames(2);
        }

        /// <summary>Counts the first lessons as done, and the others as not.</summary>
        public void FinishLessons(int count = 6) =>
            farm.Config.tutorials = [.. Lessons.All.Select((id, i) => new TutorialData { id = id, type = "game", isCompleted = i < count })];

        private Vector2 PointOf(int x, int y, Vector3 away)
        {
            var place = farm.Pool.grid.tiles[x, y].position.value + away;
            return Camera.Main.WorldToScreen(new Vector2(place.X, place.Y));
        }
    }
}
