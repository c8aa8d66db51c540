namespace Vrelworks.Orchado;

/// <summary>The player's switches.</summary>
public enum SettingsType
{
    SFX = 0,
    MUSIC = 1,
    ADS_ENABLED = 2,

    /// <summary>This name is also the key under which the switch is kept.</summary>
    NOTIFICATIONS_ENABLED = 3,
}
