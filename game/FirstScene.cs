using System.Collections;
using MenuSystem;
using Nexo;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Orchado;

namespace Game;

/// <summary>The one scene of the game. Its first picture comes at once; the interface and the farm follow.</summary>
public static class FirstScene
{
    /// <summary>Has other threads make code ready that the game needs after its first picture.</summary>
    public static Task Prepare() => Task.WhenAll(Task.Run(ReadAndWrite), Task.Run(QdkWarmUp.Run));

    /// <summary>Reads and writes data of every kind once.</summary>
    private static void ReadAndWrite()
    {
        _ = ConfigFactory.Create(null);
        _ = RecordJson.Write(ConfigFactory.Read<PlayerData>("Data/player"));
        _ = RecordJson.Read<WorldData>(RecordJson.Write(new WorldData
        {
            tiles = [new TileData()],
            crops = [new CropGridData()],
            unidentifiedCrops = [new UnidentifiedCropData()],
            buildings = [new BuildingGridData { activeRecipe = new RecipeData() }],
            decorations = [new DecorationGridData()],
            animals = [new AnimalGridData()],
        }));
        _ = RecordJson.Read<TutorialData[]>("""[{ "popupRect": { "x": 0 } }]""");
    }

    public static void Build()
    {
        PlayerFiles.FinishDeletion();
        Sea.Build().AddToScene();
        StartScreen.Build().AddToScene();
        var main = SceneObject.Create("Main").Add<Main>();
        main.StartRoutine(Open(main));
    }

    private static IEnumerator Open(Main main)
    {
        // The first of these frames is the one that is painted.
        yield return null;
        yield return null;
        main.inputDisabler = Ui.Canvas("input blocker").Hidden().Children(Ui.Box("blocker", Styles.Blocker).Fill()).AddToScene();
        main.menuManager = Templates.Instantiate(GameCanvas.Build).Get<MenuManager>()!;
        SceneObject.Create("Purchases").Add(new PurchaseInformationController { menuManager = main.menuManager });
        Screenshot.Build().AddToScene();
        SaveNotice.Build().AddToScene();
        main.StartServices();
    }
}
