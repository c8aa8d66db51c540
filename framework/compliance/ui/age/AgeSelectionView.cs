using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface IAgeSelectionView : IDialogView
{
    event EventHandler<string>? OnOptionSelected;

    /// <summary>Raised with the last choice when the player goes on.</summary>
    event EventHandler<string>? OnResult;

    void SetAgeOptions(IReadOnlyList<string> options, string? selectedOption);
}

internal sealed class AgeSelectionView : ViewAbstract, IAgeSelectionView
{
    private IReadOnlyList<string> _options = [];
    private string? _selectedOption;
    private AgeSelectButton? _selectedButton;
    private Button _continue = null!;

    public event EventHandler<string>? OnOptionSelected;

    public event EventHandler<string>? OnResult;

    public void SetAgeOptions(IReadOnlyList<string> options, string? selectedOption) =>
        (_options, _selectedOption) = (options, options.Contains(selectedOption) ? selectedOption : null);

    protected override UiBuilder Build()
    {
        var answers = Ui.Answers(Ui.Button(Text(LocalizationKeys.AgeGate_AgeSelection_Continue), Styles.Green).OnClick(OnContinue).Out(out _continue));
        _continue.IsInteractable = false;
        _selectedButton = null;
        return Welcome(
            Text(LocalizationKeys.AgeGate_AgeSelection_Title),
            Headline(Text(LocalizationKeys.AgeGate_AgeSelection_Body)),
            Ui.Box("ages").Wide().Grid(2, 110, 20).Children([.. _options.Select(Option)]),
            Note(Text(LocalizationKeys.AgeGate_AgeSelection_Info)),
            Note(Text(LocalizationKeys.AgeGate_AgeSelection_PrivacyPolicy)),
            answers).WithLogo(Root.LogoAgeGate, above: 240);
    }

    private SceneObject? Option(string option, int index)
    {
        var button = new AgeSelectButton();
        button.SetIndex(index);
        button.OnSelected += () => Select(button);
        var part = Ui.Button(option, Styles.Cream).Named($"AgeButton-{index}").With(button).OnClick(button.Select);
        if (option == _selectedOption)
        {
            button.Select();
        }

        return part;
    }

    private void Select(AgeSelectButton button)
    {
        _selectedButton?.Deselect();
        _selectedButton = button;
        _continue.IsInteractable = true;
        var option = _options[button.Index];
        if (option != _selectedOption)
        {
            _selectedOption = option;
            Logger.Debug("Age Selected: {0} - {1}", button.Index, option);
            OnOptionSelected?.Invoke(this, option);
        }
    }

    private void OnContinue()
    {
        Logger.Warn("Age submitting: " + _selectedOption);
        OnResult?.Invoke(this, _selectedOption!);
    }
}
