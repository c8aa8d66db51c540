using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Asks the studio's proxy, and goes by its last verdict when that does not answer.</summary>
internal sealed class VIAPServiceInternal : VApiServiceInternalAbstract
{
    private const string Key = "IAPServiceScreenData";

    public override void Validate()
    {
        base.Validate();
        ServiceUtils.CheckPreloadedDependency(PersistencyService);
    }

    public void Screen(Action<ScreenData> onComplete, Action onFail)
    {
        Validate();
        PreloadRequirements(
            requirements =>
            {
                if (PreRequirementsCheck(requirements, onFail))
                {
                    ProxyService.PostIAPScreen(requirements.Qid!, Judge, GoByLastVerdict, useMemoryCache: true);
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
            PersistencyService.SetString(Key, verdict.ToJson(), false);
            PersistencyService.PersistData();
            onComplete(verdict);
            AnalyticsService.TrackEvent("ofac_iap_status", new Dictionary<string, string?> { ["type"] = verdict.ScreenAllowed ? "enabled" : "blocked" });
        }

        void GoByLastVerdict()
        {
            var verdict = new ScreenData();
            if (PersistencyService.GetString(Key, null) is { Length: > 0 } stored && verdict.PopulateFromJson(stored))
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
        PersistencyService.Remove(Key);
        PersistencyService.PersistData();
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
