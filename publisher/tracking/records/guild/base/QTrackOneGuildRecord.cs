namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Something that happened in one guild.</summary>
public abstract class QTrackOneGuildRecord : QTrackGuildsRecord
{
    private protected QTrackOneGuildRecord(string action)
        : base(action)
    {
    }

    public long? GuildId { set => Data.Value = value; }
}
