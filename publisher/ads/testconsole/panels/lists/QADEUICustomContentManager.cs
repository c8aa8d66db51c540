using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>The test panel for custom content. Also shows the content's data.</summary>
public sealed class QADEUICustomContentManager : QADEAdPanel
{
    private readonly SlotItemsPanel _itemsPanel = new();
    private readonly LineItemJSONPanel _payloadPanel = new();
    private CustomContentBase[] _contents = [];
    private CustomContentBase? _selectedContent;

    /// <summary>
    /// The actions that are available before a loader exists. Loading is the only one, because it creates the loader automatically.
    /// </summary>
    protected override PanelActions InitialActions => PanelActions.Precache;

    protected override bool DisposesWhenHidden => true;

    public static UiBuilder Build()
    {
        var panel = new QADEUICustomContentManager();
        return panel.BuildPanel(
            "Custom content",
            panel.BuildActionButtons(columns: 3, PanelActions.Create, PanelActions.Precache, PanelActions.Dispose),
            Ui.Box("content").FillWidth().Height(1010).Children(
                panel._itemsPanel.Build(panel.SlotsItemPanelBackButtonPushed),
                panel._payloadPanel.Build(
                    panel.LineItemJSONPanelBackButtonPushed, panel.URLHandleButtonPushed, panel.URLTrackButtonPushed)));
    }

    public override void Create()
    {
        Ads?.CreateCustomContentLoader(SlotName);
        SetButtonInteractable(PanelActions.Precache | PanelActions.Dispose);
    }

    public void Load()
    {
        Ads?.LoadCustomContentLoader(SlotName);
        SetButtonInteractable(PanelActions.Precache | PanelActions.Dispose);
    }

    public override void Precache() => Load();

    public override void Dispose()
    {
        ReplaceContents([]);
        Ads?.DestroyCustomContentLoader(SlotName);
        LogLeakedAds();
        SetButtonInteractable(InitialActions);
    }

    public void SlotsItemPanelBackButtonPushed() => _itemsPanel.Hide();

    public void LineItemJSONPanelBackButtonPushed()
    {
        _selectedContent = null;
        _payloadPanel.Hide();
    }

    public void URLHandleButtonPushed()
    {
        if (_selectedContent != null)
        {
            AdLogger.Info($"handling: {_payloadPanel.Url}");
            _selectedContent.TrackAndHandleClicked(_payloadPanel.Url);
        }
    }

    public void URLTrackButtonPushed()
    {
        if (_selectedContent != null)
        {
            AdLogger.Info($"tracking: {_payloadPanel.Url}");
            _selectedContent.TrackClicked(_payloadPanel.Url);
        }
    }

    public void OnLineItemCellSelected(QADECell cell)
    {
        _selectedContent = _contents[int.Parse(cell.id, System.Globalization.CultureInfo.InvariantCulture)];
        _payloadPanel.Show(_selectedContent);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        CloseViews();
    }

    protected override string GetCaption(PanelActions action) => action == PanelActions.Precache ? "Load" : base.GetCaption(action);

    protected override void SubscribeToEvents(QADEManager ads)
    {
        // The first argument of ReportIfOwnSlot is the name of the event in the log.
        Subscribe(
            ads.OnCustomContentFailedToLoad,
            (_, args) => ReportIfOwnSlot("HandleContentFailedToLoad", args.adSlotName, $"Error message: {args.errorMessage}"));
        Subscribe(
            ads.OnCustomContentFailedHandleClick,
            (_, args) => ReportIfOwnSlot("HandleFailedClickHandle", args.adSlotName, $"Failed to handle click: {args.urlString}"));
        Subscribe(
            ads.OnCustomContentHandledClick,
            (_, args) => ReportIfOwnSlot("HandleSucceededClickHandle", args.adSlotName, $"Successfully handled click: {args.urlString}"));
        Subscribe(ads.OnCustomContentLoaded, (_, args) =>
        {
            if (args.adSlotName == SlotName)
            {
                ReplaceContents(args.customContents ?? []);
                _itemsPanel.Show(_contents, OnLineItemCellSelected);
            }
        });
    }

    /// <summary>Replaces the shown content. Closes the views of the previous content before disposing it.</summary>
    private void ReplaceContents(CustomContentBase[] contents)
    {
        CloseViews();
        Array.ForEach(_contents, static content => content.Dispose());
        _contents = contents;
    }

    private void CloseViews()
    {
        _itemsPanel.Hide();
        LineItemJSONPanelBackButtonPushed();
    }

    /// <summary>Logs and displays an event if it comes from the slot of this panel.</summary>
    private void ReportIfOwnSlot(string logName, string? eventSlotName, string text)
    {
        if (eventSlotName == SlotName)
        {
            Log(logName, text);
            ShowMessage(text);
        }
    }
}
