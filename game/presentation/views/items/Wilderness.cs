using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A plant or rock on a tile that cannot be bought yet. It looks random, but is always the same for the same tile.</summary>
public sealed class Wilderness : Component
{
    /// <summary>
    /// The plants and rocks that can appear, with the scale of their sprites. Trees are small, so that they do not hide the price of the
    /// tile behind them.
    /// </summary>
    private static readonly (string Sprite, float Size)[] Variants =
    [
        ("tuft", 1), ("flowers-1", 1), ("tree", 0.62f), ("tuft", 1.2f), ("shrub", 0.85f), ("flowers-2", 1), ("tree-apple", 0.6f), ("tuft", 1),
        ("rock-1", 0.9f), ("flowers-3", 1), ("tuft", 1.1f), ("tree-pine", 0.62f), ("mushrooms", 1), ("tuft", 1), ("rock-2", 0.85f), ("shrub", 0.75f),
    ];

    /// <summary>How far the plant or rock can be below the centre of its tile, in world units.</summary>
    private const float MaxDownwardShift = 0.7f;

    public SpriteRenderer renderer = null!;

    /// <summary>Shows the plant or rock that belongs to the tile at the given position.</summary>
    public void Show(IntVector2 cell, int sortingOrder)
    {
        // Different bits of the hash choose the sprite, its position and whether it is mirrored.
        var hash = GetHash(cell);
        var (sprite, scale) = Variants[hash % (uint)Variants.Length];
        var offsetX = GetFraction(hash >> 4) - 0.5f;
        var offsetY = GetFraction(hash >> 10) * -MaxDownwardShift;
        var isMirrored = (hash & 0x10000) != 0;

        renderer.Sprite = Ui.GetSprite($"world/{sprite}");
        renderer.SortingOrder = sortingOrder;
        renderer.Object.LocalPosition = new Vector3(offsetX, offsetY, 0);
        renderer.Object.LocalScale = new Vector3(isMirrored ? -scale : scale, scale, 1);
    }

    /// <summary>Returns the lowest six bits as a number from 0 to 1.</summary>
    private static float GetFraction(uint bits) => (bits & 63) / 63f;

    /// <summary>Returns a hash of the position, used as a pseudo-random number.</summary>
    private static uint GetHash(IntVector2 cell)
    {
        var hash = ((uint)cell.x * 0x9e3779b1) + ((uint)cell.y * 0x85ebca6b) + 0x27d4eb2f;
        hash = (hash ^ (hash >> 15)) * 0x2c1b3c6d;
        hash = (hash ^ (hash >> 12)) * 0x297a2d39;
        return hash ^ (hash >> 15);
    }
}
