/*
 * Follows the ad of a slot from creation to disposal in the panels of the console. Each test calls
 * Begin for a session, goes down the list with Open and then presses buttons. Press runs only a
 * few frames, so tests let more time pass with Host.Run or Await before they look at slower
 * results. What happened is read from the scene, from Facade and Ads, and from the messages
 * gathered in _log.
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

/// <summary>The panels in which the ad of a slot is led through its life.</summary>
public sealed class PanelTests : ConsoleTest
{
    /// <summary>
    /// Offered goes through the captions in this order, so the expected texts in the test data must
    /// keep to it.
    /// </summary>
    private static readonly string[] Captions = ["Create", "Load", "Precache", "Show", "Hide", "Dispose"];
    private readonly List<string> _log = [];

    /// <summary>
    /// Every test case gets its own instance from xUnit, and with it an empty list that is filled
    /// from the start of the session.
    /// </summary>
    public PanelTests() => EngineConsole.MessageLogged += (message, _, _) => _log.Add(message);

    /// <summary>Each step enables the buttons that make sense after it.</summary>
    [Theory]
    [InlineData("Rewarded/One slot", "Precache Show Dispose", "Precache: Show Dispose", "Show: Dispose", "Dispose: Create", "Create: Precache Show Dispose")]
    [InlineData("Interstitial", "Precache Show Dispose", "Precache: Show Dispose", "Show: Dispose", "Dispose: Create")]
    [InlineData("Prestitial", "Precache Show Dispose", "Precache: Show Dispose", "Show: Dispose", "Dispose: Create")]
    [InlineData("Banner", "Show", "Show: Hide Dispose", "Hide: Show Dispose", "Dispose: Create")]
    [InlineData("Custom content", "Load Dispose", "Load: Load Dispose", "Dispose: Load")]
    [InlineData("Placements/One", "Create", "Create: Precache Show", "Precache: Show Dispose", "Show: Show Hide Dispose", "Hide: Show Dispose", "Dispose: Create")]
    public void EachStepLeadsToTheNext(string path, string first, params string[] steps)
    {
        Begin();
        Open(path.Split('/'));
        // Switched off after opening and before the first press, because a dialog about an ad
        // event would lie over the buttons.
        Commons.ShowAutomationDialog = false;
        NameSurface("gate");
        Assert.Equal(first, Offered());
        foreach (var step in steps)
        {
            // From "Show: Hide Dispose" this takes "Show". The full text is compared after the
            // press.
            var caption = step.Split(':')[0];
            Press(caption);
            Host.Run(0.5);
            Assert.Equal(step, $"{caption}: {Offered()}");
        }

        // A caption counts once if at least one enabled button bears it, however many there are.
        // Disabled buttons are left out.
        static string Offered() => string.Join(' ', Captions.Where(static caption =>
            Scene.FindAll<Button>().Exists(button => button.IsInteractable && button.Object.GetInChildren<Label>()?.Text == caption)));
    }

    /// <summary>Less than one of the phone's units may be left over.</summary>
    [Fact]
    public void ABannerIsAsWideAsTheScreenWhereThatIsWanted()
    {
        Begin();
        Commons.ShowAutomationDialog = false;
        // Holds for each measured banner whether it fills the width. Two looks with the toggle off
        // and then on must give false, true, false, true, so the toggle has to be off again at the
        // second look.
        var widths = new List<bool>();
        for (var look = 0; look < 2; look++)
        {
            Open("Banner");
            var toggle = Console.bannerAdPanel.GetAllInChildren<Toggle>().Single();
            Assert.False(toggle.IsOn);
            Measure();
            toggle.Click();
            Measure();
            Console.OnBackButtonPressed();
            Host.RunFrames(2);
        }

        Assert.Equal([false, true, false, true], widths);

        void Measure()
        {
            // The banner is made anew for each measurement, so that it follows the toggle as it is
            // now. Removing one that does not exist has to be harmless.
            Facade.DestroyBannerAd("TEST_BAN");
            Console.bannerAdPanel.GetInChildren<QADEUIBannerManager>()!.Create();
            Press("Show");
            Host.Run(0.5);
            // Three pixels are a little more than one unit of 2.625 pixels. A banner of 411 units
            // has 1078.875 pixels, which is more than 1080 - 3 = 1077 on a screen of 1080.
            widths.Add(SceneObject.Find("banner")!.GetChild(0).Get<Rectangle>()!.Size.X > Screen.Width - 3);
        }
    }

    /// <summary>Not every kind reports that there was nothing to show.</summary>
    [Theory]
    [InlineData("Rewarded", "One slot")]
    [InlineData("Interstitial")]
    [InlineData("Prestitial")]
    public void WhoShowsAnAdTooEarlyLearnsHowToGoOn(params string[] path)
    {
        Begin();
        Open(path);
        Commons.ShowAutomationDialog = false;
        // Nothing was precached, so this press cannot show an ad and must lead to the hint
        // instead.
        Press("Show");
        Host.Run(0.5);
        Assert.Contains(Scene.FindAll<Label>(), static label => label.Text.EndsWith("Dispose it, then create a new one.", StringComparison.Ordinal));
        // Follows the advice of the hint. Since the list of shown ads is checked before each
        // press, only the last "Show" can have added the one that is counted at the end.
        foreach (var step in new[] { "Dispose", "Create", "Precache", "Show" })
        {
            Assert.Empty(Ads.ShownAds);
            Press(step);
            Host.Run(0.5);
        }

        Assert.Single(Ads.ShownAds);
    }

    [Fact]
    public void TheTesterHearsOfAWatchedVideo()
    {
        Begin();
        AdLogger.AdLogLevel = AdLogger.LogLevel.Info;
        Open("Rewarded", "One slot");
        Press("Precache");
        // The dialogs are left on in this test, because their text is what the tester hears.
        Assert.StartsWith("Ad Loaded.  loadedAdDetails {", UIDialogManager.Instance!.messageLabel.Text, StringComparison.Ordinal);
        UIDialogManager.Instance.DismissDialog();
        var picture = Console.rewardedAdPanel.GetInChildren<QADEUIRewardedManager>()!.brandedHud;
        // The picture comes later than the dialog, and its sprite is there only when it is
        // visible.
        Await(() => picture.Object.ActiveInHierarchy);
        Assert.Equal((96, 96), (picture.Sprite!.Texture.Width, picture.Sprite.Texture.Height));

        Press("Show");
        // Gives the video time to play and to be dismissed before the credit is looked for.
        Host.Run(1);
        Assert.Contains("QADEUIRewardedManager: HandleAdDismissed Ad dismissed with credit. At surface: 'TEST_RWD_SHOW_BUTTON'", _log);
        Assert.Equal("Credit Validation adSlot TEST_RWD for surface TEST_RWD_SHOW_BUTTON Success: VIDEO = 1", UIDialogManager.Instance.messageLabel.Text);
        Assert.Contains(Scene.FindAll<Label>(), static label => label.Text == "Reward: VIDEO = 1");
        // The signature vouches for the reward and must not reach the log. The line found above
        // shows that the log was being filled.
        Assert.DoesNotContain(_log, static line => line.Contains("ValiditySignature: practice", StringComparison.Ordinal));
    }

    [Theory]
    [InlineData(FaultKind.Refusing)]
    [InlineData(FaultKind.Broken)]
    public void AMissingPictureIsReported(FaultKind kind)
    {
        Begin();
        AdLogger.AdLogLevel = AdLogger.LogLevel.Info;
        // Must come before "Precache", which asks for the picture.
        World.Faults.Add(new Fault(kind) { Address = "offer.png" });
        Open("Interstitial");
        Press("Precache");
        // The text ends before the actual error, so that both kinds of fault fit.
        Await(() => _log.Exists(static line => line.StartsWith("Retrieve Image URL https://api.quenza.example/adEngine/offer.png. Error: ", StringComparison.Ordinal)));
        Assert.False(Console.interstitialAdPanel.GetInChildren<QADEUIInterstitialManager>()!.brandedHud.Object.ActiveInHierarchy);
    }

    /// <summary>An ad of another slot is none of the panel's business.</summary>
    [Fact]
    public void OnlyTheOwnSlotIsReported()
    {
        Begin();
        AdLogger.AdLogLevel = AdLogger.LogLevel.Info;
        Open("Prestitial");
        // One ad differs from the panel's only in its slot, the other only in its kind. Both must
        // be passed over.
        Facade.PrecachePrestitialAd("other");
        Facade.PrecacheRewardedAd("TEST_PRE");
        Host.Run(1);
        Assert.DoesNotContain(_log, static line => line.StartsWith("QADEUIPrestitialManager", StringComparison.Ordinal));
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void AnAdEndsWithItsPanelIfThatIsWanted(bool isWanted, bool expected)
    {
        // Opening the panel is enough to create the ad, so none of its buttons is needed here.
        Begin();
        Open("Interstitial");
        // Read when the panel closes, so it can still be changed while the panel is open.
        Commons.DestroyOnExitEnabled = isWanted;
        Console.OnBackButtonPressed();
        Assert.Equal(expected, Facade.IsInterstitialAdExists("TEST_I12"));
    }

    [Theory]
    [InlineData("320", "", "", "120 1789 840 131")]
    [InlineData("100", "30", "40", "30 40 262 131")]
    [InlineData("100", "30", "", "")]
    [InlineData("wide", "", "", "")]
    public void ABannerGoesWhereItIsTold(string width, string x, string y, string expected)
    {
        Begin();
        Open("Banner");
        Commons.ShowAutomationDialog = false;
        // The panel opens with a banner of its own, made before anything was entered. It has to go
        // first, and "Dispose" is offered only after "Show".
        Press("Show");
        Press("Dispose");
        var panel = Console.bannerAdPanel.GetInChildren<QADEUIBannerManager>()!;
        (panel.adWidthInputField.Text, panel.positionXInputField.Text, panel.positionYInputField.Text) = (width, x, y);
        Press("Create");
        Press("Show");
        Host.Run(0.5);
        // A width of 100 becomes 262 pixels, while the position 30, 40 stays as it is. With only
        // one coordinate or a width that is no number, no banner appears and the text is empty.
        Assert.Equal(expected, Place());

        // Who turns the device sees it again.
        Screen.Orientation = ScreenOrientation.LandscapeLeft;
        Host.Run(0.5);
        Assert.Equal(expected, Place());

        // Y counts upwards from the anchor, so it is negated to give the distance from the top. A
        // missing banner yields an empty text instead of an exception.
        static string Place() => SceneObject.Find("banner")?.GetChild(0).Get<Rectangle>() is { } strip
            ? FormattableString.Invariant($"{strip.AnchoredPosition.X} {-strip.AnchoredPosition.Y} {strip.Size.X} {strip.Size.Y}")
            : "";
    }

    [Fact]
    public void EachOfSeveralSlotsHasItsOwnButtons()
    {
        Begin();
        // Changes only how loading ends and leaves the other manners alone.
        Behave(static manners => manners with { Load = AdOutcome.Failed });
        Open("Rewarded", "Several slots");
        var panel = Console.rewardedAdMultiplePanel.GetInChildren<QADEUIRewardedMultipleAdSlotManager>()!;
        // Index 1 is the second slot, TEST_RWD_2. Calling the panel avoids the buttons of the
        // other slots, which can have the same caption.
        panel.CreateRewardAd(1);
        panel.PrecacheRewardAd(1);
        Host.Run(0.5);
        Assert.True(Find("Precache (Failed)").IsInteractable);
        Behave(static manners => manners with { Load = AdOutcome.Succeeded });
        // The caption with the state finds the button of this slot, and pressing it tries again,
        // now with loading allowed.
        Press("Precache (Failed)");
        Host.Run(0.5);
        Assert.True(Find("Show (Loaded)").IsInteractable);
        Assert.True(Facade.IsRewardedAdAvailable("TEST_RWD_2"));
        // There is no slot with this index. The call must neither throw nor disturb the second
        // slot.
        panel.CreateRewardAd(7);

        Console.OnBackButtonPressed();
        // This panel leaves its ads alive when it is closed.
        Assert.True(Facade.IsRewardedAdExists("TEST_RWD_2"));
    }

    [Fact]
    public void OffersShowWhatTheyAreMadeOf()
    {
        Begin();
        Open("Custom content");
        Press("Load");
        Host.Run(0.5);
        // Opens the first offer, so at least one must have been loaded by now.
        Scene.FindAll<QADECell>()[0].OnCellSelectionButtonPushed();
        Assert.Contains(Scene.FindAll<Label>(), static label => label.Text.StartsWith("{\"title\":", StringComparison.Ordinal));
        Scene.FindAll<TextField>().Single().Text = "https://www.quenza.example/legal/ads";
        Host.Run(0.5);
        Press("Only track it");
        Assert.Contains(Ads.Events, static told => told.StartsWith("trackClickedCustomContent", StringComparison.Ordinal));
        // Comes last, since the offer and its text field are needed until the click is tracked.
        Press("Dispose");
        Assert.Empty(Scene.FindAll<QADECell>());
        Assert.False(Facade.IsCustomContentExists("TEST_CC"));
    }

    /// <summary>Left to itself, the icon goes whenever something lies over its place.</summary>
    [Fact]
    public void APlacementCanRunByItself()
    {
        Begin();
        Open("Placements", "One");
        Commons.ShowAutomationDialog = false;
        var panel = Scene.FindAll<QADEUIDAPManager>().Single();
        // Without a surface name the toggle must switch itself off again.
        panel.frameToggle!.Click();
        Assert.False(panel.frameToggle.IsOn);

        NameSurface("gate");
        panel.frameToggle.Click();
        Host.Run(1);
        Assert.NotNull(SceneObject.Find("placement"));
        // The icon has to cover the place that the panel reserves for it. Checking that it exists
        // first gives a clearer failure than a null reference.
        Assert.Equal(Middle(panel.dapReference), Middle(SceneObject.Find("placement")!.GetChild(0).Get<Rectangle>()!));
        // The settings lie over the panel, so the icon must vanish, and it must return when they
        // are closed.
        Console.OnSettingsButtonPressed();
        Host.RunFrames(3);
        Assert.Null(SceneObject.Find("placement"));
        Console.OnBackButtonPressed();
        Host.RunFrames(3);
        Assert.NotNull(SceneObject.Find("placement"));
        panel.frameToggle.Click();
        Host.RunFrames(3);
        Assert.Null(SceneObject.Find("placement"));
        // Besides the icon, the ad of this slot and surface must be gone.
        Assert.False(Facade.IsDAPExists("TEST_DAP", "gate"));

        // Rounded, so that fractions of a pixel do not count.
        static Vector2 Middle(Rectangle part) => Vector2.Round(part.ToScreen(part.Area).Center);
    }

    private static void NameSurface(string name)
    {
        // Matches a single placement panel and does nothing otherwise, so tests of other panels
        // may call it too.
        if (Scene.FindAll<QADEUIDAPManager>() is [var panel])
        {
            panel.surfaceNameInputField!.Text = name;
        }
    }
}
