using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Tells the player over the farm that it cannot be saved, for as long as that is so, and when it can be again.</summary>
public sealed class SaveNotice : Component
{
    private const int AboveMenus = 90;
    private const float GoodNewsTime = 6;
    private static readonly BoxStyle Paper = Styles.Card with { Padding = new Insets(30, 26, 34, 20), Text = Styles.Small };
    private static readonly BoxStyle Green = Paper with { Sprite = "ui/panel-green", Text = Styles.Tag };
    private SceneObject _refusal = null!;
    private SceneObject _goodNews = null!;
    private float _timeLeft;

    public static UiBuilder Build()
    {
        var notice = new SaveNotice();
        return Ui.Canvas("save notice").With<Canvas>(static canvas => canvas.SortingOrder = AboveMenus)
            .With<GraphicGroup>(static group => group.IsTouchable = false).With(notice).Children(
            Ui.IconBox("ui/alert", "The farm cannot be saved. Is the disk full?", Paper).Bottom(300).With<PopIn>().Hidden().StoreIn(out notice._refusal),
            Ui.IconBox("ui/check", "The farm is saved again.", Green).Bottom(300).With<PopIn>().Hidden().StoreIn(out notice._goodNews));
    }

    protected override void OnUpdate()
    {
        if (_refusal.ActiveSelf == Preferences.AreSaved)
        {
            _refusal.SetActive(!Preferences.AreSaved);
            _goodNews.SetActive(Preferences.AreSaved);
            _timeLeft = GoodNewsTime;
        }
        else if (_timeLeft > 0)
        {
            _timeLeft -= Time.UnscaledDeltaTime;
            if (_timeLeft <= 0)
            {
                _goodNews.SetActive(false);
            }
        }
    }
}
