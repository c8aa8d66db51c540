using MenuSystem;
using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>
/// Shows what was merged for the first time: what is special on a sheet, all else on a small card. Both go with the next touch. The small one
/// also goes by itself, and the touch that takes it away does what it was meant for, as does one that was under way when the sheet came. Later
/// the sheet takes taps for itself, and lets strokes go on below it.
/// </summary>
public sealed class ItemDiscoveredMenu() : TurningMenu(MenuType.ItemDiscovered, "levelinfo_menu")
{
    private const string IsGreat = "itemdiscovered.isGreat";
    private const string Picture = "itemdiscovered.image";
    private const float CardSeconds = 3;

    /// <summary>Whoever merges one pair after the other is at the next one by then; earlier touches were meant for the farm.</summary>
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
        _left = UiUtils.uiContext.GetValue<bool>(IsGreat) ? float.PositiveInfinity : CardSeconds;
    }

    public override void OnMenuDidDisappear()
    {
        base.OnMenuDidDisappear();
        FirstOrder.Remind();
    }

    public override void OnTouch()
    {
        if (_sheet.IsTouchable && float.IsPositiveInfinity(_left))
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
            .Padding(new Insets(26, 26, 40, 20)).Row(gap: 22).Top(368).With<PopIn>().Children(
            Ui.Image("ui/glow").Size(170, 170).Children(
                Ui.BoundImage(Picture).Size(150, 150)),
            Ui.Column(gap: 6).AlignChildren(Anchor.Left).Children(
                Ui.Text("Discovered!", Styles.Small),
                Ui.BoundText("itemdiscovered.text", Styles.Headline).ShrinkToFit(480),
                Gift(56, Styles.Body)));

    /// <summary>What one gets from it.</summary>
    private static UiBuilder Gift(float size, TextStyle look) =>
        Ui.Row(gap: 12).ShownIf("itemdiscovered.gives").Children(
            Ui.BoundImage("itemdiscovered.product").Size(size, size),
            Ui.BoundText("itemdiscovered.amount", look));

    private UiBuilder Celebration() =>
        Ui.Window("Discovered!", 760, out CloseButton).Beside(StandsBeside.FieldsOr(static () => UiUtils.uiContext.GetValue<(float, float)>("itemdiscovered.place"))).Children(
            Ui.Box("item").Row().Padding(new Insets(50, 40)).Children(
                Ui.Rays(560).IgnoreLayout().StoreIn(out AnimatedImage),
                Ui.Image("ui/glow").Size(420, 420).IgnoreLayout(),

                // As large as it was drawn, so that it is sharp in every window.
                Ui.BoundImage(Picture).With<ImageBinding>(static image => image.setNativeSize = true)),
            Ui.BoundText("itemdiscovered.text", Styles.Headline).ShrinkToFit(640),
            Gift(84, Styles.Headline),
            Ui.Button("Lovely!", Styles.Green).StoreIn(out OkButton),
            Confetti.Build());
}
