using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Loads ads that the game would draw itself, and shows what they are made of.</summary>
public sealed class QADEUICustomContentManager : QADEAdPanel
{
    private readonly SlotItemsPanel _items = new();
    private readonly LineItemJSONPanel _payload = new();
    private CustomContentBase[] _contents = [];
    private CustomContentBase? _active;

    /// <summary>Loading creates the loader too.</summary>
    protected override PanelSteps FirstSteps => PanelSteps.Precache;

    protected override bool EndsWhenHidden => true;

    public static UiBuilder Build()
    {
        var panel = new QADEUICustomContentManager();
        return panel.Body(
            "Custom content",
            panel.Steps(3, PanelSteps.Create, PanelSteps.Precache, PanelSteps.Dispose),
            Ui.Box("content").Wide().Height(1010).Children(
                panel._items.Build(panel.SlotsItemPanelBackButtonPushed),
                panel._payload.Build(panel.LineItemJSONPanelBackButtonPushed, panel.URLHandleButtonPushed, panel.URLTrackButtonPushed)));
    }

    public override void Create()
    {
        Ads?.CreateCustomContentLoader(SlotName);
        SetButtonInteractable(PanelSteps.Precache | PanelSteps.Dispose);
    }

    public void Load()
    {
        Ads?.LoadCustomContentLoader(SlotName);
        SetButtonInteractable(PanelSteps.Precache | PanelSteps.Dispose);
    }

    public override void Precache() => Load();

    public override void Dispose()
    {
        Take([]);
        Ads?.DestroyCustomContentLoader(SlotName);
        CollectGarbage();
        SetButtonInteractable(FirstSteps);
    }

    public void SlotsItemPanelBackButtonPushed() => _items.Hide();

    public void LineItemJSONPanelBackButtonPushed()
    {
        _active = null;
        _payload.Hide();
    }

    public void URLHandleButtonPushed()
    {
        if (_active != null)
        {
            AdLogger.Info($"handling: {_payload.Url}");
            _active.TrackAndHandleClicked(_payload.Url);
        }
    }

    public void URLTrackButtonPushed()
    {
        if (_active != null)
        {
            AdLogger.Info($"tracking: {_payload.Url}");
            _active.TrackClicked(_payload.Url);
        }
    }

    public void OnLineItemCellSelected(QADECell cell)
    {
        _active = _contents[int.Parse(cell.id, System.Globalization.CultureInfo.InvariantCulture)];
        _payload.Show(_active);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        CloseViews();
    }

    protected override string CaptionOf(PanelSteps step) => step == PanelSteps.Precache ? "Load" : base.CaptionOf(step);

    protected override void Listen(QADEManager ads)
    {
        Hear(ads.OnCustomContentFailedToLoad, (_, args) => Report("HandleContentFailedToLoad", args.adSlotName, $"Error message: {args.errorMessage}"));
        Hear(ads.OnCustomContentFailedHandleClick, (_, args) => Report("HandleFailedClickHandle", args.adSlotName, $"Failed to handle click: {args.urlString}"));
        Hear(ads.OnCustomContentHandledClick, (_, args) => Report("HandleSucceededClickHandle", args.adSlotName, $"Successfully handled click: {args.urlString}"));
        Hear(ads.OnCustomContentLoaded, (_, args) =>
        {
            if (args.adSlotName == SlotName)
            {
                Take(args.customContents ?? []);
                _items.Show(_contents, OnLineItemCellSelected);
            }
        });
    }

    /// <summary>Nobody can see the offers any more that were there before.</summary>
    private void Take(CustomContentBase[] contents)
    {
        CloseViews();
        Array.ForEach(_contents, static content => content.Dispose());
        _contents = contents;
    }

    private void CloseViews()
    {
        _items.Hide();
        LineItemJSONPanelBackButtonPushed();
    }

    private void Report(string name, string? slot, string text)
    {
        if (slot == SlotName)
        {
            Log(name, text);
            Tell(text);
        }
    }
}
