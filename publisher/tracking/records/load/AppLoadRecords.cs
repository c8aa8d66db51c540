namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>The game was started, under a new id.</summary>
/// <param name="analyticsTriggered">Whether the SDK wanted the id by itself; then the action is told in another place.</param>
public class QTrackColdAppLoadId(bool analyticsTriggered)
    : QTrackRecord<QTrackCount>(new("count.cold_app_load_id", "1.0.0") { Counter = "cold_app_load_id" })
{
    public QTrackColdAppLoadId()
        : this(false)
    {
    }

    public long? ColdAppLoadId { set => Data.Value = value; }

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

/// <summary>How often the game has been started on this device.</summary>
public class QTrackColdAppLoadCounter() : QTrackRecord<QTrackCount>(
    new("count.cold_app_load_counter", "1.0.0") { Counter = "cold_app_load_counter" })
{
    public long? ColdAppLoadCounter { set => Data.Value = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>The running game goes on under a new id.</summary>
/// <param name="analyticsTriggered">Whether the SDK wanted the id by itself; then the action is told in another place.</param>
public class QTrackWarmAppLoadId(bool analyticsTriggered)
    : QTrackRecord<QTrackCount>(new("count.warm_app_load_id", "1.0.0") { Counter = "warm_app_load_id" })
{
    public QTrackWarmAppLoadId()
        : this(false)
    {
    }

    public long? WarmAppLoadId { set => Data.Value = value; }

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

/// <summary>How often a running game has got a new id on this device.</summary>
public class QTrackWarmAppLoadCounter() : QTrackRecord<QTrackCount>(
    new("count.warm_app_load_counter", "1.0.0") { Counter = "warm_app_load_counter" })
{
    public long? WarmAppLoadCounter { set => Data.Value = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>The form of a load id that requests to servers carry.</summary>
public class QTrackServerLoadId() : QTrackRecord<QTrackCount>(new("count.server_load_id", "1.0.0") { Counter = "server_load_id" })
{
    public long? ServerLoadId { set => Data.Value = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}
