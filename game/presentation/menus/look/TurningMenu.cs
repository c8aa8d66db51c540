using System.Numerics;
using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A menu with an image that rotates slowly in the background.</summary>
public abstract class TurningMenu(MenuType type, string screen) : WindowMenu(type, screen)
{
    private const float DegreesEachFrame = 0.35f;

    public SceneObject AnimatedImage = null!;

    protected override void OnUpdate() => AnimatedImage.LocalAngles += new Vector3(0, 0, DegreesEachFrame);
}
