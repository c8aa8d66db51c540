namespace Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;

/// <summary>An event in the database.</summary>
/// <param name="EventId">The ID of the row. Later events have higher IDs.</param>
/// <param name="DatelineUtc">When the event was stored, in seconds since 1970.</param>
/// <param name="InCompleteProgress">Whether the event has already been selected for sending.</param>
public sealed record EventRow(long EventId, Event Value, long DatelineUtc, bool InCompleteProgress);
