using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>Lets the game choose when a deep link is processed. Each token can be used only once.</summary>
public abstract class QWebStoreDeepLinkTokenAbstract
{
    private readonly Logger _logger;
    private readonly DeepLinkUrlWrapper _deepLink;
    private QWebStoreServiceInternal? _webStoreService;

    protected QWebStoreDeepLinkTokenAbstract(QWebStoreServiceInternal serviceInternal, DeepLinkUrlWrapper urlWrapper)
    {
        _webStoreService = serviceInternal ?? throw new ArgumentNullException(nameof(serviceInternal));
        _deepLink = urlWrapper ?? throw new ArgumentNullException(nameof(urlWrapper));
        _logger = Logger.Factory.Create(GetType().Name);
    }

    public bool IsInProgress { get; private set; }

    public bool IsCompleted { get; private set; }

    /// <param name="owner">The name of the token in messages.</param>
    /// <param name="onlyOnce">Whether to offer no retry after a failure.</param>
    /// <param name="completer">
    /// Receives true, even if the link could not be processed. Not called if the link is already being processed.
    /// </param>
    protected virtual void ProcessDeepLink(string owner, bool onlyOnce, Action<bool>? completer)
    {
        if (IsCompleted)
        {
            throw new InvalidOperationException($"a {owner} cannot use twice.");
        }

        if (IsInProgress || _webStoreService is not { } service)
        {
            _logger.Warn($"{owner} is already in progress...");
            return;
        }

        _logger.Debug($"Processing pending deep link with {owner}.");
        IsInProgress = true;

        // Each token can be used only once, so it no longer needs the service.
        _webStoreService = null;
        if (!service.HasPendingDeepLink())
        {
            service.EnqueueDeepLink(_deepLink.Url, _deepLink.IsSimulation);
        }

        service.ProcessPendingDeepLink(
            success =>
            {
                _logger.Debug("{0} process has been completed. (AsyncTaskExecutionNoException={1})", owner, success);
                IsInProgress = false;
                IsCompleted = true;
                completer?.Invoke(success);
            },
            onlyOnce);
    }
}

/// <summary>Lets the game decide when to process a received deep link.</summary>
public class QWebStoreDeepLinkProcessToken(QWebStoreServiceInternal serviceInternal, DeepLinkUrlWrapper urlWrapper)
    : QWebStoreDeepLinkTokenAbstract(serviceInternal, urlWrapper)
{
    public void Process() => ProcessDeepLink(GetType().Name, onlyOnce: false, completer: null);
}

/// <summary>Lets the game process a deep link again after a failure.</summary>
public class QWebStoreDeepLinkRetryToken(QWebStoreServiceInternal serviceInternal, DeepLinkUrlWrapper urlWrapper)
    : QWebStoreDeepLinkTokenAbstract(serviceInternal, urlWrapper)
{
    /// <param name="onlyOnce">Whether to offer no further retry after a failure.</param>
    public void Retry(bool onlyOnce) => ProcessDeepLink(GetType().Name, onlyOnce, completer: null);
}
