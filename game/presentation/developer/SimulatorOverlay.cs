using System.Globalization;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Covers the game like a full-screen advertisement, to test how the game pauses. Counts down the seconds and then closes itself.
/// </summary>
internal sealed class SimulatorOverlay(Overlay overlay) : Component
{
    private const int Seconds = 30;
    private Label _label = null!;
    private int _shown;

    public static void Open() => Overlay.Show(Build);

    protected override void OnUpdate()
    {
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

    private static SceneObject Build(Overlay overlay)
    {
        var practice = new SimulatorOverlay(overlay);
        var dialog = new Dialog("Practice") { OnCancel = () => practice.End("was closed") };
        return dialog.Build(
            Ui.Text("The farm waits until you are back.", Styles.Body),
            Ui.Text("", Styles.Headline with { Size = 160 }).StoreIn(out practice._label),
            Ui.Field("Write to nobody", out _).FillWidth(),
            Ui.DialogButtons(Ui.Button("Back to the farm", Styles.Green).OnClick(dialog.Cancel))).With(practice).With<AudioSource>();
    }

    private void Tick()
    {
        if (Resources.LoadSound("sound/effects/uitap-1") is { } tick)
        {
            Object.Get<AudioSource>()!.PlayOnce(tick);
        }
    }

    private void End(string how) => overlay.Close(() => EngineConsole.Log($"The practice cover {how}."));
}
