using Nexo;
using Quenza.Ads.TestConsole;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>Tests the menus, toasts and dialogs of the test console.</summary>
public sealed class AdConsoleNavigationTests : AdConsoleTestBase
{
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
        Assert.False(AdConsole.versionPanel.ActiveSelf);

        var openPanels = new List<string>();
        do
        {
            Host.PressKeys(Key.Escape);
            openPanels.Add(string.Join(' ', GetOpenPanels()));
        }
        while (openPanels.Count < 9 && AdConsole.layoutPanel.ActiveSelf);

        Assert.Equal(
            [
                "settings privacy networks panel Rewarded/One slot", "settings networks panel Rewarded/One slot",
                "settings panel Rewarded/One slot",
                "panel Rewarded/One slot", "Rewarded", "", "closed",
            ],
            openPanels);
        AdConsole.OnBackButtonPressed();
        Assert.False(AdConsole.versionPanel.ActiveSelf);
        Assert.Empty(Entries);

        OpenConsole();
        Assert.Contains("Banner", Entries);

        static IEnumerable<string> GetOpenPanels()
        {
            (SceneObject Panel, string Name)[] panels =
            [
                (AdConsole.impressionDataPanel, "impression"), (AdConsole.settingsPanel, "settings"), (AdConsole.privacyDataPanel, "privacy"),
                (AdConsole.adNetworksInfoPanel, "networks"), (AdConsole.rewardedAdPanel, "panel"),
            ];
            return [.. panels.Where(static panel => panel.Panel.ActiveSelf).Select(static panel => panel.Name), AdConsole.layoutPanel.ActiveSelf ? Title : "closed"];
        }
    }

    /// <summary>Each entry opens a panel for the slots of its type.</summary>
    [Theory]
    [InlineData("Rewarded", "Several slots", "TEST_RWD_1,TEST_RWD_2,TEST_RWD_3")]
    [InlineData("Interstitial", "", "TEST_I12")]
    [InlineData("Prestitial", "", "TEST_PRE")]
    [InlineData("Banner", "", "TEST_BAN")]
    [InlineData("Custom content", "", "TEST_CC")]
    [InlineData("Placements", "One", "TEST_DAP")]
    [InlineData("Placements", "Several", "TEST_DAP_1 TEST_DAP_2")]
    [InlineData("Placements", "With an interstitial", "TEST_DAP_I12 TEST_DAP_I12")]
    [InlineData("Placements", "With a rewarded ad", "TEST_DAP_RWD TEST_DAP_RWD")]
    public void TheMenuOpensAPanelForEachAdType(string branch, string leaf, string slots)
    {
        StartSessionAndWait();
        OpenConsole([.. new[] { branch, leaf }.Where(static entry => entry.Length > 0)]);
        Assert.Equal(slots, string.Join(' ', Scene.FindAll<QADEAdPanel>().Select(static panel => panel.SlotName)));

        AdConsole.OnBackButtonPressed();
        Host.RunFrames(2);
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
        QADEUIManager.Build(tree).AddToScene().Get<QADEUIManager>()!.ShowMenu();
        Host.RunFrames(2);
        Assert.Equal(expected, string.Join(' ', Entries));
    }

    /// <summary>Names that could not be found again after a restart are rejected.</summary>
    [Fact]
    public void CustomSlotsAreStored()
    {
        StartSessionAndWait();
        OpenConsole("Custom");
        Assert.Equal(["Add new custom Ad slot"], Entries);

        foreach (var name in new[] { "", "a:b", "KIOSK", "x", "y" })
        {
            SelectEntry("Add new custom Ad slot");
            AdConsole.customAdSlotName.Text = name;
            PressButton("Add");
            if (AdConsole.customAdSlotsPanel.ActiveSelf)
            {
                AdConsole.OnBackButtonPressed();
                Host.RunFrames(2);
            }
        }

        Assert.Equal(":x:y", Preferences.GetText("BAN"));

        AdConsole.Object.Destroy();
        Host.RunFrames();
        OpenConsole("Custom");
        Assert.Equal(["Add new custom Ad slot", "x", "y"], Entries);

        SelectEntry("y");
        Assert.Equal("y", AdConsole.bannerAdPanel.GetInChildren<QADEUIBannerManager>()!.SlotName);
        Assert.True(AdManager.IsBannerAdExists("y"));
    }

    [Fact]
    public void ToastsAreShownOneAfterAnother()
    {
        OpenConsole();
        Assert.True(Toasts.Toast("first", seconds: 3));
        Assert.False(Toasts.Toast("second", seconds: 3));
        Assert.False(Toasts.Toast("third", seconds: 3));

        var shownToasts = new List<string>();
        for (var i = 0; i < 10; i++)
        {
            shownToasts.Add(Toasts.isToasting ? Toasts.messageLabel.Text : "-");
            Host.Run(1);
        }

        Assert.Equal("first first first second second second third third third -", string.Join(' ', shownToasts));
    }

    [Fact]
    public void AHiddenConsoleKeepsQueuedToasts()
    {
        OpenConsole();
        var toasts = Toasts;
        toasts.Toast("first", seconds: 3);
        toasts.Toast("second", seconds: 3);
        AdConsole.Object.SetActive(false);
        Assert.False(toasts.isToasting);

        toasts.Object.SetActive(true);
        Assert.True(toasts.Toast("third", seconds: 3));
        Assert.Equal("second", toasts.messageLabel.Text);
    }

    /// <summary>A dialog that cannot be dismissed is shown immediately, and the next dialog replaces it.</summary>
    [Fact]
    public void DialogsAreQueuedUntilDismissed()
    {
        OpenConsole();
        Dialogs.ShowDialog("first", isDismissible: true);
        Dialogs.ShowDialog("second", isDismissible: true);
        Assert.Equal("first", Dialogs.messageLabel.Text);

        Dialogs.ShowDialog("urgent", isDismissible: false);
        Assert.Equal("urgent", Dialogs.messageLabel.Text);
        Assert.False(Dialogs.okButton.Object.ActiveSelf);

        Host.PressKeys(Key.Escape);
        Assert.Equal("urgent", Dialogs.messageLabel.Text);

        Dialogs.ShowDialog("last", isDismissible: true);
        Host.Run(0.5);
        PressButton("OK");
        Assert.Equal("second", Dialogs.messageLabel.Text);

        Host.Run(0.5);
        PressButton("OK");
        Host.Run(0.5);
        PressButton("OK");
        Assert.False(Dialogs.isShowing);
    }
}
