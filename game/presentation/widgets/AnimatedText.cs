using System.Globalization;
using Nexo;

/// <summary>Displays a number that counts up or down to its new value.</summary>
public sealed class AnimatedText : Component
{
    /// <summary>How long the number takes to reach its new value, in seconds.</summary>
    public float animDuration = 0.5f;

    private int _targetValue;

    private Label animatedText =>
        field ??= Object.Get<Label>() ?? throw new InvalidOperationException($"'{Object.Name}' has no {nameof(Label)} for the number.");

    private int ShownValue => int.TryParse(animatedText.Text, CultureInfo.InvariantCulture, out var shown) ? shown : 0;

    public void SetInt(int value)
    {
        _targetValue = value;

        // The tween passes floats, which are not exact for large numbers, so use the original value at the end.
        Tweens.Value(ShownValue, value, animDuration, number => ShowStep(number == value ? value : (int)number, value), Object)
            .WithEase(Ease.InOutQuad);
    }

    /// <summary>
    /// Displays a step of the animation. Ignores steps of an older animation that would move the number away from its latest target.
    /// </summary>
    /// <param name="animationTarget">The final number of the animation that this step belongs to.</param>
    private void ShowStep(int number, int animationTarget)
    {
        var current = ShownValue;
        var isCountingUp = animationTarget >= current && current < _targetValue;
        var isCountingDown = animationTarget <= current && current > _targetValue;
        if (isCountingUp || isCountingDown)
        {
            animatedText.Text = number.ToString(CultureInfo.InvariantCulture);
        }
    }
}
