using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Highlights the tiles below an item that can merge with the item in the player's hand.</summary>
public sealed class MergeHighlight : Component
{
    /// <summary>The sorting order of the highlight, above the tiles but below all items.</summary>
    private const int SortingOrder = 8;

    /// <summary>The size of the highlight relative to the tiles. It is larger, so that it is visible around large items.</summary>
    private const float RelativeSize = 1.16f;

    private SpriteRenderer _sprite = null!;

    public static MergeHighlight CreateBelow(SceneObject item)
    {
        var highlight = new MergeHighlight();
        WorldObject.Empty("match").With(highlight).With<Animator>(AddAnimation).Children(
            WorldObject.Sprite("world/match").Named("light").Order(SortingOrder).StoreIn(out highlight._sprite)).Object.SetParent(item);
        return highlight;
    }

    /// <param name="size">The size of the tiles in world units.</param>
    public void SetTileSize(Vector2 size) => _sprite.Size = size * RelativeSize;

    /// <summary>Adds an animation that makes the highlight pulse.</summary>
    /// <remarks>Each tuple is a keyframe: the time in seconds, followed by the value.</remarks>
    private static void AddAnimation(Animator animator) => animator.Add("shining", new Animation(seconds: 0.9f)
        .Scale("light", (0, 0.97f, 0.97f), (0.45f, 1.02f, 1.02f), (0.9f, 0.97f, 0.97f))
        .Fade("light", (0, 0.75f), (0.45f, 1), (0.9f, 0.75f)));
}
