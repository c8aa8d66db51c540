/*
 * Two independent player events on different payload types: activity is sent as a visit and
 * sign-in as an install. Their properties only copy values into the payload, and the caller
 * supplies the device time in both.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records whether the player is active.</summary>
public class QTrackPlayerActive() : QTrackRecord<QTrackVisit>(new("visit.player_active", "1.0.0"))
{
    /// <summary>
    /// Nullable, so a caller can tell "not active" (false) from "not given" (null).
    /// </summary>
    public bool? IsActive { set => Data.IsActive = value; }

    public string? SNUid { set => Data.SNUid = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }

    public long? ClientDeviceTs { set => Data.ClientDeviceTs = value; }
}

/// <summary>Records that the player signed in.</summary>
public class QTrackPlayerAuth() : QTrackRecord<QTrackInstall>(new("install.player_auth", "1.0.0"))
{
    public string? Channel { set => Data.Channel = value; }

    public long? ClientDeviceTs { set => Data.ClientDeviceTs = value; }

    public long? ClientId { set => Data.ClientId = value; }

    public long? PlayerId { set => Data.PlayerId = value; }
}
