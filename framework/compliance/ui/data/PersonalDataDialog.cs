using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>A step on the way to the player's data: something to write, and what is wrong with it.</summary>
public abstract class PersonalDataDialog : DialogDismissibleAbstract<ShowPersonalDataDialogResult>
{
    private TextField _field = null!;
    private SceneObject _mistake = null!;

    public override string TrackEventName => "show_my_data";

    /// <param name="write">Told all that is written.</param>
    /// <param name="beside">Helps to write it.</param>
    protected UiPart Line(string name, string text, string mistake, Action<string> write, UiPart? beside = null)
    {
        var line = Ui.Column(gap: 8).Stretch().Wide().Children(
            Ui.Text(name, Looks.Small).With<Label>(static label => label.Alignment = TextAlignment.Left),
            Ui.Row(gap: 16).Wide().Children(Ui.Field("", out _field).Grow(), beside),
            Ui.Text(mistake, Looks.Small).Tint(Color.Parse("#c0392b")).Hidden().Out(out _mistake));
        _field.Text = text;
        _field.Changed += written =>
        {
            _mistake.SetActive(false);
            write(written);
        };
        return line;
    }

    protected void Write(string text) => _field.Text = text;

    protected void ShowMistake()
    {
        _field.IsWrong = true;
        _mistake.SetActive(true);
        Focus.Give(_field);
    }
}
