using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>A switch whose state is stored in the preferences.</summary>
/// <param name="defaultValue">The state until a tester changes it.</param>
/// <param name="apply">Applies the state immediately, or null if the state is only read at the next start.</param>
internal sealed class StoredSwitch(string caption, string key, bool defaultValue, Action<bool>? apply = null)
{
    private Toggle _toggle = null!;

    /// <summary>Called after a tester has changed the setting.</summary>
    public Action? Changed { get; init; }

    public bool IsOn => Preferences.GetInt(key, defaultValue ? 1 : 0) != 0;

    public UiBuilder Build() => Ui.Switch(caption, out _toggle);

    /// <summary>Applies the stored setting, shows it on the switch, and starts to handle changes by the tester.</summary>
    public void Initialize()
    {
        apply?.Invoke(IsOn);
        _toggle.IsOn = IsOn;
        _toggle.Changed += HandleChanged;
    }

    private void HandleChanged(bool isOn)
    {
        apply?.Invoke(isOn);
        Preferences.SetInt(key, isOn ? 1 : 0);
        Preferences.SaveSoon();
        Changed?.Invoke();
    }
}
