using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lets small things fly in an arc to a part of the display, which moves along with the view.</summary>
internal static class Flight
{
    private const float Seconds = 0.5f;

    /// <param name="goal">Asked anew in each frame.</param>
    public static void Begin(SceneObject flying, Vector3 start, int curveDirection, Func<Vector3> goal, Action arrived)
    {
        flying.Position = start;
        Tweens.Start(flying, Seconds, null, (part, _) => flying.Position = AnimationUtils.CreateBezierPath(start, goal(), curveDirection).At(part))
            .WithEase(Ease.InOutQuad)
            .OnComplete(arrived);
    }

    /// <summary>Swells in the first half of the flight and shrinks in the second. On the display it fits what is there, however near the farm is.</summary>
    public static void Swell(SceneObject flying, float from, float largest, float to)
    {
        flying.LocalScale = new Vector3(from * FarmCamera.Scale);
        Tweens.Scale(flying, new Vector3(largest * FarmCamera.Scale), Seconds / 2).WithEase(Ease.OutQuad)
            .OnComplete(() => Tweens.Scale(flying, new Vector3(to * FarmCamera.Scale), Seconds / 2).WithEase(Ease.OutQuad));
    }
}

/// <summary>A cubic curve: the first and the last point lie on it, the others pull it.</summary>
public readonly record struct FlightPath(Vector3 Start, Vector3 PullStart, Vector3 PullEnd, Vector3 End)
{
    /// <summary>The point after a part of the way, from 0 to 1.</summary>
    public Vector3 At(float part)
    {
        var left = 1 - part;
        return (left * left * left * Start) + (3 * left * left * part * PullStart) + (3 * left * part * part * PullEnd) + (part * part * part * End);
    }
}
