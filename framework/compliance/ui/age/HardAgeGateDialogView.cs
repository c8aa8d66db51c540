using Kit;
using Nexo;
using Vrelworks.Framework.Core.Chrono;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface IHardAgeGateDialogView : IDialogView
{
    /// <summary>Raised when the player wants to correct his age.</summary>
    event EventHandler? OnUpdate;

    /// <summary>Raised when he can do so from now on.</summary>
    event EventHandler? OnExpired;

    /// <param name="expireAt">The end of that time, in seconds since 1970.</param>
    void SetCooldownTimeLeftInSeconds(long? expireAt);
}

internal sealed class HardAgeGateDialogView : ViewAbstract, IHardAgeGateDialogView
{
    private long? _expireAt;
    private SceneObject _answers = null!;
    private EventHandler? _updateAsked;

    event EventHandler? IHardAgeGateDialogView.OnUpdate
    {
        add => _updateAsked += value;
        remove => _updateAsked -= value;
    }

    public event EventHandler? OnExpired;

    public void SetCooldownTimeLeftInSeconds(long? expireAt) => _expireAt = expireAt;

    protected override UiBuilder Build()
    {
        var answers = Ui.Answers(Ui.Button(Text(LocalizationKeys.AgeGate_HardAgeGate_UpdateAge), Styles.Green)
            .OnClick(() => _updateAsked?.Invoke(this, EventArgs.Empty))).Out(out _answers);
        _answers.SetActive(_expireAt == null);
        return Welcome(
            Text(LocalizationKeys.AgeGate_HardAgeGate_Title),
            Headline(Text(LocalizationKeys.AgeGate_HardAgeGate_Body)),
            answers,
            Note(Text(LocalizationKeys.AgeGate_HardAgeGate_DeleteAccountAndInfo)),
            Root.IsPrototype ? null : Note(Text(LocalizationKeys.AgeGate_HardAgeGate_CustomerSupportAndInfo)),
            Note(Text(LocalizationKeys.AgeGate_HardAgeGate_PrivacyPolicy)),
            Note(Text(LocalizationKeys.AgeGate_HardAgeGate_TermOfService))).WithLogo(Root.LogoAgeGate, above: 240);
    }
    /// <summary>Shows the way back to the age question when the time has come.</summary>
    protected override void OnUpdate()
    {
        if (IsVisible && _expireAt <= DateTimeUtils.GetCurrentEpochSeconds())
        {
            _expireAt = null;
            _answers.SetActive(true);
            OnExpired?.Invoke(this, EventArgs.Empty);
        }
    }
}
