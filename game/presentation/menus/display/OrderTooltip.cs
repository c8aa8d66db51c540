using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Tells below an order what it needs. Tapping it delivers.</summary>
public sealed class OrderTooltip : Component
{
    /// <summary>How far its middle stays away from the edges of the screen, so that all of it is seen.</summary>
    private const float FromEdge = 2.5f;

    /// <summary>Where the coins of the reward start.</summary>
    public SceneObject coinImage = null!;

    /// <summary>Points to an order that can be delivered.</summary>
    public SceneObject readyArrow = null!;
    public SceneObject notReadyArrow = null!;

    /// <summary>Shows the tooltip below a place of the world. It stays on the screen, while its arrow points to the place itself.</summary>
    public void Show(float x)
    {
        var (left, right) = (Camera.Main.ScreenToWorld(Vector2.Zero).X, Camera.Main.ScreenToWorld(new Vector2(Screen.Width, 0)).X);
        Object.Position = Object.Position with { X = Math.Clamp(x, left + FromEdge, right - FromEdge) };
        readyArrow.Position = readyArrow.Position with { X = Math.Clamp(x, left, right) };
        notReadyArrow.Position = notReadyArrow.Position with { X = Math.Clamp(x, left, right) };
        Object.SetActive(true);
    }

    public void Hide() => Object.SetActive(false);
}
