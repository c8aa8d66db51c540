using System.Diagnostics.CodeAnalysis;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <param name="AgeOptions">The age ranges as they are shown to the player.</param>
/// <param name="SelectedAgeOption">The age range that is selected when the dialog opens, or null.</param>
public readonly record struct AgeSelectionDialogOptions(IReadOnlyList<string> AgeOptions, string? SelectedAgeOption) : IDialogOptions
{
    public bool IsNotEmpty => AgeOptions != null;

    public bool IsValid([NotNullWhen(false)] out string? errorMessage)
    {
        errorMessage = FindError();
        return errorMessage == null;
    }

    private string? FindError()
    {
        if (!IsNotEmpty)
        {
            return "No Age Options provided.";
        }

        if (AgeOptions.Count == 0 || AgeOptions.Any(string.IsNullOrEmpty))
        {
            return "Selection Dialog Options is either null or an empty array or one of element is null or empty string.";
        }

        if (!string.IsNullOrEmpty(SelectedAgeOption) && !AgeOptions.Contains(SelectedAgeOption))
        {
            return "Selected Age Option value is not included in AgeOptions value.";
        }

        return null;
    }
}

/// <param name="Sender">The dialog. It stays open if the result type is <see cref="ResultType.Deferred"/>.</param>
public readonly record struct AgeSelectionDialogResult(ResultType ResultType, IDialogBase? Sender, string? SelectedOption)
    : IDialogResult<AgeSelectionDialogResult>
{
    public static AgeSelectionDialogResult Error() => new(ResultType.Error, Sender: null, SelectedOption: null);
}

/// <summary>Asks for the player's age. Reports each selection immediately, and the last one again when the player continues.</summary>
public sealed class AgeSelectionDialog : DialogAbstract<IAgeSelectionView, AgeSelectionDialogOptions, AgeSelectionDialogResult>
{
    public override string TrackEventName => "age_verification_required";

    public override AnalyticsOptions TrackingOptions => AnalyticsOptions.OnOpen | AnalyticsOptions.AgeGateTracking;

    public override IDialogView InitializeView() => RootViewController.GetAgeSelectionView();

    public override void Initialize()
    {
        base.Initialize();
        View.SetAgeOptions(Options.AgeOptions, Options.SelectedAgeOption);
    }

    public override void PreOpen()
    {
        View.OnOptionSelected += HandleOnOptionSelected;
        View.OnResult += HandleOnResult;
    }

    public override void PreClose()
    {
        View.OnOptionSelected -= HandleOnOptionSelected;
        View.OnResult -= HandleOnResult;
    }

    private void HandleOnOptionSelected(object? sender, string option) =>
        DispatchResult(new AgeSelectionDialogResult(ResultType.Deferred, this, option));

    private void HandleOnResult(object? sender, string option) =>
        DispatchResult(new AgeSelectionDialogResult(ResultType.Success, this, option));
}
