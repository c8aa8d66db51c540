namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>
/// A dialog that asks the player a question or shows a notice. Contains the dialog's logic, while its view draws the window.
/// </summary>
public interface IDialogBase
{
    /// <summary>Raised each time the dialog has a result, including intermediate results.</summary>
    event EventHandler<IDialogResult>? OnResult;

    /// <summary>The view that draws the dialog, or null until <see cref="Initialize"/> is called.</summary>
    IDialogView? View { get; }

    IDialogOptions? Options { get; }

    /// <summary>The name of the dialog in analytics, or null if the dialog is not tracked.</summary>
    string? TrackEventName { get; }

    AnalyticsOptions TrackingOptions { get; }

    void SetRootViewController(IDialogRootViewController rootViewController);

    void SetOptions(IDialogOptions? options);

    /// <summary>Returns the view for this type of dialog.</summary>
    IDialogView? InitializeView();

    /// <summary>Initializes the view and passes <see cref="Options"/> to it.</summary>
    void Initialize();

    void RegisterLocalization(ILocalization localization);

    void UnregisterLocalization(ILocalization localization);

    /// <summary>Called before the dialog opens. Subscribes to the view's events.</summary>
    void PreOpen();

    void Open();

    void PostOpen();

    /// <summary>Called before the dialog closes. Unsubscribes from the view's events.</summary>
    void PreClose();

    void Close();

    void PostClose();

    /// <summary>Releases the view, so that the next dialog can use it.</summary>
    void Reset();
}

/// <summary>A dialog with its own types of view, options and result.</summary>
public interface IDialog<TView, TOptions, TResult> : IDialogBase
    where TView : IDialogView
    where TOptions : struct, IDialogOptions
    where TResult : struct, IDialogResult
{
    /// <summary>Raised each time the dialog has a result, before the untyped event.</summary>
    new event EventHandler<TResult>? OnResult;

    new TView View { get; }

    new TOptions Options { get; }

    void SetOptions(TOptions options);
}

/// <summary>A dialog that the player can close without completing it.</summary>
public interface IDialogDismissible : IDialogBase
{
    event EventHandler? OnDismissed;

    void PreDismiss();

    void PostDismiss();

    /// <summary>Closes the dialog as if the player had dismissed it.</summary>
    void ForceDismiss();
}

/// <summary>Marks a dialog without a result, which closes automatically when the next dialog opens.</summary>
public interface IAutoDismissibleDialog;
