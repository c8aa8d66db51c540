using System.Globalization;
using Nexo;

/// <summary>A number that counts up or down to its new value.</summary>
public sealed class AnimatedText : Component
{
    /// <summary>Seconds that it takes.</summary>
    public float animDuration = 0.5f;

    private int _targetValue;

    private Label animatedText => field ??= Object.Get<Label>() ?? throw new InvalidOperationException($"'{Object.Name}' has no text that could count.");

    private int Shown => int.TryParse(animatedText.Text, CultureInfo.InvariantCulture, out var shown) ? shown : 0;

    public void SetInt(int value)
    {
        _targetValue = value;

        // On the way large numbers lose their last digits.
        Tweens.Value(Shown, value, animDuration, number => Show(number == value ? value : (int)number, value), Object).WithEase(Ease.InOutQuad);
    }

    /// <summary>An older count that still runs never leads away from the newer goal.</summary>
    private void Show(int number, int end)
    {
        var shown = Shown;
        if ((end >= shown && shown < _targetValue) || (end <= shown && shown > _targetValue))
        {
            animatedText.Text = number.ToString(CultureInfo.InvariantCulture);
        }
    }
}
