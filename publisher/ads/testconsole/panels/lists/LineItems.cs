using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Lists the custom content (ads that the game draws itself) that has been loaded for an ad slot.</summary>
internal sealed class SlotItemsPanel
{
    private readonly SelectionsPanel _list = new();
    private Label _backLabel = null!;

    public UiBuilder Build(Action goBack) => Ui.Box("line items", Styles.RecessedPanel).Fill().Hidden().StoreIn(out _list.panel).Children(
        ConsoleParts.BackButton(goBack, out _backLabel),
        Ui.Box("list").Fill(sides: 8, top: 130, bottom: 16).Children(QADECell.List("items").StoreIn(out _list.scrollView)));

    public void Show(CustomContentBase[] contents, QADECellDelegate onSelected)
    {
        _list.Clear();
        _list.panel.SetActive(true);
        var slotName = contents.Length > 0 ? contents[0].slotName : "(Unknown)";
        _backLabel.Text = $"< {slotName}";

        var cells = new SceneObject?[contents.Length];
        for (var i = 0; i < contents.Length; i++)
        {
            var cellBuilder = QADECell.Build($"{i}", $"Line item: {contents[i].lineItemId}", Color.Black);
            cellBuilder.Object.Get<QADECell>()!.OnCellSelected += onSelected;
            cells[i] = cellBuilder;
        }

        _list.Show(cells);
    }

    public void Hide()
    {
        _list.Clear();
        _list.panel.SetActive(false);
    }
}

/// <summary>Shows the JSON data of custom content (an ad that the game draws itself), and lets testers report clicks on the ad.</summary>
internal sealed class LineItemJSONPanel
{
    private SceneObject _panel = null!;
    private Label _backLabel = null!;
    private Label jsonLabel = null!;
    private TextField urlInputField = null!;

    public string Url => urlInputField.Text;

    public UiBuilder Build(Action goBack, Action handleClick, Action trackClick)
    {
        var panel = Ui.Box("line item", Styles.RecessedPanel).Fill().Hidden().StoreIn(out _panel).Children(
            ConsoleParts.BackButton(goBack, out _backLabel),
            Ui.Column(gap: 20).Fill(sides: 24, top: 136).AlignChildren(Anchor.Top).Children(
                Ui.ScrollableText("", 560).StoreIn(out jsonLabel),
                Ui.TextEntry("URL", out urlInputField, captionWidth: 110),
                Ui.Box("click").FillWidth().Grid(columns: 2, rowHeight: 110, gap: 16).Children(
                    Ui.ActionButton("Handle the click", Styles.Green, handleClick),
                    Ui.ActionButton("Only track it", Styles.Orange, trackClick))));
        jsonLabel.IsPlainText = true;
        return panel;
    }

    public void Show(CustomContentBase content)
    {
        _backLabel.Text = $"< {content.slotName}";
        jsonLabel.Text = content.JSONPayloadString ?? "";
        _panel.SetActive(true);
    }

    public void Hide()
    {
        jsonLabel.Text = "";
        _panel.SetActive(false);
    }
}
