using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>A switch whose state is kept over restarts.</summary>
/// <param name="isOnAtFirst">How it is while nobody has touched it.</param>
/// <param name="apply">Brings the state to where it counts at once, if anywhere.</param>
internal sealed class StoredSwitch(string caption, string key, bool isOnAtFirst, Action<bool>? apply = null)
{
    private Toggle _toggle = null!;

    /// <summary>Told when the tester has changed it.</summary>
    public Action? Changed { get; init; }

    public bool IsOn => Preferences.GetInt(key, isOnAtFirst ? 1 : 0) != 0;

    public UiBuilder Build() => Ui.Switch(caption, out _toggle);

    /// <summary>Takes the stored state over, and follows the tester from now on.</summary>
    public void Begin()
    {
        apply?.Invoke(IsOn);
        _toggle.IsOn = IsOn;
        _toggle.Changed += Change;
    }

    private void Change(bool isOn)
    {
        apply?.Invoke(isOn);
        Preferences.SetInt(key, isOn ? 1 : 0);
        Preferences.SaveSoon();
        Changed?.Invoke();
    }
}
