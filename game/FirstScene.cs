using MenuSystem;
using Nexo;
using Vrelworks.Orchado;

namespace Game;

/// <summary>The one scene of the game: water, the interface, and the entry that brings the farm.</summary>
public static class FirstScene
{
    public static void Build()
    {
        Sea.Build().Wake();
        var main = SceneObject.Create("Main").Add<Main>();
        main.inputDisabler = Ui.Canvas("input blocker").Hidden().Children(Ui.Box("blocker", Looks.Blocker).Fill()).Wake();
        main.menuManager = Templates.Instantiate(GameCanvas.Build).Get<MenuManager>()!;
        SceneObject.Create("Purchases").Add(new PurchaseInformationController { menuManager = main.menuManager });
        Screenshot.Build().Wake();
        StartScreen.Build().Wake();
        main.Begin();
    }
}
