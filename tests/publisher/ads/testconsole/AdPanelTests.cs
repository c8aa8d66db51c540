/*
 * Leads each kind of ad through its panel in the console and checks the buttons, dialogs, log
 * lines and ads that result. A test starts a session, opens the console at a path of menu entries,
 * and then mostly works through PressButton, which taps a button and waits until the panel has
 * reacted. Results are read from the scene, from AdManager and SimulatedAds, and from the engine's
 * messages in _log. The session has to run before the console opens, and settings that influence a
 * step are made before that step.
 */
using System.Numerics;
using Backend;
using Kit;
using Nexo;
using Outside.Advertising;
using Quenza.Ads;
using Quenza.Ads.TestConsole;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>Tests the panels in which testers create, load and show the ad of a slot.</summary>
public sealed class AdPanelTests : AdConsoleTestBase
{
    /// <summary>
    /// The order matters, because GetEnabledButtons lists captions in this order. An expected text
    /// such as "Hide Show" could never match, while "Show Hide" can.
    /// </summary>
    private static readonly string[] StepCaptions = ["Create", "Load", "Precache", "Show", "Hide", "Dispose"];
    private readonly List<string> _log = [];

    /// <summary>
    /// xUnit creates a new instance for each test case, so every case begins with an empty log and
    /// collects messages from before its session starts.
    /// </summary>
    public AdPanelTests() => EngineConsole.MessageLogged += (message, _, _) => _log.Add(message);

    /// <summary>Each step enables only the buttons that are useful after it.</summary>
    /// <param name="expectedSteps">The buttons to press in order, each with the buttons that are enabled afterwards.</param>
    [Theory]
    [InlineData(
        "Rewarded/One slot",
        "Precache Show Dispose", "Precache: Show Dispose", "Show: Dispose", "Dispose: Create", "Create: Precache Show Dispose")]
    [InlineData("Interstitial", "Precache Show Dispose", "Precache: Show Dispose", "Show: Dispose", "Dispose: Create")]
    [InlineData("Prestitial", "Precache Show Dispose", "Precache: Show Dispose", "Show: Dispose", "Dispose: Create")]
    [InlineData("Banner", "Create", "Create: Show", "Show: Hide Dispose", "Hide: Show Dispose", "Dispose: Create")]
    [InlineData("Custom content", "Load Dispose", "Load: Load Dispose", "Dispose: Load")]
    [InlineData(
        "Placements/One",
        "Create", "Create: Precache Show", "Precache: Show Dispose", "Show: Show Hide Dispose", "Hide: Show Dispose", "Dispose: Create")]
    public void EachStepEnablesTheNextButtons(string path, string initialButtons, params string[] expectedSteps)
    {
        StartSessionAndWait();
        // "Rewarded/One slot" becomes two entries, which are selected one after the other. A path
        // without a slash is a single entry.
        OpenConsoleWithoutDialogs(path.Split('/'));
        // Has an effect only in the case "Placements/One". The name is entered before the first
        // check, so that the initial buttons already reflect it.
        SetSurfaceName("gate");
        Assert.Equal(initialButtons, GetEnabledButtons());

        foreach (var expectedStep in expectedSteps)
        {
            // For "Precache: Show Dispose" this is "Precache", the button to press. The whole text
            // is then compared with the caption and the enabled buttons, so a failure also tells
            // which step went wrong.
            var caption = expectedStep.Split(':')[0];
            PressButton(caption);
            Assert.Equal(expectedStep, $"{caption}: {GetEnabledButtons()}");
        }

        static string GetEnabledButtons()
        {
            // A button without a label adds null, which matches no caption. The set also merges
            // buttons that share a caption.
            var enabledCaptions = Scene.FindAll<Button>()
                .Where(static button => button.IsInteractable)
                .Select(static button => button.Object.GetInChildren<Label>()?.Text)
                .ToHashSet();
            return string.Join(' ', StepCaptions.Where(enabledCaptions.Contains));
        }
    }

