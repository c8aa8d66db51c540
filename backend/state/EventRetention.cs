using System.Globalization;

namespace Backend;

/// <summary>
/// Deletes events after a month. The first event of each day adds a marker. All records with a lower number than the marker are older than
/// that day.
/// </summary>
internal sealed class EventRetention(BackendState state)
{
    private static readonly TimeSpan MaxAge = TimeSpan.FromDays(30);

    private readonly Records<DateTimeOffset> _days = state.Records<DateTimeOffset>("days of events");

    /// <summary>Deletes old events. Must be called before an event is stored.</summary>
    public void DeleteExpired()
    {
        var isFirstEventToday = _days.Add(FormatDay(state.Now), state.Now);
        if (!isFirstEventToday)
        {
            return;
        }

        // A wrong clock may have left markers out of order, so only the latest markers count.
        // A marker from the future counts only until a later marker is a month old.
        state.Database.Execute(
            """
            delete from records where kind in ('events', 'repeated events', 'confidences', 'game-events', 'experiment events', 'days of events')
            and number < (
                with days as (select number, id from records where kind = 'days of events' order by number desc limit ?3)
                select min(number) from days where id >= ?1 and (id <= ?2 or number > ifnull((select max(number) from days where id < ?1), 0)))
            """,
            FormatDay(state.Now - MaxAge),
            FormatDay(state.Now),
            MaxAge.Days + 1);
    }

    private static string FormatDay(DateTimeOffset time) => time.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);
}
