using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public readonly record struct AgeSelectionDialogResult(ResultType ResultType, string? SelectedOption) : IDialogResult<AgeSelectionDialogResult>
{
    public static AgeSelectionDialogResult Error() => new(ResultType.Error, null);
}

/// <summary>Asks for the player's age. Each choice is told at once, the last one when he goes on.</summary>
public sealed class AgeSelectionDialog(IReadOnlyList<string> ageOptions) : DialogAbstract<AgeSelectionDialogResult>
{
    private readonly List<Image> _options = [];
    private string? _selected;
    private Button _continue = null!;

    public override string TrackEventName => "age_verification_required";

    public override AnalyticsOptions TrackingOptions => AnalyticsOptions.OnOpen | AnalyticsOptions.AgeGateTracking;

    protected override UiPart Build()
    {
        _options.Clear();
        var window = Welcome(
            Text(LocalizationKeys.AgeGate_AgeSelection_Title),
            Headline(Text(LocalizationKeys.AgeGate_AgeSelection_Body)),
            Ui.Box("ages").Wide().Grid(2, 110, 20).Children([.. ageOptions.Select(option => (SceneObject?)Option(option))]),
            Note(Text(LocalizationKeys.AgeGate_AgeSelection_Info)),
            Note(Text(LocalizationKeys.AgeGate_AgeSelection_PrivacyPolicy)),
            Ui.Answers(Ui.Button(Text(LocalizationKeys.AgeGate_AgeSelection_Continue), Looks.Green).OnClick(Continue).Out(out _continue)));
        Show();
        return window;
    }

    private UiPart Option(string option)
    {
        var part = Ui.Button(option, Looks.Cream).OnClick(() => Select(option)).Out(out Image image);
        _options.Add(image);
        return part;
    }

    private void Select(string option)
    {
        if (option != _selected)
        {
            _selected = option;
            Show();
            DispatchResult(new AgeSelectionDialogResult(ResultType.Deferred, option));
        }
    }

    private void Show()
    {
        _continue.IsInteractable = _selected != null;
        for (var i = 0; i < _options.Count; i++)
        {
            _options[i].Sprite = Ui.Picture((ageOptions[i] == _selected ? Looks.Orange : Looks.Cream).Sprite);
        }
    }

    private void Continue() => DispatchResult(new AgeSelectionDialogResult(ResultType.Success, _selected));
}
