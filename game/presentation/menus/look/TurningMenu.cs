using System.Numerics;
using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A menu in which a picture turns slowly behind what it shows.</summary>
public abstract class TurningMenu(MenuType type, string screen) : WindowMenu(type, screen)
{
    private const float DegreesEachFrame = 0.35f;

    /// <summary>Whoever merges or serves one after the other is at the next one by then.</summary>
    private const float SecondsToNotice = 1;

    public SceneObject AnimatedImage = null!;

    private float _shown;

    /// <summary>Whether the player has had time to see that the menu has come. Earlier touches were meant for the farm.</summary>
    private protected bool IsNoticed => _shown >= SecondsToNotice;

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        _shown = 0;
    }

    protected override void OnUpdate()
    {
        _shown += Time.UnscaledDeltaTime;
        AnimatedImage.LocalAngles += new Vector3(0, 0, DegreesEachFrame);
    }
}
