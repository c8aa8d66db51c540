namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Keeps the player's fingers off while something is asked of a server.</summary>
public sealed class LoadingDialog : DialogAbstract<ILoadingDialogView, NoOption, Result>, IAutoDismissibleDialog
{
    public override AnalyticsOptions TrackingOptions => AnalyticsOptions.NoTracking;

    public override IDialogView InitializeView() => RootViewController.GetLoadingDialogView();
}
