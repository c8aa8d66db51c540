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
    protected UiPart Line(string name, string text, string mistake, Action<string> write)
    {
        var line = Ui.Column(gap: 8).Stretch().Wide().Children(
            Ui.Text(name, Looks.Small).With<Label>(static label => label.Alignment = TextAlignment.Left),
            Ui.Field("", out _field).Wide(),
            Ui.Text(mistake, Looks.Small).Tint(Color.Parse("#c0392b")).Hidden().Out(out _mistake));
        _field.Text = text;
        _field.Changed += written =>
        {
            _mistake.SetActive(false);
            write(written);
        };
        return line;
    }

    protected void ShowMistake()
    {
        _field.IsWrong = true;
        _mistake.SetActive(true);
        Focus.Give(_field);
    }
}
