using Nexo;
using Quenza.Core.Util;
using Quenza.Authentication;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Pallix;
using Vrelworks.Framework.Core.App;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Qdk.Pallix;

/// <summary>
/// Fetches the variants of some experiments, and keeps them for a start without an answer. Each fetch ends soon, with what is kept if need be;
/// an answer that comes later is kept for the next start. Main thread only.
/// </summary>
public abstract partial class PallixFetchInternalAbstract
{
    private PallixEnvironment? _pallixEnvironment;
    private IQdkService? _qdkService;
    private IPersistencyService? _persistencyService;
    private int _fetches;

    protected PallixFetchInternalAbstract() => logger = Logger.Factory.Create(GetType());

    /// <summary>Raised at the end of each fetch, also of one without a result.</summary>
    public event Action? OnFetched;

    public bool DidQueriedOnce { get; private set; }

    public bool InProgress { get; private set; }

    /// <summary>Whether there is a result, fetched or kept.</summary>
    public bool DidFetched => Assignments != null;

    public PallixAssignments? Assignments { get; private set; }

    protected Logger logger { get; }

    protected Settings? Context { get; private set; }

    /// <summary>Whether to sign the player in when nobody else does.</summary>
    protected virtual bool ForceQdkLogin => false;

    protected virtual bool FailIfQdkLoginFailed => false;

    protected virtual bool IncludeInGamewideExperiments => false;

    public void SetQdkService(IQdkService qdkService) => _qdkService = qdkService ?? throw new ArgumentNullException(nameof(qdkService));

    public void SetPersistencyService(IPersistencyService persistencyService) =>
        _persistencyService = persistencyService ?? throw new ArgumentNullException(nameof(persistencyService));

    public void SetContext(Settings context) => Context = context;

    public void SetPallixEnvironment(PallixEnvironment environment) => _pallixEnvironment = environment;

    public virtual void Initialize() => Validate();

    /// <summary>Throws when something is missing that a fetch needs.</summary>
    public virtual void Validate()
    {
        ValidationHelper.ValidateIsSet(_qdkService, nameof(IQdkService), GetType());
        if (!string.IsNullOrEmpty(GetPersistencyAssignmentsCacheKey()))
        {
            ServiceUtils.CheckPreloadedDependency(_persistencyService);
        }

        if (_pallixEnvironment == null)
        {
            throw new ArgumentNullException(nameof(_pallixEnvironment));
        }

        if (GetConfigNames() is not { Count: > 0 } names || names.Any(string.IsNullOrEmpty))
        {
            throw new InvalidOperationException("GetConfigNames method doesn't return a valid config array.");
        }

        ValidationHelper.ValidateIsSet(Context, nameof(Context), GetType());
    }

    public void Fetch()
    {
        if (InProgress)
        {
            logger.Warn("Fetching is in already progress.");
            return;
        }

        logger.Debug("Fetching Pallix experiments: " + string.Join(", ", GetConfigNames()));
        (DidQueriedOnce, InProgress) = (true, true);
        var fetch = ++_fetches;
        Login();
        Guard.FireAndForget(Limit(fetch));
    }

    /// <summary>Calls back once there is a result: at once, or at the end of a fetch, which may have none.</summary>
    /// <returns>Whether that has happened or a fetch is under way.</returns>
    public bool WhenFetched(Action onComplete, bool ignoreCache)
    {
        ArgumentNullException.ThrowIfNull(onComplete);
        if (DidFetched && !InProgress && !ignoreCache)
        {
            onComplete();
            return true;
        }

        void Once()
        {
            OnFetched -= Once;
            onComplete();
        }

        OnFetched += Once;
        return InProgress;
    }

    /// <summary>The experiments to ask for; at least one.</summary>
    protected abstract IReadOnlyList<string> GetConfigNames();

    /// <summary>The key under which results are kept; empty to keep none.</summary>
    protected abstract string GetPersistencyAssignmentsCacheKey();

    /// <summary>What the experiment service may choose by.</summary>
    protected virtual Dictionary<string, string> GetAttributes() => [];

    protected virtual Qid? GetUser() => null;

    /// <summary>Called with each new result before anybody else hears of it.</summary>
    protected virtual void OnAssigmentResultSet(PallixAssignments result)
    {
    }

    protected virtual void HandleLogin(LoginError error) => HandleLogin(Result<LoginError>.Error(error));

    /// <summary>Goes on with a fetch once the player is signed in or cannot be.</summary>
    protected virtual void HandleLogin(Result<LoginError> login)
    {
        if (login.IsSuccessful)
        {
            Guard.FireAndForget(Ask(_fetches));
        }
        else
        {
            End(_fetches, null);
        }
    }

    private void Login()
    {
        if (!Reachability.IsOnline)
        {
            logger.Error("Internet is not reachable. Cannot login...");
            HandleLogin(LoginError.Unknown);
        }
        else if (FailIfQdkLoginFailed && _qdkService!.LastLoginError is { } error)
        {
            logger.Error("QDK login failed. Cannot fetch Pallix assignments...");
            HandleLogin(error);
        }
        else if (_qdkService!.WhenLoggedIn(HandleLogin, true) || !ForceQdkLogin)
        {
            logger.Debug("Waiting for QDK Login from other service calls or finalize the in progress login task.");
        }
        else
        {
            logger.Warn("QDK login is not logged int yet. Forcing QDK login...");
            _ = _qdkService.Login();
        }
    }

    private async Task Limit(int fetch)
    {
        await VXApp.WaitForServerTimeout(GetAssignmentsCache() != null);
        End(fetch, null);
    }

    private async Task Ask(int fetch)
    {
        PallixAssignments? result = null;
        try
        {
            result = await GetAssignments();
            if (result != null)
            {
                SetAssignmentsCache(result);
            }
        }
        catch (Exception e)
        {
            logger.Warn("Assignments fetching has failed due to internal error. Please check the logs.", e);
        }

        End(fetch, result);
    }

    private async Task<PallixAssignments?> GetAssignments()
    {
        logger.Debug("Getting Pallix Configs: " + string.Join(", ", GetConfigNames()));
        var result = await _qdkService!.Qdk!.Get<PallixServiceBase>().Assignments(
            GetConfigNames(), GetAttributes(), GetUser(), _pallixEnvironment!.Value, IncludeInGamewideExperiments);
        logger.Debug("Assignments: {0}", result);
        if (!result.IsSuccessful)
        {
            logger.Warn("Assignments fetching has failed: " + result.ErrorValue);
            return null;
        }

        logger.Debug("Assignments has successfully fetched.");
        return PallixAssignments.FromQdkPallixAssignments(result);
    }

    /// <summary>Only the first end of a fetch counts: its answer, its failure or its limit.</summary>
    private void End(int fetch, PallixAssignments? result)
    {
        if (fetch != _fetches || !InProgress)
        {
            return;
        }

        InProgress = false;
        if (result != null)
        {
            SetCurrentAssignmentsResult(result);
        }
        else
        {
            FallbackToCache();
        }
    }
}
