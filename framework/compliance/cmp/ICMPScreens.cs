namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Shows the consent platform's own screens. Each method calls one of its callbacks, exactly once.</summary>
public interface ICMPScreens
{
    void ShowConsentDialog(Action? onDismiss, Action? onFailToShow);

    void ShowSettingsDialog(Action? onDismiss, Action? onFailToShow);
}
