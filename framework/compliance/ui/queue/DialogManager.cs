using Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <inheritdoc cref="IDialogManager"/>
/// <remarks>Must be used on the main thread.</remarks>
public sealed partial class DialogManager(ILocalization localization, IPlatformLayer platformLayer, IAnalyticsBinding analyticsBinding) : IDialogManager
{
    private readonly Logger _logger = Logger.Factory.Create<DialogManager>();
    private readonly List<DialogQueueData> _queue = [];
    private IDialogRootViewController? _root;
    private DialogBaseAbstract? _current;

    /// <summary>Whether the open dialog has its final result, which reaches the caller in the next frame.</summary>
    private bool _isClosing;
    private bool _isHeld;

    public IDialogBase? Current => _current;

    public bool IsAsking => _current is not (null or IAutoDismissibleDialog) || _queue.Exists(static dialog => !dialog.AutoDismissible);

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
            CloseDialog(dialog);
            PostCloseDialog(dialog);
            DequeueNext();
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

    public string[] GetQueuedDialogNames() => [.. _queue.Select(static dialog => dialog.DialogName)];

    public void SetIsPrototype(bool value) => _root?.SetIsPrototype(value);

    /// <summary>Adds a dialog to the end of the queue. If no other dialog is open, opens it immediately.</summary>
    public void Enqueue<TDialog, TResult>(
        IDialogOptions? options,
        Action<TResult>? onResult = null,
        Action? onDismiss = null,
        Action? onOpen = null,
        DialogNavigatingOptions navigatingOptions = DialogNavigatingOptions.None)
        where TDialog : DialogBaseAbstract, new()
        where TResult : struct, IDialogResult<TResult> =>
        Enqueue(DialogQueueData.Of<TDialog, TResult>(options, onResult, onDismiss, onOpen, navigatingOptions), isUrgent: false);

    /// <summary>Adds a dialog to the front of the queue. If no other dialog is open, opens it immediately.</summary>
    public void EnqueuePriority<TDialog, TResult>(
        IDialogOptions? options,
        Action<TResult>? onResult = null,
        Action? onDismiss = null,
        Action? onOpen = null,
        DialogNavigatingOptions navigatingOptions = DialogNavigatingOptions.None)
        where TDialog : DialogBaseAbstract, new()
        where TResult : struct, IDialogResult<TResult> =>
        Enqueue(DialogQueueData.Of<TDialog, TResult>(options, onResult, onDismiss, onOpen, navigatingOptions), isUrgent: true);

    private void Enqueue(DialogQueueData dialog, bool isUrgent)
    {
        if (_queue is [{ AutoDismissible: true }, ..])
        {
            _queue.RemoveAt(0);
            _logger.Debug("Removed an auto dismissible dialog from current queue.");
        }

        _queue.Insert(isUrgent ? 0 : _queue.Count, dialog);
        _logger.Debug("Dialog '" + dialog.DialogName + (isUrgent ? "' Priority enqueued." : "' enqueued."));
        DequeueNext();
    }

    /// <summary>Opens the first dialog in the queue that can be shown, unless the player has not completed the current one.</summary>
    private void DequeueNext()
    {
        if (_queue.Count == 0 || _current is not (null or IAutoDismissibleDialog))
        {
            return;
        }

        if (_current != null)
        {
            CloseDialog(_current);
            PostCloseDialog(_current);
        }

        var next = _queue[0];
        _queue.RemoveAt(0);
        if (!TryOpen(next))
        {
            DequeueNext();
        }
    }

