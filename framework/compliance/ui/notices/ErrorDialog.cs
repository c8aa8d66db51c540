/*
 * Shows the error message that fits an ErrorType and ends as dismissed when the view reports it.
 * Initialize hands the type to the view, PreOpen subscribes to the view's event and PreDismiss
 * removes the same handler.
 */
namespace Vrelworks.Framework.Services.Compliance.UI;

public enum ErrorType
{
    Default = 0,
    ConnectionError = 1,
    CMPDialogCannotShow = 2,
}

public readonly record struct ErrorDialogOptions(ErrorType ErrorType) : IDialogOptions;

/// <summary>Tells the player that an error has occurred, and what they can do.</summary>
public sealed class ErrorDialog : DialogDismissibleAbstract<IErrorDialogView, ErrorDialogOptions, Result>
{
    public override string TrackEventName => "error";

    public override AnalyticsOptions TrackingOptions => AnalyticsOptions.OnDismiss;

    public override IDialogView InitializeView() => RootViewController.GetErrorDialogView();

    public override void Initialize()
    {
        base.Initialize();
        // The view reads the type while building its window, so it has to be set before that.
        View.SetErrorType(Options.ErrorType);
    }

    public override void PreOpen() => View.OnDismiss += HandleDismiss;

    public override void PreDismiss() => View.OnDismiss -= HandleDismiss;

    private void HandleDismiss(object? sender, EventArgs args) => DispatchDismissed();
}
