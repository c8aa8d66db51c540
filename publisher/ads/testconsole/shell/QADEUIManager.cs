using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>
/// The test console, where testers can try each kind of ad. A list shows the tree of ad slots and opens a panel for each slot.
/// </summary>
public partial class QADEUIManager : Component, IKeyHandler
{
    private const string CustomSlotsEntry = "Custom";
    private const string NewSlotEntry = "Add new custom Ad slot";

    public SceneObject versionPanel = null!;
    public SceneObject layoutPanel = null!;
    public TextField customAdSlotName = null!;
    public DropDown customAdSlotType = null!;
    private readonly CustomSlots customConfig = new();

    /// <summary>The path to the open level of the slot list. Empty while the console is closed.</summary>
    private readonly List<string> depth = [];
    private AdSlotTree config = new(null);

    /// <summary>The type codes of the ad slots that testers can add themselves.</summary>
    public static IReadOnlyList<string> CustomAdSlotTypes { get; } =
    [
        SlotTypes.Banner, SlotTypes.Prestitial, SlotTypes.Interstitial, SlotTypes.Rewarded, SlotTypes.SeveralPlacements,
        SlotTypes.CustomContent,
    ];

    /// <summary>The tree of ad slots as JSON.</summary>
    public string? configJSONFile { get; init; }

    public NavigationPanel navigationPanel { get; } = new();

    public SelectionsPanel selectionsPanel { get; } = new();

    /// <summary>Whether the panel of a slot is open.</summary>
    public bool atLeaf { get; private set; }

    /// <summary>Opens the ad engine's test console in front of the game.</summary>
    public static void Open()
    {
        var console = SceneObject.Find(Commons.ConsoleName) ?? Build(Resources.ReadText("data/adslots")).AddToScene();
        console.KeepAcrossScenes();
        console.Get<QADEUIManager>()!.ShowMenu();
    }

    /// <summary>Shows the top level of the slot list.</summary>
    public void ShowMenu()
    {
        Object.SetActive(true);
        AdLogger.Info("setting PresentSelectionsPanel");
        SetFrameVisibility(true);
        depth.Clear();
        depth.Add(AdSlotTree.Root);
        UpdateTitle();
        RebuildList();
    }

    /// <summary>Goes back if the Escape key is pressed.</summary>
    public bool OnKey(KeyPress press)
    {
        if (press.Key != Key.Escape || depth.Count == 0)
        {
            return false;
        }

        OnBackButtonPressed();
        return true;
    }

    public void OnCustomAdSlotAddButtonPressed()
    {
        var slotName = customAdSlotName.Text;
        var nameError = CustomSlots.FindNameError(slotName);
        if (nameError != null)
        {
            UIToastManager.Instance?.Toast(nameError, Commons.ToastSeconds);
            return;
        }

        customConfig.Add(slotName, CustomAdSlotTypes[customAdSlotType.SelectedIndex]);
        customAdSlotType.SelectedIndex = 0;
        customAdSlotName.Text = "";
        OnBackButtonPressed();
    }

    protected virtual void ConstructSelectionPanelCells()
    {
        var node = config.FindNode(depth);
        if (node == null)
        {
            return;
        }

        var type = AdSlotTree.GetText(node, "type");
        if (type != null)
        {
            atLeaf = true;
            OpenSlotNode(type, node);
        }
        else if (!atLeaf)
        {
            selectionsPanel.panel.SetActive(true);
            var visibleEntries = GetEntries(node).Where(static entry => !AdSlotTree.IsHidden(entry));
            selectionsPanel.Show(visibleEntries.Select(BuildCell));
        }
    }

    protected override void OnCreated()
    {
        config = new AdSlotTree(configJSONFile);
        selectionsPanel.panel.SetActive(false);
        customConfig.Load(CustomAdSlotTypes);
    }

    private IEnumerable<string> GetEntries(Dictionary<string, object?> node) =>
        depth.Skip(1).Contains(CustomSlotsEntry) ? [NewSlotEntry, .. node.Keys, .. customConfig.Names] : node.Keys;

    private SceneObject? BuildCell(string entry)
    {
        var cell = QADECell.Build(entry, entry, entry is CustomSlotsEntry or NewSlotEntry ? new Color(0, 0, 1) : Color.Black);
        cell.Object.Get<QADECell>()!.OnCellSelected += HandleOnCellSelected;
        return cell;
    }

    private void HandleOnCellSelected(QADECell cell)
    {
        AdLogger.Info($"HandleOnCellSelected: {cell.Object.Name}");
        if (cell.id == NewSlotEntry)
        {
            // The code below also enters a new level of the list, so that the Back button closes this page.
            customAdSlotsPanel.SetActive(true);
        }

        var typeCode = customConfig.FindTypeCode(cell.id);
        if (typeCode != null)
        {
            AppendToPath(cell.id);
            OpenCustomSlot(typeCode, cell.id);
        }
        else if (!atLeaf)
        {
            AppendToPath(cell.id);
            RebuildList();
        }
    }

    private void AppendToPath(string entry)
    {
        depth.Add(entry);
        UpdateTitle();
    }

    private void UpdateTitle() => navigationPanel.titleLabel.Text = string.Join('/', depth.Skip(1));

    private void RebuildList()
    {
        selectionsPanel.Clear();
        ConstructSelectionPanelCells();
    }

    private void Dismiss()
    {
        SetFrameVisibility(false);
        selectionsPanel.panel.SetActive(false);
        selectionsPanel.Clear();
    }

    /// <summary>Shows or hides the UI elements around the list of ad slots.</summary>
    private void SetFrameVisibility(bool isVisible)
    {
        versionPanel.SetActive(isVisible);
        layoutPanel.SetActive(isVisible);
        navigationPanel.SetVisible(isVisible);
    }
}
