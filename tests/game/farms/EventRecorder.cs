using Framework.Tests.Analytics;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Analytics;

namespace Game.Tests;

/// <summary>Takes the place of the analytics service and keeps what is reported.</summary>
internal sealed class EventRecorder : FakeAnalytics
{
    public List<(string Name, IDictionary<string, string?> Values)> Events { get; } = [];

    /// <summary>The values of the last event of a name.</summary>
    public IDictionary<string, string?> this[string name] => Events.Last(reported => reported.Name == name).Values;

    /// <summary>Goes before the game's own service, which comes too late then.</summary>
    public void Install() => ServiceLocator.Instance.LoadServices(new() { [typeof(IAnalyticsService)] = this });

    /// <summary>All events of a name in their order, each as two of its values.</summary>
    public IEnumerable<string> Pairs(string name, string first, string second) =>
        Events.Where(reported => reported.Name == name).Select(reported => $"{reported.Values[first]} {reported.Values[second]}");

    public override void TrackEvent(string name, IDictionary<string, string?>? payload = null) =>
        Events.Add((name, payload ?? new Dictionary<string, string?>()));

    public override void DestroyAnalyticsData() => Events.Clear();
}
