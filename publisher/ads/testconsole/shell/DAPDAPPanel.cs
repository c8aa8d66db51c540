/*
 * Shows a page of placement cards, one for each name it is given, and keeps the cards in a list so
 * that they can be destroyed together when the tester goes back.
 */
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Shows several dynamic ad placements, each with its own panel.</summary>
public sealed class DAPDAPPanel
{
    public SceneObject panel = null!;

    public ScrollView slotViews = null!;

    /// <summary>The parent of the placement panels.</summary>
    public SceneObject slotViewContext => slotViews.Content!.Object;

    public List<SceneObject> loadedPanels { get; } = [];

    /// <summary>
    /// Adds to the cards that are already loaded, so ClearPanels has to run between two groups.
    /// </summary>
    public void DisplayMultipleDap(IEnumerable<string?> dapSlotNames)
    {
        QADEUIImpressionDataManager.adType = QADEUIImpressionDataManager.AdType.Banner;
        panel.SetActive(true);
        foreach (var name in dapSlotNames)
        {
            var slotPanel = ConsoleParts.Card(QADEUIDAPManager.BuildSmall(isShared: false)).AddToScene(slotViewContext);
            slotPanel.GetInChildren<QADEUIDAPManager>()!.SlotName = name;
            loadedPanels.Add(slotPanel);
        }
    }

    /// <summary>
    /// Leaves the page itself visible; GoUpOneLevel hides it.
    /// </summary>
    public void ClearPanels()
    {
        loadedPanels.ForEach(static slotPanel => slotPanel.Destroy());
        loadedPanels.Clear();
    }
}
