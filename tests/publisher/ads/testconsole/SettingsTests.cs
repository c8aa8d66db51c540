/*
 * Checks that choices made in the console are stored, reach the SDK and its plug-in at the next
 * start, and that the console's sheets show the state of the session. Some tests open the console
 * before Begin or without it, because SetSettingsFromPrefs must have applied the stored choices by
 * the time a session starts. To see or alter what the plug-in is asked, a test registers a wrapper
 * under the name in Plugin, which passes other calls on to the class it replaces.
 */
using Kit;
using Nexo;
using Outside;
using Outside.Phone;
using Quenza.Ads;
using Quenza.Ads.TestConsole;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>What testers choose in the console, and what it shows them of the session.</summary>
public sealed class SettingsTests : ConsoleTest
{
    /// <summary>
    /// Serves both to fetch the present class and to register its replacement, so the two must
    /// agree.
    /// </summary>
    private const string Plugin = "com.quenza.sdk.mobileads.nexo.NexoHelper";

    [Fact]
    public void TheFirstTimeEverythingIsAsUsual()
    {
        Open();
        Console.OnSettingsButtonPressed();
        Host.RunFrames();
        // The lists and toggles are compared in the order in which the scene returns them. List 0
        // holds the environment and list 1 the mediator.
        Assert.Equal([1, 0, 0], Scene.FindAll<DropDown>().Select(static list => list.SelectedIndex));
        Assert.Equal([true, true, false, false, true, true, true, true, true, false, false, false], Scene.FindAll<Toggle>().Select(static toggle => toggle.IsOn));
        // Merely looking at the settings must not store anything.
        Assert.False(Preferences.Has("QADE.DevelopmentModeEnabled"));
    }

    /// <summary>The next session begins as it was chosen, also when nobody opens the console.</summary>
    [Fact]
    public void ChoicesCountFromTheNextStartOn()
    {
        Open();
        Console.OnSettingsButtonPressed();
        Host.Run(0.5);
        // Choosing twice in the same list shows that the later choice counts, since "gam" must
        // reach the plug-in.
        Choose(1, "none");
        Choose(1, "gam");
        Choose(0, "staging");
        // Each toggle is turned to the opposite of its usual state, so a choice that got lost
        // would show up as the usual value below.
        foreach (var toggle in Scene.FindAll<Toggle>())
        {
            toggle.Click();
        }

        QADEManager.IsInitializationFlowExperimentationEnabled = false;
        var calls = new List<string>();
        // The present class is fetched before the recorder takes its name, so the recorder passes
        // calls on to it and not to itself.
        PlatformServices.Java.Register(Plugin, new CallRecorder(PlatformServices.Java.GetClass(Plugin), calls));
        // Takes the place of a new start in which nobody opens the console. It has to run before
        // Begin, so that the session starts with the choices.
        QADEUISettingsManager.SetSettingsFromPrefs();
        Begin();
        Assert.Equal(["applovin True"], Finished);
        Assert.Contains("setDefaultMediator gam", calls);
        Assert.Contains("setEnvironment staging", calls);
        Assert.Contains("initializeAuthManager", calls);
        Assert.Contains(Asked, static path => path.StartsWith("/adEngine-staging/", StringComparison.Ordinal));
        Assert.Equal((false, false, true, true, true), (
            Facade.DevelopmentModeEnabled, Facade.ContinueLoadingI12Enabled, Facade.AutomatedInAppPurchaseTrackingEnabled, Facade.NetworksTestModeEnabled,
            Facade.IsExtendedCallbacksEnabled));

        void Choose(int list, string choice)
        {
            // The entries of an open list are buttons, so Press can find them by caption. The
            // pauses let the list open and close.
            Scene.FindAll<DropDown>()[list].Open();
            Host.Run(0.3);
            Press(choice);
            Host.Run(0.3);
        }
    }

    [Fact]
    public void ChoicesThatNobodyKnowsChangeNothing()
    {
        Preferences.SetText("QADE.Mediator", "nobody");
        Preferences.SetText("QADE.EnvironmentDropDownValue", "moon");
        QADEUISettingsManager.SetSettingsFromPrefs();
        // An unknown environment leaves the value at production instead of failing.
        Assert.Equal(QAPEnvironment.production, Facade.Environment);
        Begin();
        Open();
        Console.OnSettingsButtonPressed();
        // An index of -1 means that no entry is selected, because neither stored name is in its
        // list.
        Assert.Equal((-1, -1), (Console.settingsManager.MediatorType, Console.settingsManager.QAPEnvironment));
    }

