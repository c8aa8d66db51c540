using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Says where this installation came from, and tells the attribution providers of milestones.</summary>
public interface IKRVNAttributionService : IService
{
    bool IsFirstInstallSession { get; }

    /// <summary>When the app was first installed, or -1.</summary>
    long GetFirstInstallTimestamp();

    void SendAttributionEvent(string eventKey, IDictionary<string, string>? parameters);
}

/// <summary>Keeps its own record; no provider is registered on this platform.</summary>
public class KRVNAttributionService : AbstractService, IKRVNAttributionService
{
    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistencyService = null;

    [ServiceDependency(typeof(IUserService))]
    private readonly IUserService? _userService = null;

    [ServiceDependency(typeof(IAnalyticsService))]
    private readonly IAnalyticsService? _analyticsService = null;

    public bool IsFirstInstallSession { get; private set; }

    public void Awake()
    {
        IsFirstInstallSession = _userService!.IsFirstInstall();
        logger.Debug("Attribution over {0} and {1}", _persistencyService, _analyticsService);
    }

    public void Start()
    {
    }

    public void Destroy()
    {
    }

    public long GetFirstInstallTimestamp() => -1;

    public void SendAttributionEvent(string eventKey, IDictionary<string, string>? parameters) =>
        logger.Debug("No attribution provider takes the event '{0}'", eventKey);
}
