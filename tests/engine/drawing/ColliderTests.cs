using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class ColliderTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void EveryPointOfABoardIsInExactlyOneTile()
    {
        const int columns = 6;
        const float size = 1.78f;
        var board = SceneObject.Create("board");
        board.LocalPosition = new Vector3(-3.37f, 0.45f, 0);
        for (var i = 0; i < columns * columns; i++)
        {
            var tile = SceneObject.Create("tile", board).Add(new Collider { Area = new Rect(-size / 2, -size / 2, size, size) });
            tile.Object.LocalPosition = new Vector3(i % columns * size, i / columns * size, 0);
        }

        for (var column = 0; column < columns - 1; column++)
        {
            var border = board.GetChild(column).Position.X + (size / 2);
            for (var step = -4; step <= 4; step++)
            {
                var x = border + (step * 2e-7f);
                Assert.Single(Colliders.FindAt(new Vector2(x, board.Position.Y)));
            }
        }
    }

    [Fact]
    public void FindAtReturnsActiveCollidersTopmostFirst()
    {
        var hidden = CreateCollider("hidden", 0);
        var raised = CreateCollider("raised", 20);
        var low = CreateCollider("low", 10);
        var bare = SceneObject.Create("bare").Add<Collider>();
        hidden.Object.SetActive(false);

        Assert.Equal([raised, low, bare], Colliders.FindAt(new Vector2(0.1f, 0.1f)));

        raised.Object.Destroy();
        Assert.Equal([low, bare], Colliders.FindAt(new Vector2(0.1f, 0.1f)));
    }

    [Theory]
    [InlineData(1.2f, 0, true)]
    [InlineData(0, 1.2f, false)]
    public void AColliderRotatesWithItsObject(float x, float y, bool isHit)
    {
        var pole = SceneObject.Create("pole").Add(new Collider { Area = new Rect(-0.1f, -2, 0.2f, 4) });
        pole.Object.LocalAngles = new Vector3(0, 0, 90);

        Assert.Equal(isHit, Colliders.FindAt(new Vector2(x, y)).Contains(pole));
    }

    private static Collider CreateCollider(string name, int order)
    {
        var collider = SceneObject.Create(name).Add<Collider>();
        SceneObject.Create("sprite", collider.Object).Add<SpriteRenderer>().SortingOrder = order;
        return collider;
    }
}
