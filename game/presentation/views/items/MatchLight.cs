using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shines on the tiles below an item with which the one in the hand can merge.</summary>
public sealed class MatchLight : Component
{
    /// <summary>Above the tiles, but below everything that stands on them.</summary>
    private const int BehindPlants = 8;

    /// <summary>How much larger it is than the tiles; a house hides more of them.</summary>
    private const float Glow = 1.16f;

    private SpriteRenderer _light = null!;

    public static MatchLight Below(SceneObject item)
    {
        var light = new MatchLight();
        WorldObject.Empty("match").With(light).With<Animator>(Shine).Children(
            WorldObject.Sprite("world/match").Named("light").Order(BehindPlants).StoreIn(out light._light)).Object.SetParent(item);
        return light;
    }

    /// <param name="tiles">The size of the tiles in world units.</param>
    public void Cover(Vector2 tiles) => _light.Size = tiles * Glow;

    private static void Shine(Animator animator) => animator.Add("shining", new Animation(seconds: 0.9f)
        .Scale("light", (0, 0.97f, 0.97f), (0.45f, 1.02f, 1.02f), (0.9f, 0.97f, 0.97f))
        .Fade("light", (0, 0.75f), (0.45f, 1), (0.9f, 0.75f)));
}
