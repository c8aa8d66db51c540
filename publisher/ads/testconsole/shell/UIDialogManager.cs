/*
 * Keeps waiting messages in a list and shows them in one modal panel. ShowDialog adds a message
 * and shows it at once unless a dismissible one has to wait; the OK button and the cancel key then
 * move on to the next, and an empty list hides the panel. Build must have filled the panel, label
 * and button fields before any of this runs.
 */
using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Shows messages in dialogs, one after another.</summary>
public sealed class UIDialogManager : Component
{
    private const float MaxTextHeight = 900;
    private static UIDialogManager? _instance;

    public SceneObject panel = null!;
    public Label messageLabel = null!;
    public Button okButton = null!;
    /// <summary>
    /// Holds only messages still waiting; the one on screen has already been removed.
    /// </summary>
    private readonly List<string> messages = [];

    static UIDialogManager() => StaticState.OnReset(static () => _instance = null);

    public static UIDialogManager? Instance => _instance = Commons.FindInConsole(_instance);

    public bool isShowing { get; private set; }

    /// <summary>Shows a message, or queues it if another message is already being shown.</summary>
    /// <param name="isDismissible">
    /// Whether the tester can close the dialog. A message that cannot be closed replaces the current one immediately.
    /// </param>
    /// <returns>Always false.</returns>
    public bool ShowDialog(string message, bool isDismissible)
    {
        AdLogger.Info("Adding message");
        // A dismissible message goes to the end. One that cannot be closed goes to index 0,
        // because ShowNextMessage takes the first entry and is called right below. The message it
        // replaces is not put back.
        messages.Insert(isDismissible ? messages.Count : 0, message);
        okButton.Object.SetActive(isDismissible);
        var mustWait = isShowing && isDismissible;
        // While the component is inactive the message just stays in the list, until a later call
        // reaches ShowNextMessage.
        if (IsActive && !mustWait)
        {
            ShowNextMessage();
        }

        return false;
    }

    /// <inheritdoc cref="UIToastManager.ShowToastIfEditor"/>
    public bool ShowDialogIfEditor(string message, float seconds) => false;

    public void OkButtonClicked() => ShowNextMessage();

    public void DismissDialog()
    {
        messages.Clear();
        Hide();
    }

    internal static UiBuilder Build(UIDialogManager manager)
    {
        var keys = new DialogKeyHandler(manager.HandleCancel);
        var window = Ui.Window("Ad event", 920).Hidden().StoreIn(out manager.panel).With<Modal>().With(keys).Children(
            Ui.ScrollableText("", MaxTextHeight).StoreIn(out manager.messageLabel),
            Ui.Button("OK", Styles.Green).StoreIn(out manager.okButton));
        manager.messageLabel.IsPlainText = true;
        return window;
    }

    protected override void OnCreated() => okButton.Clicked += OkButtonClicked;

    /// <summary>
    /// Only the panel and isShowing are reset here; waiting messages survive, unlike in
    /// DismissDialog.
    /// </summary>
    protected override void OnDisabled() => Hide();

    private void HandleCancel()
    {
        // The hidden OK button marks a message that cannot be closed, so the cancel key must not
        // get past it either.
        if (okButton.Object.ActiveSelf)
        {
            OkButtonClicked();
        }
    }

    private void ShowNextMessage()
    {
        AdLogger.Info("ShowNextMessage");
        if (messages.Count == 0)
        {
            Hide();
            return;
        }

        isShowing = true;
        panel.SetActive(true);
        messageLabel.Text = messages[0];
        messages.RemoveAt(0);
        AdLogger.Info("ShowNextMessage setting message.");
    }

    private void Hide()
    {
        isShowing = false;
        if (panel.Exists())
        {
            panel.SetActive(false);
        }
    }
}
