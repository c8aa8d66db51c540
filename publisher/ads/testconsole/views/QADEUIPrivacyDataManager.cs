/*
 * Shows three consent values read from the privacy policy of QADEManager and offers buttons that
 * send consent signals through it, most with a toast as feedback. The passive mode switch is
 * separate from those signals: it writes a preference, while the buttons check the mode in the
 * manager's current context. Values and switch are read again each time the page is enabled.
 */
using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Shows the player's consent as stored in the ad engine, and sends signals to the consent platform.</summary>
public sealed class QADEUIPrivacyDataManager : Component
{
    private const string PassiveModeKey = "QADE.ConsentManagementPassiveModeEnabled";

    public Label isCCPAConsent = null!;
    public Label isSubjectToGDPR = null!;
    public Label isGDPRConsent = null!;
    public Toggle passiveModeToggle = null!;

    private static QADEManager? Ads => QADEManager.Instance;

    /// <summary>
    /// The mode in the manager's context, which can differ from the stored preference after the
    /// switch is used. It is false without a manager, so code behind this check may use Ads without
    /// testing for null.
    /// </summary>
    private static bool IsPassiveMode => Ads?.Context.EnableCmpPassiveMode == true;

    /// <summary>
    /// Reads the stored choice, not the mode in effect; any value other than 1 counts as off.
    /// </summary>
    public static bool IsCmpPassiveModeEnabled() => Preferences.GetInt(PassiveModeKey) == 1;

    public void OnClose() => Object.SetActive(false);

    public void OnConsentManagementPassiveModeToggled()
    {
        Preferences.SetInt(PassiveModeKey, passiveModeToggle.IsOn ? 1 : 0);
        Preferences.SaveSoon();
    }

    /// <summary>
    /// Only a failure is reported: a null or blank error shows no toast.
    /// </summary>
    public void OnShowConsentSettingsDialog() => Ads?.ShowConsentSettingsDialog(showCloseButton: true, static error =>
    {
        if (!string.IsNullOrWhiteSpace(error))
        {
            Toast($"Failed to show consent dialog: {error}");
        }
    });

    public void OnSignalReadyToCollectConsent()
    {
        Ads?.ReadyToCollectConsent();
        Toast("Signalled the CMP to collect consent");
    }

    public void OnSignalReadyToApplyConsent()
    {
        // The signal is sent only in passive mode; otherwise the tester is told why nothing
        // happened and the method stops before reaching the manager.
        if (!IsPassiveMode)
        {
            Toast("Consent can only be applied imperatively when CMP Passive Mode is enabled");
            return;
        }

        Ads!.ReadyToApplyConsent();
        Toast("Signalled the CMP to apply consent");
    }

    public void OnSignalNotSubjectToGdpr()
    {
        if (!IsPassiveMode)
        {
            Toast("Signalling the CMP that the player is not subject to GDPR can only be done when CMP Passive Mode is enabled");
            return;
        }

        Ads!.SignalNotSubjectToGdpr();
        Toast("Signalled the CMP that the player is not subject to GDPR");
    }

    internal static UiBuilder Build()
    {
        var view = new QADEUIPrivacyDataManager();
        return Ui.Page("privacy data").With(view).Children(
            Ui.Heading("Privacy"),
            Ui.ValueRow("CCPA consent", out view.isCCPAConsent),
            Ui.ValueRow("Subject to GDPR", out view.isSubjectToGDPR),
            Ui.ValueRow("GDPR consent", out view.isGDPRConsent),
            Ui.Switch("CMP passive mode", out view.passiveModeToggle),
            Ui.Heading("Signals to the consent platform"),
            Ui.Box("signals").FillWidth().Grid(columns: 1, rowHeight: 112, gap: 16).Children(
                Ui.ActionButton("Show the consent settings", Styles.Orange, view.OnShowConsentSettingsDialog),
                Ui.ActionButton("Ready to collect consent", Styles.Orange, view.OnSignalReadyToCollectConsent),
                Ui.ActionButton("Ready to apply consent", Styles.Orange, view.OnSignalReadyToApplyConsent),
                Ui.ActionButton("Not subject to GDPR", Styles.Orange, view.OnSignalNotSubjectToGdpr)),
            Ui.DialogButtons(Ui.Button("Close", Styles.Wood).OnClick(view.OnClose)));
    }

    protected override void OnCreated()
    {
        // Set before the handler is attached, so that loading the stored value does not count as a
        // change by the tester and save it again.
        passiveModeToggle.IsOn = IsCmpPassiveModeEnabled();
        passiveModeToggle.Changed += _ => OnConsentManagementPassiveModeToggled();
    }

    protected override void OnEnabled()
    {
        var policy = Ads?.GetPrivacyPolicy();
        // Without a manager or a policy, the three labels keep their previous text.
        if (policy != null)
        {
            isCCPAConsent.Text = $"{policy.IsPlayerCCPAConsent()}";
            isSubjectToGDPR.Text = $"{policy.IsSubjectToGDPR()}";
            isGDPRConsent.Text = $"{policy.IsPlayerGDPRConsent()}";
        }

        // The preference may have changed while the page was hidden. The handler is attached by
        // now, but if it runs it only stores the value that was just read.
        passiveModeToggle.IsOn = IsCmpPassiveModeEnabled();
    }

    private static void Toast(string text) => Commons.ShowDebugUI(Commons.DebugUIType.Toast, text);
}
