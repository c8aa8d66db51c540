using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;

namespace Vrelworks.Framework.Services.Qdk;

/// <content>Loads the data that a request needs before it is sent.</content>
public abstract partial class QApiServiceInternalAbstract
{
    /// <summary>
    /// Loads the required values one after another. Calls <paramref name="onComplete"/> once, when all values are available or one of them
    /// cannot be loaded. Never calls it if the options require no value.
    /// </summary>
    protected virtual void PreloadRequirements(Action<RequirementsData>? onComplete, RequirementsOptions options)
    {
        var queue = new RequirementsCallbackQueue(new RequirementsData(), options, logger);
        if (options.HasFlag(RequirementsOptions.QAppId))
        {
            queue.Enqueue(LoadQAppId);
        }

        EnqueueIfRequired<string>(RequirementsOptions.Qid, "QApi", QidService.Get, static (data, qid) => data.Qid = qid);
        EnqueueIfRequired<VJwtToken>(
            RequirementsOptions.VJwtToken, "ProxyService", ProxyService.GetVJwtToken, static (data, token) => data.VJwtToken = token);
        EnqueueIfRequired<QJwtToken>(
            RequirementsOptions.QJwtToken, "ProxyService", ProxyService.GetQJwtToken, static (data, token) => data.QJwtToken = token);
        if (queue.HasNext())
        {
            queue.Run(onComplete);
        }
        else
        {
            logger.Warn("No callback has been set in the Requirements Queue.");
        }

        void EnqueueIfRequired<T>(
            RequirementsOptions requirement, string serviceName, Action<Action<T>, Action> loadValue, Action<RequirementsData, T> storeValue)
        {
            if (!options.HasFlag(requirement))
            {
                return;
            }

            queue.Enqueue((data, onStepDone) => loadValue(
                value =>
                {
                    logger.Debug($"{requirement} retrieval has been complete for PreloadRequirements.");
                    storeValue(data, value);
                    onStepDone(true);
                },
                () =>
                {
                    logger.Error($"{requirement} retrieval has been failed for PreloadRequirements.");
                    data.ErrorMessage = $"{requirement} couldn't be fetched from {serviceName}.";
                    onStepDone(false);
                }));
        }
    }

    /// <summary>Returns whether the required data is available. If not, calls <paramref name="onFail"/>.</summary>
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

    /// <summary>Sends a request after loading the game's app ID, the player's publisher ID (QID) and the publisher's token.</summary>
    /// <param name="onFail">Called if the request fails or the data is not available.</param>
    /// <param name="errorPrefix">The beginning of the log message for a failed request.</param>
    protected void SendWithCredentials<T>(
        Action<RequirementsData, Action<T>, Action<URApiError>> sendRequest, Action<T> onSuccess, Action? onFail, string errorPrefix) =>
        PreloadRequirements(
            credentials =>
            {
                if (!PreRequirementsCheck(credentials, onFail))
                {
                    return;
                }

                logger.Debug("Requirements: {0}", credentials);
                sendRequest(credentials, onSuccess, error =>
                {
                    logger.Error(errorPrefix + error.ErrorMessage);
                    onFail?.Invoke();
                });
            },
            RequirementsOptions.Default);

    /// <summary>Reads the app ID. Succeeds even if the ID is missing, so the other values are still loaded.</summary>
    private void LoadQAppId(RequirementsData data, Action<bool> onStepDone)
    {
        data.QAppId = VQH4ParamManager.GetQAppId(Context);
        onStepDone(true);
    }
}
