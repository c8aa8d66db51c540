using System.Collections;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;

namespace Game;

/// <summary>The one scene of the game. Its first picture comes at once; the interface and the farm follow.</summary>
public static class FirstScene
{
    /// <summary>Reads and writes data of every kind once on another thread, so that the code for it is ready when the game needs it.</summary>
    public static Task Prepare() => Task.Run(static () =>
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
    });

    public static void Build()
    {
        Sea.Build().Wake();
        StartScreen.Build().Wake();
        var main = SceneObject.Create("Main").Add<Main>();
        main.StartRoutine(Open(main));
    }

    private static IEnumerator Open(Main main)
    {
        // The first of these frames is the one that is painted.
        yield return null;
        yield return null;
        main.inputDisabler = Ui.Canvas("input blocker").Hidden().Children(Ui.Box("blocker", Looks.Blocker).Fill()).Wake();
        main.menuManager = Templates.Instantiate(GameCanvas.Build).Get<MenuManager>()!;
        SceneObject.Create("Purchases").Add(new PurchaseInformationController { menuManager = main.menuManager });
        Screenshot.Build().Wake();
        SaveNotice.Build().Wake();
        main.Begin();
    }
}
