namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Base class of event records about a single guild.</summary>
public abstract class QTrackSingleGuildRecord : QTrackGuildsRecord
{
    private protected QTrackSingleGuildRecord(string action)
        : base(action)
    {
    }

    public long? GuildId { set => Data.Value = value; }
}
