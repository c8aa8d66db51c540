using Nexo;

namespace Quenza.Ads.TestConsole;

/// <content>Opens and closes the panels.</content>
public partial class QADEUIManager
{
    public SceneObject settingsPanel = null!;
    public SceneObject rewardedAdPanel = null!;
    public SceneObject rewardedAdMultiplePanel = null!;
    public SceneObject bannerAdPanel = null!;
    public SceneObject prestitialAdPanel = null!;
    public SceneObject interstitialAdPanel = null!;
    public SceneObject dynamicAdPlacementPanel = null!;
    public SceneObject sharedDAPPanel = null!;
    public SceneObject sharedInterstitialAdPanel = null!;
    public SceneObject sharedRewardedAdPanel = null!;
    public SceneObject customContentPanel = null!;
    public SceneObject customAdSlotsPanel = null!;
    public SceneObject impressionDataPanel = null!;
    public SceneObject privacyDataPanel = null!;
    public SceneObject adNetworksInfoPanel = null!;

    /// <summary>The parent of the panels that are shown together for a group of slots.</summary>
    private SceneObject _sharedPanels = null!;

    public DAPDAPPanel dapDapPanel { get; } = new();

    /// <summary>
    /// Closes whatever was opened last: an information page, the settings, the panel of a slot, a level of the list, or finally the
    /// console.
    /// </summary>
    public virtual void OnBackButtonPressed()
    {
        if (depth.Count == 0)
        {
            // The console is closed.
            return;
        }

        // The page about the last ad hides the version while it is open.
        versionPanel.SetActive(true);

        // The pages about privacy and ad networks are opened from the settings, so they are closed before the settings.
        if (settingsPanel.ActiveSelf && !privacyDataPanel.ActiveSelf && !adNetworksInfoPanel.ActiveSelf)
        {
            settingsPanel.SetActive(false);
            return;
        }

        SceneObject[] informationPages = [impressionDataPanel, privacyDataPanel, adNetworksInfoPanel];
        var openPage = Array.Find(informationPages, static page => page.ActiveSelf);
        if (openPage != null)
        {
            openPage.SetActive(false);
            return;
        }

        GoUpOneLevel();
    }

    /// <param name="type">A type code from the tree of slots. Unknown codes open nothing.</param>
    public void displayAdd(string type, string? slotName)
    {
        selectionsPanel.panel.SetActive(false);
        var isBannerOrPlacement = type is SlotTypes.Banner or SlotTypes.Placement;
        QADEUIImpressionDataManager.adType =
            isBannerOrPlacement ? QADEUIImpressionDataManager.AdType.Banner : QADEUIImpressionDataManager.AdType.FullScreen;
        var panel = type switch
        {
            SlotTypes.Rewarded => rewardedAdPanel,
            SlotTypes.SeveralRewarded => rewardedAdMultiplePanel,
            SlotTypes.Banner => bannerAdPanel,
            SlotTypes.Prestitial => prestitialAdPanel,
            SlotTypes.Interstitial => interstitialAdPanel,
            SlotTypes.Placement => dynamicAdPlacementPanel,
            SlotTypes.CustomContent => customContentPanel,
            _ => null,
        };
        OpenPanel(panel, slotName);
    }

    /// <summary>
    /// Opens a panel for each ad slot in a group. A group consists of a placement and the full-screen ads opened from it.
    /// </summary>
    /// <param name="type">The type code of the group. It is not needed, because each slot has its own type.</param>
    public void displayAddForDapFullScreen(string type, IEnumerable<object?> adSlots)
    {
        QADEUIImpressionDataManager.adType = QADEUIImpressionDataManager.AdType.FullScreen;
        _sharedPanels.SetActive(true);
        foreach (var slot in adSlots)
        {
            var panel = AdSlotTree.GetText(slot, "type") switch
            {
                SlotTypes.Interstitial => sharedInterstitialAdPanel,
                SlotTypes.Rewarded => sharedRewardedAdPanel,
                SlotTypes.Placement => sharedDAPPanel,
                _ => null,
            };
            OpenPanel(panel, GetSlotName(slot));
        }
    }

    private static string? GetSlotName(object? slot) => AdSlotTree.GetText(slot, "ad_slot_name");

    private static void OpenPanel(SceneObject? panel, string? slotName)
    {
        if (panel != null)
        {
            panel.SetActive(true);
            panel.GetInChildren<IQADEAdPanel>()!.SlotName = slotName;
        }
    }

    private void OpenSlotNode(string type, Dictionary<string, object?> node)
    {
        switch (type)
        {
            case SlotTypes.SeveralPlacements:
                dapDapPanel.DisplayMultipleDap(AdSlotTree.GetSlots(node).Select(GetSlotName));
                break;
            case SlotTypes.PlacementWithInterstitial or SlotTypes.PlacementWithRewarded:
                displayAddForDapFullScreen(type, AdSlotTree.GetSlots(node));
                break;
            default:
                displayAdd(type, GetSlotName(node));
                break;
        }
    }

    private void OpenCustomSlot(string typeCode, string name)
    {
        if (typeCode == SlotTypes.SeveralPlacements)
        {
            dapDapPanel.DisplayMultipleDap(name.Split(';'));
            selectionsPanel.panel.SetActive(false);
        }
        else
        {
            displayAdd(typeCode, name);
        }
    }

    private void GoUpOneLevel()
    {
        atLeaf = false;
        depth.RemoveAt(depth.Count - 1);
        if (depth.Count == 0)
        {
            // There is no level above the top level of the list, so close the console.
            Dismiss();
            return;
        }

        dapDapPanel.ClearPanels();
        SceneObject[] slotPanels =
        [
            rewardedAdPanel, rewardedAdMultiplePanel, bannerAdPanel, prestitialAdPanel, interstitialAdPanel, dynamicAdPlacementPanel,
            dapDapPanel.panel, sharedDAPPanel, sharedInterstitialAdPanel, sharedRewardedAdPanel, _sharedPanels,
            customContentPanel, customAdSlotsPanel,
        ];
        foreach (var panel in slotPanels)
        {
            panel.SetActive(false);
        }

        UpdateTitle();
        RebuildList();
    }
}
