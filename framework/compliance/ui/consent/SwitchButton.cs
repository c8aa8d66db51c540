/*
 * Wraps a toggle in a component that reports changes through OnToggle and keeps no copy of the
 * current position, which IsChecked reads from the toggle.
 */
using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>A switch for giving or withdrawing a consent.</summary>
public sealed class SwitchButton : Component
{
    private readonly Toggle _toggle;

    private SwitchButton(Toggle toggle)
    {
        _toggle = toggle;
        _toggle.Changed += _ => ChangedCheckedStatus();
    }

    public event Action<bool>? OnToggle;

    public bool InitiallyChecked
    {
        get;
        init => field = IsChecked = value;
    }

    public bool IsChecked
    {
        get => _toggle.IsOn;
        set => _toggle.IsOn = value;
    }

    public static UiBuilder Build(string caption, bool isChecked, out SwitchButton button)
    {
        var builder = Ui.Switch(caption, out var toggle);
        // The starting position is set before the caller receives the button and can subscribe to
        // OnToggle, so setting it is not reported to the caller as a change.
        button = new SwitchButton(toggle) { InitiallyChecked = isChecked };
        return builder.With(button);
    }

    public void ChangedCheckedStatus() => OnToggle?.Invoke(IsChecked);
}
