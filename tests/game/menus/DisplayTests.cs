using System.Numerics;
using Nexo;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>What stands around the farm.</summary>
public sealed class DisplayTests : IDisposable
{
    private readonly PlayedGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void NoButtonLiesOverTheFields()
    {
        var (orders, shelf) = (SceneObject.Find("orders")!, SceneObject.Find("shelf")!);
        var (above, below) = (EdgeOf(orders, static area => area.Y), EdgeOf(shelf, static area => area.Top));
        for (var y = below + 5; y < above; y += 30)
        {
            for (var x = 5; x < Screen.Width; x += 30)
            {
                Assert.Empty(EventSystem.RaycastAll(new Vector2(x, y)));
            }
        }

        static float EdgeOf(SceneObject part, Func<Rect, float> edge) =>
            Camera.Main.WorldToScreen(Vector2.Transform(new Vector2(0, edge(part.Get<Rectangle>()!.Area)), part.World)).Y;
    }
}
