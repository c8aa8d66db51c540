using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>The line items that were loaded.</summary>
internal sealed class SlotItemsPanel
{
    private readonly SelectionsPanel _list = new();
    private Label _back = null!;

    public UiBuilder Build(Action goBack) => Ui.Box("line items", Styles.Dent).Fill().Hidden().Out(out _list.panel).Children(
        ConsoleParts.BackTo(goBack, out _back),
        Ui.Box("list").Fill(sides: 8, top: 130, bottom: 16).Children(QADECell.List("items").Out(out _list.scrollView)));

    public void Show(CustomContentBase[] contents, QADECellDelegate onSelected)
    {
        _list.Clear();
        _list.panel.SetActive(true);
        _back.Text = $"< {(contents.Length > 0 ? contents[0].slotName : "(Unknown)")}";
        _list.Show(contents.Select((content, index) =>
        {
            var cell = QADECell.Build($"{index}", $"Line item: {content.lineItemId}", Color.Black);
            cell.Object.Get<QADECell>()!.OnCellSelected += onSelected;
            return (SceneObject?)cell;
        }));
    }

    public void Hide()
    {
        _list.Clear();
        _list.panel.SetActive(false);
    }
}

/// <summary>What one of them consists of, and what a player could do with it.</summary>
internal sealed class LineItemJSONPanel
{
    private SceneObject _panel = null!;
    private Label _back = null!;
    private Label jsonLabel = null!;
    private TextField urlInputField = null!;

    public string Url => urlInputField.Text;

    public UiBuilder Build(Action goBack, Action handle, Action track)
    {
        var panel = Ui.Box("line item", Styles.Dent).Fill().Hidden().Out(out _panel).Children(
            ConsoleParts.BackTo(goBack, out _back),
            Ui.Column(gap: 20).Fill(sides: 24, top: 136).Align(Anchor.Top).Children(
                Ui.Reading("", 560).Out(out jsonLabel),
                Ui.Entry("URL", out urlInputField, captionWidth: 110),
                Ui.Box("click").Wide().Grid(2, 110, 16).Children(
                    Ui.Action("Handle the click", Styles.Green, handle),
                    Ui.Action("Only track it", Styles.Orange, track))));
        jsonLabel.IsPlain = true;
        return panel;
    }

    public void Show(CustomContentBase content)
    {
        (_back.Text, jsonLabel.Text) = ($"< {content.slotName}", content.JSONPayloadString ?? "");
        _panel.SetActive(true);
    }

    public void Hide()
    {
        jsonLabel.Text = "";
        _panel.SetActive(false);
    }
}
