using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Gives a screen of the consent platform its turn among the dialogs.</summary>
public sealed class CMPDialog(ICMPScreens service, bool settingsDialog) : DialogAbstract<Result>
{
    public override AnalyticsOptions TrackingOptions => AnalyticsOptions.NoTracking;

    internal override void Open(IDialogRootViewController root, ILocalization localization)
    {
        Action<Action, Action> show = settingsDialog ? service.ShowSettingsDialog : service.ShowConsentDialog;
        show(() => DispatchResult(Result.Success()), () => DispatchResult(Result.Error()));
    }

    protected override UiPart Build() => throw new NotSupportedException("The consent platform draws its screens itself.");
}
