using System.Diagnostics.CodeAnalysis;
using Vrelworks.Framework.Core.Chrono;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <param name="CooldownWillExpireAt">Seconds since 1970; until then the age cannot be corrected. At once when there is no such time.</param>
public readonly record struct HardAgeGateDialogOptions(string? UserId, long? CooldownWillExpireAt) : IDialogOptions
{
    public bool IsValid([NotNullWhen(false)] out string? errorMessage)
    {
        errorMessage = string.IsNullOrEmpty(UserId) ? "UserId is not set." : null;
        return errorMessage == null;
    }
}

/// <param name="IsExpired">The time is over in which the age cannot be corrected; the dialog stays open.</param>
public readonly record struct HardAgeGateDialogResult(ResultType ResultType, bool IsExpired) : IDialogResult<HardAgeGateDialogResult>
{
    public static HardAgeGateDialogResult Error() => new(ResultType.Error, false);
}

/// <summary>Tells a player that he is too young. After a while he can correct his age; at any time he can have his account deleted.</summary>
public sealed class HardAgeGateDialog : DialogAbstract<IHardAgeGateDialogView, HardAgeGateDialogOptions, HardAgeGateDialogResult>
{
    public override string TrackEventName => IsCooldownExpired() ? "age_gate_expired" : "hard_age_gate";

    public override AnalyticsOptions TrackingOptions => AnalyticsOptions.OnOpen | AnalyticsOptions.AgeGateTracking;

    /// <summary>Whether there was a time to wait, and it is over.</summary>
    public bool IsCooldownExpired() => Options.CooldownWillExpireAt <= DateTimeUtils.GetCurrentEpochSeconds();

    public override IDialogView InitializeView() => RootViewController.GetHardAgeGateDialogView();

    public override void Initialize()
    {
        base.Initialize();
        View.SetCooldownTimeLeftInSeconds(Options.CooldownWillExpireAt);
    }

    public override void PreOpen()
    {
        View.OnUpdate += HandleOnUpdate;
        View.OnExpired += HandleOnExpired;
    }

    public override void PreClose()
    {
        View.OnUpdate -= HandleOnUpdate;
        View.OnExpired -= HandleOnExpired;
    }

    private void HandleOnUpdate(object? sender, EventArgs args) => DispatchResult(new HardAgeGateDialogResult(ResultType.Success, false));

    private void HandleOnExpired(object? sender, EventArgs args) => DispatchResult(new HardAgeGateDialogResult(ResultType.Deferred, true));
}
