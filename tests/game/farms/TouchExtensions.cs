using System.Numerics;
using Nexo;
using Vrelworks.Orchado;

namespace Game.Tests.Views;

/// <summary>Extension methods for playing a farm with simulated touches.</summary>
internal static class TouchExtensions
{
    /// <summary>The position of a dragged item relative to the finger.</summary>
    private static readonly Vector3 HeldItemOffset = new(0, 0.75f, 0);

    extension(RunningFarm farm)
    {
        /// <summary>Returns the screen position of a cell.</summary>
        public Vector2 GetScreenPosition(int x, int y) => farm.GetScreenPosition(x, y, Vector3.Zero);

        /// <summary>Returns the screen position of a finger that holds an item over a cell.</summary>
        public Vector2 GetFingerPosition(int x, int y) => farm.GetScreenPosition(x, y, -HeldItemOffset);

        public void Tap(int x, int y)
        {
            farm.Host.Tap(farm.GetScreenPosition(x, y));
            farm.Host.RunFrames(2);
        }

        /// <summary>Drags an item from one cell to another and drops it.</summary>
        public void Drag(int fromX, int fromY, int toX, int toY)
        {
            farm.Host.Drag(farm.GetScreenPosition(fromX, fromY), farm.GetFingerPosition(toX, toY));
            farm.Host.RunFrames(2);
        }

        /// <summary>Drags an item from one cell to another without dropping it.</summary>
        public void DragWithoutDropping(int fromX, int fromY, int toX, int toY)
        {
            farm.Host.Press(farm.GetScreenPosition(fromX, fromY));
            farm.Host.RunFrames();
            farm.Host.Move(farm.GetFingerPosition(toX, toY));
            farm.Host.RunFrames(2);
        }

        /// <summary>Marks the first lessons as completed and the others as not completed. By default, all lessons are completed.</summary>
        public void CompleteLessons(int count = 6) =>
            farm.Config.tutorials =
            [
                .. Lessons.All.Select((id, i) => new TutorialData { id = id, type = "game", isCompleted = i < count }),
            ];

        private Vector2 GetScreenPosition(int x, int y, Vector3 offset)
        {
            var position = farm.Pool.grid.tiles[x, y].position.value + offset;
            return Camera.Main.WorldToScreen(new Vector2(position.X, position.Y));
        }
    }
}