    private bool TryOpen(DialogQueueData data)
    {
        var dialog = _current = data.Dialog ?? data.Create();
        try
        {
            if (data.Dialog == null)
            {
                Setup(dialog, data);
            }

            dialog.PreOpen();
            dialog.Open();
            dialog.View?.Localize(localization);
            Try(() => analyticsBinding.TrackDialogOpened(dialog));
            dialog.PostOpen();
        }
        catch (Exception e)
        {
            _logger.Error($"'{data.DialogName}' cannot be shown because the invoker has failed.", e);
            if (dialog.View != null)
            {
                CloseDialog(dialog);
            }

            PostCloseDialog(dialog);
            ComplianceInvokingUtils.InvokeOnNextFrame(() => Try(data.OnFailed));
            return false;
        }

        _logger.Debug($"'{data.DialogName}' has successfully dequeued and shown.");
        if (dialog is not (IAutoDismissibleDialog or NoopDialog))
        {
            EngineConsole.Log($"The dialog {data.DialogName} is open.");
        }

        Try(data.OnOpen);
        return true;
    }

    private void Setup(DialogBaseAbstract dialog, DialogQueueData data)
    {
        dialog.SetRootViewController(_root ?? throw new InvalidOperationException("There is no place for dialogs."));
        dialog.SetOptions(data.Options);
        dialog.Initialize();
        dialog.RegisterLocalization(localization);
        dialog.OnResult += (_, result) => ProcessResult(dialog, data, result);
        if (dialog is IDialogDismissible dismissible)
        {
            dismissible.OnDismissed += (_, _) => ProcessDismiss(dialog, data);
        }
    }

    private void ProcessResult(DialogBaseAbstract dialog, DialogQueueData data, IDialogResult result)
    {
        void Tell() => data.OnResult?.Invoke(result);

        if (!IsHeard(dialog))
        {
            return;
        }

        if (result.ResultType == ResultType.Deferred)
        {
            ComplianceInvokingUtils.InvokeOnNextFrame(() => Try(Tell));
            return;
        }

        CloseDialog(dialog);
        if (data.Navigating.HasFlag(DialogNavigatingOptions.CheckConnectivityBeforeResult) && !platformLayer.IsInternetReachable())
        {
            _logger.Error("Internet is not reachable. Going back to previous dialog: " + dialog.Name);
            ComplianceInvokingUtils.InvokeOnNextFrame(() => AskAgain(dialog, data));
            return;
        }

        PostCloseDialogDelayed(dialog, Tell, data.Navigating.HasFlag(DialogNavigatingOptions.DontExecuteQueueAfterDismiss));
    }

    private void ProcessDismiss(DialogBaseAbstract dialog, DialogQueueData data)
    {
        if (IsHeard(dialog))
        {
            CloseDialog(dialog);
            PostCloseDialogDelayed(dialog, data.OnDismiss, isHeld: false);
        }
    }

    /// <summary>Returns whether a result of this dialog counts. Results after the final one are ignored.</summary>
    private bool IsHeard(DialogBaseAbstract dialog) => dialog == _current && !_isClosing;

    /// <summary>Shows a connection error, and then the same dialog again with the player's input.</summary>
    private void AskAgain(DialogBaseAbstract dialog, DialogQueueData data)
    {
        Forget(dialog);
        EnqueueErrorDialog(ErrorType.ConnectionError, () => Enqueue(data with { Dialog = dialog }, isUrgent: true));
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

    private void PostCloseDialogDelayed(DialogBaseAbstract dialog, Action? tell, bool isHeld)
    {
        if (isHeld)
        {
            _logger.Debug("Holding Queue via inline parameter.");
        }

        isHeld |= _isHeld;
        _isHeld = false;
        ComplianceInvokingUtils.InvokeOnNextFrame(() =>
        {
            PostCloseDialog(dialog);
            var isHeard = Try(tell);
            if (dialog is IDialogDismissible)
            {
                Try(() => analyticsBinding.TrackDialogDismissed(dialog));
            }

            // After a failed callback, the dialog for which the queue was held will never be added.
            if (!isHeld || !isHeard)
            {
                DequeueNext();
            }
        });
    }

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

        Forget(dialog);
        dialog.UnregisterLocalization(localization);
        dialog.Reset();
    }

    private void Forget(DialogBaseAbstract dialog)
    {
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
