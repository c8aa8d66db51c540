namespace Vrelworks.Orchado;

/// <summary>The settings that the player can switch on and off.</summary>
public enum SettingsType
{
    SFX = 0,
    MUSIC = 1,
    ADS_ENABLED = 2,

    /// <summary>The setting for reminders. The name of this value is also the preference key.</summary>
    NOTIFICATIONS_ENABLED = 3,
}
