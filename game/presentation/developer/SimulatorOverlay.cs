using System.Globalization;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Covers the game like a full-screen advertisement, to test how the game pauses. Counts down the seconds and then closes itself.
/// </summary>
internal sealed class SimulatorOverlay(Overlay overlay) : Component
{
    private const int DurationSeconds = 30;
    private Label _countdownLabel = null!;
    private int _shownSeconds;

    public static void Open() => Overlay.Show(Build);

    protected override void OnUpdate()
    {
        // An overlay has its own time, which starts at 0 when the overlay opens.
        var remainingSeconds = (int)MathF.Ceiling(DurationSeconds - Time.GameTime);
        if (remainingSeconds <= 0)
        {
            Close(reason: "has ended");
        }
        else if (remainingSeconds != _shownSeconds)
        {
            _shownSeconds = remainingSeconds;
            _countdownLabel.Text = remainingSeconds.ToString(CultureInfo.InvariantCulture);
            PlayTick();
        }
    }

    private static SceneObject Build(Overlay overlay)
    {
        var countdown = new SimulatorOverlay(overlay);
        var dialog = new Dialog("Simulation") { OnCancel = () => countdown.Close("was closed") };
        return dialog.Build(
            Ui.Text("The farm is paused until you return.", Styles.Body),
            Ui.Text("", Styles.Headline with { Size = 160 }).StoreIn(out countdown._countdownLabel),
            Ui.Field("Type anything here", out _).FillWidth(),
            Ui.DialogButtons(Ui.Button("Back to the farm", Styles.Green).OnClick(dialog.Cancel))).With(countdown).With<AudioSource>();
    }

    private void PlayTick()
    {
        var sound = Resources.LoadSound("sound/effects/uitap-1");
        if (sound != null)
        {
            Object.Get<AudioSource>()!.PlayOnce(sound);
        }
    }

    private void Close(string reason) => overlay.Close(() => EngineConsole.Log($"The simulated overlay {reason}."));
}
