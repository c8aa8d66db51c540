/*
 * Drives the test console through its back key, menu entries and buttons, and checks which panels,
 * slots, toasts and dialogs result. Tests open the console first, except the one that builds a
 * menu directly from JSON; those that need ads also start a session. Panels change with
 * animations, so tests wait for these before reading the menu again. Custom slots pass through the
 * stored preferences, which outlive a console object, while toasts and dialogs wait in queues that
 * belong to their managers.
 */
using Nexo;
using Quenza.Ads.TestConsole;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>Tests the menus, toasts and dialogs of the test console.</summary>
public sealed class AdConsoleNavigationTests : AdConsoleTestBase
{
    private const string CustomBannerSlotsKey = "BAN";

    /// <summary>
    /// Reads Instance on each access, so it follows a newly opened console. It needs a console to
    /// have been opened first.
    /// </summary>
    private static UIToastManager Toasts => UIToastManager.Instance!;

    private static UIDialogManager Dialogs => UIDialogManager.Instance!;

    [Fact]
    public void BackClosesTheTopmostPanel()
    {
        StartSessionAndWait();
        OpenConsole("Rewarded", "One slot");
        Assert.Equal("Rewarded/One slot", Title);

        AdConsole.OnImpressionDataButtonPressed();
        AdConsole.OnSettingsButtonPressed();
        AdConsole.OnPrivacyDataButtonPressed();
        AdConsole.OnAdNetworksInfoButtonPressed();

        // The panel about the last impression hides the version.
        Assert.False(AdConsole.versionPanel.ActiveSelf);

        // What remains open after each press of Escape. The impression panel goes first and is
        // therefore absent from the first row. The others do not close in reverse order of
        // opening: settings was opened before privacy and networks but closes after both. Then the
        // ad panel closes, the menu climbs from "Rewarded" to its root, whose title is empty, and
        // the seventh press closes the console.
        string[] expectedPanels =
        [
            "settings, privacy, networks, ad, Rewarded/One slot",
            "settings, networks, ad, Rewarded/One slot",
            "settings, ad, Rewarded/One slot",
            "ad, Rewarded/One slot",
            "Rewarded",
            "",
            "closed",
        ];
        foreach (var expected in expectedPanels)
        {
            Host.PressKeys(Key.Escape);
            Assert.Equal(expected, string.Join(", ", GetOpenPanels()));
        }

        static IEnumerable<string> GetOpenPanels()
        {
            (SceneObject Panel, string Name)[] panels =
            [
                (AdConsole.impressionDataPanel, "impression"),
                (AdConsole.settingsPanel, "settings"),
                (AdConsole.privacyDataPanel, "privacy"),
                (AdConsole.adNetworksInfoPanel, "networks"),
                (AdConsole.rewardedAdPanel, "ad"),
            ];
            var openPanels = panels.Where(static panel => panel.Panel.ActiveSelf).Select(static panel => panel.Name);
            // The title comes last because the menu lies beneath the panels. An inactive layout
            // panel gives "closed", which tells a closed console from the root menu with its empty
            // title.
            return openPanels.Append(AdConsole.layoutPanel.ActiveSelf ? Title : "closed");
        }
    }

    [Fact]
    public void AClosedConsoleCanBeOpenedAgain()
    {
        OpenConsole();
        Host.PressKeys(Key.Escape);

        // The console is already closed.
        AdConsole.OnBackButtonPressed();
        // The extra press must neither reopen the console nor bring back menu entries.
        Assert.False(AdConsole.versionPanel.ActiveSelf);
        Assert.Empty(Entries);

        OpenConsole();
        Assert.Contains("Banner", Entries);
    }

    /// <summary>Only the icon changes. The button keeps its background.</summary>
    [Fact]
    public void ThePauseButtonShowsWhetherTheSessionIsRunning()
    {
        StartSessionAndWait();
        OpenConsole();
        var bar = AdConsole.navigationPanel;
        var button = bar.managerControlButton.Object;
        var background = button.Get<Image>()!.Sprite;

        Host.Tap(button);
        Assert.True(AdManager.IsPaused());
        // The button's own image comes first and the icon in its child second, so the pair shows
        // that only the icon was swapped.
        Assert.Equal([background, bar.pauseImage], GetSprites());

        Host.Tap(button);
        Assert.False(AdManager.IsPaused());
        Assert.Equal([background, bar.playImage], GetSprites());

        // The query is lazy, so the sprites are read when the assertion enumerates them, after the
        // tap.
        IEnumerable<Sprite?> GetSprites() => button.GetAllInChildren<Image>().Select(static image => image.Sprite);
    }

