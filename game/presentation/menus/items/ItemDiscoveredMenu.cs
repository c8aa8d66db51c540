using MenuSystem;
using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>
/// Shows an item that the player has created by merging for the first time. Special items appear on a large panel (the sheet), all others
/// on a small card.
/// </summary>
/// <remarks>
/// Any touch closes the menu, and the card also closes after a few seconds. Touches that close the card also reach the farm. The sheet lets
/// all touches through to the farm for a second. After that, it blocks taps, but drags still reach the farm.
/// </remarks>
public sealed class ItemDiscoveredMenu() : RotatingImageMenu(MenuType.ItemDiscovered, "levelinfo_menu")
{
    private const string SheetVisibilityPath = "itemdiscovered.isGreat";
    private const string ImagePath = "itemdiscovered.image";
    private const float CardDuration = 3;

    /// <summary>
    /// How long touches pass through the newly opened sheet to the farm, in seconds. Players often merge several pairs in a row, so these
    /// touches are probably meant for the farm.
    /// </summary>
    private const float TapProtectionTime = 1;

    public Button OkButton = null!;

    private readonly GraphicGroup _sheetGraphics = new();
    private bool _isSheetShown;
    private float _shownTime;
    private float _cardTimeLeft;

    internal static SceneObject Build()
    {
        var menu = new ItemDiscoveredMenu();
        return Ui.Box("discovery").Fill().With(menu).Children(
            menu.BuildSheet().With(menu._sheetGraphics).ShownIf(SheetVisibilityPath),
            BuildCard().HiddenIf(SheetVisibilityPath));
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        _sheetGraphics.IsTouchable = false;
        _shownTime = 0;
        _isSheetShown = UiUtils.uiContext.GetValue<bool>(SheetVisibilityPath);
        _cardTimeLeft = CardDuration;
    }

    public override void OnMenuDidDisappear()
    {
        base.OnMenuDidDisappear();
        FirstOrderLesson.Trigger();
    }

    public override void OnTouchStarted()
    {
        // A touch that the sheet blocks can still become a drag on the farm.
        if (_isSheetShown && _sheetGraphics.IsTouchable)
        {
            Main.GetInstance().game?.Get<InputController>()?.ContinueTouchOnFarm();
        }

        onCloseButtonClicked();
    }

    protected override void OnStart()
    {
        base.OnStart();
        OkButton.Clicked += onCloseButtonClicked;
    }

    /// <summary>Enables taps after a short delay. If the item is shown on a small card, also closes the menu after a few seconds.</summary>
    protected override void OnUpdate()
    {
        base.OnUpdate();
        _shownTime += Time.UnscaledDeltaTime;
        _sheetGraphics.IsTouchable = _shownTime >= TapProtectionTime;
        if (_isSheetShown)
        {
            return;
        }

        _cardTimeLeft -= Time.DeltaTime;
        if (_cardTimeLeft <= 0 && menuManager.activeMenu == this)
        {
            menuManager.Pop();
        }
    }

    /// <summary>Builds the small card for an ordinary item.</summary>
    private static UiBuilder BuildCard() =>
        Ui.Box("card", Styles.Card).With<Image>(static paper => paper.IsTouchable = false)
            .Padding(new Insets(26, 26, 40, 20)).Row(gap: 22).Top(368).With<PopIn>().Children(
            Ui.Image("ui/glow").Size(170, 170).Children(
                Ui.BoundImage(ImagePath).Size(150, 150)),
            Ui.Column(gap: 6).AlignChildren(Anchor.Left).Children(
                Ui.Text("Discovered!", Styles.Small),
                Ui.BoundText("itemdiscovered.text", Styles.Headline).ShrinkToFit(480),
                BuildProduct(56, Styles.Body)));

    /// <summary>Builds the row with the product that the discovered item yields.</summary>
    private static UiBuilder BuildProduct(float size, TextStyle style) =>
        Ui.Row(gap: 12).ShownIf("itemdiscovered.gives").Children(
            Ui.BoundImage("itemdiscovered.product").Size(size, size),
            Ui.BoundText("itemdiscovered.amount", style));

    /// <summary>Builds the large sheet for a special item.</summary>
    private UiBuilder BuildSheet()
    {
        var positioner = SheetPositioner.BesideLandOr(static () => UiUtils.uiContext.GetValue<(float, float)>("itemdiscovered.place"));
        return Ui.Window("Discovered!", 760, out CloseButton).PositionedBy(positioner).Children(
            Ui.Box("item").Row().Padding(new Insets(50, 40)).Children(
                Ui.Rays(560).IgnoreLayout().StoreIn(out AnimatedImage),
                Ui.Image("ui/glow").Size(420, 420).IgnoreLayout(),

                // Shown in its original size, because scaling would blur the image.
                Ui.BoundImage(ImagePath).With<ImageBinding>(static image => image.setNativeSize = true)),
            Ui.BoundText("itemdiscovered.text", Styles.Headline).ShrinkToFit(640),
            BuildProduct(84, Styles.Headline),
            Ui.Button("Lovely!", Styles.Green).StoreIn(out OkButton),
            Confetti.Build());
    }
}
