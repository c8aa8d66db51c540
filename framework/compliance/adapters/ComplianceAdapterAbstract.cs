/*
 * Holds what the compliance adapters share: the collaborators handed in through the setters, the
 * disabled flag and the initialization state. A derived class implements Initialize and ends each
 * attempt with DoCompleteInitialization, which records the result, raises OnInitialized and then
 * calls the caller's callback. WhenInitialized builds on that event. The setters must run before
 * any code that uses Rest, Services or PlatformLayer, because these start out as null despite
 * their non-nullable types.
 */
using Nexo;
using Vrelworks.Framework.Core.App;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Base class of all adapters. The initialization can be repeated until it succeeds.</summary>
public abstract class ComplianceAdapterAbstract : IComplianceAdapter
{
    private bool _isDisabled;

    /// <summary>
    /// GetType returns the concrete class, so each derived adapter logs under its own type.
    /// </summary>
    protected ComplianceAdapterAbstract() => logger = Logger.Factory.Create(GetType());

    public event EventHandler? OnInitialized;

    public virtual bool IsDisabled => _isDisabled;

    public bool IsInitialized { get; private set; }

    protected Logger logger { get; }

    protected IComplianceRestInternal Rest { get; private set; } = null!;

    protected ComplianceServiceInternalProvider Services { get; private set; } = null!;

    protected IPlatformLayer PlatformLayer { get; private set; } = null!;

    protected IAnalyticsBinding? AnalyticsBinding { get; private set; }

    public virtual void ResolveInternalDependencies(GetComplianceAdapterDelegate getAdapter)
    {
    }

    public abstract void Initialize(Action<bool>? onComplete);

    public virtual bool ShouldSynchronize() => false;

    /// <summary>Does nothing and never calls <paramref name="onComplete"/>, because this base class has no data to send.</summary>
    public virtual void Synchronize(Action<bool>? onComplete)
    {
    }

    public virtual void MarkAsResynchronize()
    {
    }

    public virtual void Resynchronize()
    {
    }

    public virtual void SetRestInternal(IComplianceRestInternal rest) => Rest = rest ?? throw new ArgumentNullException(nameof(rest));

    public virtual void SetServiceProvider(ComplianceServiceInternalProvider serviceProvider) =>
        Services = serviceProvider ?? throw new ArgumentNullException(nameof(serviceProvider));

    public virtual void SetPlatformLayer(IPlatformLayer platformLayer) =>
        PlatformLayer = platformLayer ?? throw new ArgumentNullException(nameof(platformLayer));

    public virtual void SetAnalyticsBinding(IAnalyticsBinding analyticsBinding) => AnalyticsBinding = analyticsBinding;

    /// <returns>Whether the callback was called immediately.</returns>
    public bool WhenInitialized(Action onComplete)
    {
        if (IsInitialized)
        {
            onComplete();
            return true;
        }

        void HandleInitialized(object? sender, EventArgs args)
        {
            // Unsubscribing before the call keeps a later attempt from running the callback again,
            // even if the callback itself starts that attempt.
            OnInitialized -= HandleInitialized;
            onComplete();
        }

        OnInitialized += HandleInitialized;
        return false;
    }

    internal void SetDisabled(bool isDisabled)
    {
        // Once initialization has succeeded, the flag is frozen and the call only logs an error.
        // After a failed attempt it can still be changed.
        if (IsInitialized)
        {
            logger.Error("Cannot change disable state after the initialization.");
            return;
        }

        logger.Warn("{0} adapter disable state has been changed to: {1}", GetType().Name, isDisabled);
        _isDisabled = isDisabled;
    }

    /// <summary>Marks a disabled adapter as initialized, so that startup does not wait for it.</summary>
    internal void ForceInitialized()
    {
        if (_isDisabled)
        {
            logger.Debug("Forcing initialization because the adapter is DISABLED.");
            DoCompleteInitialization(isSuccess: true, onComplete: null);
        }
    }

    /// <summary>Calls the action when the startup timeout for server responses has expired.</summary>
    /// <param name="hasStoredResponses">Whether the game can continue with stored responses, which shortens the time limit.</param>
    protected static async void RunAfterServerTimeout(bool hasStoredResponses, Action action)
    {
        await VXApp.WaitForServerTimeout(hasStoredResponses);
        SafeInvoker.Run(action);
    }

    protected bool InvokeOnline(Action action, string purpose) =>
        ComplianceInvokingUtils.InvokeOnline(logger, PlatformLayer, action, purpose);

    protected void DoCompleteInitialization(bool isSuccess, Action<bool>? onComplete)
    {
        // After the first success further calls do nothing: neither the event nor their onComplete
        // is invoked.
        if (IsInitialized)
        {
            return;
        }

        // A failure leaves this false, so a later attempt passes the guard above. For example, the
        // results false and then true raise OnInitialized twice, and a third call returns early.
        // The property is set before the event so that handlers see the new state.
        IsInitialized = isSuccess;
        SafeInvoker.Raise(OnInitialized, this);
        onComplete?.Invoke(isSuccess);
    }

    /// <summary>Finds another adapter by its interface. If a required adapter is missing, logs an error and returns null.</summary>
    protected T? ResolveDependency<T>(GetComplianceAdapterDelegate getAdapter, bool isOptional = false)
        where T : class, IComplianceAdapter
    {
        T? adapter;
        try
        {
            // An adapter of another type becomes null through the cast and is treated like a
            // missing one.
            adapter = getAdapter(typeof(T)) as T;
        }
        catch (Exception e)
        {
            // An exception from the delegate is logged even for an optional dependency; only a
            // plain null is accepted silently there.
            LogMissingDependency(typeof(T), e);
            return null;
        }

        if (adapter == null && !isOptional)
        {
            LogMissingDependency(typeof(T), new InvalidOperationException($"'{GetType().Name}' adapter is not resolved by the delegate."));
        }

        return adapter;
    }

    private void LogMissingDependency(Type dependency, Exception reason) => logger.Error(
        $"'{GetType().Name}' Compliance Adapter has a dependency to '{dependency.Name}' but cannot resolve it. "
        + $"Adapter won't be functioning properly. Error: {reason.Message}",
        reason);
}
