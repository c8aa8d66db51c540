using Newtonsoft.Json.Linq;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.Rest.Response;
using Vrelworks.Framework.Core.Services.Scheduler;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.KVStore;

/// <summary>Fetches one value, including all retries. Responses that arrive after the request has completed are ignored.</summary>
public class KVStoreRequestHelper(
    IKVStoreApiAdapter apiAdapter,
    IKVStoreCdnAdapter cdnAdapter,
    ITaskSchedulerService? taskSchedulerService,
    GetNamespaceKeyPairRequest request,
    bool useCdn,
    bool allowRetries,
    Action<int>? errorCallback)
{
    public const int maxRetries = 10;

    /// <summary>The delay before the first retry, in milliseconds. It doubles with each retry.</summary>
    private const int InitialRetryDelay = 1000;

    /// <summary>The longest delay before a retry, in milliseconds.</summary>
    private const int MaxRetryDelay = 300_000;

    private readonly Logger _logger = Logger.Factory.Create<KVStoreRequestHelper>();
    private readonly ExponentialBackOff _backOff = new(InitialRetryDelay, MaxRetryDelay, multiplier: 2);
    private int _currentRetries;
    private bool _isCompleted;

    public Action<KVStoreData>? KVStoreSuccessCallback { get; init; }

    public Action<JObject>? JsonSuccessCallback { get; init; }

    public void Start()
    {
        if (_isCompleted)
        {
            return;
        }

        if (useCdn)
        {
            cdnAdapter.GetValueForNamespaceKeyPairFromCdn(request, OnSuccess, OnError, skipValidation: false);
        }
        else
        {
            apiAdapter.GetValueForNamespaceKeyPair(request, OnSuccess, OnError, skipValidation: false);
        }
    }

    protected virtual void InvokeSuccessCallback(Dictionary<string, object?> value)
    {
        if (JsonSuccessCallback != null)
        {
            JsonSuccessCallback(JObject.FromObject(value));
        }
        else
        {
            KVStoreSuccessCallback?.Invoke(new KVStoreData(value));
        }
    }

    protected void InvokeErrorCallback(int errorCode) => errorCallback?.Invoke(errorCode);

    private void OnSuccess(GetNamespaceKeyPairResponse response)
    {
        if (_isCompleted)
        {
            return;
        }

        _isCompleted = true;
        InvokeSuccessCallback(response.value ?? []);
    }

    private void OnError(RestErrorResponse response)
    {
        if (_isCompleted)
        {
            return;
        }

        if (!allowRetries || taskSchedulerService == null || _currentRetries >= maxRetries)
        {
            _isCompleted = true;
            InvokeErrorCallback(response.errorCode);
            return;
        }

        var delay = _backOff.Next();
        _logger.Debug("will schedule retry with timeout: {0}.", delay);
        taskSchedulerService.ScheduleTaskRealtime(delay, () =>
        {
            _currentRetries++;
            Start();
        });
    }
}
