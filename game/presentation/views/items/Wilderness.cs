using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A plant or rock on a tile that cannot be bought yet. It looks random, but is always the same for the same tile.</summary>
public sealed class Wilderness : Component
{
    /// <summary>The sprites and their scale. Trees are small, so that they do not hide the price of the tile behind them.</summary>
    private static readonly (string Picture, float Size)[] Variants =
    [
        ("tuft", 1), ("flowers-1", 1), ("tree", 0.62f), ("tuft", 1.2f), ("shrub", 0.85f), ("flowers-2", 1), ("tree-apple", 0.6f), ("tuft", 1),
        ("rock-1", 0.9f), ("flowers-3", 1), ("tuft", 1.1f), ("tree-pine", 0.62f), ("mushrooms", 1), ("tuft", 1), ("rock-2", 0.85f), ("shrub", 0.75f),
    ];

    public SpriteRenderer renderer = null!;

    public void Show(IntVector2 cell, int rowOrder)
    {
        var chance = GetHash(cell);
        var (kind, size) = Variants[chance % (uint)Variants.Length];
        renderer.Sprite = Ui.GetSprite($"world/{kind}");
        renderer.SortingOrder = rowOrder;
        renderer.Object.LocalPosition = new Vector3(GetFraction(chance >> 4) - 0.5f, GetFraction(chance >> 10) * -0.7f, 0);
        renderer.Object.LocalScale = new Vector3((chance & 0x10000) == 0 ? size : -size, size, 1);
    }

    /// <summary>Returns the lowest six bits as a number from 0 to 1.</summary>
    private static float GetFraction(uint bits) => (bits & 63) / 63f;

    /// <summary>Returns a hash of the position, used as a pseudo-random number.</summary>
    private static uint GetHash(IntVector2 cell)
    {
        var mixed = ((uint)cell.x * 0x9e3779b1) + ((uint)cell.y * 0x85ebca6b) + 0x27d4eb2f;
        mixed = (mixed ^ (mixed >> 15)) * 0x2c1b3c6d;
        mixed = (mixed ^ (mixed >> 12)) * 0x297a2d39;
        return mixed ^ (mixed >> 15);
    }
}
