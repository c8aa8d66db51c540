using System.Collections;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <param name="duration">How long the message is shown, in seconds.</param>
public readonly record struct ToastMessage(string message, float duration);

/// <summary>
/// Shows short messages, one after another. Messages that arrive while the console is hidden are shown before the next new message.
/// </summary>
public sealed class UIToastManager : Component
{
    private static readonly BoxStyle ToastStyle = new("ui/white") { Color = Color.Parse("#54311a").WithAlpha(0.95f), Padding = new Insets(44, 30) };
    private static readonly TextStyle ToastTextStyle = new(33, Color.Parse("#fff8ea"));
    private static UIToastManager? _instance;

    public SceneObject panel = null!;
    public Label messageLabel = null!;
    private readonly Queue<ToastMessage> messages = [];

    static UIToastManager() => StaticState.OnReset(static () => _instance = null);

    public static UIToastManager? Instance => _instance = Commons.FindInConsole(_instance);

    public bool isToasting { get; private set; }

    /// <summary>
    /// Shows a message and returns true. If another message is being shown or the console is hidden, queues the message and returns false.
    /// </summary>
    public bool Toast(string message, float seconds)
    {
        messages.Enqueue(new ToastMessage(message, seconds));
        if (isToasting || !IsActive)
        {
            return false;
        }

        StartCoroutine(ShowQueuedMessages());
        return true;
    }

    /// <summary>Does nothing and returns false, because the message is only intended for the game engine's editor.</summary>
    public bool ShowToastIfEditor(string message, float seconds) => false;

    internal static UiBuilder Build(UIToastManager manager)
    {
        var text = Ui.Text("", ToastTextStyle).MaxWidth(900).StoreIn(out manager.messageLabel);
        manager.messageLabel.IsPlainText = true;
        manager.messageLabel.Wraps = true;
        return Ui.Box("toast", ToastStyle).Bottom(165).Column().Hidden().StoreIn(out manager.panel)
            .With<GraphicGroup>(static group => group.IsTouchable = false).With<PopIn>().Children(text);
    }

    protected override void OnDisabled()
    {
        StopCoroutines();
        HideToast();
    }

    private IEnumerator ShowQueuedMessages()
    {
        isToasting = true;
        panel.SetActive(true);
        while (messages.TryDequeue(out var toast))
        {
            messageLabel.Text = toast.message;
            yield return Wait.RealSeconds(toast.duration);
        }

        HideToast();
    }

    private void HideToast()
    {
        isToasting = false;
        if (panel.Exists())
        {
            panel.SetActive(false);
        }
    }
}