    /// <summary>Each menu entry opens the panels for the slots of one ad type.</summary>
    [Theory]
    [InlineData("Rewarded/Several slots", "TEST_RWD_1,TEST_RWD_2,TEST_RWD_3")]
    [InlineData("Interstitial", "TEST_I12")]
    [InlineData("Prestitial", "TEST_PRE")]
    [InlineData("Banner", "TEST_BAN")]
    [InlineData("Custom content", "TEST_CC")]
    [InlineData("Placements/One", "TEST_DAP")]
    [InlineData("Placements/Several", "TEST_DAP_1", "TEST_DAP_2")]
    [InlineData("Placements/With an interstitial", "TEST_DAP_I12", "TEST_DAP_I12")]
    [InlineData("Placements/With a rewarded ad", "TEST_DAP_RWD", "TEST_DAP_RWD")]
    public void TheMenuOpensAPanelForEachAdType(string path, params string[] expectedSlots)
    {
        StartSessionAndWait();
        OpenConsole(path.Split('/'));
        // Compares one name per panel. The three rewarded slots share a single panel whose name is
        // the comma-separated text, whereas "Placements/Several" opens two panels with one slot
        // each.
        Assert.Equal(expectedSlots, Scene.FindAll<QADEAdPanel>().Select(static panel => panel.SlotName));

        AdConsole.OnBackButtonPressed();
        WaitForPluginAndAnimations();
        Assert.Empty(Scene.FindAll<QADEAdPanel>());
        Assert.NotEmpty(Entries);
    }

    [Theory]
    [InlineData("""{"ad_slots": {"b": {}, "A": {}, "For iOS": {}, "Custom": {}}}""", "b A Custom")]
    [InlineData("""{"ad_slots": 5}""", "")]
    [InlineData("[]", "")]
    [InlineData("no JSON", "")]
    public void TheMenuIsReadFromJson(string tree, string expected)
    {
        // Entries keep the order of the JSON, so "b" precedes "A", and "For iOS" is left out. A
        // slot list of the wrong type, a root that is not an object and unparsable text all give
        // an empty menu instead of an exception.
        QADEUIManager.Build(tree).AddToScene().Get<QADEUIManager>()!.ShowMenu();
        WaitForPluginAndAnimations();
        Assert.Equal(expected, string.Join(' ', Entries));
    }

    [Fact]
    public void CustomSlotsAreStored()
    {
        StartSessionAndWait();
        OpenConsole("Custom");
        AddCustomSlot("x");
        AddCustomSlot("y");
        // Each name is stored with a colon before it, so the text grows from ":x" to ":x:y" and
        // begins with a separator.
        Assert.Equal(":x:y", Preferences.GetText(CustomBannerSlotsKey));

        // A new console shows what is stored.
        AdConsole.Object.Destroy();
        // Lets the destruction take effect before another console is opened, so the entries below
        // can only come from the preferences.
        WaitForPluginAndAnimations();
        OpenConsole("Custom");
        Assert.Equal(["Add new custom Ad slot", "x", "y"], Entries);

        SelectEntry("y");
        Assert.Equal("y", AdConsole.bannerAdPanel.GetInChildren<QADEUIBannerManager>()!.SlotName);

        PressButton("Create");
        Assert.True(AdManager.IsBannerAdExists("y"));
    }

    /// <summary>
    /// Names are stored with colons between them, and entries whose name contains "IOS" are hidden. Such slots could not be found again.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("a:b")]
    [InlineData("KIOSK")]
    public void CustomSlotsNeedAValidName(string name)
    {
        StartSessionAndWait();
        OpenConsole("Custom");
        AddCustomSlot(name);
        // A rejected name leaves the input panel open and writes nothing. If "a:b" were accepted,
        // its stored text would equal that of two slots, "a" and "b".
        Assert.True(AdConsole.customAdSlotsPanel.ActiveSelf);
        Assert.False(Preferences.Has(CustomBannerSlotsKey));

        AdConsole.OnBackButtonPressed();
        WaitForPluginAndAnimations();
        Assert.Equal(["Add new custom Ad slot"], Entries);
    }

