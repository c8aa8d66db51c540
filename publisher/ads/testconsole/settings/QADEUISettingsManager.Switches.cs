/*
 * Defines the on/off settings of the test console, builds the settings page and transfers stored
 * choices to the ad engine. Each StoredSwitch joins a caption, a preference key and a default, and
 * many also carry a callback that applies the value directly. Build creates the component and its
 * controls, and OnCreated later initializes the switches. SetSettingsFromPrefs works without the
 * page: it reads the same keys and applies those that have a stored value, so the key constants
 * connect the two paths.
 */
using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <content>The switches, and the code that applies stored settings when a session starts.</content>
public sealed partial class QADEUISettingsManager
{
    /// <summary>
    /// The constants in this group are keys that are used both by a switch and by a static method
    /// that reads the preference. Changing the text of one would orphan the values that testers
    /// have already stored.
    /// </summary>
    private const string DevelopmentModeKey = "QADE.DevelopmentModeEnabled";
    private const string ContinueLoadingKey = "QADE.ContinueLoadingI12";
    private const string PurchaseTrackingKey = "QADE.AutomatedInAppPurchaseTrackingEnabled";
    private const string TestModeKey = "QADE.NetworksTestModeEnabled";
    private const string SdkEnabledKey = "QADE.QadeSDKEnabled";
    private const string InitializationFlowKey = "QADE.IsInitializationFlowExperimentationEnabled";
    private const string AnonymousKey = "QADE.IsInitializationFlowForceAnonymousAuthProvider";
    private const string ExtendedCallbacksKey = "QADE.ExtendedCallbacksEnabled";

    private readonly StoredSwitch[] _switches;

    /// <summary>
    /// The first four switches have no callback, so their values reach the ad engine through
    /// SetSettingsFromPrefs. The list is built in the constructor because the limited-login switch
    /// passes this instance as the sender of its event.
    /// </summary>
    private QADEUISettingsManager() => _switches =
    [
        new("Development mode", DevelopmentModeKey, defaultValue: true),
        new("Continue loading interstitials", ContinueLoadingKey, defaultValue: true),
        new("Automated purchase tracking", PurchaseTrackingKey, defaultValue: false),
        new("Network test mode", TestModeKey, defaultValue: false),
        new(
            "Show automation events as dialogs", "QADE.AutomationDialogEnabled", defaultValue: true,
            static isOn => Commons.ShowAutomationDialog = isOn),
        new(
            "Banners in the safe area only", "QADE.UseSafeAreaOnlyForBannersEnabled", defaultValue: true,
            static isOn => Commons.UseSafeAreaForBanners = isOn),
        new("Ad engine enabled", SdkEnabledKey, defaultValue: true, static isOn => Commons.QadeSDKEnabled = isOn),
        new("Destroy ads on exit", "QADE.DestroyOnExitEnabled", defaultValue: true, static isOn => Commons.DestroyOnExitEnabled = isOn),
        new("Limited login", "QADE.LimitedLoginEnabled", defaultValue: true, static isOn => Commons.LimitedLoginEnabled = isOn)
        {
            Changed = () => OnLimitedLoginToggled?.Invoke(this, EventArgs.Empty),
        },
        new(
            "Load configuration before start", InitializationFlowKey, defaultValue: false,
            static isOn => QADEManager.IsInitializationFlowExperimentationEnabled = isOn),
        new(
            "Load configuration anonymously", AnonymousKey, defaultValue: false,
            static isOn => QADEManager.IsInitializationFlowForceAnonymousAuthProvider = isOn),
        new("Extended callbacks", ExtendedCallbacksKey, defaultValue: false, SetExtendedCallbacks),
    ];

    /// <summary>
    /// Reads the preference directly, so it works before any settings page exists. The default must
    /// stay equal to the one given to the switch, or the page and this method would disagree while
    /// nothing is stored.
    /// </summary>
    public static bool isQadeSDKEnabled() => IsOn(SdkEnabledKey, defaultValue: true);

