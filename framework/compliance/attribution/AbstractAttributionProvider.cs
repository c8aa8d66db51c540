/*
 * Holds what attribution providers share: the services, an on/off switch and a table from event
 * keys to values. Derived classes fill the table with RegisterAttributionProviderEvent and read it
 * with FindEventValue when an event is sent.
 */
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Base class of attribution providers. Stores the values of registered events.</summary>
public abstract class AbstractAttributionProvider(IKRVNAttributionService attributionService, IPersistencyService persistencyService)
{
    private readonly Dictionary<string, object> _eventValues = new(StringComparer.Ordinal);

    protected Logger Logger => field ??= Logger.Factory.Create(GetType());

    protected IKRVNAttributionService AttributionService => attributionService;

    protected IPersistencyService PersistencyService => persistencyService;

    protected bool IsEnabled { get; set; } = true;

    /// <summary>
    /// The first registration of a key wins, and later ones are ignored without a log entry. Null
    /// values and empty keys are ignored too.
    /// </summary>
    public void RegisterAttributionProviderEvent(string? eventKey, object? eventValue)
    {
        if (eventValue != null && !string.IsNullOrEmpty(eventKey) && _eventValues.TryAdd(eventKey, eventValue))
        {
            Logger.Debug("Attribution event registered [key:{0}, defaultEventValue:{1}]", eventKey, eventValue);
        }
    }

    protected object? FindEventValue(string eventKey) => _eventValues.GetValueOrDefault(eventKey);
}
