using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows the remaining time in a label. The text is updated only when the number of seconds changes.</summary>
internal struct Countdown()
{
    private int _shownSeconds = -1;

    public void Show(WorldLabel label, float seconds)
    {
        // Rounded like the time in the menus, so that both show the same time.
        var remainingTime = TimeSpan.FromMilliseconds(Math.Round(FarmTime.ToRealSeconds(seconds) * 1000.0));
        var wholeSeconds = (int)remainingTime.TotalSeconds;
        if (wholeSeconds != _shownSeconds)
        {
            _shownSeconds = wholeSeconds;
            label.Text = UiUtils.FormatTime(remainingTime);
        }
    }
}
