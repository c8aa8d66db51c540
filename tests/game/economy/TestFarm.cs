/*
 * Sets up a square farm in a headless host, on which a test runs game rules by hand. The
 * constructor starts the menus, publishes the balance and the player through contexts, loads the
 * services and lays out the grid, in that order. A test then places items with Crop, Pen or
 * Building, gets a rule object from System and executes it itself. Entities live in the pool of
 * the shared Pools instance, and disposing the farm disposes its host.
 */
using System.Numerics;
using Game.Tests.Services;
using MenuSystem;
using Nexo;
using Nexo.Entities;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Advertising;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.AudioService;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Orchado;

namespace Game.Tests.Economy;

/// <summary>A small farm of 5 by 5 bought tiles with a balance of its own, and the services that its rules call.</summary>
internal sealed class TestFarm : IDisposable
{
    private readonly SoundRecorder _sounds = new();
    private readonly ViewSystem _views;

    public TestFarm(int size = 5)
    {
        Host = new HeadlessHost();
        var menus = StartMenus();
        Config = TestBalance.Create();
        // The collections start empty instead of null, so Stock can write to products by key at
        // once.
        Player = new PlayerData
        {
            softCurrency = 100,
            xpLevel = 1,
            crops = [],
            buildings = [],
            animals = [],
            products = [],
            orders = OrderProvider.newOrdersData(),
        };
        ContextBuilder.Create()
            .BeginContext("config_context").PutData("config_data", Config).EndContext()
            .BeginContext("game_context").PutData("game_data", new GameData { player = Player });
        var main = SceneObject.Create("Main");
        main.Add<Main>().menuManager = menus;
        // Events, Orders and Challenges are registered as the same instances that the properties
        // expose, so a test can read or change what the rules use.
        ServiceLocator.Instance.LoadServices(new()
        {
            [typeof(IPersistencyService)] = new PersistencyService([new PlayerPrefsAdapter()]),
            [typeof(IMusicAudio)] = _sounds,
            [typeof(AdManager)] = new AdManager(),
            [typeof(IAdvertisingService)] = new AdvertisingService(),
            [typeof(IAnalyticsService)] = Events,
            [typeof(OrderProvider)] = Orders,
            [typeof(DailyChallengeProvider)] = Challenges,
        });
        Pools.sharedInstance.SetAllPools();
        PooledTemplates.Register(main);
        _views = new ViewSystem(main);
        _views.SetPool(Pool);
        _views.Initialize();
        LayOut(size);
    }

    public HeadlessHost Host { get; }

    public ConfigData Config { get; }

    public PlayerData Player { get; }

    public EventRecorder Events { get; } = new();

    public OrderProvider Orders { get; } = new();

    public DailyChallengeProvider Challenges { get; } = new();

    public Pool Pool => Pools.sharedInstance.game!;

    public IReadOnlyList<string> Sounds => _sounds.Played;

    /// <summary>
    /// Does not run the view system on the new crop, unlike Pen and Building.
    /// </summary>
    public Entity Crop(string id, int level, int x = 0, int y = 0, int fruit = 0) =>
        CropUtils.CreateCropEntity(Pool, new IntVector2(x, y), new CropGridData { id = id, level = level, fruitAmount = fruit });

    public Entity Pen(string id = "cow", int level = 1, int x = 0, int y = 0)
    {
        var pen = AnimalUtils.CreateAnimalEntity(Pool, new IntVector2(x, y), new AnimalGridData { id = id, level = level });
        // Nothing in this class runs the view system by itself, so it is executed by hand for this
        // one entity.
        _views.Execute([pen]);
        return pen;
    }

    public Entity Building(string id = "bakery", int level = 1, int x = 0, int y = 0)
    {
        var building = BuildingUtils.CreateBuildingEntity(Pool, new IntVector2(x, y), new BuildingGridData { id = id, level = level });
        _views.Execute([building]);
        return building;
    }

    /// <summary>
    /// The system knows the pool but has not been initialized or executed, which is left to the
    /// test. A second call returns a separate instance.
    /// </summary>
    public T System<T>()
        where T : IPoolSystem, new()
    {
        var system = new T();
        system.SetPool(Pool);
        return system;
    }

    /// <summary>The item that covers a cell.</summary>
    public Entity? At(int x, int y) => Pool.grid.items[x, y];

    /// <summary>
    /// Replaces the amount instead of adding to it: after Stock("milk", 5) and Stock("milk", 2),
    /// the player has 2.
    /// </summary>
    public void Stock(string product, int amount) => Player.products[product] = new ProductData { id = product, amount = amount };

    public void Dispose() => Host.Dispose();

    /// <summary>The menus that the rules open. No time passes for them.</summary>
    private MenuManager StartMenus()
    {
        // Saves the step, because the two frames below run with a step of 0 and the old value has
        // to return afterwards.
        var (menus, step) = (Templates.Instantiate(GameCanvas.Build).Get<MenuManager>()!, Host.Step);
        Host.Step = 0;
        Host.Frame(2);
        Host.Step = step;
        return menus;
    }

    private void LayOut(int size)
    {
        var tiles = new Entity[size, size];
        for (var x = 0; x < size; x++)
        {
            for (var y = 0; y < size; y++)
            {
                var cell = new IntVector2(x, y);
                var tile = new TileData { position = cell, isUnlocked = true, isBought = true };
                tiles[x, y] = Pool.CreateEntity().AddTile(tile, null!, cell);
            }
        }

        // The item grid starts with null in all cells, so At returns null until an item is
        // entered. With size 5, coordinates run from 0 to 4, and others throw an
        // IndexOutOfRangeException.
        Pool.SetGrid(new Entity?[size, size], tiles).AddGridConfig(new IntVector2(size, size), new Vector2(2), Vector2.Zero, Vector2.Zero);
    }

    /// <summary>
    /// Keeps the names of effects in the order played, without volume, pitch or looping. Both mute
    /// checks return false, so a caller that asks first still plays its sound.
    /// </summary>
    internal sealed class SoundRecorder : AbstractService, IMusicAudio, IAudio
    {
        public List<string> Played { get; } = [];

        public void PlayEffect(string effect, float volume, float pitch, bool isLoop) => Played.Add(effect);

        public bool IsMuted() => false;

        public void ToggleAudio()
        {
        }

        public void PlayMusic(float volume, float pitch)
        {
        }

        public bool IsMusicMuted() => false;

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