    [Fact]
    public void TheLastImpressionIsShownWithWhatItHasEarned()
    {
        Begin();
        var isTracked = false;
        // Registered before the ad is shown, because the impression is reported some time after
        // "Show".
        Facade.OnDidTrackImpressionData.AddListener(_ => isTracked = true);
        Open("Interstitial");
        Commons.ShowAutomationDialog = false;
        Press("Precache");
        Press("Show");
        Await(() => isTracked);
        Host.Run(1);
        Press("Last impression");
        var shown = Shown();
        Assert.Contains("TEST_I12", shown);
        // This is 0.0015 in exponential notation. Contains compares whole fields of the array, so
        // the text has to match exactly.
        Assert.Contains("1.500000E-003", shown);
        Assert.Contains("USD", shown);
        Assert.Contains("TEST_I12_SHOW_BUTTON", shown);

        // No banner was seen yet.
        Console.OnBackButtonPressed();
        // The first step back leaves the sheet, the second the panel of the interstitial. Then the
        // list is visible again and "Banner" can be chosen without reopening the console.
        Console.OnBackButtonPressed();
        Host.RunFrames(2);
        Choose("Banner");
        Press("Last impression");
        // The last impression is kept for each kind of ad, so that of the interstitial must not
        // appear here.
        Assert.DoesNotContain("TEST_I12", Shown());

        static string[] Shown() => [.. Console.impressionDataPanel.GetAllInChildren<TextField>().Select(static field => field.Text)];
    }

    /// <summary>Somebody else may have signed in since the last look.</summary>
    [Fact]
    public void TheSheetOfAdNetworksSaysWhoThePlayerIs()
    {
        Open();
        // Before any start neither id is known.
        Assert.Equal(("N/A", "N/A"), Look());
        Facade.SetUserPlayerId("123");
        PlatformServices.Java.Register(Plugin, new KnowingPlugin(PlatformServices.Java.GetClass(Plugin)));
        // Makes the SDK ask the plug-in again, which now gives an anonymous id.
        NativeInterface.Initialize();
        Assert.Equal(("18:123", "anna"), Look());
        Facade.Object.Destroy();
        // The player's id goes with the destroyed object, while the anonymous id still comes from
        // the plug-in.
        Assert.Equal(("N/A", "anna"), Look());

        (string Player, string Anonymous) Look()
        {
            // The same button opens and closes the sheet. Closing it after each look means that
            // the next one is filled with current values.
            Console.OnAdNetworksInfoButtonPressed();
            Host.RunFrames();
            var seen = (Value("Player"), Value("Anonymous id"));
            Console.OnAdNetworksInfoButtonPressed();
            return seen;
        }

        // Each row is an object named after its caption. Its first label is the caption and its
        // second the value.
        static string Value(string caption) => SceneObject.Find(caption)!.GetAllInChildren<Label>()[1].Text;
    }

    /// <summary>Only who owns the consent platform may say when its decisions count.</summary>
    [Theory]
    [InlineData(true, "Signalled the CMP that the player is not subject to GDPR", false)]
    [InlineData(false, "Signalling the CMP that the player is not subject to GDPR can only be done when CMP Passive Mode is enabled", true)]
    public void SignalsGoOnlyToAPassivePlatform(bool isPassive, string expected, bool isSubject)
    {
        Begin(new QadeContext(null, "2.18.4", isPassive));
        // Starts with a player who is subject to GDPR, so the final check shows whether the signal
        // has changed that.
        AdsRunnerBase.ApplyConsent("{}", true);
        Open();
        Console.OnPrivacyDataButtonPressed();
        Host.Run(0.5);
        Press("Not subject to GDPR");
        // The toast tells the tester the outcome in both cases, and the state of the ads confirms
        // it: false if the platform is passive, otherwise still true.
        Assert.Equal(expected, UIToastManager.Instance!.messageLabel.Text);
        Assert.Equal(isSubject, Ads.IsSubjectToGdpr);
    }

    private sealed class KnowingPlugin(JavaClass plugin) : JavaClass
    {
        /// <summary>
        /// Answers this one question itself and leaves the rest to the wrapped class.
        /// </summary>
        public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) =>
            method == "getAnonymousQid" ? "anna" : plugin.Invoke(method, arguments);
    }

    /// <summary>Notes what is asked of the plug-in, with its first text.</summary>
    private sealed class CallRecorder(JavaClass plugin, List<string> calls) : JavaClass
    {
        public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
        {
            // A call with "gam" as first argument is noted as "setDefaultMediator gam". If there
            // are no arguments or the first is not a text, only the method's name is noted.
            calls.Add(arguments is [string text, ..] ? $"{method} {text}" : method);
            return plugin.Invoke(method, arguments);
        }
    }
}
