using Nexo;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Logging;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The base of clients that speak to the publisher in a player's name. Main thread only.</summary>
public abstract class QApiServiceInternalAbstract
{
    private readonly IQidService _qidService;
    private readonly IQH4ProxyService _proxyService;
    private readonly Settings _context;

    protected QApiServiceInternalAbstract(IQidService qidService, IQH4ProxyService proxyService, Settings context)
    {
        (_qidService, _proxyService, _context) = (qidService, proxyService, context);
        logger = Logger.Factory.Create(GetType());
    }

    protected Logger logger { get; }

    /// <summary>Gathers what a request needs, one after the other up to the first that is not to be had, and calls back once.</summary>
    protected async void PreloadRequirements(Action<RequirementsData> onComplete, RequirementsOptions options)
    {
        var data = new RequirementsData();
        try
        {
            data.ErrorMessage = await Gather(data, options);
        }
        catch (Exception e)
        {
            logger.Error("The requirements could not be gathered.", e);
            data.ErrorMessage = "An error occurred during the callback execution in the queue.";
        }

        Guard.Run(onComplete, data);
    }

    /// <summary>Whether all is there; if not, the caller is told.</summary>
    protected bool PreRequirementsCheck(RequirementsData requirements, Action? onFail)
    {
        if (requirements.ErrorMessage == null)
        {
            return true;
        }

        logger.Error($"An error occurred during the calling of pre-requirements for {GetType().Name}: {requirements.ErrorMessage}");
        onFail?.Invoke();
        return false;
    }

    /// <summary>Makes a request in the player's name. Null when something that it needs is not to be had, or when it fails.</summary>
    /// <param name="failure">Begins the line of the log that says why.</param>
    protected async Task<T?> Request<T>(Func<RequirementsData, Task<T>> send, string failure)
        where T : class
    {
        var gathered = new TaskCompletionSource<RequirementsData>();
        PreloadRequirements(gathered.SetResult, RequirementsOptions.Default);
        var requirements = await gathered.Task;
        if (!PreRequirementsCheck(requirements, null))
        {
            return null;
        }

        logger.Debug("Requirements: {0}", requirements);
        try
        {
            return await send(requirements);
        }
        catch (URApiException e)
        {
            logger.Error(failure + e.ApiError?.ErrorMessage);
            return null;
        }
    }

    /// <returns>What is missing; null when all is there.</returns>
    private async Task<string?> Gather(RequirementsData data, RequirementsOptions options)
    {
        if (options.HasFlag(RequirementsOptions.QAppId) && (data.QAppId = VQH4ParamManager.GetQAppId(_context)) == null)
        {
            return "The game has no id at the publisher.";
        }

        if (options.HasFlag(RequirementsOptions.Qid) && (data.Qid = await _qidService.GetAsync()) == null)
        {
            return "Qid couldn't be fetched from QApi.";
        }

        if (options.HasFlag(RequirementsOptions.VJwtToken) && (data.VJwtToken = await _proxyService.GetVJwtTokenAsync()) == null)
        {
            return "VJwtToken couldn't be fetched from ProxyService.";
        }

        return options.HasFlag(RequirementsOptions.QJwtToken) && (data.QJwtToken = await _proxyService.GetQJwtTokenAsync()) == null
            ? "QJwtToken couldn't be fetched from ProxyService."
            : null;
    }
}
