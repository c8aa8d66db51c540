using Kit;
using Nexo;
using Outside.Phone;
using Quenza.Ads;
using Quenza.Ads.TestConsole;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>Tests the settings of the test console, and the data about the session that it shows.</summary>
public sealed class AdConsoleSettingsTests : AdConsoleTestBase
{
    [Fact]
    public void TheSettingsInitiallyHaveDefaultValues()
    {
        OpenConsole();
        AdConsole.OnSettingsButtonPressed();
        WaitForPluginAndAnimations();

        // The lists select the environment "production", the mediator "gam" and banners at the bottom.
        Assert.Equal([1, 0, 0], Scene.FindAll<DropDown>().Select(static list => list.SelectedIndex));

        var toggles = Scene.FindAll<Toggle>();
        Assert.Equal(
            [
                "Development mode", "Continue loading interstitials", "Show automation events as dialogs", "Banners in the safe area only",
                "Ad engine enabled", "Destroy ads on exit", "Limited login",
            ],
            toggles.Where(static toggle => toggle.IsOn).Select(static toggle => toggle.Object.Name));

        // The other five settings are off. Displaying the settings does not store them.
        Assert.Equal(7 + 5, toggles.Count);
        Assert.False(Preferences.Has("QADE.DevelopmentModeEnabled"));
    }

    /// <summary>The next session uses the settings even if the console is not opened.</summary>
    [Fact]
    public void SettingsApplyFromTheNextStart()
    {
        const int Environments = 0;
        const int Mediators = 1;
        OpenConsole();
        AdConsole.OnSettingsButtonPressed();
        WaitForPluginAndAnimations();

        // The list initially shows "gam", which is only stored after a change.
        SelectOption(Mediators, "none");
        SelectOption(Mediators, "gam");
        SelectOption(Environments, "staging");
        foreach (var toggle in Scene.FindAll<Toggle>())
        {
            toggle.Click();
        }

        // A restart resets this property until the stored settings are applied.
        QADEManager.IsInitializationFlowExperimentationEnabled = false;
        var recorder = WrapPlugin(static plugin => new CallRecorder(plugin));
        QADEUISettingsManager.SetSettingsFromPrefs();
        StartSessionAndWait();
        Assert.Equal([Initialized], InitializationResults);
        Assert.Contains("setDefaultMediator gam", recorder.Calls);
        Assert.Contains("setEnvironment staging", recorder.Calls);
        Assert.Contains("initializeAuthManager", recorder.Calls);
        Assert.Contains(RequestPaths, static path => path.StartsWith("/adEngine-staging/", StringComparison.Ordinal));
        Assert.False(AdManager.DevelopmentModeEnabled);
        Assert.False(AdManager.ContinueLoadingI12Enabled);
        Assert.True(AdManager.AutomatedInAppPurchaseTrackingEnabled);
        Assert.True(AdManager.NetworksTestModeEnabled);
        Assert.True(AdManager.IsExtendedCallbacksEnabled);

        void SelectOption(int listIndex, string option)
        {
            Scene.FindAll<DropDown>()[listIndex].Open();
            WaitForPluginAndAnimations();
            PressButton(option);
        }
    }

    [Fact]
    public void UnknownSettingsAreIgnored()
    {
        Preferences.SetText("QADE.Mediator", "nobody");
        Preferences.SetText("QADE.EnvironmentDropDownValue", "moon");
        QADEUISettingsManager.SetSettingsFromPrefs();
        Assert.Equal(QAPEnvironment.production, AdManager.Environment);

        StartSessionAndWait();
        OpenConsole();
        AdConsole.OnSettingsButtonPressed();
        const int NoSelection = -1;
        Assert.Equal(NoSelection, AdConsole.settingsManager.MediatorType);
        Assert.Equal(NoSelection, AdConsole.settingsManager.QAPEnvironment);
    }

