using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Writes how long something on the farm still takes on a label, anew only when another second has passed.</summary>
internal struct Countdown()
{
    private int _shown = -1;

    public void Show(WorldLabel label, float seconds)
    {
        var left = FarmTime.Wait(seconds);
        var whole = (int)left;
        if (whole != _shown)
        {
            _shown = whole;
            label.Text = UiUtils.FormatTime(TimeSpan.FromSeconds(Math.Max(0, left)));
        }
    }
}
