using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Writes how long something on the farm still takes on a label, anew only when another second has passed.</summary>
internal struct Countdown()
{
    private int _shown = -1;

    public void Show(WorldLabel label, float seconds)
    {
        // The panels leave out the last digits too, and both are to say the same.
        var left = TimeSpan.FromMilliseconds(Math.Round(FarmTime.ToWaitingTime(seconds) * 1000.0));
        var whole = (int)left.TotalSeconds;
        if (whole != _shown)
        {
            _shown = whole;
            label.Text = UiUtils.FormatTime(left);
        }
    }
}
