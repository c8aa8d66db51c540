using System.Collections.Concurrent;
using MenuSystem;
using Nexo;
using Nexo.Entities;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.AudioService;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Orchado;

namespace Game.Tests;

/// <summary>
/// Base class for the farms in tests. A <see cref="ManualFarm"/> runs no system by itself, a <see cref="RunningFarm"/> runs all systems,
/// views and input of the farm, and a <see cref="HeadlessGame"/> runs the whole game from its first scene on.
/// </summary>
internal abstract class TestFarm : IDisposable
{
    private readonly bool _ownsFolder;

    /// <param name="folder">
    /// The folder in which the farm is saved, or null for a temporary folder that <see cref="Dispose"/> deletes.
    /// </param>
    protected TestFarm(string? folder)
    {
        _ownsFolder = folder == null;
        Folder = folder ?? Directory.CreateTempSubdirectory("farm-").FullName;
    }

    public HeadlessHost Host { get; protected set; } = null!;

    /// <summary>The messages that any thread has logged, including warnings and errors.</summary>
    public ConcurrentQueue<string> Log { get; } = new();

    public Pool Pool => Pools.sharedInstance.game!;

    public PlayerData Player => PlayerUtils.game.player;

    public ConfigData Config => ConfigUtils.config;

    protected string Folder { get; }

    /// <summary>The item on a cell, or null if the cell is empty.</summary>
    public Entity? this[int x, int y] => Pool.grid.items[x, y];

    public Entity AddCrop(string id, int level, int x = 0, int y = 0, int fruitAmount = 0) =>
        CropUtils.CreateCropEntity(Pool, new IntVector2(x, y), new CropGridData { id = id, level = level, fruitAmount = fruitAmount });

    public virtual Entity AddAnimalPen(string id, int x = 0, int y = 0, int level = 1) =>
        AnimalUtils.CreateAnimalEntity(Pool, new IntVector2(x, y), new AnimalGridData { id = id, level = level });

    public virtual Entity AddBuilding(string id, int x = 0, int y = 0, int level = 1) =>
        BuildingUtils.CreateBuildingEntity(Pool, new IntVector2(x, y), new BuildingGridData { id = id, level = level });

    public Entity AddDecoration(string id, int x = 0, int y = 0) =>
        DecorationUtils.CreateDecorationEntity(Pool, new IntVector2(x, y), DecorationUtils.CreateDecorationData(id));

    /// <summary>Marks all tiles as bought.</summary>
    public void BuyAllTiles() => Array.ForEach(Pool.GetGroup(GameMatcher.Tile).Entities, static tile => tile.tile.data.isBought = true);

    /// <summary>Updates the customers' cards after a test has changed their orders. An open tooltip stays open.</summary>
    public static void UpdateOrderCards()
    {
        const int TooltipUnchanged = 0;
        UiUtils.Order.UpdateOrders(TooltipUnchanged, activeOrder: null);
    }

    public virtual void Dispose()
    {
        Host.Dispose();
        if (_ownsFolder)
        {
            Directory.Delete(Folder, recursive: true);
        }
    }

    /// <summary>
    /// Sets up what a farm needs without the rest of the game: balance data, the UI, and the services that the rules call.
    /// </summary>
    protected static void SetUpGame(ConfigData config, SoundRecorder audio, EventRecorder events)
    {
        ContextBuilder.Create().BeginContext("config_context").PutData("config_data", config);
        var canvas = GameCanvas.Build();
        canvas.AddToScene();
        var main = SceneObject.Create("Main");
        main.Add<Main>().menuManager = canvas.Get<MenuManager>()!;
        ServiceLocator.Instance.LoadServices(new()
        {
            [typeof(IPersistencyService)] = new PersistencyService([new PlayerPrefsAdapter()]),
            [typeof(IMusicAudio)] = audio,
            [typeof(AdManager)] = new AdManager(),
            [typeof(IAnalyticsService)] = events,
            [typeof(OrderProvider)] = new OrderProvider(),
            [typeof(DailyChallengeProvider)] = new DailyChallengeProvider(),
        });
        PooledTemplates.Register(main);
        Pools.sharedInstance.SetAllPools();
    }
}
