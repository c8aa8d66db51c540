using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// Base class of specific events. Their properties have descriptive names, but write to the general fields shared by similar events.
/// </summary>
/// <typeparam name="TData">The type of the record that contains the general fields.</typeparam>
public abstract class QTrackRecord<TData> : QTrackEvent
    where TData : QTrackBaseRecord
{
    private protected QTrackRecord(TData data) => Data = data;

    internal bool IsAutoCollected { set => Data.IsAutoCollected = value; }

    private protected TData Data { get; }

    public override TrackEventBase? ToTrackEvent() => Data.ToTrackEvent();

    /// <summary>Returns the string for an enum value, or the first string if the value is unknown.</summary>
    private protected static string GetEnumText(int enumValue, params ReadOnlySpan<string> texts)
    {
        var isKnown = enumValue >= 0 && enumValue < texts.Length;
        return texts[isKnown ? enumValue : 0];
    }

    private protected static string? ToText(long? number) => number == null ? null : StringUtil.ToStringInvariant(number.Value);
}
