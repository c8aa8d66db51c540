using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Writes a time that runs down into a label, once a second.</summary>
internal struct SecondsLeft
{
    private long _shown;

    public void Show(Label label, TimeSpan left)
    {
        // A second more than is shown, so that a new countdown always writes.
        var seconds = (long)left.TotalSeconds + 1;
        if (seconds != _shown)
        {
            _shown = seconds;
            label.Text = UiUtils.FormatTime(left);
        }
    }
}
