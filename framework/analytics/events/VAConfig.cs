namespace Vrelworks.Framework.Services.Analytics;

/// <summary>How events are kept until they are sent.</summary>
public enum BufferType
{
    Sync = 0,
    Async = 1,
    AsyncThreadOptimized = 2,
    AsyncThreadSqlite = 3,
}

/// <summary>The settings of the event SDK.</summary>
public class VAConfig
{
    private readonly Dictionary<string, Func<string>> _payloadAdditions = [];

    /// <summary>What is added to every event, by its key.</summary>
    public IReadOnlyDictionary<string, Func<string>> PayloadAdditions => _payloadAdditions;

    /// <summary>Adds a value to every event from now on. A key can be added once.</summary>
    /// <param name="valueMethod">Asked anew for each event.</param>
    public VAConfig AddToPayload(string key, Func<string> valueMethod)
    {
        _payloadAdditions.Add(key, valueMethod);
        return this;
    }
}
