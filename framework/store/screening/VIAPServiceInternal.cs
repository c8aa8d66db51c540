using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Asks the studio's proxy whether the player is allowed to buy. If the request fails, uses the last stored result.</summary>
internal sealed class VIAPServiceInternal : VApiServiceInternalAbstract
{
    private const string Key = "IAPServiceScreenData";

    /// <summary>The number of times that the stored result has been deleted.</summary>
    private int _flushCount;

    public override void Validate()
    {
        base.Validate();
        ServiceUtils.CheckPreloadedDependency(PersistencyService);
    }

    /// <summary>Checks whether the player is allowed to buy. If the server does not respond, uses its last response.</summary>
    public void Screen(Action<ScreenData> onComplete, Action onFail)
    {
        Validate();
        PreloadRequirements(
            requirements =>
            {
                if (PreRequirementsCheck(requirements, onFail))
                {
                    var initialFlushCount = _flushCount;
                    ProxyService.PostIAPScreen(
                        requirements.Qid!, response => HandleResponse(response, initialFlushCount), UseStoredResult, useMemoryCache: true);
                }
            },
            RequirementsOptions.Qid);

        void HandleResponse(VPostIAPScreenResponse response, int initialFlushCount)
        {
            if (response.Status != "ok")
            {
                logger.Warn("IAP Screen server failed. Will query to database if a cached response exists.");
                UseStoredResult();
                return;
            }

            var screenData = new ScreenData(response.ScreenResult == "allowed", ParseBlockedFeatures(response));
            logger.Debug("IAP Screen succeeded. Screen Data: {0}", screenData);

            // If the stored result was deleted in the meantime, another player may have signed in, to whom this result does not apply.
            if (_flushCount == initialFlushCount)
            {
                PersistencyService.SetString(Key, screenData.ToJson(), flush: false);
                PersistencyService.PersistData();
            }

            onComplete(screenData);
            var eventType = screenData.ScreenAllowed ? "enabled" : "blocked";
            AnalyticsService.TrackEvent("ofac_iap_status", new Dictionary<string, string?> { ["type"] = eventType });
        }

        void UseStoredResult()
        {
            var screenData = new ScreenData();
            if (PersistencyService.GetString(Key, null) is { Length: > 0 } storedJson && screenData.PopulateFromJson(storedJson))
            {
                logger.Debug("Requesting to the server has failed with an error. Using persistent data.");
                onComplete(screenData);
            }
            else
            {
                onFail();
            }
        }
    }

    public void FlushPersistentData()
    {
        logger.Debug("Flushing Persistent data...");
        _flushCount++;
        PersistencyService.Remove(Key);
        PersistencyService.PersistData();
    }

    private BlockingFeatures ParseBlockedFeatures(VPostIAPScreenResponse response)
    {
        var features = BlockingFeatures.Allowed;
        foreach (var name in response.BlockedFeatures ?? [])
        {
            switch (name)
            {
                case "IAP":
                    features |= BlockingFeatures.IAP;
                    break;
                case "LOOTBOX":
                    features |= BlockingFeatures.LootBox;
                    break;
                default:
                    logger.Error("Unhandled Blocked Feature: " + name);
                    break;
            }
        }

        return features;
    }
}
