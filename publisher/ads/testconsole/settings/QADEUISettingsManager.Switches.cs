using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <content>The switches, and the start of a session with what was chosen before.</content>
public sealed partial class QADEUISettingsManager
{
    private const string DevelopmentModeKey = "QADE.DevelopmentModeEnabled";
    private const string ContinueLoadingKey = "QADE.ContinueLoadingI12";
    private const string PurchaseTrackingKey = "QADE.AutomatedInAppPurchaseTrackingEnabled";
    private const string TestModeKey = "QADE.NetworksTestModeEnabled";
    private const string EngineKey = "QADE.QadeSDKEnabled";
    private const string InitializationFlowKey = "QADE.IsInitializationFlowExperimentationEnabled";
    private const string AnonymousKey = "QADE.IsInitializationFlowForceAnonymousAuthProvider";
    private const string ExtendedCallbacksKey = "QADE.ExtendedCallbacksEnabled";

    private readonly StoredSwitch[] _switches;

    private QADEUISettingsManager() => _switches =
    [
        new("Development mode", DevelopmentModeKey, true),
        new("Continue loading interstitials", ContinueLoadingKey, true),
        new("Automated purchase tracking", PurchaseTrackingKey, false),
        new("Test mode of the networks", TestModeKey, false),
        new("Events for automation as dialogs", "QADE.AutomationDialogEnabled", true, static isOn => Commons.ShowAutomationDialog = isOn),
        new("Banners in the safe area only", "QADE.UseSafeAreaOnlyForBannersEnabled", true, static isOn => Commons.UseSafeAreaForBanners = isOn),
        new("Ad engine enabled", EngineKey, true, static isOn => Commons.QadeSDKEnabled = isOn),
        new("Destroy ads on exit", "QADE.DestroyOnExitEnabled", true, static isOn => Commons.DestroyOnExitEnabled = isOn),
        new("Limited login", "QADE.LimitedLoginEnabled", true, static isOn => Commons.LimitedLoginEnabled = isOn)
        {
            Changed = () => OnLimitedLoginToggled?.Invoke(this, EventArgs.Empty),
        },
        new("Ask the servers before the start", InitializationFlowKey, false, static isOn => QADEManager.IsInitializationFlowExperimentationEnabled = isOn),
        new("Anonymous sign-in for it", AnonymousKey, false, static isOn => QADEManager.IsInitializationFlowForceAnonymousAuthProvider = isOn),
        new("Extended callbacks", ExtendedCallbacksKey, false, ExtendCallbacks),
    ];

    public static bool isQadeSDKEnabled() => IsOn(EngineKey, true);

    /// <summary>
    /// Lets the next session begin as testers have chosen in the console, in this run or an earlier one. What they have never chosen stays as
    /// the game wants it.
    /// </summary>
    public static void SetSettingsFromPrefs()
    {
        if (Ads is not { } ads)
        {
            return;
        }

        if (Preferences.Has(EnvironmentKey))
        {
            ads.SetEnvironment(EnumUtil.ToEnum(StoredEnvironment, ads.Environment));
        }

        if (Preferences.Has(MediatorKey))
        {
            AdsRunnerBase.DefaultMediatorType = EnumUtil.ToEnum(StoredMediator, AdsRunnerBase.DefaultMediatorType);
        }

        Apply(ContinueLoadingKey, ads.SetContinueLoadingI12Enabled);
        Apply(PurchaseTrackingKey, ads.SetAutomatedInAppPurchaseTrackingEnabled);
        Apply(TestModeKey, ads.SetNetworksTestModeEnabled);
        Apply(DevelopmentModeKey, ads.SetDevelopmentModeEnabled);
        Apply(ExtendedCallbacksKey, ads.SetExtendedCallbacksEnabled);
        Apply(InitializationFlowKey, static isOn => QADEManager.IsInitializationFlowExperimentationEnabled = isOn);
        Apply(AnonymousKey, static isOn => QADEManager.IsInitializationFlowForceAnonymousAuthProvider = isOn);
    }

    internal static UiBuilder Build(QADEUIManager console)
    {
        var settings = new QADEUISettingsManager();
        return Ui.LongSheet("settings").With(settings).Children(
            [
                Ui.Heading("Settings"),
                Ui.Choice("Environment", Environments, out settings._environments),
                Ui.Choice("Mediator", Mediators, out settings._mediators),
                Ui.Choice("Banners go to", [.. Enum.GetNames<BannerPosition>().Where(static name => name != nameof(BannerPosition.Unset))], out settings._bannerPositions),
                Ui.Box("tools").Wide().Grid(2, 112, 16).Children(
                    Ui.Action("Privacy", Styles.Orange, console.OnPrivacyDataButtonPressed),
                    Ui.Action("Ad networks", Styles.Orange, console.OnAdNetworksInfoButtonPressed),
                    Ui.Action("Mediation debugger", Styles.Orange, console.OnMediationDebuggerButtonPressed),
                    Ui.Action("Force a crash", Styles.Wood, console.OnForceCrashButtonPressed)),
                .. settings._switches.Select(static choice => (SceneObject?)choice.Build()),
            ]);
    }

    private static void ExtendCallbacks(bool isOn)
    {
        if (Ads is { } ads && ads.IsExtendedCallbacksEnabled != isOn)
        {
            ads.SetExtendedCallbacksEnabled(isOn);
        }
    }

    private static bool IsOn(string key, bool fallback) => Preferences.GetInt(key, fallback ? 1 : 0) != 0;

    private static void Apply(string key, Action<bool> set)
    {
        if (Preferences.Has(key))
        {
            set(IsOn(key, false));
        }
    }
}
