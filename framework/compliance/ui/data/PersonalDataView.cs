using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Something to write, and what is wrong with it. What is written outlives the dialogs, so that nobody has to write it twice.</summary>
internal abstract class PersonalDataView : ViewAbstract
{
    private TextField _field = null!;
    private SceneObject _mistake = null!;

    /// <summary>Without the blanks around it that come along when it is pasted.</summary>
    protected string Written { get; private set; } = "";

    /// <summary>Whether the player is told that it cannot be used.</summary>
    protected bool IsWrong { get; set; }

    /// <param name="beside">Helps to write it.</param>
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