    /// <summary>The toggle for the full width is off whenever the panel opens.</summary>
    [Fact]
    public void ABannerCanFillTheScreenWidth()
    {
        StartSessionAndWait();
        // The second round proves the reset: the first one leaves the toggle on, yet it must be
        // off when the panel opens again.
        for (var i = 0; i < 2; i++)
        {
            OpenConsoleWithoutDialogs("Banner");
            var fullWidthToggle = AdConsole.bannerAdPanel.GetAllInChildren<Toggle>().Single();
            Assert.False(fullWidthToggle.IsOn);

            ShowNewBanner();
            Assert.False(FillsScreenWidth());

            fullWidthToggle.Click();
            ShowNewBanner();
            Assert.True(FillsScreenWidth());

            AdConsole.OnBackButtonPressed();
            WaitForPluginAndAnimations();
        }

        void ShowNewBanner()
        {
            // A banner left from the previous call is destroyed first, so the one that is measured
            // was created with the current state of the toggle. Create is called on the manager,
            // which works whether or not the Create button is enabled.
            AdManager.DestroyBannerAd(BannerSlot);
            AdConsole.bannerAdPanel.GetInChildren<QADEUIBannerManager>()!.Create();
            PressButton("Show");
        }

        // The width is rounded down to whole density-independent pixels.
        static bool FillsScreenWidth()
        {
            // The tolerance is one density-independent pixel. On a screen of 1080 pixels, 1080 /
            // 2.625 = 411.4 is rounded down to 411, which gives 1078.875 pixels and still exceeds
            // 1080 - 2.625 = 1077.375.
            const double PixelsPerDp = 2.625;
            return Banner!.Size.X > Screen.Width - PixelsPerDp;
        }
    }

    /// <summary>Some ad types do not report that no ad was ready, so the console must explain what to do.</summary>
    [Theory]
    [InlineData("Rewarded", "One slot")]
    [InlineData("Interstitial")]
    [InlineData("Prestitial")]
    public void ShowingAnAdTooEarlyExplainsTheNextSteps(params string[] path)
    {
        StartSessionAndWait();
        OpenConsoleWithoutDialogs(path);
        // The panel has already created an ad on opening, but nothing has been precached, so there
        // is nothing to show yet.
        PressButton("Show");
        Assert.Contains(
            Scene.FindAll<Label>(), static label => label.Text.EndsWith("Dispose it, then create a new one.", StringComparison.Ordinal));

        // These are the steps that the message recommends. The check before each press, including
        // the last, proves that no ad appears until the final "Show".
        foreach (var caption in new[] { "Dispose", "Create", "Precache", "Show" })
        {
            Assert.Empty(SimulatedAds.ShownAds);

            PressButton(caption);
        }

        Assert.Single(SimulatedAds.ShownAds);
    }

    [Fact]
    public void ALoadedAdIsReportedToTheTesterAndShowsItsIcon()
    {
        StartSessionAndWait();
        // Dialogs stay enabled here, because the text of one is checked below.
        OpenConsole("Rewarded", "One slot");
        PressButton("Precache");
        Assert.StartsWith("Ad Loaded.  loadedAdDetails {", UIDialogManager.Instance!.messageLabel.Text, StringComparison.Ordinal);

        UIDialogManager.Instance.DismissDialog();
        var icon = AdConsole.rewardedAdPanel.GetInChildren<QADEUIRewardedManager>()!.brandedHud;
        // The icon is fetched separately and can arrive after the dialog. Its sprite may be read
        // only once it is visible, so the test waits for that first.
        RunUntil(() => icon.Object.ActiveInHierarchy);

        const int IconSizeOnServer = 96;
        // Equal sizes show that the texture is the downloaded picture at its full resolution.
        Assert.Equal(IconSizeOnServer, icon.Sprite!.Texture.Width);
        Assert.Equal(IconSizeOnServer, icon.Sprite.Texture.Height);
    }

