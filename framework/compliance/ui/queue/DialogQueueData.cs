namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>A dialog in the queue, with the callbacks of its caller.</summary>
/// <param name="Create">Creates the dialog when it is about to be shown.</param>
internal sealed record DialogQueueData(string DialogName, Func<DialogBaseAbstract> Create, bool AutoDismissible = false)
{
    public IDialogOptions? Options { get; init; }

    public DialogNavigatingOptions NavigatingOptions { get; init; }

    public Action? OnOpen { get; init; }

    public Action<IDialogResult>? OnResult { get; init; }

    public Action? OnDismiss { get; init; }

    /// <summary>Called if the dialog could not be shown.</summary>
    public Action? OnFailed { get; init; }

    /// <summary>The earlier dialog to show again, or null to create a new one.</summary>
    public DialogBaseAbstract? Dialog { get; init; }

    public static DialogQueueData CreateFor<TDialog, TResult>(
        IDialogOptions? options,
        Action<TResult>? onResult,
        Action? onDismiss = null,
        Action? onOpen = null,
        DialogNavigatingOptions navigatingOptions = DialogNavigatingOptions.None)
        where TDialog : DialogBaseAbstract, new()
        where TResult : struct, IDialogResult<TResult> =>
        new(typeof(TDialog).Name, static () => new TDialog(), typeof(TDialog).IsAssignableTo(typeof(IAutoDismissibleDialog)))
        {
            Options = options,
            NavigatingOptions = navigatingOptions,
            OnOpen = onOpen,
            OnResult = result => onResult?.Invoke((TResult)result),
            OnDismiss = onDismiss,
            OnFailed = onResult == null ? onDismiss : () => onResult(TResult.Error()),
        };
}
