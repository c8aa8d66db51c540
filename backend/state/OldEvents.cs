using System.Globalization;

namespace Backend;

/// <summary>
/// Removes what players did and told after a month. The first event of a day leaves a mark; as records are numbered in the order in which they
/// come, all before a mark are older than that day. A clock that was wrong has left marks out of order, so only the last ones count, and one of
/// a day to come only until a later one is a month old.
/// </summary>
internal sealed class OldEvents(World world)
{
    private static readonly TimeSpan Longest = TimeSpan.FromDays(30);

    private readonly Records<DateTimeOffset> _days = world.Records<DateTimeOffset>("days of events");

    /// <summary>To be called before an event is kept.</summary>
    public void Remove()
    {
        if (_days.Add(DayOf(world.Now), world.Now))
        {
            world.Database.Execute(
                """
                delete from records where kind in ('events', 'repeated events', 'confidences', 'game-events', 'experiment events', 'days of events')
                and number < (
                    with days as (select number, id from records where kind = 'days of events' order by number desc limit ?3)
                    select min(number) from days where id >= ?1 and (id <= ?2 or number > ifnull((select max(number) from days where id < ?1), 0)))
                """,
                DayOf(world.Now - Longest),
                DayOf(world.Now),
                Longest.Days + 1);
        }
    }

    private static string DayOf(DateTimeOffset time) => time.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);
}
