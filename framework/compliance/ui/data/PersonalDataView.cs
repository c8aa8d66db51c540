using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Base class of views with a text field and an error message. Keeps the entered text after the dialog has closed.</summary>
internal abstract class PersonalDataView : ViewAbstract
{
    private TextField _field = null!;
    private SceneObject _mistake = null!;

    /// <summary>The entered text, without the surrounding spaces that pasted text often contains.</summary>
    protected string Written { get; private set; } = "";

    /// <summary>Whether the view shows that the entered text is invalid.</summary>
    protected bool IsWrong { get; set; }

    /// <param name="beside">An optional button next to the text field.</param>
    protected UiBuilder Line(string name, string mistake, UiBuilder? beside = null)
    {
        var line = Ui.Column(gap: 8).Stretch().Wide().Children(
            Ui.Text(name, Styles.Small).With<Label>(static label => label.Alignment = TextAlignment.Left),
            Ui.Row(gap: 16).Wide().Children(Ui.Field("", out _field).Grow(), beside),
            Ui.Text(mistake, Styles.Small).Tint(Color.Parse("#c0392b")).Out(out _mistake));
        _field.Text = Written;
        _field.Changed += text =>
        {
            Written = text.Trim();
            ShowMistake(false);
        };
        ShowMistake(IsWrong);
        return line;
    }

    protected void Write(string text)
    {
        _field.Text = Written = text;
        ShowMistake(false);
    }

    protected void Refuse()
    {
        ShowMistake(true);
        Focus.Give(_field);
    }

    private void ShowMistake(bool isWrong)
    {
        IsWrong = _field.IsWrong = isWrong;
        _mistake.SetActive(isWrong);
    }
}
