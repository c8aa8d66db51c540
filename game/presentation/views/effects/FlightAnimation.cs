using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Moves small objects in an arc to a target in the UI. The target moves in the world when the camera moves.</summary>
internal static class FlightAnimation
{
    private const float Duration = 0.5f;

    /// <param name="getTarget">Returns the current position of the target. Called in each frame.</param>
    public static void Start(SceneObject flying, Vector3 start, int curveDirection, Func<Vector3> getTarget, Action onArrived)
    {
        flying.Position = start;
        Tweens.Start(flying, Duration, null, (part, _) => flying.Position = AnimationUtils.CreateBezierPath(start, getTarget(), curveDirection).GetPoint(part))
            .WithEase(Ease.InOutQuad)
            .OnComplete(onArrived);
    }

    /// <summary>
    /// Enlarges an object in the first half of its flight and shrinks it in the second. The sizes are relative to the view, so they do not
    /// depend on the zoom.
    /// </summary>
    public static void AnimateScale(SceneObject flying, float from, float maximum, float to)
    {
        flying.LocalScale = new Vector3(from * FarmCamera.Scale);
        Tweens.Scale(flying, new Vector3(maximum * FarmCamera.Scale), Duration / 2).WithEase(Ease.OutQuad)
            .OnComplete(() => Tweens.Scale(flying, new Vector3(to * FarmCamera.Scale), Duration / 2).WithEase(Ease.OutQuad));
    }
}

/// <summary>A cubic Bézier curve. It starts at the first point and ends at the last, and the other two are its control points.</summary>
public readonly record struct FlightPath(Vector3 Start, Vector3 StartControl, Vector3 EndControl, Vector3 End)
{
    /// <summary>Returns the point at a position along the curve, from 0 (start) to 1 (end).</summary>
    public Vector3 GetPoint(float progress)
    {
        var left = 1 - progress;
        return (left * left * left * Start) + (3 * left * left * progress * StartControl) + (3 * left * progress * progress * EndControl) + (progress * progress * progress * End);
    }
}
