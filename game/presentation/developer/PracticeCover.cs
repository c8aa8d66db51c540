/*
 * Shows a window that counts down 30 seconds over the game and closes itself at zero or when a
 * button is pressed. Build creates the component and its window together, and OnUpdate then drives
 * the countdown. Both ways out go through End, which closes the cover and logs the reason.
 */
using System.Globalization;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Covers the game like an advertisement, to try out what a pause does: it ticks the seconds down, then goes by itself.</summary>
internal sealed class PracticeCover(Cover cover) : Component
{
    private const int Seconds = 30;
    private Label _label = null!;
    private Button _cross = null!;
    private Button _back = null!;
    /// <summary>
    /// Starts at 0, a number the countdown never shows, so the first update with time left fills
    /// the empty label.
    /// </summary>
    private int _shown;

    public static void Open() => Cover.Show(Build);

    protected override void OnCreated()
    {
        _cross.Clicked += () => End("was closed");
        _back.Clicked += () => End("was closed");
    }

    protected override void OnUpdate()
    {
        // Rounding up gives each number a full second: 29.4 seconds left shows 30, and 0 comes
        // only when the time is over.
        var left = (int)MathF.Ceiling(Seconds - Time.GameTime);
        if (left <= 0)
        {
            End("ran down");
        }
        else if (left != _shown)
        {
            _shown = left;
            _label.Text = left.ToString(CultureInfo.InvariantCulture);
            Tick();
        }
    }

    private static SceneObject Build(Cover cover)
    {
        var practice = new PracticeCover(cover);
        return Ui.Window("Practice", 800, out practice._cross).With(practice).With<AudioSource>().Children(
            Ui.Text("The farm waits until you are back.", Looks.Body),
            Ui.Text("", Looks.Headline with { Size = 160 }).Out(out practice._label),
            Ui.Button("Back to the farm", Looks.Green).Out(out practice._back));
    }

    private void Tick()
    {
        if (Resources.Sound("sound/effects/uitap-1") is { } tick)
        {
            Object.Get<AudioSource>()!.PlayOnce(tick);
        }
    }

    private void End(string how) => cover.Close(() => EngineConsole.Log($"The practice cover {how}."));
}