    [Fact]
    public void ToastsAreShownOneAfterAnother()
    {
        OpenConsole();

        // The result is whether the toast appears immediately.
        Assert.True(Toasts.Toast("first", seconds: 3));
        Assert.False(Toasts.Toast("second", seconds: 3));
        Assert.False(Toasts.Toast("third", seconds: 3));

        // Each entry is the toast that is visible in one second.
        var visibleToasts = new List<string>();
        for (var second = 0; second < 10; second++)
        {
            // Sampled before the clock advances, at seconds 0 to 9. Three toasts of 3 seconds fill
            // samples 0 to 8, and the last one finds nothing.
            visibleToasts.Add(Toasts.isToasting ? Toasts.messageLabel.Text : "-");
            Host.Run(1);
        }

        Assert.Equal("first first first second second second third third third -", string.Join(' ', visibleToasts));
    }

    /// <summary>When the console is visible again, the queued toasts appear as soon as another toast is added.</summary>
    [Fact]
    public void AHiddenConsoleKeepsQueuedToasts()
    {
        OpenConsole();
        var console = AdConsole.Object;
        var toasts = Toasts;
        toasts.Toast("first", seconds: 3);
        toasts.Toast("second", seconds: 3);
        console.SetActive(false);
        // Hiding the console ends the visible toast. "first" is not resumed later, but "second"
        // stays in the queue.
        Assert.False(toasts.isToasting);

        console.SetActive(true);
        // True means that a toast appears at once, not that it is this one: "second" is ahead in
        // the queue, and "third" waits behind it.
        Assert.True(toasts.Toast("third", seconds: 3));
        Assert.Equal("second", toasts.messageLabel.Text);
    }

    [Fact]
    public void DialogsAreShownOneAfterAnother()
    {
        OpenConsole();
        Dialogs.ShowDialog("first", isDismissible: true);
        Dialogs.ShowDialog("second", isDismissible: true);
        Assert.Equal("first", Dialogs.messageLabel.Text);

        DismissDialog();
        Assert.Equal("second", Dialogs.messageLabel.Text);

        DismissDialog();
        Assert.False(Dialogs.isShowing);
    }

    /// <summary>An urgent dialog has no button. The button appears when another dialog is requested.</summary>
    [Fact]
    public void AnUrgentDialogReplacesTheCurrentDialog()
    {
        OpenConsole();
        Dialogs.ShowDialog("first", isDismissible: true);
        Dialogs.ShowDialog("second", isDismissible: true);
        // Takes the place of "first", which is dropped rather than put back in the queue, while
        // "second" keeps waiting.
        Dialogs.ShowDialog("urgent", isDismissible: false);
        Assert.Equal("urgent", Dialogs.messageLabel.Text);
        Assert.False(Dialogs.okButton.Object.ActiveSelf);

        Host.PressKeys(Key.Escape);
        Assert.Equal("urgent", Dialogs.messageLabel.Text);

        // This request makes the urgent dialog dismissible. The dialog that was queued earlier is shown first.
        Dialogs.ShowDialog("last", isDismissible: true);
        DismissDialog();
        Assert.Equal("second", Dialogs.messageLabel.Text);

        // Two dismissals, for "second" and "last", empty the queue. Had "first" been kept, a
        // dialog would still be showing.
        DismissDialog();
        DismissDialog();
        Assert.False(Dialogs.isShowing);
    }

    private void AddCustomSlot(string name)
    {
        // The menu must already be at "Custom", where this entry opens the panel with the name
        // field.
        SelectEntry("Add new custom Ad slot");
        AdConsole.customAdSlotName.Text = name;
        PressButton("Add");
    }

    private void DismissDialog()
    {
        // Lets animations finish before the press, so tests can call this straight after a request
        // or an earlier dismissal.
        WaitForPluginAndAnimations();
        PressButton("OK");
    }
}
