/*
 * Handles the buttons that concern the session or the whole console instead of a single slot. Most
 * handlers only flip the visibility of a page, which OnBackButtonPressed can also close. The
 * others talk to the ad manager, which may be missing, so each of these calls allows for null.
 */
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <content>The buttons for the whole ad session.</content>
public partial class QADEUIManager
{
    public QADEUISettingsManager settingsManager = null!;

    public virtual void OnSettingsButtonPressed() => ToggleVisibility(settingsPanel);

    /// <summary>Pauses or resumes the session, and updates the button.</summary>
    public void OnPauseButtonPressed()
    {
        var manager = QADEManager.Instance;
        // Without a manager the session counts as paused, and the Resume call below is skipped.
        var wasPaused = manager == null || manager.IsPaused();

        // The button shows the state after the change.
        navigationPanel.ShowSessionState(isRunning: wasPaused);
        if (wasPaused)
        {
            manager?.Resume();
        }
        else
        {
            manager?.Pause();
        }
    }

    public void OnImpressionDataButtonPressed()
    {
        versionPanel.SetActive(false);
        ToggleVisibility(impressionDataPanel);
    }

    public void OnPrivacyDataButtonPressed() => ToggleVisibility(privacyDataPanel);

    public void OnAdNetworksInfoButtonPressed() => ToggleVisibility(adNetworksInfoPanel);

    public void OnMediationDebuggerButtonPressed()
    {
        // Comparing with true also sends a missing manager on to the message below, because null
        // is not equal to true.
        if (QADEManager.Instance?.ShowMediationDebugger() == true)
        {
            return;
        }

        var hasDebugger = settingsManager.MediatorType == (int)MediatorType.gam;
        var message = hasDebugger
            ? "Load AdX Ad first then try to open Mediation Debugger."
            : "This mediator does not have a mediation debugger display.";
        UIToastManager.Instance?.Toast(message, Commons.ToastSeconds);
    }

    public void OnForceCrashButtonPressed() => NativeInterface.ForceCrash();

    public void OnSessionStartReceived(SDK sdk, string? message) => AdLogger.Info($"{sdk} started successfully!");

    public void OnSessionStartFailed(SDK sdk, string? message) => AdLogger.Error($"{sdk} failed to start. Error: {message}");

    /// <summary>
    /// Reads the panel's own flag, so the result does not depend on whether its parents are active.
    /// </summary>
    private static void ToggleVisibility(SceneObject panel) => panel.SetActive(!panel.ActiveSelf);
}
