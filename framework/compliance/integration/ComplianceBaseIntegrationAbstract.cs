using Vrelworks.Framework.Core.Common;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Base class of integrations for third-party SDKs. Waits until all required data is available, then decides once whether the SDK has the
/// player's consent.
/// </summary>
/// <remarks>
/// Derived classes can apply the decision to their SDK. If a decision from an earlier run no longer applies to the player, it is undone
/// instead. If no decision is necessary, the integration finishes without one.
/// </remarks>
/// <typeparam name="TType">The type of the value that is passed to the SDK.</typeparam>
public abstract class ComplianceBaseIntegrationAbstract<TType> : IComplianceBaseIntegration
{
    private readonly Dictionary<Type, IService> _cachedServices = [];

    protected ComplianceBaseIntegrationAbstract() => Logger = Logger.Factory.Create(GetType().Name);

    public event EventHandler? OnAppliedInitially;

    public event EventHandler? OnApplied;

    public event EventHandler? OnResolved;

    public virtual bool DependsOnThirdPartyInitialization => false;

    public ThirdPartyInitializationState? ThirdPartyInitializationState { get; private set; }

    public bool IsApplied { get; private set; }

    public bool IsResolved { get; private set; }

    public bool? IsAccepted { get; protected set; }

    public virtual bool IsApplicable => IsResolved && IsAccepted != null;

    public virtual bool WasApplicable => false;

    protected Logger Logger { get; }

    protected bool IsInitialized { get; set; }

    protected bool IsInitiallyApplied { get; private set; }

    /// <summary>Whether a consent decision from an earlier run no longer applies, so that the SDK must be reset.</summary>
    protected bool IsRestore { get; private set; }

    protected bool ShouldInitialize => !IsInitialized;

    protected bool ShouldApply => !IsApplied && !IsResolved;

    public abstract void Initialize();

    public virtual void Reset()
    {
        Logger.Warn("Resetting the state except the persistent values.");
        IsInitiallyApplied = false;
        IsApplied = false;
        IsResolved = false;
        IsAccepted = null;
        ThirdPartyInitializationState = null;
        _cachedServices.Clear();
        OnAppliedInitially = null;
        OnApplied = null;
        OnResolved = null;
    }

    public virtual void SetThirdPartyInitializationState(ThirdPartyInitializationState state)
    {
        if (!DependsOnThirdPartyInitialization)
        {
            Logger.Warn("'{0}' integration doesn't depend on ThirdParty Initialization.", GetType().Name);
            return;
        }

        Logger.Debug("Setting third party initialization state to: {0}", state);
        ThirdPartyInitializationState = state;
        if (GetStateBagBase() is not { } stateBag)
        {
            return;
        }

        if (stateBag.IsAllResolved)
        {
            Logger.Debug("All flags has been resolved after ThirdParty initialization. Executing Apply() now...");
            Apply();
        }
        else
        {
            Logger.Debug("Even though Third Party Initialization done, Flags did not yet resolved: {0}", stateBag.DumpRemainingFlags());
        }
    }

    /// <returns>Whether the callback was called immediately.</returns>
    public bool WhenResolved(Action? callback)
    {
        if (IsResolved)
        {
            callback?.Invoke();
            return true;
        }

        OnResolved += HandleResolved;
        return false;

        void HandleResolved(object? sender, EventArgs args)
        {
            OnResolved -= HandleResolved;
            callback?.Invoke();
        }
    }

    /// <summary>
    /// Passes the decision about the player's consent to the callback, immediately if the decision has already been made. Returns whether
    /// the callback was called immediately.
    /// </summary>
    public bool WhenApplied(Action<bool?>? callback)
    {
        if (IsApplied)
        {
            callback?.Invoke(IsAccepted);
            return true;
        }

        OnApplied += HandleApplied;
        return false;

        void HandleApplied(object? sender, EventArgs args)
        {
            OnApplied -= HandleApplied;
            callback?.Invoke(IsAccepted);
        }
    }

