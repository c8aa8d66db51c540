using static Vrelworks.Framework.Services.QWebStore.QWebStoreServiceConsts.WebStorePrefix;

namespace Vrelworks.Framework.Services.QWebStore;

/// <content>Simulates deep links for developers. The host of these links must be among the accepted hosts.</content>
public sealed partial class QWebStoreServiceInternal
{
    private const string TestHost = "https://store.vrelworks.example";
    private const string CampaignQuery =
        "duuid=3f0c8a52-6d1e-4b7a-9c44-d2e5b8a17f60&qv=trial-visit-1&utm_source=fb-campaign-1&meta=ios-pwa-subscribed";

    /// <summary>Simulates a campaign link that opens the web store.</summary>
    public void SimulateBounce() => AcceptDeepLink(
        $"{TestHost}{StoreOpen}{_quenzaAppId}?{CampaignQuery}",
        isSimulation: true,
        skipEventInvokeChecks: false);

    /// <summary>Simulates the link that returns the player to the game after a purchase.</summary>
    public void SimulatePurchaseCompleted()
    {
        var link = new DeepLinkUrlWrapper($"{TestHost}{ReturnStore}{_quenzaAppId}", isSimulation: true);
        ProcessDeepLink(link, completer: null, retryOnce: false);
        logger.Debug("[Simulation] get purchase list from CRM Service");
    }
}
