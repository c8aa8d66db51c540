using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays a countdown in a label, and updates the text only when the number of seconds changes.</summary>
internal struct SecondsLeft
{
    private long _shown;

    public void Show(Label label, TimeSpan left)
    {
        // Add one, so that the value never equals the initial 0 and a new countdown always sets the text.
        var seconds = (long)left.TotalSeconds + 1;
        if (seconds != _shown)
        {
            _shown = seconds;
            label.Text = UiUtils.FormatTime(left);
        }
    }
}
