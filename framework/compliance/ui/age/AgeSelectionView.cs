/*
 * Shows the age ranges as a grid of buttons, of which one at most is selected, and a button to
 * continue. SetAgeOptions supplies the data that Build reads, so it has to come first. A click
 * runs Select on the button, whose event leads to HandleSelected, which moves the selection and
 * reports a new choice. OnContinue then reports the final choice. The selected option is kept as
 * text outside the buttons, so it survives a rebuild of the window.
 */
using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface IAgeSelectionView : IDialogView
{
    event EventHandler<string>? OnOptionSelected;

    /// <summary>Raised with the selected age range when the player continues.</summary>
    event EventHandler<string>? OnResult;

    void SetAgeOptions(IReadOnlyList<string> options, string? selectedOption);
}

internal sealed class AgeSelectionView : ViewAbstract, IAgeSelectionView
{
    private IReadOnlyList<string> _options = [];
    private string? _selectedOption;
    private AgeSelectButton? _selectedButton;
    private Button _continueButton = null!;

    public event EventHandler<string>? OnOptionSelected;

    public event EventHandler<string>? OnResult;

    /// <summary>
    /// An option that is not in the list becomes null, so nothing is preselected and the player
    /// must choose. The list is kept by reference and button indexes point into it, so its order
    /// must not change.
    /// </summary>
    public void SetAgeOptions(IReadOnlyList<string> options, string? selectedOption)
    {
        _options = options;
        _selectedOption = options.Contains(selectedOption) ? selectedOption : null;
    }

    protected override UiBuilder Build()
    {
        var continueButton = Ui.Button(Text(LocalizationKeys.AgeGate_AgeSelection_Continue), Styles.Green)
            .OnClick(OnContinue)
            .StoreIn(out _continueButton);
        var buttons = Ui.DialogButtons(continueButton);

        // When the window is rebuilt in another language, BuildOptionButton selects the player's option again and enables this button.
        _continueButton.IsInteractable = false;
        // After a rebuild this would still refer to a button of the previous window, and
        // HandleSelected would try to deselect it.
        _selectedButton = null;
        // The option buttons are created while these arguments are evaluated, which must stay
        // after the resets above. Otherwise the reset would disable the continue button again
        // despite a preselected option.
        return StartScreenWindow(
            Text(LocalizationKeys.AgeGate_AgeSelection_Title),
            MainText(Text(LocalizationKeys.AgeGate_AgeSelection_Body)),
            Ui.Box("ages").FillWidth().Grid(columns: 2, rowHeight: 110, gap: 20).Children([.. _options.Select(BuildOptionButton)]),
            SmallText(Text(LocalizationKeys.AgeGate_AgeSelection_Info)),
            SmallText(Text(LocalizationKeys.AgeGate_AgeSelection_PrivacyPolicy)),
            buttons).WithLogo(Root.LogoAgeGate, distanceAbove: 240);
    }

    private SceneObject? BuildOptionButton(string option, int index)
    {
        var button = new AgeSelectButton();
        button.SetIndex(index);
        button.OnSelected += () => HandleSelected(button);
        var buttonBuilder = Ui.Button(option, Styles.Cream).Named($"AgeButton-{index}").With(button).OnClick(button.Select);
        // Selecting comes after the builder has received the component, because changing the
        // sprite needs the object of the button.
        if (option == _selectedOption)
        {
            button.Select();
        }

        return buttonBuilder;
    }

    private void HandleSelected(AgeSelectButton button)
    {
        _selectedButton?.Deselect();
        _selectedButton = button;
        _continueButton.IsInteractable = true;
        var option = _options[button.Index];
        // Equal when BuildOptionButton restores the choice, so a rebuild raises no event. With
        // options A, B, C and B preselected, building enables the continue button silently; a
        // click on C then deselects B and reports "C".
        if (option != _selectedOption)
        {
            _selectedOption = option;
            Logger.Debug("Age Selected: {0} - {1}", button.Index, option);
            OnOptionSelected?.Invoke(this, option);
        }
    }

    /// <summary>
    /// The option is not null here, since the continue button is enabled only by HandleSelected,
    /// which leaves an option stored.
    /// </summary>
    private void OnContinue()
    {
        Logger.Warn("Age submitting: " + _selectedOption);
        OnResult?.Invoke(this, _selectedOption!);
    }
}
