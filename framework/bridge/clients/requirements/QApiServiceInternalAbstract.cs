using Nexo;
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