    [Fact]
    public void TheLastImpressionIsShownWithItsRevenue()
    {
        StartSessionAndWait();
        var hasImpression = false;
        AdManager.OnDidTrackImpressionData.AddListener(_ => hasImpression = true);
        OpenConsoleWithoutDialogs("Interstitial");
        PressButton("Precache");
        PressButton("Show");
        RunUntil(() => hasImpression);
        WaitForPluginAndAnimations();
        PressButton("Last impression");
        var visibleTexts = GetVisibleTexts();
        Assert.Contains(InterstitialSlot, visibleTexts);
        Assert.Contains("1.500000E-003", visibleTexts);
        Assert.Contains("USD", visibleTexts);
        Assert.Contains("TEST_I12_SHOW_BUTTON", visibleTexts);

        // The panel for banners shows only banner impressions, and no banner has been displayed yet.
        AdConsole.OnBackButtonPressed();
        AdConsole.OnBackButtonPressed();
        WaitForPluginAndAnimations();
        SelectEntry("Banner");
        PressButton("Last impression");
        Assert.DoesNotContain(InterstitialSlot, GetVisibleTexts());

        static IEnumerable<string> GetVisibleTexts() =>
            AdConsole.impressionDataPanel.GetAllInChildren<TextField>().Select(static field => field.Text);
    }

    /// <summary>The player may have changed since the panel was last opened.</summary>
    [Fact]
    public void TheAdNetworkPanelShowsTheIdsOfThePlayer()
    {
        // The number before the colon identifies the publisher's own network.
        const string PlayerIdWithNetwork = "18:123";
        OpenConsole();
        Assert.Equal(("N/A", "N/A"), ReadIdsFromPanel());

        AdManager.SetUserPlayerId("123");
        WrapPlugin(static plugin => new PluginWithAnonymousId(plugin));
        Assert.Equal((PlayerIdWithNetwork, "anna"), ReadIdsFromPanel());

        AdManager.Object.Destroy();
        Assert.Equal(("N/A", "anna"), ReadIdsFromPanel());

        (string PlayerId, string AnonymousId) ReadIdsFromPanel()
        {
            // The same button opens and closes the panel.
            AdConsole.OnAdNetworksInfoButtonPressed();
            WaitForPluginAndAnimations();
            var ids = (GetValue("Player"), GetValue("Anonymous id"));
            AdConsole.OnAdNetworksInfoButtonPressed();
            return ids;
        }

        static string GetValue(string caption)
        {
            // Each row has a label for its caption and a label for its value.
            var labels = SceneObject.Find(caption)!.GetAllInChildren<Label>();
            return labels[1].Text;
        }
    }

    /// <summary>Only the owner of the consent platform may send these signals. In passive mode, the owner is not the ad SDK.</summary>
    [Theory]
    [InlineData(true, "Signalled the CMP that the player is not subject to GDPR", false)]
    [InlineData(false, "Signalling the CMP that the player is not subject to GDPR can only be done when CMP Passive Mode is enabled", true)]
    public void GdprSignalsRequirePassiveMode(bool isPassive, string expectedToast, bool isSubjectToGdpr)
    {
        StartSessionAndWait(new QadeContext(userContext: null, "2.18.4", isPassive));
        AdsRunnerBase.ApplyConsent("{}", isSubjectToGdpr: true);
        OpenConsole();
        AdConsole.OnPrivacyDataButtonPressed();
        WaitForPluginAndAnimations();
        PressButton("Not subject to GDPR");
        Assert.Equal(expectedToast, UIToastManager.Instance!.messageLabel.Text);
        Assert.Equal(isSubjectToGdpr, SimulatedAds.IsSubjectToGdpr);
    }

    private sealed class PluginWithAnonymousId(JavaClass plugin) : JavaClass
    {
        public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) =>
            method == "getAnonymousQid" ? "anna" : plugin.Invoke(method, arguments);
    }

    /// <summary>Records the calls to the plugin, each with its first argument if it is a string.</summary>
    private sealed class CallRecorder(JavaClass plugin) : JavaClass
    {
        public List<string> Calls { get; } = [];

        public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
        {
            Calls.Add(arguments is [string text, ..] ? $"{method} {text}" : method);
            return plugin.Invoke(method, arguments);
        }
    }
}
