using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Small effects for harvests and rewards.</summary>
public static partial class AnimationUtils
{
    /// <summary>From white at 0 to a warm yellow at 1.</summary>
    public static Color GetParticleColor(float lerpAmount)
    {
        var t = Math.Clamp(lerpAmount, 0, 1);
        return new Color(1, 1 - (0.06f * t), 1 - (0.72f * t));
    }

    /// <summary>A gentle curve to one side of the straight way, the side chosen by 0 or 1.</summary>
    public static FlightPath CreateBezierPath(Vector3 startPoint, Vector3 endPoint, int curveDirection)
    {
        var (a, b) = (MathF.Abs(endPoint.Y - startPoint.Y), MathF.Abs(endPoint.X - startPoint.X));
        var length = MathF.Sqrt((a * a) + (b * b));
        var aside = length <= 0.00001f ? Vector3.Zero : new Vector3(-a, b, 0) / length * (curveDirection < 1 ? 1 : -1);
        var (start, end) = (startPoint with { Z = 0 }, endPoint with { Z = 0 });
        var middle = ((start + end) / 2) + aside;
        return new FlightPath(start, middle, middle, end);
    }

    public static void CreateHarvestEffect(Entity entity, string productId)
    {
    }

    public static void CreateBoostedHarvestEffect(Entity entity)
    {
    }

    public static void CreateProductCollectionAnimation(Entity entity, string id, int amount)
    {
    }

    public static void CreateCoinCollectionAnimation(int amount, Vector3 startPosition)
    {
    }
}

/// <summary>A cubic curve: the first and the last point lie on it, the others pull it.</summary>
public readonly record struct FlightPath(Vector3 Start, Vector3 PullStart, Vector3 PullEnd, Vector3 End);
