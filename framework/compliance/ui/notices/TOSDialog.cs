/*
 * Shows the terms of service and dispatches success once the player accepts. Initialize tells the
 * view whether the terms were amended, and PreOpen and PreClose attach and remove the handler.
 */
namespace Vrelworks.Framework.Services.Compliance.UI;

public readonly record struct TOSDialogOptions(bool IsLegalAmendedSinceClientAccepts) : IDialogOptions;

/// <summary>Asks the player to accept the terms of service. They cannot close the dialog without accepting.</summary>
public sealed class TOSDialog : DialogAbstract<ITOSDialogView, TOSDialogOptions, Result>
{
    public override string TrackEventName => "tos_notice";

    public override IDialogView InitializeView() => RootViewController.GetTOSDialogView();

    public override void Initialize()
    {
        base.Initialize();
        View.SetIsLegalAmendedSinceClientAccepts(Options.IsLegalAmendedSinceClientAccepts);
    }

    public override void PreOpen() => View.OnDismiss += HandleDismiss;

    public override void PreClose() => View.OnDismiss -= HandleDismiss;

    /// <summary>
    /// The view raises OnDismiss from its accept button, so it counts as success here and not as
    /// dismissed.
    /// </summary>
    private void HandleDismiss(object? sender, EventArgs args) => DispatchResult(Result.Success());
}
