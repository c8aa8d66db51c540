namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Waits until the ad engine has started or failed to start.</summary>
public interface IGuardInitialization
{
    bool IsInitialized { get; }

    /// <summary>Completes when the ad engine has started or failed to start. The result is true if advertisements are available.</summary>
    Task<bool> InitializationTask { get; }
}

/// <summary>Runs a callback when the ad engine has started or failed to start, or immediately if it already has.</summary>
public class GuardInitialization : IGuardInitialization
{
    private readonly IAdvertisingService _service;
    private readonly TaskCompletionSource<bool> _taskCompletion = new();
    private readonly Action<bool>? _onContinue;

    public GuardInitialization(IAdvertisingService service, Action<bool>? onContinue)
    {
        _service = service ?? throw new ArgumentNullException(nameof(service));
        _onContinue = onContinue;

        // The engine can start after a failure was reported, so its current state counts.
        if (service.IsInitialized || service.HasReportedInitialization)
        {
            Continue(service.IsInitialized);
        }
        else
        {
            service.OnSdkInitialized += HandleOnSdkInitialization;
        }
    }

    public bool IsInitialized => _service.IsInitialized;

    public Task<bool> InitializationTask => _taskCompletion.Task;

    private void HandleOnSdkInitialization(object? sender, SdkInitializedEventArgs args)
    {
        _service.OnSdkInitialized -= HandleOnSdkInitialization;
        Continue(args.Success);
    }

    private void Continue(bool isInitialized)
    {
        _taskCompletion.TrySetResult(isInitialized);
        _onContinue?.Invoke(isInitialized);
    }
}
