/*
 * Tests which colliders are found at a point of the scene: borders between neighbours, the order
 * of overlapping colliders and rotated areas. Each test builds its colliders in a new host and
 * queries Colliders.FindAt without running a frame, so changes to objects must take effect in the
 * very next query.
 */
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
        const int ColumnCount = 6;
        const float TileSize = 1.78f;
        // Close to the spacing of floats at these coordinates, which is about 2.4e-7 near 2.5, so
        // the steps probe nearly adjacent values.
        const float SmallestStep = 2e-7f;
        var board = SceneObject.Create("board");
        board.LocalPosition = new Vector3(-3.37f, 0.45f, 0);
        for (var i = 0; i < ColumnCount * ColumnCount; i++)
        {
            var area = new Rect(-TileSize / 2, -TileSize / 2, TileSize, TileSize);
            var tile = SceneObject.Create("tile", board).Add(new Collider { Area = area });
            // Tiles are placed row by row: the remainder is the column and the integer division is
            // the row. Tile 7, for example, is in column 1 of row 1.
            tile.Object.LocalPosition = new Vector3(i % ColumnCount * TileSize, i / ColumnCount * TileSize, 0);
        }

        // Rounding errors could put a point close to the border between two tiles into both of them or into neither.
        for (var column = 0; column < ColumnCount - 1; column++)
        {
            // The first six children form the bottom row, so the child index equals the column.
            // For column 0 the border is at -3.37 + 0.89 = -2.48.
            var borderX = board.GetChild(column).Position.X + (TileSize / 2);
            for (var step = -4; step <= 4; step++)
            {
                var x = borderX + (step * SmallestStep);
                Assert.Single(Colliders.FindAt(new Vector2(x, board.Position.Y)));
            }
        }
    }

    [Fact]
    public void FindAtReturnsActiveCollidersTopmostFirst()
    {
        var hidden = CreateCollider("hidden", sortingOrder: 0);
        var upper = CreateCollider("upper", sortingOrder: 20);
        var lower = CreateCollider("lower", sortingOrder: 10);
        // This collider is created last but expected last in the result, so creation order alone
        // does not decide.
        var withoutSprite = SceneObject.Create("without sprite").Add<Collider>();
        hidden.Object.SetActive(false);

        Assert.Equal([upper, lower, withoutSprite], Colliders.FindAt(new Vector2(0.1f, 0.1f)));

        upper.Object.Destroy();
        Assert.Equal([lower, withoutSprite], Colliders.FindAt(new Vector2(0.1f, 0.1f)));
    }

    [Theory]
    [InlineData(1.2f, 0, true)]
    [InlineData(0, 1.2f, false)]
    public void AColliderRotatesWithItsObject(float x, float y, bool isHit)
    {
        // The area spans 0.2 x 4 units. After the rotation it reaches 2 units to each side but
        // only 0.1 up and down, so (1.2, 0) hits and (0, 1.2) misses.
        var pole = SceneObject.Create("pole").Add(new Collider { Area = new Rect(-0.1f, -2, 0.2f, 4) });

        // The pole is vertical, but the rotation makes it horizontal.
        pole.Object.LocalAngles = new Vector3(0, 0, 90);

        Assert.Equal(isHit, Colliders.FindAt(new Vector2(x, y)).Contains(pole));
    }

    private static Collider CreateCollider(string name, int sortingOrder)
    {
        var collider = SceneObject.Create(name).Add<Collider>();
        // The sprite is on a child object, so the collider must take its rank from a renderer
        // below it in the hierarchy.
        SceneObject.Create("sprite", collider.Object).Add<SpriteRenderer>().SortingOrder = sortingOrder;
        return collider;
    }
}
