using System.Globalization;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Covers the game like a full-screen advertisement, to test how the game pauses. Counts down the seconds and then closes itself.
/// </summary>
internal sealed class SimulatorOverlay(Overlay overlay) : Component
{
    private const int Duration = 30;
    private Label _label = null!;
    private int _shownSeconds;

    public static void Open() => Overlay.Show(Build);

    protected override void OnUpdate()
    {
        var left = (int)MathF.Ceiling(Duration - Time.GameTime);
        if (left <= 0)
        {
            Close("ran down");
        }
        else if (left != _shownSeconds)
        {
            _shownSeconds = left;
            _label.Text = left.ToString(CultureInfo.InvariantCulture);
            PlayTick();
        }
    }

    private static SceneObject Build(Overlay overlay)
    {
        var practice = new SimulatorOverlay(overlay);
        var dialog = new Dialog("Practice") { OnCancel = () => practice.Close("was closed") };
        return dialog.Build(
            Ui.Text("The farm waits until you are back.", Styles.Body),
            Ui.Text("", Styles.Headline with { Size = 160 }).StoreIn(out practice._label),
            Ui.Field("Write to nobody", out _).FillWidth(),
            Ui.DialogButtons(Ui.Button("Back to the farm", Styles.Green).OnClick(dialog.Cancel))).With(practice).With<AudioSource>();
    }

    private void PlayTick()
    {
        if (Resources.LoadSound("sound/effects/uitap-1") is { } tick)
        {
            Object.Get<AudioSource>()!.PlayOnce(tick);
        }
    }

    private void Close(string reason) => overlay.Close(() => EngineConsole.Log($"The practice cover {reason}."));
}
