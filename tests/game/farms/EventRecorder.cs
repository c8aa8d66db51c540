using Framework.Tests.Analytics;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Analytics;

namespace Game.Tests;

/// <summary>Analytics service that records all events instead of sending them.</summary>
internal sealed class EventRecorder : FakeAnalytics
{
    public List<(string Name, IDictionary<string, string?> Values)> Events { get; } = [];

    /// <summary>The values of the latest event with the given name.</summary>
    public IDictionary<string, string?> this[string name] => Events.Last(reported => reported.Name == name).Values;

    /// <summary>
    /// Registers the recorder. Must be called before the game registers its own analytics service, which is then ignored.
    /// </summary>
    public void Install() => ServiceLocator.Instance.LoadServices(new() { [typeof(IAnalyticsService)] = this });

    /// <summary>
    /// Returns two values of each event with the given name, separated by a space, in the order in which the events were reported.
    /// </summary>
    public IEnumerable<string> GetValuePairs(string name, string firstKey, string secondKey) =>
        Events.Where(reported => reported.Name == name).Select(reported => $"{reported.Values[firstKey]} {reported.Values[secondKey]}");

    public override void TrackEvent(string name, IDictionary<string, string?>? payload = null) =>
        Events.Add((name, payload ?? new Dictionary<string, string?>()));

    public override void DestroyAnalyticsData() => Events.Clear();
}
