/*
 * Prepares a headless game without loading a saved farm, so that a test can execute single systems
 * against a known state. The constructor creates the host, sets up the game with recorders for
 * sounds and events, publishes a new player, runs the menus' first frames and then builds the
 * views and the grid. Pens and buildings pass through the view system when they are added, and
 * CreateSystem binds further systems to the same pool.
 */
using System.Numerics;
using Nexo;
using Nexo.Entities;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Orchado;

namespace Game.Tests;

/// <summary>A small farm of 5 by 5 bought tiles on which no system runs automatically. Tests execute the systems one by one.</summary>
internal sealed class ManualFarm : TestFarm
{
    private readonly SoundRecorder _audio = new();
    private readonly ViewSystem _views;

    public ManualFarm(int size = 5)
        : base(null)
    {
        Host = new HeadlessHost(dataFolder: Folder);
        // Events already exists here, because property initializers run before the constructor
        // body.
        SetUpGame(TestBalance.Create(), _audio, Events);
        ContextBuilder.Create().BeginContext("game_context").PutData("game_data", new GameData { player = CreatePlayer() });
        StartMenus();
        _views = new ViewSystem(Main.GetInstance().Object);
        _views.SetPool(Pool);
        _views.Initialize();
        CreateGrid(size);
    }

    public EventRecorder Events { get; } = new();

    public OrderProvider Orders => GameServices.GetOrders();

    public DailyChallengeProvider Challenges => GameServices.GetDailyChallenge();

    public IReadOnlyList<string> PlayedEffects => _audio.PlayedEffects;

    /// <summary>
    /// The base method creates the pen, and CreateView then runs the view system on it, because no
    /// frame loop does so here.
    /// </summary>
    public override Entity AddAnimalPen(string id = "cow", int x = 0, int y = 0, int level = 1) =>
        CreateView(base.AddAnimalPen(id, x, y, level));

    public override Entity AddBuilding(string id = "bakery", int x = 0, int y = 0, int level = 1) =>
        CreateView(base.AddBuilding(id, x, y, level));

    public T CreateSystem<T>()
        where T : IPoolSystem, new()
    {
        var system = new T();
        system.SetPool(Pool);
        return system;
    }

    /// <summary>
    /// Overwrites an earlier amount: 5 followed by 2 leaves 2, not 7.
    /// </summary>
    public void SetProductAmount(string id, int amount) => Player.products[id] = new ProductData { id = id, amount = amount };

    private static PlayerData CreatePlayer() => new()
    {
        softCurrency = 100,
        xpLevel = 1,
        crops = [],
        buildings = [],
        animals = [],
        products = [],
        orders = OrderProvider.newOrdersData(),
    };

    private Entity CreateView(Entity item)
    {
        _views.Execute([item]);
        return item;
    }

    /// <summary>Runs the first frames, in which the menus start, without letting game time pass.</summary>
    private void StartMenus()
    {
        // Kept so that later frames advance game time again after the two frames of zero duration.
        var frameDuration = Host.FrameDuration;
        Host.FrameDuration = 0;
        Host.RunFrames(2);
        Host.FrameDuration = frameDuration;
    }

    private void CreateGrid(int size)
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

        // The items start as null in all cells, while the tiles are complete. Both arrays and the
        // grid configuration must use the same size.
        Pool.SetGrid(new Entity?[size, size], tiles).AddGridConfig(new IntVector2(size, size), new Vector2(2), Vector2.Zero, Vector2.Zero);
    }
}
