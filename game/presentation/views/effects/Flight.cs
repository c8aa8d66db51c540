using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Moves small objects in an arc to a target in the UI. The target moves in the world when the camera moves.</summary>
internal static class Flight
{
    private const float Seconds = 0.5f;

    /// <param name="goal">Returns the current position of the target. Called in each frame.</param>
    public static void Begin(SceneObject flying, Vector3 start, int curveDirection, Func<Vector3> goal, Action arrived)
    {
        flying.Position = start;
        Tweens.Start(flying, Seconds, null, (part, _) => flying.Position = AnimationUtils.CreateBezierPath(start, goal(), curveDirection).At(part))
            .WithEase(Ease.InOutQuad)
            .OnComplete(arrived);
    }

    /// <summary>
    /// Enlarges an object in the first half of its flight and shrinks it in the second. The sizes are relative to the view, so they do not
    /// depend on the zoom.
    /// </summary>
    public static void Swell(SceneObject flying, float from, float largest, float to)
    {
        flying.LocalScale = new Vector3(from * FarmCamera.Scale);
        Tweens.Scale(flying, new Vector3(largest * FarmCamera.Scale), Seconds / 2).WithEase(Ease.OutQuad)
            .OnComplete(() => Tweens.Scale(flying, new Vector3(to * FarmCamera.Scale), Seconds / 2).WithEase(Ease.OutQuad));
    }
}

/// <summary>A cubic Bézier curve. It starts at the first point and ends at the last, and the other two are its control points.</summary>
public readonly record struct FlightPath(Vector3 Start, Vector3 PullStart, Vector3 PullEnd, Vector3 End)
{
    /// <summary>Returns the point at a position along the curve, from 0 (start) to 1 (end).</summary>
    public Vector3 At(float part)
    {
        var left = 1 - part;
        return (left * left * left * Start) + (3 * left * left * part * PullStart) + (3 * left * part * part * PullEnd) + (part * part * part * End);
    }
}
