using Kit;
using Nexo;
using Vrelworks.Framework.Core.Chrono;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <param name="IsExpired">The time is over in which the age cannot be corrected; the dialog stays open.</param>
public readonly record struct HardAgeGateDialogResult(ResultType ResultType, bool IsExpired) : IDialogResult<HardAgeGateDialogResult>
{
    public static HardAgeGateDialogResult Error() => new(ResultType.Error, false);
}

/// <summary>Tells a player that he is too young. After a while he can correct his age; at any time he can have his account deleted.</summary>
/// <param name="cooldownWillExpireAt">Seconds since 1970; the age can be corrected at once when there is no such time.</param>
public sealed class HardAgeGateDialog(long? cooldownWillExpireAt) : DialogAbstract<HardAgeGateDialogResult>
{
    private bool _isWaiting = cooldownWillExpireAt != null;

    public override string TrackEventName => IsCooldownExpired() ? "age_gate_expired" : "hard_age_gate";

    public override AnalyticsOptions TrackingOptions => AnalyticsOptions.OnOpen | AnalyticsOptions.AgeGateTracking;

    /// <summary>Whether there was a time to wait, and it is over.</summary>
    public bool IsCooldownExpired() => cooldownWillExpireAt <= DateTimeUtils.GetCurrentEpochSeconds();

    protected override UiPart Build() => Welcome(
        Text(LocalizationKeys.AgeGate_HardAgeGate_Title),
        Headline(Text(LocalizationKeys.AgeGate_HardAgeGate_Body)),
        Ui.Answers(Ui.Button(Text(LocalizationKeys.AgeGate_HardAgeGate_UpdateAge), Looks.Green)
            .OnClick(() => DispatchResult(new HardAgeGateDialogResult(ResultType.Success, false))).Out(out SceneObject update)),
        Note(Text(LocalizationKeys.AgeGate_HardAgeGate_DeleteAccountAndInfo)),
        Root!.IsPrototype ? null : Note(Text(LocalizationKeys.AgeGate_HardAgeGate_CustomerSupportAndInfo)),
        Note(Text(LocalizationKeys.AgeGate_HardAgeGate_PrivacyPolicy)),
        Note(Text(LocalizationKeys.AgeGate_HardAgeGate_TermOfService)))
        .With(new CooldownWatch(this, update.Parent!));

    /// <summary>Shows the way back to the age question when the time has come.</summary>
    private sealed class CooldownWatch(HardAgeGateDialog dialog, SceneObject answers) : Component
    {
        protected override void OnCreated() => answers.SetActive(!dialog._isWaiting);

        protected override void OnUpdate()
        {
            if (dialog._isWaiting && dialog.IsCooldownExpired())
            {
                dialog._isWaiting = false;
                answers.SetActive(true);
                dialog.DispatchResult(new HardAgeGateDialogResult(ResultType.Deferred, true));
            }
        }
    }
}
