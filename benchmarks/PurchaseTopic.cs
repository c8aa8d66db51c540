/*
 * Starts the whole game in a headless host, with a simulated backend and shop, and times two
 * stretches: from the start to available prices, and from the call of Purchase to the payment
 * panel. Everything is driven by WaitFor, which runs frames until a condition holds. The purchase
 * needs the steps before it in their order: accepted terms, a farm with fetched products, then a
 * login.
 */
using System.Diagnostics;
using Backend;
using Nexo;
using Outside;
using Outside.Shop;
using Play;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>
/// Measures how long a player waits from tapping a price until the payment panel opens. The servers first check whether the player may buy.
/// </summary>
internal sealed class PurchaseTopic : Topic
{
    private const int FrameMilliseconds = 16;
    private const int LimitMilliseconds = 250;

    public override string Name => "purchase: from tapping a price to the payment panel";

    public override void Run(ResultTable table)
    {
        using var backend = new BackendState(new BackendSettings
        {
            AppIds = ["5120347"],
            GetSecret = Secrets.Get,
            Experiments = Resources.ReadText("Data/experiments")!,
        });
        var start = Stopwatch.GetTimestamp();
        using var host = new HeadlessHost(() =>
        {
            // The handler and the shop are replaced before the game starts, so that its start
            // already uses the simulated ones.
            SharedHttp.Handler = backend.CreateHandler();
            PlatformServices.Shop = new SimulatedShop();
            QuietConsole.StartGame();
        });
        NewPlayer.AcceptTerms(host);
        WaitFor(static () => SavedGame.HasFarm && GameServices.GetStore().didFetchProducts);
        table.AddRow("from the start of the game until prices are available", Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        var isLoggedIn = false;
        ServiceLocator.Instance.GetService<IQdkService>().WhenLoggedIn(_ => isLoggedIn = true, invokeImmediatelyOnPreviousLoginError: true);
        WaitFor(() => isLoggedIn);

        // The clock restarts only after the login, so that the purchase row does not include it.
        start = Stopwatch.GetTimestamp();
        GameServices.GetStoreManager().Purchase(
            StoreConfig.RemoveAds, confirmCallback: static _ => true, failureCallback: static _ => { }, deferredCallback: static () => { });
        WaitFor(static () => SceneObject.Find("Buy for $1.99") != null);
        table.AddRow("the first purchase after a start", Stopwatch.GetElapsedTime(start).TotalMilliseconds, limit: LimitMilliseconds);

        void WaitFor(Func<bool> condition)
        {
            while (!condition())
            {
                host.RunFrames();
                // Each pass takes at least 16 ms, so the limit of 250 ms allows at most 15 passes.
                Thread.Sleep(FrameMilliseconds);
            }
        }
    }
}
