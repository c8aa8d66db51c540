using Kit;
using Nexo;
using Vrelworks.Framework.Core.Chrono;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface IHardAgeGateDialogView : IDialogView
{
    /// <summary>Raised when the player wants to correct their age.</summary>
    event EventHandler? OnUpdate;

    /// <summary>Raised when the cooldown has ended, so that the player can correct their age.</summary>
    event EventHandler? OnExpired;

    /// <param name="expireAt">The end of the cooldown, in seconds since 1970, or null if there is none.</param>
    void SetCooldownTimeLeftInSeconds(long? expireAt);
}

internal sealed class HardAgeGateDialogView : ViewAbstract, IHardAgeGateDialogView
{
    private long? _cooldownEnd;
    private SceneObject _updateButtons = null!;
    private EventHandler? _onUpdate;

    event EventHandler? IHardAgeGateDialogView.OnUpdate
    {
        add => _onUpdate += value;
        remove => _onUpdate -= value;
    }

    public event EventHandler? OnExpired;

    public void SetCooldownTimeLeftInSeconds(long? expireAt) => _cooldownEnd = expireAt;

    protected override UiBuilder Build()
    {
        var updateButton = Ui.Button(Text(LocalizationKeys.AgeGate_HardAgeGate_UpdateAge), Styles.Green)
            .OnClick(() => _onUpdate?.Invoke(this, EventArgs.Empty));
        var buttons = Ui.DialogButtons(updateButton).StoreIn(out _updateButtons);
        _updateButtons.SetActive(_cooldownEnd == null);
        return StartScreenWindow(
            Text(LocalizationKeys.AgeGate_HardAgeGate_Title),
            MainText(Text(LocalizationKeys.AgeGate_HardAgeGate_Body)),
            buttons,
            SmallText(Text(LocalizationKeys.AgeGate_HardAgeGate_DeleteAccountAndInfo)),
            Root.IsPrototype ? null : SmallText(Text(LocalizationKeys.AgeGate_HardAgeGate_CustomerSupportAndInfo)),
            SmallText(Text(LocalizationKeys.AgeGate_HardAgeGate_PrivacyPolicy)),
            SmallText(Text(LocalizationKeys.AgeGate_HardAgeGate_TermOfService))).WithLogo(Root.LogoAgeGate, distanceAbove: 240);
    }

    /// <summary>Shows the button for correcting the age when the cooldown has ended.</summary>
    protected override void OnUpdate()
    {
        if (IsVisible && _cooldownEnd <= DateTimeUtils.GetCurrentEpochSeconds())
        {
            _cooldownEnd = null;
            _updateButtons.SetActive(true);
            OnExpired?.Invoke(this, EventArgs.Empty);
        }
    }
}
