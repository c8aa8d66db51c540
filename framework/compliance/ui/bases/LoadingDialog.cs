namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Blocks the player's input while a server processes a request.</summary>
public sealed class LoadingDialog : DialogAbstract<ILoadingDialogView, NoOption, Result>, IAutoDismissibleDialog
{
    public override AnalyticsOptions TrackingOptions => AnalyticsOptions.NoTracking;

    public override IDialogView InitializeView() => RootViewController.GetLoadingDialogView();
}
