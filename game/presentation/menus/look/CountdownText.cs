using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays a countdown in a label, and updates the text only when the number of seconds changes.</summary>
internal struct CountdownText
{
    private long _shownSeconds;

    public void Show(Label label, TimeSpan timeLeft)
    {
        // Add one, so that the value never equals the initial 0 and a new countdown always sets the text.
        var seconds = (long)timeLeft.TotalSeconds + 1;
        if (seconds != _shownSeconds)
        {
            _shownSeconds = seconds;
            label.Text = UiUtils.FormatTime(timeLeft);
        }
    }
}
