using Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <inheritdoc cref="IDialogManager"/>
/// <remarks>Must be used on the main thread.</remarks>
public sealed partial class DialogManager(
    ILocalization localization, IPlatformLayer platformLayer, IAnalyticsBinding analyticsBinding) : IDialogManager
{
    private readonly Logger _logger = Logger.Factory.Create<DialogManager>();
    private readonly List<DialogQueueData> _queue = [];
    private IDialogRootViewController? _rootViewController;
    private DialogBaseAbstract? _currentDialog;

    /// <summary>Whether the open dialog has its final result, which reaches the caller in the next frame.</summary>
    private bool _isClosing;
    private bool _isQueueOnHold;

    public IDialogBase? Current => _currentDialog;

    public bool HasPendingDialog =>
        _currentDialog is not (null or IAutoDismissibleDialog) || _queue.Exists(static dialog => !dialog.AutoDismissible);

    public void Initialize()
    {
        _rootViewController ??= platformLayer.LoadDialogRootView();
        if (_rootViewController == null)
        {
            throw new InvalidOperationException("Compliance View CANNOT be instantiated.");
        }
    }

    public void Destroy()
    {
        _rootViewController?.DestroyAll();
        _rootViewController = null;
    }

    public void Dismiss()
    {
        var dialog = _currentDialog;
        if (dialog == null || _isClosing)
        {
            _logger.Debug("There is no open dialog to dismiss.");
            return;
        }

        if (dialog is IDialogDismissible dismissible)
        {
            _logger.Debug("Dismissing the Dismissible dialog: " + dialog.Name);

            // The dialog raises OnDismissed, whose handler closes the dialog and opens the next one.
            dismissible.ForceDismiss();
            return;
        }

        _logger.Debug("Dismissing the current Dialog: " + dialog.Name);
        CloseDialog(dialog);
        PostCloseDialog(dialog);
        DequeueNext();
    }

    public void ClearQueue()
    {
        _queue.Clear();
        _logger.Debug("Queue has been cleared.");
    }

    public void HoldQueue()
    {
        _isQueueOnHold = true;
        _logger.Debug("Holding dialog queue...");
    }

    public string[] GetQueuedDialogNames() => [.. _queue.Select(static dialog => dialog.DialogName)];

    public void SetIsPrototype(bool value) => _rootViewController?.SetIsPrototype(value);

    /// <summary>Adds a dialog to the end of the queue. If no other dialog is open, opens it immediately.</summary>
    public void Enqueue<TDialog, TResult>(
        IDialogOptions? options,
        Action<TResult>? onResult = null,
        Action? onDismiss = null,
        Action? onOpen = null,
        DialogNavigatingOptions navigatingOptions = DialogNavigatingOptions.None)
        where TDialog : DialogBaseAbstract, new()
        where TResult : struct, IDialogResult<TResult> =>
        Enqueue(DialogQueueData.CreateFor<TDialog, TResult>(options, onResult, onDismiss, onOpen, navigatingOptions), hasPriority: false);

    /// <summary>Adds a dialog to the front of the queue. If no other dialog is open, opens it immediately.</summary>
    public void EnqueuePriority<TDialog, TResult>(
        IDialogOptions? options,
        Action<TResult>? onResult = null,
        Action? onDismiss = null,
        Action? onOpen = null,
        DialogNavigatingOptions navigatingOptions = DialogNavigatingOptions.None)
        where TDialog : DialogBaseAbstract, new()
        where TResult : struct, IDialogResult<TResult> =>
        Enqueue(DialogQueueData.CreateFor<TDialog, TResult>(options, onResult, onDismiss, onOpen, navigatingOptions), hasPriority: true);

    private void Enqueue(DialogQueueData dialog, bool hasPriority)
    {
        // Dialogs such as the loading dialog are only shown until the next dialog is available.
        if (_queue is [{ AutoDismissible: true }, ..])
        {
            _queue.RemoveAt(0);
            _logger.Debug("Removed an auto dismissible dialog from current queue.");
        }

        _queue.Insert(hasPriority ? 0 : _queue.Count, dialog);
        _logger.Debug("Dialog '" + dialog.DialogName + (hasPriority ? "' Priority enqueued." : "' enqueued."));
        DequeueNext();
    }

    /// <summary>Opens the first dialog in the queue that can be shown, unless the player still has to complete the current one.</summary>
    private void DequeueNext()
    {
        var mustCompleteCurrentDialog = _currentDialog is not (null or IAutoDismissibleDialog);
        if (_queue.Count == 0 || mustCompleteCurrentDialog)
        {
            return;
        }

        if (_currentDialog != null)
        {
            CloseDialog(_currentDialog);
            PostCloseDialog(_currentDialog);
        }

        var nextEntry = _queue[0];
        _queue.RemoveAt(0);
        if (!TryOpen(nextEntry))
        {
            DequeueNext();
        }
    }

    private bool TryOpen(DialogQueueData queueEntry)
    {
        var isReopened = queueEntry.Dialog != null;
        var dialog = queueEntry.Dialog ?? queueEntry.Create();
        _currentDialog = dialog;
        try
        {
            if (!isReopened)
            {
                Setup(dialog, queueEntry);
            }

            dialog.PreOpen();
            dialog.Open();
            dialog.View?.Localize(localization);
            TryRun(() => analyticsBinding.TrackDialogOpened(dialog));
            dialog.PostOpen();
        }
        catch (Exception e)
        {
            _logger.Error($"'{queueEntry.DialogName}' cannot be shown because the invoker has failed.", e);
            if (dialog.View != null)
            {
                CloseDialog(dialog);
            }

            PostCloseDialog(dialog);
            ComplianceInvokingUtils.InvokeOnNextFrame(() => TryRun(queueEntry.OnFailed));
            return false;
        }

        _logger.Debug($"'{queueEntry.DialogName}' has successfully dequeued and shown.");

        // Automated tests wait for this message. It is only written for dialogs that the player has to answer.
        if (dialog is not (IAutoDismissibleDialog or NoopDialog))
        {
            EngineConsole.Log($"The dialog {queueEntry.DialogName} is open.");
        }

        TryRun(queueEntry.OnOpen);
        return true;
    }

    private void Setup(DialogBaseAbstract dialog, DialogQueueData queueEntry)
    {
        dialog.SetRootViewController(_rootViewController ?? throw new InvalidOperationException("The dialog manager is not initialized."));
        dialog.SetOptions(queueEntry.Options);
        dialog.Initialize();
        dialog.RegisterLocalization(localization);
        dialog.OnResult += (_, result) => ProcessResult(dialog, queueEntry, result);
        if (dialog is IDialogDismissible dismissible)
        {
            dismissible.OnDismissed += (_, _) => ProcessDismiss(dialog, queueEntry);
        }
    }

    private void ProcessResult(DialogBaseAbstract dialog, DialogQueueData queueEntry, IDialogResult result)
    {
        if (!CanAcceptResult(dialog))
        {
            return;
        }

        // The dialog stays open after a deferred result.
        if (result.ResultType == ResultType.Deferred)
        {
            ComplianceInvokingUtils.InvokeOnNextFrame(() => TryRun(NotifyCaller));
            return;
        }

        CloseDialog(dialog);
        if (queueEntry.NavigatingOptions.HasFlag(DialogNavigatingOptions.CheckConnectivityBeforeResult)
            && !platformLayer.IsInternetReachable())
        {
            _logger.Error("Internet is not reachable. Going back to previous dialog: " + dialog.Name);
            ComplianceInvokingUtils.InvokeOnNextFrame(() => ReopenAfterConnectionError(dialog, queueEntry));
            return;
        }

        var shouldHoldQueue = queueEntry.NavigatingOptions.HasFlag(DialogNavigatingOptions.DontExecuteQueueAfterDismiss);
        PostCloseDialogDelayed(dialog, NotifyCaller, shouldHoldQueue);

        void NotifyCaller() => queueEntry.OnResult?.Invoke(result);
    }

    private void ProcessDismiss(DialogBaseAbstract dialog, DialogQueueData queueEntry)
    {
        if (CanAcceptResult(dialog))
        {
            CloseDialog(dialog);
            PostCloseDialogDelayed(dialog, queueEntry.OnDismiss, shouldHoldQueue: false);
        }
    }

    /// <summary>Returns whether a result from this dialog is accepted. Results after the final one are ignored.</summary>
    private bool CanAcceptResult(DialogBaseAbstract dialog) => dialog == _currentDialog && !_isClosing;

    /// <summary>Shows a connection error, and then the same dialog again with the player's input.</summary>
    private void ReopenAfterConnectionError(DialogBaseAbstract dialog, DialogQueueData queueEntry)
    {
        ClearCurrentDialog(dialog);
        EnqueueErrorDialog(ErrorType.ConnectionError, () => Enqueue(queueEntry with { Dialog = dialog }, hasPriority: true));
    }

    private void CloseDialog(DialogBaseAbstract dialog)
    {
        _isClosing = true;
        if (dialog is IDialogDismissible dismissible)
        {
            dismissible.PreDismiss();
        }
        else
        {
            dialog.PreClose();
        }

        dialog.Close();
    }

    /// <summary>
    /// Completes the closing of a dialog in the next frame. Then notifies the dialog's caller, and opens the next dialog unless the queue
    /// is on hold.
    /// </summary>
    private void PostCloseDialogDelayed(DialogBaseAbstract dialog, Action? notifyCaller, bool shouldHoldQueue)
    {
        if (shouldHoldQueue)
        {
            _logger.Debug("Holding Queue via inline parameter.");
        }

        var isQueueHeld = shouldHoldQueue || _isQueueOnHold;
        _isQueueOnHold = false;
        ComplianceInvokingUtils.InvokeOnNextFrame(() =>
        {
            PostCloseDialog(dialog);
            var isCallerNotified = TryRun(notifyCaller);
            if (dialog is IDialogDismissible)
            {
                TryRun(() => analyticsBinding.TrackDialogDismissed(dialog));
            }

            // After a failed callback, the dialog for which the queue was held will never be added.
            if (!isQueueHeld || !isCallerNotified)
            {
                DequeueNext();
            }
        });
    }

    /// <summary>Completes the closing of a dialog, and releases its view for the next dialog.</summary>
    private void PostCloseDialog(DialogBaseAbstract dialog)
    {
        if (dialog is IDialogDismissible dismissible)
        {
            dismissible.PostDismiss();
        }
        else
        {
            dialog.PostClose();
        }

        ClearCurrentDialog(dialog);
        dialog.UnregisterLocalization(localization);
        dialog.Reset();
    }

    private void ClearCurrentDialog(DialogBaseAbstract dialog)
    {
        if (_currentDialog == dialog)
        {
            _currentDialog = null;
            _isClosing = false;
        }
    }

    private bool TryRun(Action? action)
    {
        try
        {
            action?.Invoke();
            return true;
        }
        catch (Exception e)
        {
            _logger.Error("A callback of a dialog has failed: " + e.Message, e);
            return false;
        }
    }
}