    [Fact]
    public void AWatchedVideoIsReportedToTheTester()
    {
        StartSessionAndWait();
        // The assertions at the end read the logger's lines from _log, so the level is set before
        // the panel does anything.
        AdLogger.AdLogLevel = AdLogger.LogLevel.Info;
        OpenConsole("Rewarded", "One slot");
        PressButton("Precache");
        // The dialog about the loaded ad would otherwise lie over the "Show" button.
        UIDialogManager.Instance!.DismissDialog();
        PressButton("Show");
        // The surface is the slot's name followed by "_SHOW_BUTTON", here TEST_RWD_SHOW_BUTTON.
        Assert.Contains("QADEUIRewardedManager: HandleAdDismissed Ad dismissed with credit. At surface: 'TEST_RWD_SHOW_BUTTON'", _log);
        Assert.Equal(
            "Credit Validation adSlot TEST_RWD for surface TEST_RWD_SHOW_BUTTON Success: VIDEO = 1",
            UIDialogManager.Instance.messageLabel.Text);
        // The comparison is exact, so the longer text of the dialog, which also ends in "VIDEO =
        // 1", does not satisfy it. The panel needs a label of its own.
        Assert.Contains(Scene.FindAll<Label>(), static label => label.Text == "Reward: VIDEO = 1");

        // The signature proves that the player has earned the reward, so it must not be logged.
        Assert.DoesNotContain(_log, static line => line.Contains("ValiditySignature: practice", StringComparison.Ordinal));
    }

    /// <summary>
    /// Both kinds of fault must lead to the same result: a line in the log and no icon.
    /// </summary>
    [Theory]
    [InlineData(FaultKind.Refusing)]
    [InlineData(FaultKind.Broken)]
    public void AMissingImageIsLogged(FaultKind faultKind)
    {
        StartSessionAndWait();
        AdLogger.AdLogLevel = AdLogger.LogLevel.Info;
        // The fault has to be in place before "Precache", which triggers the download. It concerns
        // only the address of the picture, so the ad itself can still load.
        Backend.Faults.Add(new Fault(faultKind) { Address = "offer.png" });
        OpenConsole("Interstitial");
        PressButton("Precache");

        // Only the beginning is compared, because the error text after it may depend on the kind
        // of fault.
        const string ErrorStart = "Retrieve Image URL https://api.quenza.example/adEngine/offer.png. Error: ";
        RunUntil(() => _log.Exists(static line => line.StartsWith(ErrorStart, StringComparison.Ordinal)));
        // Checked after the error was logged, when the download is over. Earlier, a hidden icon
        // would prove nothing.
        Assert.False(AdConsole.interstitialAdPanel.GetInChildren<QADEUIInterstitialManager>()!.brandedHud.Object.ActiveInHierarchy);
    }

