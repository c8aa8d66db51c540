using System.Globalization;

namespace Backend;

/// <summary>Deletes events that are older than a month.</summary>
/// <remarks>
/// On each day, a marker is stored before the first event. All events whose record number is lower than that of a marker are older than
/// its day.
/// </remarks>
internal sealed class EventRetention(BackendState state)
{
    private const string DayFormat = "yyyy-MM-dd";
    private static readonly TimeSpan MaxAge = TimeSpan.FromDays(30);

    private readonly Records<DateTimeOffset> _dayMarkers = state.Records<DateTimeOffset>("days of events");

    /// <summary>
    /// Deletes expired events once a day. Must be called before each event is stored, so that the marker of a new day precedes the day's
    /// events.
    /// </summary>
    public void DeleteExpired()
    {
        var isFirstEventToday = _dayMarkers.TryAdd(FormatDay(state.Now), state.Now);
        if (!isFirstEventToday)
        {
            return;
        }

        state.Database.Execute(
            """
            delete from records
            where kind in ('events', 'repeated events', 'confidences', 'game-events', 'experiment events', 'days of events') and number < ?1
            """,
            FindFirstNumberToKeep());
    }

    /// <summary>
    /// Returns the lowest record number that must be kept. Events with lower numbers are older than <see cref="MaxAge"/>.
    /// </summary>
    private long FindFirstNumberToKeep()
    {
        // Each day with events has a marker, which precedes these events. A wrong clock may have left markers out of order, so only the
        // latest ones count.
        var markers = state.Database.Query(
            "select number, id from records where kind = 'days of events' order by number desc limit ?1",
            static row => (Number: row.GetInt64(0), Day: ParseDay(row.GetString(1))),
            MaxAge.Days + 1);
        var today = DateOnly.FromDateTime(state.Now.UtcDateTime);
        var firstDay = today.AddDays(-MaxAge.Days);
        var expiredMarkers = markers.Where(marker => marker.Day < firstDay);
        var lastExpiredNumber = expiredMarkers.Select(static marker => marker.Number).DefaultIfEmpty().Max();

        // Today's marker always exists, so there is a minimum.
        return markers.Where(IsCurrent).Min(static marker => marker.Number);

        // A marker in the future was stored while the clock was wrong. It counts only until a later marker has expired.
        bool IsCurrent((long Number, DateOnly Day) marker)
        {
            var isInFuture = marker.Day > today;
            return marker.Day >= firstDay && (!isInFuture || marker.Number > lastExpiredNumber);
        }
    }

    private static string FormatDay(DateTimeOffset time) => time.ToString(DayFormat, CultureInfo.InvariantCulture);

    /// <summary>
    /// Returns the day of a marker. Markers with an invalid ID count as expired. Only the developer console can store such markers.
    /// </summary>
    private static DateOnly ParseDay(string id) =>
        DateOnly.TryParseExact(id, DayFormat, CultureInfo.InvariantCulture, DateTimeStyles.None, out var day) ? day : DateOnly.MinValue;
}
