using System.Diagnostics.CodeAnalysis;
using Vrelworks.Framework.Core.Chrono;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <param name="CooldownWillExpireAt">When the player may correct their age, in seconds since 1970. Null means immediately.</param>
public readonly record struct HardAgeGateDialogOptions(string? UserId, long? CooldownWillExpireAt) : IDialogOptions
{
    public bool IsValid([NotNullWhen(false)] out string? errorMessage)
    {
        errorMessage = string.IsNullOrEmpty(UserId) ? "UserId is not set." : null;
        return errorMessage == null;
    }
}

/// <param name="IsExpired">Whether the cooldown has just ended. The dialog then stays open.</param>
public readonly record struct HardAgeGateDialogResult(ResultType ResultType, bool IsExpired) : IDialogResult<HardAgeGateDialogResult>
{
    public static HardAgeGateDialogResult Error() => new(ResultType.Error, IsExpired: false);
}

/// <summary>
/// Tells the player that they are too young. They can correct their age after a cooldown, and delete their account at any time.
/// </summary>
public sealed class HardAgeGateDialog : DialogAbstract<IHardAgeGateDialogView, HardAgeGateDialogOptions, HardAgeGateDialogResult>
{
    public override string TrackEventName => IsCooldownExpired() ? "age_gate_expired" : "hard_age_gate";

    public override AnalyticsOptions TrackingOptions => AnalyticsOptions.OnOpen | AnalyticsOptions.AgeGateTracking;

    /// <summary>Returns whether the player had to wait before they could correct their age, and the waiting time is over.</summary>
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

    private void HandleOnUpdate(object? sender, EventArgs args) =>
        DispatchResult(new HardAgeGateDialogResult(ResultType.Success, IsExpired: false));

    private void HandleOnExpired(object? sender, EventArgs args) =>
        DispatchResult(new HardAgeGateDialogResult(ResultType.Deferred, IsExpired: true));
}
