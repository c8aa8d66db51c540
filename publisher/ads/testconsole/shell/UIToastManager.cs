using System.Collections;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <param name="duration">Seconds.</param>
public readonly record struct ToastMessage(string message, float duration);

/// <summary>Shows short messages one after another. They wait while the console is hidden, and begin again with the next one.</summary>
public sealed class UIToastManager : Component
{
    private static readonly BoxStyle Look = new("ui/white") { Color = Color.Parse("#54311a").WithAlpha(0.95f), Padding = new Insets(44, 30) };
    private static readonly TextStyle Letters = new(33, Color.Parse("#fff8ea"));
    private static UIToastManager? _instance;

    public SceneObject panel = null!;
    public Label messageLabel = null!;
    private readonly Queue<ToastMessage> messages = [];

    static UIToastManager() => ProcessState.OnReset(static () => _instance = null);

    public static UIToastManager? Instance => _instance = Commons.Find(_instance);

    public bool isToasting { get; private set; }

    /// <summary>Whether the message is shown at once; otherwise it waits its turn.</summary>
    public bool Toast(string message, float seconds)
    {
        messages.Enqueue(new ToastMessage(message, seconds));
        if (isToasting || !IsActive)
        {
            return false;
        }

        StartRoutine(ShowAll());
        return true;
    }

    /// <summary>Only the engine's own editor needs a message of its own.</summary>
    public bool ShowToastIfEditor(string message, float seconds) => false;

    internal static UiBuilder Build(UIToastManager manager) => Ui.Box("toast", Look).Bottom(165).Column().Hidden().Out(out manager.panel)
        .With<GraphicGroup>(static group => group.IsTouchable = false).With<PopIn>().Children(
            Ui.Text("", Letters).AtMost(900).Out(out manager.messageLabel).With<Label>(static label => (label.IsPlain, label.Wraps) = (true, true)));

    protected override void OnDisabled()
    {
        StopRoutines();
        End();
    }

    private IEnumerator ShowAll()
    {
        isToasting = true;
        panel.SetActive(true);
        while (messages.TryDequeue(out var toast))
        {
            messageLabel.Text = toast.message;
            yield return Wait.RealSeconds(toast.duration);
        }

        End();
    }

    private void End()
    {
        isToasting = false;
        if (panel.Exists())
        {
            panel.SetActive(false);
        }
    }
}
