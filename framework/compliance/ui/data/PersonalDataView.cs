using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Base class of views with a text field and an error message. Keeps the entered text after the dialog has closed.</summary>
internal abstract class PersonalDataView : ViewAbstract
{
    private static readonly Color ErrorColor = Color.Parse("#c0392b");
    private TextField _textField = null!;
    private SceneObject _errorText = null!;

    /// <summary>The entered text, without the surrounding spaces that pasted text often contains.</summary>
    protected string EnteredText { get; private set; } = "";

    /// <summary>Whether the view shows that the entered text is invalid.</summary>
    protected bool IsInvalid { get; set; }

    /// <param name="button">An optional button next to the text field.</param>
    protected UiBuilder BuildLabelledField(string labelText, string errorMessage, UiBuilder? button = null)
    {
        var field = Ui.Column(gap: 8).StretchChildren().FillWidth().Children(
            Ui.Text(labelText, Styles.Small).With<Label>(static label => label.Alignment = TextAlignment.Left),
            Ui.Row(gap: 16).FillWidth().Children(Ui.Field("", out _textField).Grow(), button),
            Ui.Text(errorMessage, Styles.Small).Tint(ErrorColor).StoreIn(out _errorText));
        _textField.Text = EnteredText;
        _textField.Changed += text =>
        {
            EnteredText = text.Trim();
            SetInvalid(isInvalid: false);
        };
        SetInvalid(IsInvalid);
        return field;
    }

    protected void EnterText(string text)
    {
        EnteredText = text;
        _textField.Text = text;
        SetInvalid(isInvalid: false);
        Focus.MoveTo(_textField);
    }

    protected void RejectInput()
    {
        SetInvalid(isInvalid: true);
        Focus.MoveTo(_textField);
    }

    private void SetInvalid(bool isInvalid)
    {
        IsInvalid = isInvalid;
        _textField.IsInvalid = isInvalid;
        _errorText.SetActive(isInvalid);
    }
}
