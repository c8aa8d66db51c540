namespace Nexo;

/// <summary>A value that a damped spring pulls towards a target.</summary>
/// <param name="stiffness">The strength of the spring.</param>
/// <param name="damping">The damping ratio. The value overshoots the target if the ratio is less than 1.</param>
internal struct Spring(float stiffness, float damping)
{
    private const float MaxStep = 1 / 120f;

    public float Value { get; set; }

    public float Speed { get; set; }

    public void Advance(float target, float seconds)
    {
        var friction = 2 * damping * MathF.Sqrt(stiffness);
        for (var remaining = seconds; remaining > 0; remaining -= MaxStep)
        {
            var step = MathF.Min(remaining, MaxStep);
            Speed += (((target - Value) * stiffness) - (Speed * friction)) * step;
            Value += Speed * step;
        }
    }

    public readonly bool IsAtRest(float target, float tolerance) =>
        MathF.Abs(Value - target) < tolerance && MathF.Abs(Speed) < tolerance * 10;
}
