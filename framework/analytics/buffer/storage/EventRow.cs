namespace Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;

/// <summary>A stored event.</summary>
/// <param name="EventId">Grows with each event.</param>
/// <param name="Value">The event.</param>
/// <param name="DatelineUtc">When it was stored, in seconds since 1970.</param>
/// <param name="InCompleteProgress">Whether it was handed out before.</param>
public sealed record EventRow(long EventId, Event Value, long DatelineUtc, bool InCompleteProgress);
