namespace Vrelworks.Framework.Services.Compliance;

/// <summary>How far one interactive adapter has come at this start.</summary>
/// <param name="policy">The interface by which the adapter is known.</param>
internal sealed class AdapterRun(string policy, IInteractiveComplianceAdapter adapter)
{
    private TaskCompletionSource _initialization = new();

    public string Policy => policy;

    public string Name { get; } = adapter.GetType().Name;

    public IInteractiveComplianceAdapter Adapter => adapter;

    /// <summary>Ends with the initialization, however that ends.</summary>
    public Task Initialization => _initialization.Task;

    /// <summary>Whether the initialization broke, or never came to an end.</summary>
    public bool HasFailed { get; private set; }

    /// <summary>Whether the question could not be put.</summary>
    public bool IsStuck { get; set; }

    /// <summary>Whether the start need not wait for the adapter any more.</summary>
    public bool IsSettled { get; set; }

    /// <param name="onComplete">Told how it ended.</param>
    public void Initialize(Action<bool> onComplete)
    {
        HasFailed = false;
        _initialization = new TaskCompletionSource();
        adapter.WhenInitialized(() => _initialization.TrySetResult());
        adapter.Initialize(onComplete);
    }

    public void Fail()
    {
        if (!_initialization.Task.IsCompleted)
        {
            // Who waits for the end goes on within the next line.
            HasFailed = true;
            _initialization.SetResult();
        }
    }
}
