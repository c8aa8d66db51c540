using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Moves small objects in an arc to a target in the UI. Follows the target, whose position in the world changes when the camera moves.
/// </summary>
internal static class FlightAnimation
{
    private const float Duration = 0.5f;

    /// <param name="getTarget">Returns the current position of the target. Called in each frame.</param>
    public static void Start(SceneObject flyingObject, Vector3 start, int curveDirection, Func<Vector3> getTarget, Action onArrived)
    {
        flyingObject.Position = start;
        Tweens.Start(flyingObject, Duration, null, (progress, _) => Move(progress)).WithEase(Ease.InOutQuad).OnComplete(onArrived);

        void Move(float progress)
        {
            var path = AnimationUtils.CreateBezierPath(start, getTarget(), curveDirection);
            flyingObject.Position = path.GetPoint(progress);
        }
    }

    /// <summary>
    /// Enlarges an object in the first half of its flight and shrinks it in the second. The sizes are relative to the view, so they do not
    /// depend on the zoom.
    /// </summary>
    public static void AnimateScale(SceneObject flyingObject, float from, float maximum, float to)
    {
        flyingObject.LocalScale = new Vector3(from * FarmCamera.Scale);
        ScaleTo(maximum).OnComplete(() => ScaleTo(to));

        Tween ScaleTo(float scale) =>
            Tweens.Scale(flyingObject, new Vector3(scale * FarmCamera.Scale), Duration / 2).WithEase(Ease.OutQuad);
    }
}

/// <summary>A cubic Bézier curve. It starts at the first point and ends at the last. The other two are control points.</summary>
public readonly record struct FlightPath(Vector3 Start, Vector3 StartControl, Vector3 EndControl, Vector3 End)
{
    /// <summary>Returns the point at a position along the curve, from 0 (start) to 1 (end).</summary>
    public Vector3 GetPoint(float progress)
    {
        var remaining = 1 - progress;
        return (remaining * remaining * remaining * Start)
            + (3 * remaining * remaining * progress * StartControl)
            + (3 * remaining * progress * progress * EndControl)
            + (progress * progress * progress * End);
    }
}
