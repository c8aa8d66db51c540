namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The progress of one interactive adapter during the current startup.</summary>
/// <param name="interfaceName">The name of the adapter's interface.</param>
internal sealed class AdapterRun(string interfaceName, IInteractiveComplianceAdapter adapter)
{
    private TaskCompletionSource _initialization = new();

    public string InterfaceName => interfaceName;

    public string Name { get; } = adapter.GetType().Name;

    public IInteractiveComplianceAdapter Adapter => adapter;

    /// <summary>Completes when the initialization has ended, whether it succeeded or not.</summary>
    public Task Initialization => _initialization.Task;

    /// <summary>Whether the initialization threw an exception or timed out.</summary>
    public bool HasFailed { get; private set; }

    /// <summary>Whether the adapter's mandatory dialog could not be shown.</summary>
    public bool HasDialogFailed { get; set; }

    /// <summary>Whether the adapter is done, so that startup no longer waits for it.</summary>
    public bool IsFinished { get; set; }

    /// <param name="onComplete">Receives true if the initialization succeeded.</param>
    public void Initialize(Action<bool> onComplete)
    {
        HasFailed = false;
        _initialization = new TaskCompletionSource();
        adapter.WhenInitialized(() => _initialization.TrySetResult());
        adapter.Initialize(onComplete);
    }

    public void FailIfRunning()
    {
        if (!_initialization.Task.IsCompleted)
        {
            // SetResult immediately continues the code that waits for the initialization, so this property must be set first.
            HasFailed = true;
            _initialization.SetResult();
        }
    }
}
