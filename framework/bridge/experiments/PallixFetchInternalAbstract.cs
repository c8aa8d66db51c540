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

/// <summary>Fetches the player's variants in selected experiments, and caches them for later starts.</summary>
/// <remarks>
/// A fetch ends after a short time limit, if necessary with the cached variants. A response after the time limit is only cached, for the
/// next start. Must be used on the main thread.
/// </remarks>
public abstract partial class PallixFetchInternalAbstract
{
    private PallixEnvironment? _pallixEnvironment;
    private IQdkService? _qdkService;
    private IPersistencyService? _persistencyService;
    private int _lastFetchId;

    protected PallixFetchInternalAbstract() => logger = Logger.Factory.Create(GetType());

    /// <summary>Raised at the end of each fetch, even if there is no result.</summary>
    public event Action? OnFetched;

    public bool DidQueriedOnce { get; private set; }

    public bool InProgress { get; private set; }

    /// <summary>Whether a fetched or cached result is available.</summary>
    public bool DidFetched => Assignments != null;

    public PallixAssignments? Assignments { get; private set; }

    protected Logger logger { get; }

    protected Settings? Context { get; private set; }

    /// <summary>Whether a fetch signs the player in if no other code has started a login.</summary>
    protected virtual bool ForceQdkLogin => false;

    protected virtual bool FailIfQdkLoginFailed => false;

    protected virtual bool IncludeInGamewideExperiments => false;

    public void SetQdkService(IQdkService qdkService) => _qdkService = qdkService ?? throw new ArgumentNullException(nameof(qdkService));

    public void SetPersistencyService(IPersistencyService persistencyService) =>
        _persistencyService = persistencyService ?? throw new ArgumentNullException(nameof(persistencyService));

    public void SetContext(Settings context) => Context = context;

    public void SetPallixEnvironment(PallixEnvironment environment) => _pallixEnvironment = environment;

    public virtual void Initialize() => Validate();

    /// <summary>Throws if anything required for a fetch has not been set.</summary>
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
        DidQueriedOnce = true;
        InProgress = true;
        _lastFetchId++;
        var fetchId = _lastFetchId;
        ContinueAfterLogin();
        SafeInvoker.FireAndForget(EndAfterTimeout(fetchId));
    }

    /// <summary>
    /// Calls the callback immediately if variants are available and no fetch is running, otherwise at the end of the current or next fetch.
    /// </summary>
    /// <remarks>The callback is called only once, even if that fetch has no result.</remarks>
    /// <param name="ignoreCache">Whether to wait for the end of a fetch even if a result is available.</param>
    /// <returns>Whether the callback has been called or a fetch is running.</returns>
    public bool WhenFetched(Action onComplete, bool ignoreCache)
    {
        ArgumentNullException.ThrowIfNull(onComplete);
        if (DidFetched && !InProgress && !ignoreCache)
        {
            onComplete();
            return true;
        }

        void HandleFetched()
        {
            OnFetched -= HandleFetched;
            onComplete();
        }

        OnFetched += HandleFetched;
        return InProgress;
    }

    /// <summary>Returns the names of the experiments to fetch. Must contain at least one.</summary>
    protected abstract IReadOnlyList<string> GetConfigNames();

    /// <summary>Returns the persistence key for caching the player's variants, or an empty string to disable the cache.</summary>
    protected abstract string GetPersistencyAssignmentsCacheKey();

    /// <summary>Returns the player attributes that the experiment service can use to choose a variant.</summary>
    protected virtual Dictionary<string, string> GetAttributes() => [];

    protected virtual Qid? GetUser() => null;

    /// <summary>
    /// Called with the player's variants each time they have been fetched or read from the cache, before <see cref="OnFetched"/> is raised.
    /// </summary>
    protected virtual void OnAssigmentResultSet(PallixAssignments result)
    {
    }

    protected virtual void HandleLogin(LoginError error) => HandleLogin(Result<LoginError>.Error(error));

    /// <summary>Continues a fetch when the player has been signed in or the login has failed.</summary>
    protected virtual void HandleLogin(Result<LoginError> loginResult)
    {
        if (loginResult.IsSuccessful)
        {
            SafeInvoker.FireAndForget(RequestAssignments(_lastFetchId));
        }
        else
        {
            EndFetch(_lastFetchId, null);
        }
    }

    /// <summary>
    /// Continues the fetch when the result of a login is known. If no login has been started yet, starts one if <see cref="ForceQdkLogin"/>
    /// is set.
    /// </summary>
    private void ContinueAfterLogin()
    {
        if (!Reachability.IsOnline)
        {
            logger.Error("Internet is not reachable. Cannot login...");
            HandleLogin(LoginError.Unknown);
            return;
        }

        if (FailIfQdkLoginFailed && _qdkService!.LastLoginError is { } error)
        {
            logger.Error("QDK login failed. Cannot fetch Pallix assignments...");
            HandleLogin(error);
            return;
        }

        var isLoginKnownOrRunning = _qdkService!.WhenLoggedIn(HandleLogin, invokeImmediatelyOnPreviousLoginError: true);
        if (isLoginKnownOrRunning || !ForceQdkLogin)
        {
            logger.Debug("Waiting for QDK Login from other service calls or finalize the in progress login task.");
            return;
        }

        logger.Warn("QDK login is not logged int yet. Forcing QDK login...");

        // HandleLogin, registered above, receives the result.
        _ = _qdkService.Login();
    }

    private async Task EndAfterTimeout(int fetchId)
    {
        await VXApp.WaitForServerTimeout(GetAssignmentsCache() != null);
        EndFetch(fetchId, null);
    }

    private async Task RequestAssignments(int fetchId)
    {
        PallixAssignments? assignments = null;
        try
        {
            assignments = await GetAssignments();
            if (assignments != null)
            {
                SetAssignmentsCache(assignments);
            }
        }
        catch (Exception e)
        {
            logger.Warn("Assignments fetching has failed due to internal error. Please check the logs.", e);
        }

        EndFetch(fetchId, assignments);
    }

    private async Task<PallixAssignments?> GetAssignments()
    {
        logger.Debug("Getting Pallix Configs: " + string.Join(", ", GetConfigNames()));
        var response = await _qdkService!.Qdk!.Get<PallixServiceBase>().Assignments(
            GetConfigNames(), GetAttributes(), GetUser(), _pallixEnvironment!.Value, IncludeInGamewideExperiments);
        logger.Debug("Assignments: {0}", response);
        if (!response.IsSuccessful)
        {
            logger.Warn("Assignments fetching has failed: " + response.ErrorValue);
            return null;
        }

        logger.Debug("Assignments has successfully fetched.");
        return PallixAssignments.FromQdkPallixAssignments(response);
    }

    /// <summary>
    /// Ends a fetch when it succeeds, fails or times out, whichever comes first. Later calls for the same fetch are ignored.
    /// </summary>
    private void EndFetch(int fetchId, PallixAssignments? assignments)
    {
        if (fetchId != _lastFetchId || !InProgress)
        {
            return;
        }

        InProgress = false;
        if (assignments != null)
        {
            SetCurrentAssignmentsResult(assignments);
        }
        else
        {
            FallbackToCache();
        }
    }
}
