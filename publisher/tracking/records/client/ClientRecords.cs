namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records the game's build version.</summary>
public class QTrackClientBuildVersion() : QTrackRecord<QTrackCount>(
    new("count.client_build_version", "1.0.0") { Counter = "client_build_version" })
{
    public string? ClientBuildVersion { set => Data.Kingdom = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records the device manufacturer.</summary>
public class QTrackClientMake() : QTrackRecord<QTrackCount>(new("count.client_make", "1.0.0") { Counter = "client_make" })
{
    public string? ClientMake { set => Data.Kingdom = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records the device model.</summary>
public class QTrackClientModel() : QTrackRecord<QTrackCount>(new("count.client_model", "1.0.0") { Counter = "client_model" })
{
    public string? Model { set => Data.Kingdom = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records the version of the device model.</summary>
public class QTrackClientModelVersion() : QTrackRecord<QTrackCount>(
    new("count.client_model_version", "1.0.0") { Counter = "client_model_version" })
{
    public string? ClientModelVersion { set => Data.Kingdom = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records how much memory is available to the game.</summary>
public class QTrackClientMemory() : QTrackRecord<QTrackCount>(new("count.client_memory", "1.0.0") { Counter = "client_memory" })
{
    public string? ClientMemory { set => Data.Kingdom = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records the device's mobile network operator.</summary>
public class QTrackClientNetworkCarrier() : QTrackRecord<QTrackCount>(
    new("count.client_network_carrier", "1.0.0") { Counter = "client_network_carrier" })
{
    public string? ClientNetworkCarrier { set => Data.Kingdom = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records the type of the device's network connection.</summary>
public class QTrackClientNetworkConnection() : QTrackRecord<QTrackCount>(
    new("count.client_network_connection", "1.0.0") { Counter = "client_network_connection" })
{
    public string? ClientNetworkConnection { set => Data.Kingdom = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records the mode in which the game is running. The game defines its own modes.</summary>
public class QTrackClientOperationMode() : QTrackRecord<QTrackCount>(
    new("count.client_operation_mode", "1.0.0") { Counter = "count.client_operation_mode" })
{
    public string? Mode { set => Data.Kingdom = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records the operating system and its version.</summary>
public class QTrackClientOsVersion() : QTrackRecord<QTrackCount>(new("count.client_os_version", "1.0.2") { Counter = "client_os_version" })
{
    public string? ClientOs { set => Data.Kingdom = value; }

    public string? ClientOsVersion { set => Data.Phylum = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records the platform for which the game was built.</summary>
public class QTrackClientPlatform() : QTrackRecord<QTrackCount>(new("count.client_platform", "1.0.0") { Counter = "client_platform" })
{
    public string? ClientPlatform { set => Data.Kingdom = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records the device's time zone.</summary>
public class QTrackTimeZone() : QTrackRecord<QTrackCount>(new("count.time_zone", "1.0.0") { Counter = "time_zone" })
{
    public string? TimeZone { set => Data.Kingdom = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records the browser running the game.</summary>
public class QTrackUserAgent() : QTrackRecord<QTrackCount>(new("count.user_agent", "1.0.0") { Counter = "user_agent" })
{
    public string? Browser { set => Data.Kingdom = value; }

    public string? BrowserVersion { set => Data.Phylum = value; }

    public string? OperatingSystem { set => Data.Class = value; }

    public string? Locale { set => Data.Family = value; }

    public string? UserAgent { set => Data.Genus = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }

    public long? ClientId { set => Data.ClientId = value; }

    public long? PlayerId { set => Data.PlayerId = value; }
}

/// <summary>Records the version of the identity client.</summary>
public class QTrackPlimsyClientVersion() : QTrackRecord<QTrackCount>(
    new("count.plimsy_client_version", "1.0.0") { Counter = "plimsy_client_version" })
{
    public string? Version { set => Data.Kingdom = value; }
}
