namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>A dialog that waits for its turn, and how whoever asked hears of the answer.</summary>
/// <param name="Create">Makes the dialog when its turn has come.</param>
internal sealed record DialogQueueData(string DialogName, Func<DialogBaseAbstract> Create, bool AutoDismissible = false)
{
    public IDialogOptions? Options { get; init; }

    public DialogNavigatingOptions Navigating { get; init; }

    public Action? OnOpen { get; init; }

    public Action<IDialogResult>? OnResult { get; init; }

    public Action? OnDismiss { get; init; }

    /// <summary>Runs when the question could not be put.</summary>
    public Action? OnFailed { get; init; }

    /// <summary>The dialog itself, once it has been open.</summary>
    public DialogBaseAbstract? Dialog { get; init; }

    public static DialogQueueData Of<TDialog, TResult>(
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
            Navigating = navigatingOptions,
            OnOpen = onOpen,
            OnResult = result => onResult?.Invoke((TResult)result),
            OnDismiss = onDismiss,
            OnFailed = onResult == null ? onDismiss : () => onResult(TResult.Error()),
        };
}
