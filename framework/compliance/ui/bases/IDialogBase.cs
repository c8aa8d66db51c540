namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>A question to the player, or a notice for him. It knows what is asked and answered; what the player sees is its view.</summary>
public interface IDialogBase
{
    /// <summary>Raised with each answer.</summary>
    event EventHandler<IDialogResult>? OnResult;

    /// <summary>None until <see cref="Initialize"/>.</summary>
    IDialogView? View { get; }

    IDialogOptions? Options { get; }

    /// <summary>The dialog's name in the statistics; none when it is not counted.</summary>
    string? TrackEventName { get; }

    AnalyticsOptions TrackingOptions { get; }

    void SetRootViewController(IDialogRootViewController rootViewController);

    void SetOptions(IDialogOptions? options);

    /// <summary>Finds the view of its kind.</summary>
    IDialogView? InitializeView();

    /// <summary>Tells the view what it has to show.</summary>
    void Initialize();

    void RegisterLocalization(ILocalization localization);

    void UnregisterLocalization(ILocalization localization);

    /// <summary>Called before the dialog opens; from here on it listens to its view.</summary>
    void PreOpen();

    void Open();

    void PostOpen();

    /// <summary>Called before the dialog closes; from here on it does not listen to its view any more.</summary>
    void PreClose();

    void Close();

    void PostClose();

    /// <summary>Leaves the view to the next dialog.</summary>
    void Reset();
}

/// <summary>A dialog with a view, options and results of its own kinds.</summary>
public interface IDialog<TView, TOptions, TResult> : IDialogBase
    where TView : IDialogView
    where TOptions : struct, IDialogOptions
    where TResult : struct, IDialogResult
{
    /// <summary>Raised before the one without a type.</summary>
    new event EventHandler<TResult>? OnResult;

    new TView View { get; }

    new TOptions Options { get; }

    void SetOptions(TOptions options);
}

/// <summary>A dialog that the player can leave without an answer. It closes with steps of its own.</summary>
public interface IDialogDismissible : IDialogBase
{
    event EventHandler? OnDismissed;

    void PreDismiss();

    void PostDismiss();

    /// <summary>Leaves it in the player's place.</summary>
    void ForceDismiss();
}

/// <summary>Marks a dialog that only fills the time until the next one, and reports nothing.</summary>
public interface IAutoDismissibleDialog;
