using System.Numerics;
using Nexo;

namespace Kit;

/// <summary>Makes the children of its object hop one after another, as a waiting animation.</summary>
internal sealed class HoppingAnimation : Component
{
    private const float HopHeight = 46;
    private const float HopSeconds = 0.42f;
    private const float CycleSeconds = 1.5f;
    private const float HopDelay = 0.2f;
    private static readonly Vector2 LandingScaleChange = new(0.16f, -0.2f);

    protected override void OnUpdate()
    {
        for (var i = 0; i < Object.ChildCount; i++)
        {
            // 0 is the start of a hop, and 1 the landing. The height in between follows a parabola.
            var hopProgress = (Time.RealTime - (i * HopDelay)) % CycleSeconds / HopSeconds;
            var relativeHeight = hopProgress is > 0 and < 1 ? 4 * hopProgress * (1 - hopProgress) : 0;

            // The element is squashed briefly when it lands.
            var squash = hopProgress is >= 1 and < 1.5f ? MathF.Sin((hopProgress - 1) * 2 * MathF.PI) : 0;
            var element = Object.GetChild(i).GetChild(0);
            element.Get<UiTransform>()!.AnchoredPosition = new Vector2(0, relativeHeight * HopHeight);
            element.Get<GraphicGroup>()!.VisualScale = Vector2.One + (LandingScaleChange * squash);
        }
    }
}
