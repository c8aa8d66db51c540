using System.Collections;
using MenuSystem;
using Nexo;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Orchado;

namespace Game;

/// <summary>
/// Builds the game's only scene. The start screen appears in the first frame. The menus and the farm are created afterwards.
/// </summary>
public static class FirstScene
{
    /// <summary>Warms up code on background threads, so that it does not delay the game after the first frame.</summary>
    public static Task WarmUp() => Task.WhenAll(Task.Run(WarmUpSerialization), Task.Run(QdkWarmUp.Run));

    /// <summary>Serializes and deserializes one record of each kind, because the first use of each type is slow.</summary>
    private static void WarmUpSerialization()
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
        main.StartCoroutine(StartAfterFirstFrame(main));
    }

    private static IEnumerator StartAfterFirstFrame(Main main)
    {
        // The start screen must be visible before the slow work below begins. It is drawn in the first of these frames.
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
