using MenuSystem;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

public sealed class MenuStackTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly MenuManager _menus;

    public MenuStackTests()
    {
        _menus = Templates.Instantiate(GameCanvas.Build).Get<MenuManager>()!;
        _host.Frame(3);
        _menus.PresentMenu(MenuType.InGame);
        _host.Frame(2);
    }

    public void Dispose() => _host.Dispose();

    private IEnumerable<MenuType> Shown => _menus.Object.GetAllInChildren<Menu>().Select(menu => menu.type);

    private IEnumerable<MenuType> Open
    {
        get
        {
            for (var menu = _menus.activeMenu; menu != null; menu = menu.presentingMenu)
            {
                yield return menu.type;
            }
        }
    }

    [Fact]
    public void EveryMenuOpensOverTheFarmAndCloses()
    {
        foreach (var type in Enum.GetValues<MenuType>().Except([MenuType.Main, MenuType.InGame]))
        {
            Assert.Equal(type, _menus.PresentMenu(type)?.type);
            _host.Frame(2);
            Assert.Equal([MenuType.InGame, type], Shown);
            _menus.Pop();
            Assert.Equal([MenuType.InGame], Shown);
        }
    }

    [Fact]
    public void AMenuClosedBeforeItAppearsNeverAppears()
    {
        _menus.PresentMenu(MenuType.Shop);
        _menus.Pop();
        _host.Frame(3);
        Assert.Equal([MenuType.InGame], Shown);
        Assert.False(_menus.isPresenting);
    }

    [Fact]
    public void OpeningAMenuThatLiesBelowOthersClosesThese()
    {
        _menus.PresentMenu(MenuType.Shop);
        _host.Frame(2);
        _menus.PresentMenu(MenuType.CustomPopup);
        _host.Frame(2);
        _menus.PresentMenu(MenuType.InGame);
        _host.Frame(2);
        Assert.Equal([MenuType.InGame, MenuType.Main], Open);
        Assert.Equal([MenuType.InGame], Shown);
    }
}
