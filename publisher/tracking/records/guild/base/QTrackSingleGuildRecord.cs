namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>A record of an event in a single guild.</summary>
public abstract class QTrackSingleGuildRecord : QTrackGuildsRecord
{
    private protected QTrackSingleGuildRecord(string action)
        : base(action)
    {
    }

    public long? GuildId { set => Data.Value = value; }
}
