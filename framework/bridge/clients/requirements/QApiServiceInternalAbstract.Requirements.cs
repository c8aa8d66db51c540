using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Gathers what a request needs before it is made.</summary>
public abstract partial class QApiServiceInternalAbstract
{
    /// <summary>Fetches one after the other, up to the first that is not to be had, and calls back once.</summary>
    protected virtual void PreloadRequirements(Action<RequirementsData>? onComplete, RequirementsOptions options)
    {
        var queue = new RequirementsCallbackQueue(new RequirementsData(), options, logger);
        if (options.HasFlag(RequirementsOptions.QAppId))
        {
            queue.Enqueue(FindQAppId);
        }

        Fetch<string>(RequirementsOptions.Qid, "QApi", QidService.Get, static (data, qid) => data.Qid = qid);
        Fetch<VJwtToken>(RequirementsOptions.VJwtToken, "ProxyService", ProxyService.GetVJwtToken, static (data, token) => data.VJwtToken = token);
        Fetch<QJwtToken>(RequirementsOptions.QJwtToken, "ProxyService", ProxyService.GetQJwtToken, static (data, token) => data.QJwtToken = token);
        if (queue.HasNext())
        {
            queue.Run(onComplete);
        }
        else
        {
            logger.Warn("No callback has been set in the Requirements Queue.");
        }

        void Fetch<T>(RequirementsOptions need, string source, Action<Action<T>, Action> get, Action<RequirementsData, T> keep)
        {
            if (!options.HasFlag(need))
            {
                return;
            }

            queue.Enqueue((data, done) => get(
                value =>
                {
                    logger.Debug($"{need} retrieval has been complete for PreloadRequirements.");
                    keep(data, value);
                    done(true);
                },
                () =>
                {
                    logger.Error($"{need} retrieval has been failed for PreloadRequirements.");
                    data.ErrorMessage = $"{need} couldn't be fetched from {source}.";
                    done(false);
                }));
        }
    }

    /// <summary>Whether all is there; if not, the caller is told.</summary>
    protected virtual bool PreRequirementsCheck(RequirementsData requirements, Action? onFail)
    {
        if (requirements.ErrorMessage == null)
        {
            return true;
        }

        logger.Error($"An error occurred during the calling of pre-requirements for {GetType().Name}: {requirements.ErrorMessage}");
        onFail?.Invoke();
        return false;
    }

    /// <summary>Makes a request once there is all that most of them need.</summary>
    /// <param name="onFail">Called when something is not to be had, too.</param>
    /// <param name="failure">Begins the line of the log that says why the request has failed.</param>
    protected void Request<T>(Action<RequirementsData, Action<T>, Action<URApiError>> send, Action<T> onSuccess, Action? onFail, string failure) =>
        PreloadRequirements(
            requirements =>
            {
                if (!PreRequirementsCheck(requirements, onFail))
                {
                    return;
                }

                logger.Debug("Requirements: {0}", requirements);
                send(requirements, onSuccess, error =>
                {
                    logger.Error(failure + error.ErrorMessage);
                    onFail?.Invoke();
                });
            },
            RequirementsOptions.Default);

    /// <summary>A game without one is told so by the request itself, which refuses to go out.</summary>
    private void FindQAppId(RequirementsData data, Action<bool> done)
    {
        data.QAppId = VQH4ParamManager.GetQAppId(Context);
        done(true);
    }
}
