namespace Vrelworks.Framework.Services.Advertising;

public interface IGuardInitialization
{
    bool IsInitialized { get; }

    /// <summary>Ends with whether there were advertisements when that became known.</summary>
    Task<bool> InitializationTask { get; }
}

/// <summary>Goes on once it is known whether there are advertisements: at once when it is.</summary>
public class GuardInitialization : IGuardInitialization
{
    private readonly IAdvertisingService _service;
    private readonly TaskCompletionSource<bool> _taskCompletion = new();
    private readonly Action<bool>? _onContinue;

    public GuardInitialization(IAdvertisingService service, Action<bool>? onContinue)
    {
        _service = service ?? throw new ArgumentNullException(nameof(service));
        _onContinue = onContinue;

        // A start that was reported as failed can have succeeded since.
        if (service.IsInitialized || service.HasReported)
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
