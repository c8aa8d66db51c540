namespace Nexo;

/// <summary>A number that is pulled to a target and may swing past it.</summary>
/// <param name="stiffness">How hard it is pulled.</param>
/// <param name="damping">1 comes to rest without swinging, less swings.</param>
internal struct Spring(float stiffness, float damping)
{
    private const float LongestStep = 1 / 120f;

    public float Value { get; set; }

    public float Speed { get; set; }

    public void Move(float target, float seconds)
    {
        var friction = 2 * damping * MathF.Sqrt(stiffness);
        for (var left = seconds; left > 0; left -= LongestStep)
        {
            var step = MathF.Min(left, LongestStep);
            Speed += (((target - Value) * stiffness) - (Speed * friction)) * step;
            Value += Speed * step;
        }
    }

    public readonly bool IsAtRest(float target, float tolerance) =>
        MathF.Abs(Value - target) < tolerance && MathF.Abs(Speed) < tolerance * 10;
}
