using System.Numerics;
using Nexo;
using Nexo.Entities;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;
using Vrelworks.Orchado;

namespace Game.Tests;

/// <summary>
/// A farm with all systems, views and input, and with round numbers as balance data. Tests can close it, let it crash, and start it again.
/// </summary>
/// <remarks>
/// A new farm has 7 × 7 tiles. The nine tiles in the centre are bought, and two of them, (2, 2) and (3, 3), have tomatoes of level 2.
/// </remarks>
internal sealed class RunningFarm : TestFarm
{
    private Action<ConfigData> _configureBalance;

    /// <param name="configureBalance">Changes the balance data before the farm starts.</param>
    /// <param name="folder">The folder in which the farm is saved, or null for a temporary folder.</param>
    public RunningFarm(Action<ConfigData>? configureBalance = null, string? folder = null)
        : base(folder)
    {
        _configureBalance = configureBalance ?? (static _ => { });
        Start(null);
    }

    public SoundRecorder Audio { get; private set; } = null!;

    public EventRecorder Events { get; } = new();

    public SceneObject GameModule { get; set; } = null!;

    public GameData GameData => PlayerUtils.game;

    /// <summary>Drops an item on a cell, as if the player had dragged it there.</summary>
    public void Drop(Entity item, int x, int y)
    {
        item.AddPlacement(Pool.gridEntity!, new IntVector2(x, y));
        Host.RunFrames();
    }

    /// <summary>Quits the farm as if the player had closed the window, and starts it again after the given time.</summary>
    public void Restart(TimeSpan timeAway = default, Action<ConfigData>? configureBalance = null)
    {
        var now = Host.Now + timeAway;
        Host.Dispose();
        _configureBalance = configureBalance ?? _configureBalance;
        Start(now);
    }

    /// <summary>Starts the farm again without quitting first, as if the power had failed.</summary>
    public void RestartAfterCrash() => Start(Host.Now);

    /// <summary>Creates the game module, as the program does after startup.</summary>
    public SceneObject CreateGameModule()
    {
        var module = Templates.Instantiate("Modules/GameModule");
        Host.RunFrames(2);
        return module;
    }

    private void Start(DateTimeOffset? startTime)
    {
        Host = new HeadlessHost(dataFolder: Folder);
        Host.Now = startTime ?? Host.Now;
        EngineConsole.MessageLogged += (message, _, _) => Log.Enqueue(message);
        Audio = new SoundRecorder();
        SetUpGame(CreateBalance(), Audio, Events);
        AppLifeCycleManager.Initialize();
        GameModule = CreateGameModule();
    }

    private ConfigData CreateBalance()
    {
        var config = TestBalance.Create();
        config.grid = new GridConfigData { gridSize = new IntVector2(7, 7), tileSize = new Vector2(2), tierPrices = [100, 200, 400] };
        config.decoration = new()
        {
            ["gnome"] = new() { id = "gnome", gridSize = IntVector2.one, purchaseCost = 30, unlockLevel = 3, sellPrice = 10 },
            ["pond"] = new() { id = "pond", gridSize = IntVector2.one * 2, purchaseCost = 80, unlockLevel = 4, sellPrice = 20 },
        };
        _configureBalance(config);
        return config;
    }
}
