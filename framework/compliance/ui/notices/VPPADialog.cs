namespace Vrelworks.Framework.Services.Compliance.UI;

public readonly record struct VPPADialogOptions(bool IsNotEmpty) : IDialogOptions;

/// <summary>Tells what happens with the videos that a player watches.</summary>
public sealed class VPPADialog : DialogAbstract<IVPPADialogView, VPPADialogOptions, Result>
{
    public override string TrackEventName => "vppa_funnel";

    public override IDialogView InitializeView() => RootViewController.GetVPPADialogView();

    public override void PreOpen() => View.OnDismiss += HandleDismiss;

    public override void PreClose() => View.OnDismiss -= HandleDismiss;

    private void HandleDismiss(object? sender, EventArgs args) => DispatchResult(Result.Success());
}
