using System.Numerics;
using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A menu with an image that rotates slowly in the background.</summary>
public abstract class RotatingImageMenu(MenuType type, string analyticsName) : WindowMenu(type, analyticsName)
{
    private const float DegreesPerFrame = 0.35f;

    public SceneObject AnimatedImage = null!;

    protected override void OnUpdate() => AnimatedImage.LocalAngles += new Vector3(0, 0, DegreesPerFrame);
}
