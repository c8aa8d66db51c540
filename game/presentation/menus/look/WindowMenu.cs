using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A menu on a sheet over the farm, which cannot be touched meanwhile. A tap beside the sheet closes it.</summary>
/// <param name="screen">The name under which the use of the menu is reported.</param>
public abstract class WindowMenu(MenuType type, string screen) : Menu(type, isOverlay: true), IPointerClick
{
    public Button CloseButton = null!;

    private bool _isCrossHidden;

    /// <summary>What the menu gives for watching a video, if it does.</summary>
    private protected VideoOffer? Faster { get; init; }

    public override void Present(Action onComplete)
    {
        GameServices.PlayEffect("uiwindowopen");
        onComplete();
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        Pools.sharedInstance.game?.ReplaceInputStatus(InputStatus.NONE);
        Faster?.Open();
        ShowCross(true);
    }

    public override void OnMenuWillDisappear()
    {
        base.OnMenuWillDisappear();
        Faster?.Close();
        if (presentedMenu is WindowMenu)
        {
            ShowCross(false);
        }
    }

    void IPointerClick.OnPointerClick(PointerEvent pointer)
    {
        if (pointer.Pressed == Object && CloseButton.IsActive && !isAnimating && IsClosedBy(pointer))
        {
            onCloseButtonClicked();
        }
    }

    /// <summary>Whether a click beside the sheet is about the sheet.</summary>
    private protected virtual bool IsClosedBy(PointerEvent beside) => true;

    protected override void OnStart() => CloseButton.Clicked += onCloseButtonClicked;

    protected virtual void onCloseButtonClicked()
    {
        Report("close");
        GameServices.PlayEffect("uiclose");
        menuManager.Pop();
    }

    protected void Report(string action) => AnalyticsUtils.SendUIEvent(action, screen);

    /// <summary>The cross of a window is away while another one lies over it: where the two nearly met, one would not know which is which.</summary>
    private void ShowCross(bool isShown)
    {
        // Some windows have none at times.
        if (isShown ? _isCrossHidden : CloseButton.Object.ActiveSelf)
        {
            CloseButton.Object.SetActive(isShown);
            _isCrossHidden = !isShown;
        }
    }
}
