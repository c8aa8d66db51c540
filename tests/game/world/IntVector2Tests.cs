/*
 * Checks the integer division and conversions of IntVector2, and which cells count as neighbours.
 */
using System.Numerics;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

public sealed class IntVector2Tests
{
    [Fact]
    public void FractionsAreTruncatedTowardsZero()
    {
        // Truncation turns -3 / 2 into -1, where rounding down would give -2.
        Assert.Equal(new IntVector2(2, -1), new IntVector2(5, -3) / 2);
        // The explicit type argument makes the compiler convert the Vector2 to an IntVector2
        // before the comparison.
        Assert.Equal<IntVector2>(new IntVector2(2, 0), new Vector2(2.9f, -0.5f));
        Assert.Equal<IntVector2>(new IntVector2(2, 0), new Vector3(2.9f, -0.5f, 7));
    }

    /// <summary>Compares positions with (2, 3).</summary>
    [Theory]
    [InlineData(3, 3, true)]
    [InlineData(2, 2, true)]
    [InlineData(3, 4, false)]
    [InlineData(2, 3, false)]
    [InlineData(2, 5, false)]
    public void OnlyCellsWithACommonSideAreNeighbours(int x, int y, bool areNeighbours) =>
        Assert.Equal(areNeighbours, new IntVector2(2, 3).IsImmediateNeighborOf(new IntVector2(x, y)));
}
