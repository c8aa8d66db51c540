namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records that the game was started and got a new app load ID.</summary>
/// <param name="analyticsTriggered">Whether the SDK itself requested the ID.</param>
public class QTrackColdAppLoadId(bool analyticsTriggered)
    : QTrackRecord<QTrackCount>(new("count.cold_app_load_id", "1.0.0") { Counter = "cold_app_load_id" })
{
    public QTrackColdAppLoadId()
        : this(false)
    {
    }

    public long? ColdAppLoadId { set => Data.Value = value; }

    /// <summary>
    /// The action that caused the app load ID to be created. If the SDK itself requested the ID, the action is sent as
    /// <see cref="QTrackCount.Kingdom"/>, otherwise as <see cref="QTrackCount.Phylum"/>.
    /// </summary>
    public string? Action
    {
        set
        {
            if (analyticsTriggered)
            {
                Data.Kingdom = value;
            }
            else
            {
                Data.Phylum = value;
            }
        }
    }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records how many times the game has been started on this device.</summary>
public class QTrackColdAppLoadCounter() : QTrackRecord<QTrackCount>(
    new("count.cold_app_load_counter", "1.0.0") { Counter = "cold_app_load_counter" })
{
    public long? ColdAppLoadCounter { set => Data.Value = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records that the game received a new app load ID while it was running.</summary>
/// <param name="analyticsTriggered">Whether the SDK itself requested the ID.</param>
public class QTrackWarmAppLoadId(bool analyticsTriggered)
    : QTrackRecord<QTrackCount>(new("count.warm_app_load_id", "1.0.0") { Counter = "warm_app_load_id" })
{
    public QTrackWarmAppLoadId()
        : this(false)
    {
    }

    public long? WarmAppLoadId { set => Data.Value = value; }

    /// <summary>
    /// The action that caused the app load ID to be created. If the SDK itself requested the ID, the action is sent as
    /// <see cref="QTrackCount.Kingdom"/>, otherwise as <see cref="QTrackCount.Phylum"/>.
    /// </summary>
    public string? Action
    {
        set
        {
            if (analyticsTriggered)
            {
                Data.Kingdom = value;
            }
            else
            {
                Data.Phylum = value;
            }
        }
    }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records how many times the game has received a new app load ID since it was started.</summary>
public class QTrackWarmAppLoadCounter() : QTrackRecord<QTrackCount>(
    new("count.warm_app_load_counter", "1.0.0") { Counter = "warm_app_load_counter" })
{
    public long? WarmAppLoadCounter { set => Data.Value = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records the app load ID as it is sent in request headers, where its lowest bit is always 0.</summary>
public class QTrackServerLoadId() : QTrackRecord<QTrackCount>(new("count.server_load_id", "1.0.0") { Counter = "server_load_id" })
{
    public long? ServerLoadId { set => Data.Value = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}
