using System.Numerics;
using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A menu in which a picture turns slowly behind what it shows.</summary>
public abstract class TurningMenu(MenuType type, string screen) : WindowMenu(type, screen)
{
    private const float DegreesEachFrame = 0.35f;

    public SceneObject AnimatedImage = null!;

    protected override void OnUpdate() => AnimatedImage.LocalAngles += new Vector3(0, 0, DegreesEachFrame);
}
