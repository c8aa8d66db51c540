using Kit;
using Nexo;
using Outside;
using Outside.Phone;
using Quenza.Ads;
using Quenza.Ads.TestConsole;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>Tests the settings of the test console, and the data about the session that it shows.</summary>
public sealed class AdConsoleSettingsTests : AdConsoleTestBase
{
    private const string PluginClass = "com.quenza.sdk.mobileads.nexo.NexoHelper";

    [Fact]
    public void TheSettingsInitiallyHaveDefaultValues()
    {
        OpenConsole();
        AdConsole.OnSettingsButtonPressed();
        Host.RunFrames();
        Assert.Equal([1, 0, 0], Scene.FindAll<DropDown>().Select(static list => list.SelectedIndex));
        Assert.Equal(
            [true, true, false, false, true, true, true, true, true, false, false, false],
            Scene.FindAll<Toggle>().Select(static toggle => toggle.IsOn));
        Assert.False(Preferences.Has("QADE.DevelopmentModeEnabled"));
    }

    /// <summary>The next session uses the settings even if the console is not opened.</summary>
    [Fact]
    public void SettingsApplyFromTheNextStart()
    {
        OpenConsole();
        AdConsole.OnSettingsButtonPressed();
        Host.Run(0.5);
        SelectOption(1, "none");
        SelectOption(1, "gam");
        SelectOption(0, "staging");
        foreach (var toggle in Scene.FindAll<Toggle>())
        {
            toggle.Click();
        }

        QADEManager.IsInitializationFlowExperimentationEnabled = false;
        var calls = new List<string>();
        PlatformServices.Java.Register(PluginClass, new CallRecorder(PlatformServices.Java.GetClass(PluginClass), calls));
        QADEUISettingsManager.SetSettingsFromPrefs();
        StartSessionAndWait();
        Assert.Equal(["applovin True"], InitializationResults);
        Assert.Contains("setDefaultMediator gam", calls);
        Assert.Contains("setEnvironment staging", calls);
        Assert.Contains("initializeAuthManager", calls);
        Assert.Contains(RequestPaths, static path => path.StartsWith("/adEngine-staging/", StringComparison.Ordinal));
        Assert.False(AdManager.DevelopmentModeEnabled);
        Assert.False(AdManager.ContinueLoadingI12Enabled);
        Assert.True(AdManager.AutomatedInAppPurchaseTrackingEnabled);
        Assert.True(AdManager.NetworksTestModeEnabled);
        Assert.True(AdManager.IsExtendedCallbacksEnabled);

        void SelectOption(int list, string choice)
        {
            Scene.FindAll<DropDown>()[list].Open();
            Host.Run(0.3);
            PressButton(choice);
            Host.Run(0.3);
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
        Assert.Equal(-1, AdConsole.settingsManager.MediatorType);
        Assert.Equal(-1, AdConsole.settingsManager.QAPEnvironment);
    }

    [Fact]
    public void TheLastImpressionIsShownWithItsRevenue()
    {
        StartSessionAndWait();
        var isTracked = false;
        AdManager.OnDidTrackImpressionData.AddListener(_ => isTracked = true);
        OpenConsole("Interstitial");
        Commons.ShowAutomationDialog = false;
        PressButton("Precache");
        PressButton("Show");
        RunUntil(() => isTracked);
        Host.Run(1);
        PressButton("Last impression");
        var shownTexts = GetShownTexts();
        Assert.Contains("TEST_I12", shownTexts);
        Assert.Contains("1.500000E-003", shownTexts);
        Assert.Contains("USD", shownTexts);
        Assert.Contains("TEST_I12_SHOW_BUTTON", shownTexts);

        // No banner has been shown yet.
        AdConsole.OnBackButtonPressed();
        AdConsole.OnBackButtonPressed();
        Host.RunFrames(2);
        SelectEntry("Banner");
        PressButton("Last impression");
        Assert.DoesNotContain("TEST_I12", GetShownTexts());

        static string[] GetShownTexts() => [.. AdConsole.impressionDataPanel.GetAllInChildren<TextField>().Select(static field => field.Text)];
    }

    /// <summary>The player may have changed since the panel was last opened.</summary>
    [Fact]
    public void TheAdNetworkPanelShowsTheIdsOfThePlayer()
    {
        // The number before the colon identifies the publisher's own network.
        const string PlayerId = "18:123";
        OpenConsole();
        Assert.Equal(("N/A", "N/A"), ReadIds());

        AdManager.SetUserPlayerId("123");
        PlatformServices.Java.Register(PluginClass, new PluginWithAnonymousId(PlatformServices.Java.GetClass(PluginClass)));
        NativeInterface.Initialize();
        Assert.Equal((PlayerId, "anna"), ReadIds());

        AdManager.Object.Destroy();
        Assert.Equal(("N/A", "anna"), ReadIds());

        // The same button opens and closes the panel.
        (string Player, string Anonymous) ReadIds()
        {
            AdConsole.OnAdNetworksInfoButtonPressed();
            Host.RunFrames();
            var ids = (GetValue("Player"), GetValue("Anonymous id"));
            AdConsole.OnAdNetworksInfoButtonPressed();
            return ids;
        }

        static string GetValue(string caption) => SceneObject.Find(caption)!.GetAllInChildren<Label>()[1].Text;
    }

    /// <summary>Only the owner of the consent platform may send these signals. In passive mode, the owner is not the ad SDK.</summary>
    [Theory]
    [InlineData(true, "Signalled the CMP that the player is not subject to GDPR", false)]
    [InlineData(false, "Signalling the CMP that the player is not subject to GDPR can only be done when CMP Passive Mode is enabled", true)]
    public void GdprSignalsRequirePassiveMode(bool isPassive, string expected, bool isSubjectToGdpr)
    {
        StartSessionAndWait(new QadeContext(userContext: null, "2.18.4", isPassive));
        AdsRunnerBase.ApplyConsent("{}", isSubjectToGdpr: true);
        OpenConsole();
        AdConsole.OnPrivacyDataButtonPressed();
        Host.Run(0.5);
        PressButton("Not subject to GDPR");
        Assert.Equal(expected, UIToastManager.Instance!.messageLabel.Text);
        Assert.Equal(isSubjectToGdpr, SimulatedAds.IsSubjectToGdpr);
    }

    private sealed class PluginWithAnonymousId(JavaClass plugin) : JavaClass
    {
        public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) =>
            method == "getAnonymousQid" ? "anna" : plugin.Invoke(method, arguments);
    }

    /// <summary>Records the calls to the plugin, each with its first argument if it is a string.</summary>
    private sealed class CallRecorder(JavaClass plugin, List<string> calls) : JavaClass
    {
        public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
        {
            calls.Add(arguments is [string text, ..] ? $"{method} {text}" : method);
            return plugin.Invoke(method, arguments);
        }
    }
}
