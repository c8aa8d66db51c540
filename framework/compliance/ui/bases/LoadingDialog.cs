using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Keeps the player's fingers off while something is asked of a server, and shows itself only when that takes a moment.</summary>
public sealed class LoadingDialog : DialogBaseAbstract, IAutoDismissibleDialog
{
    public override AnalyticsOptions TrackingOptions => AnalyticsOptions.NoTracking;

    protected override UiPart Build() => Ui.Box("loading", Looks.Blocker).Fill().With<Modal>().With<LateSight>().Children(
        Ui.Box("shade", Looks.Shade).Fill().With<FadeIn>().Hidden().Children(
            Ui.Box("sheet", Looks.Sheet).With<PopIn>().Column().Children(Ui.Wait())));
}
