using MenuSystem;
using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>
/// Shows an item that the player has created by merging for the first time, on a large sheet if it is special, otherwise on a small card.
/// </summary>
/// <remarks>
/// Any touch closes the menu, and the card also closes after a few seconds. A touch that closes the card also reaches the farm, as does one
/// that began before the sheet opened. After a second, the sheet blocks taps, but drags still reach the farm.
/// </remarks>
public sealed class ItemDiscoveredMenu() : TurningMenu(MenuType.ItemDiscovered, "levelinfo_menu")
{
    private const string IsGreat = "itemdiscovered.isGreat";
    private const string Picture = "itemdiscovered.image";
    private const float CardSeconds = 3;

    /// <summary>
    /// The time after which the sheet blocks taps, in seconds. Earlier taps were meant for the farm, because players often merge several
    /// pairs in a row.
    /// </summary>
    private const float SecondsToNotice = 1;

    public Button OkButton = null!;

    private readonly GraphicGroup _sheet = new();
    private float _shown;
    private float _left;

    internal static SceneObject Build()
    {
        var menu = new ItemDiscoveredMenu();
        return Ui.Box("discovery").Fill().With(menu).Children(
            menu.Celebration().With(menu._sheet).ShownIf(IsGreat),
            Card().HiddenIf(IsGreat));
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        _sheet.IsTouchable = false;
        _shown = 0;
        var isGreat = UiUtils.uiContext.GetValue<bool>(IsGreat);
        _left = isGreat ? float.PositiveInfinity : CardSeconds;
    }

    public override void OnMenuDidDisappear()
    {
        base.OnMenuDidDisappear();
        FirstOrder.Remind();
    }

    public override void OnTouch()
    {
        var isSheet = float.IsPositiveInfinity(_left);
        if (isSheet && _sheet.IsTouchable)
        {
            Main.GetInstance().game?.Get<InputController>()?.GoOnBelow();
        }

        onCloseButtonClicked();
    }

    protected override void OnStart()
    {
        base.OnStart();
        OkButton.Clicked += onCloseButtonClicked;
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        _shown += Time.UnscaledDeltaTime;
        _sheet.IsTouchable = _shown >= SecondsToNotice;
        _left -= Time.DeltaTime;
        if (_left <= 0 && menuManager.activeMenu == this)
        {
            menuManager.Pop();
        }
    }

    private static UiBuilder Card() =>
        Ui.Box("card", Styles.Card).With<Image>(static paper => paper.IsTouchable = false)
            .Pad(new Insets(26, 26, 40, 20)).Row(gap: 22).Top(368).With<PopIn>().Children(
            Ui.Image("ui/glow").Size(170, 170).Children(
                Ui.BoundImage(Picture).Size(150, 150)),
            Ui.Column(gap: 6).Align(Anchor.Left).Children(
                Ui.Text("Discovered!", Styles.Small),
                Ui.BoundText("itemdiscovered.text", Styles.Headline).Shrinks(480),
                Gift(56, Styles.Body)));

    /// <summary>Builds the row with the product that the discovered item yields.</summary>
    private static UiBuilder Gift(float size, TextStyle look) =>
        Ui.Row(gap: 12).ShownIf("itemdiscovered.gives").Children(
            Ui.BoundImage("itemdiscovered.product").Size(size, size),
            Ui.BoundText("itemdiscovered.amount", look));

    private UiBuilder Celebration()
    {
        var place = StandsBeside.FieldsOr(static () => UiUtils.uiContext.GetValue<(float, float)>("itemdiscovered.place"));
        return Ui.Window("Discovered!", 760, out CloseButton).Beside(place).Children(
            Ui.Box("item").Row().Pad(new Insets(50, 40)).Children(
                Ui.Rays(560).Free().Out(out AnimatedImage),
                Ui.Image("ui/glow").Size(420, 420).Free(),

                // Shown in its original size, because scaling would blur the image.
                Ui.BoundImage(Picture).With<ImageBinding>(static image => image.setNativeSize = true)),
            Ui.BoundText("itemdiscovered.text", Styles.Headline).Shrinks(640),
            Gift(84, Styles.Headline),
            Ui.Button("Lovely!", Styles.Green).Out(out OkButton),
            Confetti.Build());
    }
}
