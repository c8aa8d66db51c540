using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Asks the studio's proxy, and goes by its last verdict when that does not answer.</summary>
internal sealed class VIAPServiceInternal(
    IQidService qidService, QH4ProxyService proxyService, Settings context, IAnalyticsService analyticsService, IPersistencyService persistencyService)
    : QApiServiceInternalAbstract(qidService, proxyService, context)
{
    private const string Key = "IAPServiceScreenData";

    public void Screen(Action<ScreenData> onComplete, Action onFail)
    {
        PreloadRequirements(
            requirements =>
            {
                if (PreRequirementsCheck(requirements, onFail))
                {
                    proxyService.PostIAPScreen(requirements.Qid!, Judge, GoByLastVerdict, useMemoryCache: true);
                }
            },
            RequirementsOptions.Qid);

        void Judge(VPostIAPScreenResponse response)
        {
            if (response.Status != "ok")
            {
                logger.Warn("IAP Screen server failed. Will query to database if a cached response exists.");
                GoByLastVerdict();
                return;
            }

            var verdict = new ScreenData(response.ScreenResult == "allowed", FeaturesOf(response));
            logger.Debug("IAP Screen succeeded. Screen Data: {0}", verdict);
            persistencyService.SetString(Key, verdict.ToJson(), false);
            persistencyService.PersistData();
            onComplete(verdict);
            analyticsService.TrackEvent("ofac_iap_status", new Dictionary<string, string?> { ["type"] = verdict.ScreenAllowed ? "enabled" : "blocked" });
        }

        void GoByLastVerdict()
        {
            var verdict = new ScreenData();
            if (persistencyService.GetString(Key, null) is { Length: > 0 } stored && verdict.PopulateFromJson(stored))
            {
                logger.Debug("Requesting to the server has failed with an error. Using persistent data.");
                onComplete(verdict);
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
        persistencyService.Remove(Key);
        persistencyService.PersistData();
    }

    private BlockingFeatures FeaturesOf(VPostIAPScreenResponse response)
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
