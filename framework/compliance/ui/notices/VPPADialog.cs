namespace Vrelworks.Framework.Services.Compliance.UI;

public readonly record struct VPPADialogOptions(bool IsNotEmpty) : IDialogOptions;

/// <summary>Shows the video privacy notice, which explains how data about watched videos is used.</summary>
public sealed class VPPADialog : DialogAbstract<IVPPADialogView, VPPADialogOptions, Result>
{
    public override string TrackEventName => "vppa_funnel";

    public override IDialogView InitializeView() => RootViewController.GetVPPADialogView();

    public override void PreOpen() => View.OnDismiss += HandleDismiss;

    public override void PreClose() => View.OnDismiss -= HandleDismiss;

    private void HandleDismiss(object? sender, EventArgs args) => DispatchResult(Result.Success());
}
