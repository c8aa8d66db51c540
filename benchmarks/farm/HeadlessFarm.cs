using MenuSystem;
using Nexo;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Advertising;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.AudioService;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Starts the farm with the shipped data and without sound.</summary>
internal static class HeadlessFarm
{
    public static void Start(Action<ConfigData>? tune = null)
    {
        ServiceLocator.Instance.LoadServices(new()
        {
            [typeof(IPersistencyService)] = new PersistencyService([new PlayerPrefsAdapter()]),
            [typeof(IMusicAudio)] = new Silence(),
            [typeof(AdManager)] = new AdManager(),
            [typeof(IAdvertisingService)] = new AdvertisingService(),
            [typeof(IAnalyticsService)] = new Silence(),
            [typeof(OrderProvider)] = new OrderProvider(),
            [typeof(DailyChallengeProvider)] = new DailyChallengeProvider(),
        });
        tune?.Invoke(ConfigUtils.config);
        var canvas = GameCanvas.Build();
        canvas.Wake();
        var main = SceneObject.Create("Main");
        main.Add<Main>().menuManager = canvas.Get<MenuManager>()!;
        PooledTemplates.Register(main);
        AppLifeCycleManager.Initialize();
        Pools.sharedInstance.SetAllPools();
        Templates.Instantiate("Modules/GameModule");
    }

    private sealed class Silence : AbstractService, IMusicAudio, IAudio, IAnalyticsService
    {
        public void TrackEvent(string name, IDictionary<string, string?>? payload = null)
        {
        }

        public void DestroyAnalyticsData()
        {
        }

        public void PlayEffect(string effect, float volume, float pitch, bool isLoop)
        {
        }

        public bool IsMuted() => true;

        public void ToggleAudio()
        {
        }

        public void PlayMusic(float volume, float pitch)
        {
        }

        public bool IsMusicMuted() => true;

        public void SetMusic(Music music)
        {
        }

        public void ToggleMusic()
        {
        }

        public void StopEffect(string effect)
        {
        }

        public void PauseLoopingSounds()
        {
        }

        public void UnpauseLoopingSounds()
        {
        }

        public void PauseMusic()
        {
        }

        public void UnpauseMusic()
        {
        }

        public void Awake()
        {
        }

        public void Start()
        {
        }

        public void Destroy()
        {
        }
    }
}