    /// <summary>
    /// Applies the settings that testers have changed in the console to the next ad session. Other settings keep the values set by the
    /// game.
    /// </summary>
    public static void SetSettingsFromPrefs()
    {
        // Without an ad manager nothing is applied, including the static settings further down.
        if (Ads is not { } ads)
        {
            return;
        }

        // The key is checked first because StoredEnvironment falls back to production. Without the
        // check, a console that was never used would replace the environment chosen by the game.
        if (Preferences.Has(EnvironmentKey))
        {
            ads.SetEnvironment(EnumUtil.ToEnum(StoredEnvironment, ads.Environment));
        }

        // Checked for the same reason: StoredMediator falls back to gam when nothing is stored.
        if (Preferences.Has(MediatorKey))
        {
            AdsRunnerBase.DefaultMediatorType = EnumUtil.ToEnum(StoredMediator, AdsRunnerBase.DefaultMediatorType);
        }

        ApplyIfStored(ContinueLoadingKey, ads.SetContinueLoadingI12Enabled);
        ApplyIfStored(PurchaseTrackingKey, ads.SetAutomatedInAppPurchaseTrackingEnabled);
        ApplyIfStored(TestModeKey, ads.SetNetworksTestModeEnabled);
        ApplyIfStored(DevelopmentModeKey, ads.SetDevelopmentModeEnabled);
        ApplyIfStored(ExtendedCallbacksKey, ads.SetExtendedCallbacksEnabled);
        ApplyIfStored(InitializationFlowKey, static isOn => QADEManager.IsInitializationFlowExperimentationEnabled = isOn);
        ApplyIfStored(AnonymousKey, static isOn => QADEManager.IsInitializationFlowForceAnonymousAuthProvider = isOn);
    }

    internal static UiBuilder Build(QADEUIManager console)
    {
        // The component must exist before the page is described, because the rows below store
        // their drop-down lists in its fields through out arguments.
        var settings = new QADEUISettingsManager();
        // Unset is not offered as a choice. OnCreated and the Changed handler cast between list
        // index and enum value, so the order of the remaining names must match their values.
        var bannerPositions = Enum.GetNames<BannerPosition>().Where(static name => name != nameof(BannerPosition.Unset));
        return Ui.ScrollingPage("settings").With(settings).Children(
            [
                Ui.Heading("Settings"),
                Ui.ChoiceRow("Environment", Environments, out settings._environmentDropDown),
                Ui.ChoiceRow("Mediator", Mediators, out settings._mediatorDropDown),
                Ui.ChoiceRow("Banner position", [.. bannerPositions], out settings._bannerPositionDropDown),
                Ui.Box("tools").FillWidth().Grid(columns: 2, rowHeight: 112, gap: 16).Children(
                    Ui.ActionButton("Privacy", Styles.Orange, console.OnPrivacyDataButtonPressed),
                    Ui.ActionButton("Ad networks", Styles.Orange, console.OnAdNetworksInfoButtonPressed),
                    Ui.ActionButton("Mediation debugger", Styles.Orange, console.OnMediationDebuggerButtonPressed),
                    Ui.ActionButton("Force a crash", Styles.Wood, console.OnForceCrashButtonPressed)),
                .. settings._switches.Select(static setting => (SceneObject?)setting.Build()),
            ]);
    }

    private static void SetExtendedCallbacks(bool isOn)
    {
        // The engine is called only if the value differs, so initializing a switch with the
        // current state causes no call. Without a manager nothing happens here, and a stored value
        // is applied later by SetSettingsFromPrefs.
        if (Ads is { } ads && ads.IsExtendedCallbacksEnabled != isOn)
        {
            ads.SetExtendedCallbacksEnabled(isOn);
        }
    }

    /// <summary>
    /// Switches are stored as integers: 0 is off and any other number is on. The default is
    /// converted to 1 or 0 for a key that has no value.
    /// </summary>
    private static bool IsOn(string key, bool defaultValue) => Preferences.GetInt(key, defaultValue ? 1 : 0) != 0;

    private static void ApplyIfStored(string key, Action<bool> set)
    {
        // A missing key leaves the game's own value alone. Since the key exists when IsOn is
        // called, the default passed there has no influence.
        if (Preferences.Has(key))
        {
            set(IsOn(key, defaultValue: false));
        }
    }
}
