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
    private static readonly string[] Captions = ["Create", "Load", "Precache", "Show", "Hide", "Dispose"];
    private readonly List<string> _log = [];

    public AdPanelTests() => EngineConsole.MessageLogged += (message, _, _) => _log.Add(message);

    /// <summary>Each step enables only the buttons that are useful after it.</summary>
    [Theory]
    [InlineData("Rewarded/One slot", "Precache Show Dispose", "Precache: Show Dispose", "Show: Dispose", "Dispose: Create", "Create: Precache Show Dispose")]
    [InlineData("Interstitial", "Precache Show Dispose", "Precache: Show Dispose", "Show: Dispose", "Dispose: Create")]
    [InlineData("Prestitial", "Precache Show Dispose", "Precache: Show Dispose", "Show: Dispose", "Dispose: Create")]
    [InlineData("Banner", "Show", "Show: Hide Dispose", "Hide: Show Dispose", "Dispose: Create")]
    [InlineData("Custom content", "Load Dispose", "Load: Load Dispose", "Dispose: Load")]
    [InlineData("Placements/One", "Create", "Create: Precache Show", "Precache: Show Dispose", "Show: Show Hide Dispose", "Hide: Show Dispose", "Dispose: Create")]
    public void EachStepEnablesTheNextButtons(string path, string first, params string[] steps)
    {
        StartSessionAndWait();
        OpenConsole(path.Split('/'));
        Commons.ShowAutomationDialog = false;
        SetSurfaceName("gate");
        Assert.Equal(first, GetEnabledCaptions());

        foreach (var step in steps)
        {
            var caption = step.Split(':')[0];
            PressButton(caption);
            Host.Run(0.5);
            Assert.Equal(step, $"{caption}: {GetEnabledCaptions()}");
        }

        static string GetEnabledCaptions() => string.Join(' ', Captions.Where(static caption =>
            Scene.FindAll<Button>().Exists(button => button.IsInteractable && button.Object.GetInChildren<Label>()?.Text == caption)));
    }

    /// <summary>The banner may be narrower than the screen by less than one density-independent pixel.</summary>
    [Fact]
    public void ABannerCanFillTheScreenWidth()
    {
        StartSessionAndWait();
        Commons.ShowAutomationDialog = false;
        var widths = new List<bool>();
        for (var round = 0; round < 2; round++)
        {
            OpenConsole("Banner");
            var toggle = AdConsole.bannerAdPanel.GetAllInChildren<Toggle>().Single();
            Assert.False(toggle.IsOn);

            RecordWidth();
            toggle.Click();
            RecordWidth();
            AdConsole.OnBackButtonPressed();
            Host.RunFrames(2);
        }

        Assert.Equal([false, true, false, true], widths);

        void RecordWidth()
        {
            AdManager.DestroyBannerAd("TEST_BAN");
            AdConsole.bannerAdPanel.GetInChildren<QADEUIBannerManager>()!.Create();
            PressButton("Show");
            Host.Run(0.5);
            widths.Add(SceneObject.Find("banner")!.GetChild(0).Get<Rectangle>()!.Size.X > Screen.Width - 3);
        }
    }

    /// <summary>Some ad types do not report that no ad was ready, so the console must explain what to do.</summary>
    [Theory]
    [InlineData("Rewarded", "One slot")]
    [InlineData("Interstitial")]
    [InlineData("Prestitial")]
    public void ShowingAnAdTooEarlyExplainsTheNextStep(params string[] path)
    {
        StartSessionAndWait();
        OpenConsole(path);
        Commons.ShowAutomationDialog = false;
        PressButton("Show");
        Host.Run(0.5);
        Assert.Contains(
            Scene.FindAll<Label>(), static label => label.Text.EndsWith("Dispose it, then create a new one.", StringComparison.Ordinal));

        foreach (var step in new[] { "Dispose", "Create", "Precache", "Show" })
        {
            Assert.Empty(SimulatedAds.ShownAds);

            PressButton(step);
            Host.Run(0.5);
        }

        Assert.Single(SimulatedAds.ShownAds);
    }

    [Fact]
    public void AWatchedVideoIsReportedToTheTester()
    {
        StartSessionAndWait();
        AdLogger.AdLogLevel = AdLogger.LogLevel.Info;
        OpenConsole("Rewarded", "One slot");
        PressButton("Precache");
        Assert.StartsWith("Ad Loaded.  loadedAdDetails {", UIDialogManager.Instance!.messageLabel.Text, StringComparison.Ordinal);

        UIDialogManager.Instance.DismissDialog();
        var image = AdConsole.rewardedAdPanel.GetInChildren<QADEUIRewardedManager>()!.brandedHud;
        RunUntil(() => image.Object.ActiveInHierarchy);
        Assert.Equal(96, image.Sprite!.Texture.Width);
        Assert.Equal(96, image.Sprite.Texture.Height);

        PressButton("Show");
        Host.Run(1);
        Assert.Contains("QADEUIRewardedManager: HandleAdDismissed Ad dismissed with credit. At surface: 'TEST_RWD_SHOW_BUTTON'", _log);
        Assert.Equal(
            "Credit Validation adSlot TEST_RWD for surface TEST_RWD_SHOW_BUTTON Success: VIDEO = 1",
            UIDialogManager.Instance.messageLabel.Text);
        Assert.Contains(Scene.FindAll<Label>(), static label => label.Text == "Reward: VIDEO = 1");
        Assert.DoesNotContain(_log, static line => line.Contains("ValiditySignature: practice", StringComparison.Ordinal));
    }

    [Theory]
    [InlineData(FaultKind.Refusing)]
    [InlineData(FaultKind.Broken)]
    public void AMissingImageIsLogged(FaultKind kind)
    {
        StartSessionAndWait();
        AdLogger.AdLogLevel = AdLogger.LogLevel.Info;
        Backend.Faults.Add(new Fault(kind) { Address = "offer.png" });
        OpenConsole("Interstitial");
        PressButton("Precache");

        const string ErrorStart = "Retrieve Image URL https://api.quenza.example/adEngine/offer.png. Error: ";
        RunUntil(() => _log.Exists(static line => line.StartsWith(ErrorStart, StringComparison.Ordinal)));
        Assert.False(AdConsole.interstitialAdPanel.GetInChildren<QADEUIInterstitialManager>()!.brandedHud.Object.ActiveInHierarchy);
    }

    [Fact]
    public void EventsOfOtherSlotsAreIgnored()
    {
        StartSessionAndWait();
        AdLogger.AdLogLevel = AdLogger.LogLevel.Info;
        OpenConsole("Prestitial");
        AdManager.PrecachePrestitialAd("other");
        AdManager.PrecacheRewardedAd("TEST_PRE");
        Host.Run(1);
        Assert.DoesNotContain(_log, static line => line.StartsWith("QADEUIPrestitialManager", StringComparison.Ordinal));
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void ClosingAPanelCanDestroyItsAd(bool destroysOnExit, bool expected)
    {
        StartSessionAndWait();
        OpenConsole("Interstitial");
        Commons.DestroyOnExitEnabled = destroysOnExit;
        AdConsole.OnBackButtonPressed();
        Assert.Equal(expected, AdManager.IsInterstitialAdExists("TEST_I12"));
    }

    [Theory]
    [InlineData("320", "", "", "120 1789 840 131")]
    [InlineData("100", "30", "40", "30 40 262 131")]
    [InlineData("100", "30", "", "")]
    [InlineData("wide", "", "", "")]
    public void ABannerUsesTheEnteredSizeAndPosition(string width, string x, string y, string expected)
    {
        StartSessionAndWait();
        OpenConsole("Banner");
        Commons.ShowAutomationDialog = false;
        PressButton("Show");
        PressButton("Dispose");
        var panel = AdConsole.bannerAdPanel.GetInChildren<QADEUIBannerManager>()!;
        panel.adWidthInputField.Text = width;
        panel.positionXInputField.Text = x;
        panel.positionYInputField.Text = y;
        PressButton("Create");
        PressButton("Show");
        Host.Run(0.5);
        Assert.Equal(expected, GetBannerArea());

        // The banner is shown again after a rotation of the device.
        Screen.Orientation = ScreenOrientation.LandscapeLeft;
        Host.Run(0.5);
        Assert.Equal(expected, GetBannerArea());

        static string GetBannerArea() => SceneObject.Find("banner")?.GetChild(0).Get<Rectangle>() is { } strip
            ? FormattableString.Invariant($"{strip.AnchoredPosition.X} {-strip.AnchoredPosition.Y} {strip.Size.X} {strip.Size.Y}")
            : "";
    }

    [Fact]
    public void EachOfSeveralSlotsHasItsOwnButtons()
    {
        StartSessionAndWait();
        ChangeAdSettings(static settings => settings with { Load = AdOutcome.Failed });
        OpenConsole("Rewarded", "Several slots");
        var panel = AdConsole.rewardedAdMultiplePanel.GetInChildren<QADEUIRewardedMultipleAdSlotManager>()!;
        panel.CreateRewardAd(1);
        panel.PrecacheRewardAd(1);
        Host.Run(0.5);
        Assert.True(FindButton("Precache (Failed)").IsInteractable);

        ChangeAdSettings(static settings => settings with { Load = AdOutcome.Succeeded });
        PressButton("Precache (Failed)");
        Host.Run(0.5);
        Assert.True(FindButton("Show (Loaded)").IsInteractable);
        Assert.True(AdManager.IsRewardedAdAvailable("TEST_RWD_2"));

        panel.CreateRewardAd(7);

        AdConsole.OnBackButtonPressed();
        Assert.True(AdManager.IsRewardedAdExists("TEST_RWD_2"));
    }

    [Fact]
    public void OffersShowTheirContent()
    {
        StartSessionAndWait();
        OpenConsole("Custom content");
        PressButton("Load");
        Host.Run(0.5);
        Scene.FindAll<QADECell>()[0].OnCellSelectionButtonPushed();
        Assert.Contains(Scene.FindAll<Label>(), static label => label.Text.StartsWith("{\"title\":", StringComparison.Ordinal));

        Scene.FindAll<TextField>().Single().Text = "https://www.quenza.example/legal/ads";
        Host.Run(0.5);
        PressButton("Only track it");
        Assert.Contains(SimulatedAds.Events, static message => message.StartsWith("trackClickedCustomContent", StringComparison.Ordinal));

        PressButton("Dispose");
        Assert.Empty(Scene.FindAll<QADECell>());
        Assert.False(AdManager.IsCustomContentExists("TEST_CC"));
    }

    /// <summary>In automatic mode, the icon disappears while something covers its position.</summary>
    [Fact]
    public void APlacementCanRunAutomatically()
    {
        StartSessionAndWait();
        OpenConsole("Placements", "One");
        Commons.ShowAutomationDialog = false;
        var panel = Scene.FindAll<QADEUIDAPManager>().Single();
        panel.frameToggle!.Click();
        Assert.False(panel.frameToggle.IsOn);

        SetSurfaceName("gate");
        panel.frameToggle.Click();
        Host.Run(1);
        Assert.NotNull(SceneObject.Find("placement"));
        Assert.Equal(GetCentre(panel.dapReference), GetCentre(SceneObject.Find("placement")!.GetChild(0).Get<Rectangle>()!));

        AdConsole.OnSettingsButtonPressed();
        Host.RunFrames(3);
        Assert.Null(SceneObject.Find("placement"));

        AdConsole.OnBackButtonPressed();
        Host.RunFrames(3);
        Assert.NotNull(SceneObject.Find("placement"));

        panel.frameToggle.Click();
        Host.RunFrames(3);
        Assert.Null(SceneObject.Find("placement"));
        Assert.False(AdManager.IsDAPExists("TEST_DAP", "gate"));

        static Vector2 GetCentre(Rectangle part) => Vector2.Round(part.ToScreen(part.Area).Center);
    }

    private static void SetSurfaceName(string name)
    {
        if (Scene.FindAll<QADEUIDAPManager>() is [var panel])
        {
            panel.surfaceNameInputField!.Text = name;
        }
    }
}
