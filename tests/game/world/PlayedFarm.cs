/*
 * Runs the whole game in a headless host, so that tests can act on it and check the state that
 * remains after a restart. The constructor, Restart and Crash all go through Start, which builds a
 * new host, configuration, canvas and services, and then starts the game module. The runs of one
 * instance share the data folder, so whatever one run saved there is available to the next. The
 * pool, game data and configuration are reached through global state, which each start sets up
 * again. Dispose must be called at the end to release the host and a temporary folder.
 */
using System.Numerics;
using Game.Tests.Economy;
using Game.Tests.Services;
using MenuSystem;
using Nexo;
using Nexo.Entities;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Advertising;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.AudioService;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Orchado;

namespace Game.Tests;

/// <summary>The whole farm without a screen: it starts as in the program, and can be left, killed and started again.</summary>
internal sealed class PlayedFarm : IDisposable
{
    private readonly string _folder;
    private readonly bool _ownsFolder;
    /// <summary>
    /// Kept because each start creates the configuration anew and has to apply the changes again.
    /// </summary>
    private Action<ConfigData> _tune;

    /// <param name="tune">Changes the balance data before the farm starts.</param>
    /// <param name="folder">Where the game is saved; a folder of its own if none is given.</param>
    public PlayedFarm(Action<ConfigData>? tune = null, string? folder = null)
    {
        _tune = tune ?? (static _ => { });
        _ownsFolder = folder == null;
        _folder = folder ?? Directory.CreateTempSubdirectory("farm-").FullName;
        Start(null);
    }

    public HeadlessHost Host { get; private set; } = null!;

    /// <summary>
    /// Each start replaces this recorder, so it holds only the sounds of the current run, whereas
    /// Events and Log continue across restarts.
    /// </summary>
    public TestFarm.SoundRecorder Audio { get; private set; } = null!;

    public EventRecorder Events { get; } = new();

    /// <summary>
    /// StartModule only returns its module, so a test that calls it again must store the result
    /// here itself.
    /// </summary>
    public SceneObject Module { get; set; } = null!;

    public List<string> Log { get; } = [];

    /// <summary>
    /// Looked up on each access, because a start sets the pools again; entities that a test kept
    /// from an earlier run should be fetched anew.
    /// </summary>
    public Pool Pool => Pools.sharedInstance.game!;

    public GameData Game => PlayerUtils.game;

    public PlayerData Player => Game.player;

    public ConfigData Config => ConfigUtils.config;

    public Entity? this[int x, int y] => Pool.grid.items[x, y];

    /// <summary>Lets go of an item over a cell, as at the end of a drag.</summary>
    public void Drop(Entity item, int x, int y)
    {
        item.AddPlacement(Pool.gridEntity!, new IntVector2(x, y));
        // The frame runs here so that the caller sees the farm after its systems had a chance to
        // react to the new placement.
        Host.Frame();
    }

    /// <summary>
    /// Unlike Drop, this runs no frame; a test that depends on the systems' reaction must run one
    /// itself.
    /// </summary>
    public Entity Plant(string id, int level, int x, int y, int fruit = 0) =>
        CropUtils.CreateCropEntity(Pool, new IntVector2(x, y), new CropGridData { id = id, level = level, fruitAmount = fruit });

    public Entity Build(string id, int x, int y, int level = 1) =>
        BuildingUtils.CreateBuildingEntity(Pool, new IntVector2(x, y), new BuildingGridData { id = id, level = level });

    public Entity Fence(string id, int x, int y, int level = 1) =>
        AnimalUtils.CreateAnimalEntity(Pool, new IntVector2(x, y), new AnimalGridData { id = id, level = level });

    public Entity Decorate(string id, int x, int y) =>
        DecorationUtils.CreateDecorationEntity(Pool, new IntVector2(x, y), DecorationUtils.CreateDecorationData(id));

    /// <summary>Makes all tiles the player's.</summary>
    public void BuyAllTiles() => Array.ForEach(Pool.GetGroup(GameMatcher.Tile).Entities, static e => e.tile.data.isBought = true);

    /// <summary>Quits as closing the window does, and starts again after a while.</summary>
    public void Restart(TimeSpan away = default, Action<ConfigData>? tune = null)
    {
        // The time is read before the host is disposed of. An absence of zero continues at the
        // same moment.
        var now = Host.Now + away;
        Host.Dispose();
        // New changes replace the earlier ones and also apply to all later starts; without an
        // argument, the earlier ones stay.
        _tune = tune ?? _tune;
        Start(now);
    }

    /// <summary>Ends without a word, as when the power fails, and starts again.</summary>
    public void Crash() => Start(Host.Now);

    public void Dispose()
    {
        // The host goes first, as it works in the folder that is deleted next. A folder passed in
        // by the caller is left in place.
        Host.Dispose();
        if (_ownsFolder)
        {
            Directory.Delete(_folder, true);
        }
    }

    /// <summary>Begins to play, as the program does after its start.</summary>
    public SceneObject StartModule()
    {
        var module = Templates.Instantiate("Modules/GameModule");
        Host.Frame(2);
        return module;
    }

    private void Start(DateTimeOffset? now)
    {
        Host = new HeadlessHost(dataFolder: _folder);
        // On the first start, the new host keeps its own clock. Later, a farm left at 12:00 for
        // two hours begins at 14:00, and this is set before the module starts.
        Host.Now = now ?? Host.Now;
        EngineConsole.MessageLogged += (message, _, _) => Log.Add(message);
        var config = TestBalance.Create();
        config.grid = new GridConfigData { gridSize = new IntVector2(7, 7), tileSize = new Vector2(2), tierPrices = [100, 200, 400] };
        config.decoration = new()
        {
            ["gnome"] = new() { id = "gnome", gridSize = IntVector2.one, purchaseCost = 30, unlockLevel = 3, sellPrice = 10 },
            ["pond"] = new() { id = "pond", gridSize = IntVector2.one * 2, purchaseCost = 80, unlockLevel = 4, sellPrice = 20 },
        };
        // Runs after the defaults above, so it can override each of them, and before the
        // configuration is published to the game.
        _tune(config);
        ContextBuilder.Create().BeginContext("config_context").PutData("config_data", config);
        var canvas = GameCanvas.Build();
        canvas.Wake();
        var main = SceneObject.Create("Main");
        main.Add<Main>().menuManager = canvas.Get<MenuManager>()!;
        Audio = new TestFarm.SoundRecorder();
        ServiceLocator.Instance.LoadServices(new()
        {
            [typeof(IPersistencyService)] = new PersistencyService([new PlayerPrefsAdapter()]),
            [typeof(IMusicAudio)] = Audio,
            [typeof(AdManager)] = new AdManager(),
            [typeof(IAdvertisingService)] = new AdvertisingService(),
            [typeof(IAnalyticsService)] = Events,
            [typeof(OrderProvider)] = new OrderProvider(),
            [typeof(DailyChallengeProvider)] = new DailyChallengeProvider(),
        });
        PooledTemplates.Register(main);
        AppLifeCycleManager.Initialize();
        Pools.sharedInstance.SetAllPools();
        Module = StartModule();
    }
}
