using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Writes the time that is left on a label, anew only when another second has passed.</summary>
internal struct Countdown()
{
    private int _shown = -1;

    public void Show(WorldLabel label, float seconds)
    {
        var whole = (int)seconds;
        if (whole != _shown)
        {
            _shown = whole;
            label.Text = UiUtils.FormatTime(TimeSpan.FromSeconds(Math.Max(0, seconds)));
        }
    }
}
