using Nexo;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.CRM;

/// <summary>Collects the player's gifts whenever the game resumes.</summary>
/// <remarks>
/// Each feature that delivers items as gifts registers a source type, and disables it while the player must not be interrupted. No gifts
/// are collected while any source type is disabled.
/// </remarks>
public class CRMStateListenerService : AbstractService, IService, IDisposable
{
    private ICRMService? _crmService;
    private bool _isCollecting;
    private bool _shouldCollectAgain;

    public List<ServiceState> Source { get; } = [];

    public void Awake() => SceneAttachment.AddPauseListener(OnPauseChanged);

    public void Start()
    {
    }

    public void Destroy()
    {
    }

    public void Dispose()
    {
        SceneAttachment.RemovePauseListener(OnPauseChanged);
        GC.SuppressFinalize(this);
    }

    /// <summary>
    /// Registers a source of gifts, such as the web store. No gifts are collected until the returned controller enables the source. If the
    /// source is already registered, the new callback is ignored.
    /// </summary>
    /// <param name="callback">Called after each collection, whether it succeeded or failed.</param>
    public Controller RegisterSourceType(string sourceType, Action? callback)
    {
        if (FindState(sourceType) == null)
        {
            logger.Debug("Registered Source type is " + sourceType);
            Source.Add(new ServiceState(sourceType, callback));
        }

        return new Controller(this, sourceType);
    }

    public void UnregisterSourceType(string sourceType)
    {
        if (FindState(sourceType) is { } state)
        {
            logger.Debug("Unregistered Source type is " + sourceType);
            Source.Remove(state);
        }
    }

    /// <summary>
    /// Collects gifts as if the game had just resumed. Call this method when the player returns from a page that does not pause the game,
    /// such as a checkout inside the game.
    /// </summary>
    public void CollectGifts() => OnPauseChanged(isPaused: false);

    /// <summary>When the game resumes, collects the player's gifts, but only if all source types are enabled.</summary>
    private void OnPauseChanged(bool isPaused)
    {
        if (Source.Count == 0)
        {
            return;
        }

        var sourceTypes = Source.ConvertAll(static state => state.SourceType);
        if (isPaused || Source.Exists(static state => !state.IsEnabled))
        {
            logger.Debug(
                "Either application just went to Pause state or a Deep Link Progress is already in progress. Paused={0} for {1}",
                isPaused,
                string.Join(", ", sourceTypes));
            return;
        }

        logger.Debug("The game is resuming");
        if (_isCollecting)
        {
            // A second request now would return the gifts that are already being collected.
            _shouldCollectAgain = true;
            return;
        }

        _isCollecting = true;
        try
        {
            _crmService ??= ServiceUtils.LoadDependency<ICRMService, CRMService>();
            _crmService.RedeemGift(() => FinishCollecting("successful"), () => FinishCollecting("failed"), sourceTypes);
        }
        catch (Exception e)
        {
            logger.Error("The player's gifts cannot be collected.", e);
            FinishCollecting("failed");
        }
    }

    /// <summary>Notifies all gift sources that the collection has ended. Collects again if the game has resumed in the meantime.</summary>
    /// <param name="outcome">The result for the log: "successful" or "failed".</param>
    private void FinishCollecting(string outcome)
    {
        logger.Debug("The purchase granted is " + outcome);
        _isCollecting = false;
        foreach (var source in Source.ToArray())
        {
            SafeInvoker.Raise(source.Completer);
        }

        if (_shouldCollectAgain)
        {
            _shouldCollectAgain = false;
            CollectGifts();
        }
    }

    private ServiceState? FindState(string sourceType) => Source.Find(state => state.SourceType == sourceType);

    public class ServiceState(string sourceType, Action? completer)
    {
        public string SourceType => sourceType;

        public bool IsEnabled { get; set; }

        public Action? Completer => completer;
    }

    /// <summary>
    /// Enables and disables a source of gifts. No gifts are collected while any source is disabled. All controllers of the same source
    /// share one state.
    /// </summary>
    public class Controller(CRMStateListenerService listener, string sourceType)
    {
        private readonly Logger _logger = Logger.Factory.Create<Controller>();

        public string SourceType => sourceType;

        public void Enable() => SetEnabled(isEnabled: true);

        public void Disable() => SetEnabled(isEnabled: false);

        private void SetEnabled(bool isEnabled)
        {
            if (listener.FindState(sourceType) is { } state)
            {
                state.IsEnabled = isEnabled;
                _logger.Debug(sourceType + (isEnabled ? " is enabled" : " is disabled"));
            }
        }
    }
}
