using Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <inheritdoc cref="IDialogManager"/>
/// <remarks>Main thread only.</remarks>
public sealed partial class DialogManager(ILocalization localization, IPlatformLayer platformLayer, IAnalyticsBinding analyticsBinding) : IDialogManager
{
    private readonly Logger _logger = Logger.Factory.Create<DialogManager>();
    private readonly List<DialogBaseAbstract> _queue = [];
    private IDialogRootViewController? _root;
    private DialogBaseAbstract? _current;

    /// <summary>The open dialog has its answer, which reaches the caller in the next frame.</summary>
    private bool _isClosing;
    private bool _isHeld;

    public IDialogBase? Current => _current;

    public bool IsAsking => _current is not (null or IAutoDismissibleDialog) || _queue.Exists(static dialog => dialog is not IAutoDismissibleDialog);

    public void Initialize() =>
        _root ??= platformLayer.LoadDialogRootView() ?? throw new InvalidOperationException("Compliance View CANNOT be instantiated.");

    public void Destroy()
    {
        _root?.DestroyAll();
        _root = null;
    }

    public void Dismiss()
    {
        if (_current is not { } dialog || _isClosing)
        {
            _logger.Debug("There is no open dialog to dismiss.");
        }
        else if (dialog is IDialogDismissible dismissible)
        {
            _logger.Debug("Dismissing the Dismissible dialog: " + dialog.Name);
            dismissible.ForceDismiss();
        }
        else
        {
            _logger.Debug("Dismissing the current Dialog: " + dialog.Name);
            Release(dialog);
            OpenNext();
        }
    }

    public void ClearQueue()
    {
        _queue.Clear();
        _logger.Debug("Queue has been cleared.");
    }

    public void HoldQueue()
    {
        _isHeld = true;
        _logger.Debug("Holding dialog queue...");
    }

    public string[] GetQueuedDialogNames() => [.. _queue.Select(static dialog => dialog.Name)];

    public void SetIsPrototype(bool value) => _root?.IsPrototype = value;

    /// <summary>Shows a dialog when its turn comes; at once when no other one is open.</summary>
    /// <param name="isUrgent">Goes ahead of all that are waiting.</param>
    public void Enqueue(DialogBaseAbstract dialog, bool isUrgent = false)
    {
        if (_queue is [IAutoDismissibleDialog, ..])
        {
            _queue.RemoveAt(0);
            _logger.Debug("Removed an auto dismissible dialog from current queue.");
        }

        _queue.Insert(isUrgent ? 0 : _queue.Count, dialog);
        _logger.Debug($"Dialog '{dialog.Name}'{(isUrgent ? " Priority" : "")} enqueued.");
        OpenNext();
    }

    /// <summary>Opens the first waiting dialog that can be opened, unless the player is busy with another one.</summary>
    private void OpenNext()
    {
        if (_queue.Count == 0 || _current is not (null or IAutoDismissibleDialog))
        {
            return;
        }

        if (_current != null)
        {
            Release(_current);
        }

        var next = _queue[0];
        _queue.RemoveAt(0);
        if (!TryOpen(next))
        {
            OpenNext();
        }
    }

    private bool TryOpen(DialogBaseAbstract dialog)
    {
        _current = dialog;
        dialog.Reported = report => Hear(dialog, report);
        try
        {
            dialog.Open(_root ?? throw new InvalidOperationException("There is no place for dialogs."), localization);
        }
        catch (Exception e)
        {
            _logger.Error($"'{dialog.Name}' cannot be shown because the invoker has failed.", e);
            Release(dialog);
            ComplianceInvokingUtils.InvokeOnNextFrame(() => Try(dialog.Fail));
            return false;
        }

        _logger.Debug($"'{dialog.Name}' has successfully dequeued and shown.");
        if (dialog is not (IAutoDismissibleDialog or NoopDialog))
        {
            EngineConsole.Log($"The dialog {dialog.Name} is open.");
        }

        Try(() => analyticsBinding.TrackDialogOpened(dialog));
        Try(dialog.OnOpen);
        return true;
    }

    /// <summary>Only the first answer of a dialog counts.</summary>
    private void Hear(DialogBaseAbstract dialog, DialogReport report)
    {
        if (dialog != _current || _isClosing)
        {
            return;
        }

        if (report.Type == ResultType.Deferred)
        {
            ComplianceInvokingUtils.InvokeOnNextFrame(() => Try(report.Tell));
            return;
        }

        _isClosing = true;
        dialog.Close();
        var isAnswer = report.Type != null;
        if (isAnswer && dialog.Navigating.HasFlag(DialogNavigatingOptions.CheckConnectivityBeforeResult) && !platformLayer.IsInternetReachable())
        {
            _logger.Error("Internet is not reachable. Going back to previous dialog: " + dialog.Name);
            ComplianceInvokingUtils.InvokeOnNextFrame(() => AskAgain(dialog));
            return;
        }

        var isHeld = _isHeld || (isAnswer && dialog.Navigating.HasFlag(DialogNavigatingOptions.DontExecuteQueueAfterDismiss));
        _isHeld = false;
        ComplianceInvokingUtils.InvokeOnNextFrame(() => End(dialog, report.Tell, isHeld));
    }

    /// <summary>The same dialog comes back, with all that the player has written into it.</summary>
    private void AskAgain(DialogBaseAbstract dialog)
    {
        Release(dialog);
        EnqueueErrorDialog(ErrorType.ConnectionError, () => Enqueue(dialog, isUrgent: true));
    }

    private void End(DialogBaseAbstract dialog, Action tell, bool isHeld)
    {
        Release(dialog);
        var isHeard = Try(tell);
        if (dialog is IDialogDismissible)
        {
            Try(() => analyticsBinding.TrackDialogDismissed(dialog));
        }

        // A caller that failed will not add the dialog for which the others were to wait.
        if (!isHeld || !isHeard)
        {
            OpenNext();
        }
    }

    private void Release(DialogBaseAbstract dialog)
    {
        dialog.Reported = null;
        dialog.Close();
        if (_current == dialog)
        {
            (_current, _isClosing) = (null, false);
        }
    }

    private bool Try(Action? action)
    {
        try
        {
            action?.Invoke();
            return true;
        }
        catch (Exception e)
        {
            _logger.Error("What a dialog has reported could not be used: " + e.Message, e);
            return false;
        }
    }
}
