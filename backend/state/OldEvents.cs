namespace Backend;

/// <summary>
/// Removes what players did and told after a month. The first event of a day leaves a mark; as records are numbered in the order in which they
/// come, all before a mark are older than that day.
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
            world.Database.Forget(
                """
                kind in ('events', 'repeated events', 'confidences', 'game-events', 'experiment events', 'days of events')
                and number < (select min(number) from records where kind = 'days of events' and id >= ?1)
                """,
                DayOf(world.Now - Longest));
        }
    }

    private static string DayOf(DateTimeOffset time) => $"{time:yyyy-MM-dd}";
}