    /// <summary>
    /// Decides whether the third-party SDK has the player's consent, and completes the integration. Called when all required data is
    /// available.
    /// </summary>
    protected abstract void Apply();

    /// <summary>
    /// Initializes the integration, unless it is already initialized. When all flags of <paramref name="stateBag"/> are set, decides
    /// whether the third-party SDK has the player's consent.
    /// </summary>
    /// <param name="stateBag">The flags to wait for.</param>
    /// <param name="callback">Starts the work that sets the flags.</param>
    protected void InitializeWith(IStateBagBase? stateBag, Action callback)
    {
        if (!ShouldInitialize)
        {
            Logger.Debug("Integration has initialized already.");
            return;
        }

        // This must happen before the callback, which may set the last flag immediately.
        if (stateBag != null)
        {
            Logger.Debug("Adding default handler for all flags resolves.");
            stateBag.WhenAllResolved(HandleAllFlagsResolved);
        }

        callback();
        IsInitialized = true;
    }

    protected virtual IStateBagBase? GetStateBagBase() => null;

    protected virtual void OnPreApply(TType value)
    {
    }

    /// <summary>
    /// Called when the decision about the player's consent has been made. Derived classes override this method to pass the decision to
    /// their SDK.
    /// </summary>
    protected virtual void OnPostApply(TType value)
    {
    }

    protected virtual void OnPostResolve(bool? isAccepted)
    {
    }

    /// <summary>
    /// Called if a decision from an earlier run no longer applies to the player. Derived classes override this method to reset their SDK.
    /// </summary>
    protected virtual void OnRestore()
    {
    }

    protected virtual void InvokeApplied(TType value)
    {
        Logger.Debug("Applying integration. State={0}", value);
        OnPreApply(value);
        if (!IsInitiallyApplied)
        {
            IsInitiallyApplied = true;
            OnAppliedInitially?.Invoke(this, EventArgs.Empty);
        }

        IsApplied = true;
        OnApplied?.Invoke(this, EventArgs.Empty);
        OnPostApply(value);
        InvokeResolved();
    }

    protected virtual void InvokeRestored()
    {
        Logger.Debug("Restoring integration...");
        OnRestore();
        InvokeResolved();
    }

    protected virtual void InvokeResolved()
    {
        if (IsResolved)
        {
            return;
        }

        Logger.Debug("Resolving integration.");
        IsResolved = true;
        OnResolved?.Invoke(this, EventArgs.Empty);
        OnPostResolve(IsAccepted);
    }

    protected virtual void Restore()
    {
        Logger.Debug("Restoring Compliance State that previously applicable subject.");
        IsRestore = true;
    }

    protected void WhenServiceReady<TService>(Action<TService> callback)
        where TService : class, IService
    {
        if (TryGetCachedService<TService>(out var cachedService))
        {
            callback(cachedService!);
            return;
        }

        ServiceUtils.WhenReady<TService>(service =>
        {
            SetService(service);
            callback(service);
        });
    }

    protected void SetService<TService>(TService service)
        where TService : class, IService
    {
        ArgumentNullException.ThrowIfNull(service);
        _cachedServices[typeof(TService)] = service;
    }

    protected bool TryGetCachedService<TService>(out TService? service)
        where TService : class, IService
    {
        service = (TService?)_cachedServices.GetValueOrDefault(typeof(TService));
        return service != null;
    }

    private void HandleAllFlagsResolved()
    {
        if (DependsOnThirdPartyInitialization && ThirdPartyInitializationState == null)
        {
            Logger.Debug(
                "Even though all flags has been resolved, ThirdParty Initialization should be executed later. Depends={0}, State={1}",
                DependsOnThirdPartyInitialization,
                ThirdPartyInitializationState);
        }
        else if (IsRestore)
        {
            Logger.Debug("All flags has been resolved. Executing Restore() now...");
            InvokeRestored();
        }
        else
        {
            Logger.Debug("All flags has been resolved. Executing Apply() now...");
            Apply();
        }
    }
}