    /// <summary>Two ads can have the same slot but different types.</summary>
    [Fact]
    public void EventsOfOtherAdsAreIgnored()
    {
        StartSessionAndWait();
        AdLogger.AdLogLevel = AdLogger.LogLevel.Info;
        OpenConsole("Prestitial");
        // The first ad has the panel's type but another slot, the second has the panel's slot but
        // another type. A panel that compared only one of the two would report one of these ads.
        AdManager.PrecachePrestitialAd("other");
        AdManager.PrecacheRewardedAd(PrestitialSlot);
        WaitForPluginAndAnimations();
        // Lines of the panel's manager begin with its class name, as
        // AWatchedVideoIsReportedToTheTester shows for rewarded ads.
        Assert.DoesNotContain(_log, static line => line.StartsWith("QADEUIPrestitialManager", StringComparison.Ordinal));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ClosingAPanelCanDestroyItsAd(bool destroysAdOnExit)
    {
        // No button is pressed to create the ad, because this panel creates it when it opens.
        StartSessionAndWait();
        OpenConsole("Interstitial");
        // Set while the panel is open, since the choice takes effect when the panel closes.
        Commons.DestroyOnExitEnabled = destroysAdOnExit;
        AdConsole.OnBackButtonPressed();
        // If the setting is on, the ad must be gone after closing, and if it is off, the ad must
        // still exist.
        Assert.Equal(!destroysAdOnExit, AdManager.IsInterstitialAdExists(InterstitialSlot));
    }

    /// <summary>
    /// The width is entered in density-independent pixels, each of which has 2.625 pixels. If an entry is invalid, no banner is created.
    /// </summary>
    /// <param name="expectedArea">
    /// The position from the upper left corner, the width and the height, all in pixels, or an empty string if there is no banner.
    /// </param>
    [Theory]
    [InlineData("320", "", "", "120 1789 840 131")]
    [InlineData("100", "30", "40", "30 40 262 131")]
    [InlineData("100", "30", "", "")]
    [InlineData("wide", "", "", "")]
    public void ABannerUsesTheEnteredSizeAndPositionEvenAfterARotation(string width, string x, string y, string expectedArea)
    {
        StartSessionAndWait();
        OpenConsoleWithoutDialogs("Banner");
        var panel = AdConsole.bannerAdPanel.GetInChildren<QADEUIBannerManager>()!;
        // Only the width is converted: 320 gives 320 * 2.625 = 840 pixels and 100 gives 262.5, of
        // which 262 remain. The position 30, 40 is used in pixels as it stands. Without a position
        // the console picks one, but an X without a Y is invalid, as is a width that is not a
        // number.
        panel.adWidthInputField.Text = width;
        panel.positionXInputField.Text = x;
        panel.positionYInputField.Text = y;
        PressButton("Create");
        // Pressed in the invalid cases too. FindButton does not ask whether the button is enabled,
        // so the test can go on and find that there is no banner.
        PressButton("Show");
        Assert.Equal(expectedArea, GetBannerArea());

        Screen.Orientation = ScreenOrientation.LandscapeLeft;
        WaitForPluginAndAnimations();
        // The area is compared in pixels again, so neither the size nor the distance from the
        // upper left corner may change in landscape.
        Assert.Equal(expectedArea, GetBannerArea());

        // The anchored Y is negative below the upper edge, so its sign is turned to count
        // downwards. The invariant format keeps the text independent of the computer's culture.
        static string GetBannerArea() => Banner == null
            ? ""
            : FormattableString.Invariant($"{Banner.AnchoredPosition.X} {-Banner.AnchoredPosition.Y} {Banner.Size.X} {Banner.Size.Y}");
    }

    [Fact]
    public void EachOfSeveralSlotsHasItsOwnButtons()
    {
        StartSessionAndWait();
        // Only the outcome of loading is replaced, and it must happen before the slot is
        // precached.
        ChangeAdSettings(static settings => settings with { Load = AdOutcome.Failed });
        OpenConsole("Rewarded", "Several slots");
        var panel = AdConsole.rewardedAdMultiplePanel.GetInChildren<QADEUIRewardedMultipleAdSlotManager>()!;
        // Slots are counted from zero, so index 1 belongs to TEST_RWD_2.
        const int SecondSlot = 1;
        // The manager is called directly, because FindButton takes the last button with a caption,
        // and that can belong to another slot.
        panel.CreateRewardAd(SecondSlot);
        panel.PrecacheRewardAd(SecondSlot);
        WaitForPluginAndAnimations();
        // The caption contains the state of the slot, which makes the button distinguishable from
        // those of the others. It stays enabled after a failure so that the tester can try again.
        Assert.True(FindButton("Precache (Failed)").IsInteractable);

        ChangeAdSettings(static settings => settings with { Load = AdOutcome.Succeeded });
        PressButton("Precache (Failed)");
        Assert.True(FindButton("Show (Loaded)").IsInteractable);
        Assert.True(AdManager.IsRewardedAdAvailable("TEST_RWD_2"));

        // There are only three slots, so this call has no effect.
        const int MissingSlot = 7;
        panel.CreateRewardAd(MissingSlot);

        // This panel does not destroy its ads when it closes.
        AdConsole.OnBackButtonPressed();
        Assert.True(AdManager.IsRewardedAdExists("TEST_RWD_2"));
    }

    [Fact]
    public void OffersShowTheirContentUntilTheyAreDisposed()
    {
        StartSessionAndWait();
        OpenConsole("Custom content");
        PressButton("Load");
        OpenFirstOffer();
        Assert.Contains(Scene.FindAll<Label>(), static label => label.Text.StartsWith("{\"title\":", StringComparison.Ordinal));

        PressButton("Dispose");
        // Disposing must remove both the list of offers in the scene and the content in AdManager.
        Assert.Empty(Scene.FindAll<QADECell>());
        Assert.False(AdManager.IsCustomContentExists("TEST_CC"));
    }

    [Fact]
    public void TestersCanTrackAClickOnAnOffer()
    {
        StartSessionAndWait();
        OpenConsole("Custom content");
        PressButton("Load");
        OpenFirstOffer();
        // Single also requires that the opened offer has exactly one text field. The address is
        // entered before the button that reports it is pressed.
        Scene.FindAll<TextField>().Single().Text = "https://www.quenza.example/legal/ads";
        WaitForPluginAndAnimations();
        PressButton("Only track it");
        Assert.Contains(
            SimulatedAds.Events, static description => description.StartsWith("trackClickedCustomContent", StringComparison.Ordinal));
    }

    /// <summary>In automatic mode, the icon disappears while something covers its position.</summary>
    [Fact]
    public void APlacementCanRunAutomatically()
    {
        StartSessionAndWait();
        OpenConsoleWithoutDialogs("Placements", "One");
        var panel = Scene.FindAll<QADEUIDAPManager>().Single();
        var automaticModeToggle = panel.automaticModeToggle!;

        // Automatic mode needs a surface name.
        automaticModeToggle.Click();
        Assert.False(automaticModeToggle.IsOn);

        SetSurfaceName("gate");
        automaticModeToggle.Click();
        WaitForPluginAndAnimations();
        // The icon must lie exactly over the placeholder in the panel, which is compared by the
        // centres of both on the screen.
        Assert.Equal(GetCentre(panel.dapReference), GetCentre(FindIcon()!));

        // The settings cover the whole console.
        AdConsole.OnSettingsButtonPressed();
        WaitForPluginAndAnimations();
        Assert.Null(FindIcon());

        AdConsole.OnBackButtonPressed();
        WaitForPluginAndAnimations();
        Assert.NotNull(FindIcon());

        automaticModeToggle.Click();
        WaitForPluginAndAnimations();
        Assert.Null(FindIcon());
        // Switching automatic mode off must also destroy the ad, not merely take its icon away.
        Assert.False(AdManager.IsDAPExists(PlacementSlot, "gate"));

        // Returns null only if the object is missing. The icon itself is its first child.
        static UiTransform? FindIcon() => SceneObject.Find("placement")?.GetChild(0).Get<UiTransform>();

        // Rounding to whole pixels keeps small fractions from the layout from failing the
        // comparison.
        static Vector2 GetCentre(UiTransform transform) => Vector2.Round(transform.ToScreen(transform.Area).Center);
    }

    /// <summary>
    /// Needs a loaded list, since index 0 fails on an empty one. It does not wait afterwards, so
    /// callers do so if they need it.
    /// </summary>
    private static void OpenFirstOffer() => Scene.FindAll<QADECell>()[0].OnCellSelectionButtonPushed();

    /// <summary>Enters the surface name if the panel has a field for it. Only the panels of placements do.</summary>
    private static void SetSurfaceName(string name)
    {
        // The pattern matches only if there is exactly one such manager. With none, as in the
        // other panels, nothing happens.
        if (Scene.FindAll<QADEUIDAPManager>() is [var panel])
        {
            panel.surfaceNameInputField!.Text = name;
        }
    }
}
