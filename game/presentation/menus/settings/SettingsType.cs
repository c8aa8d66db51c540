namespace Vrelworks.Orchado;

/// <summary>The player's switches. The name of each is the key under which it is kept.</summary>
public enum SettingsType
{
    SFX = 0,
    MUSIC = 1,
    ADS_ENABLED = 2,
    NOTIFICATIONS_ENABLED = 3,
}
