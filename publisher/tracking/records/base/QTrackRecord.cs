using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>A record of one named event, which says in words of its own what a general record holds.</summary>
public abstract class QTrackRecord<TData> : QTrackEvent
    where TData : QTrackBaseRecord
{
    private protected QTrackRecord(TData data) => Data = data;

    internal bool IsAutoCollected { set => Data.IsAutoCollected = value; }

    private protected TData Data { get; }

    public override TrackEventBase? ToTrackEvent() => Data.ToTrackEvent();

    /// <summary>The text of a member of an enumeration; that of the first for all that are unknown.</summary>
    private protected static string Choose(int member, params ReadOnlySpan<string> texts) =>
        texts[member >= 0 && member < texts.Length ? member : 0];

    private protected static string? Text(long? number) => number is { } known ? StringUtil.ToStringInvariant(known) : null;
}
