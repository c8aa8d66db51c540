namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The consent platform's own screens. Each calls back once, when the player is done with it or when it cannot be shown.</summary>
public interface ICMPScreens
{
    void ShowConsentDialog(Action? onDismiss, Action? onFailToShow);

    void ShowSettingsDialog(Action? onDismiss, Action? onFailToShow);
}
