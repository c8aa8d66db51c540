using System.Numerics;
using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows one lesson and detects when the player dismisses it.</summary>
internal sealed class TutorialStep
{
    /// <summary>The time in seconds after which the player can skip the lesson, so that nobody gets stuck.</summary>
    private const float Patience = 40;

    /// <summary>The minimum time in seconds for which the player must have seen the lesson before a tap dismisses it.</summary>
    private const float Glance = 0.7f;

    /// <summary>The time in seconds until the layout is stable after the window or the scroll position has changed.</summary>
    private const float Settling = 0.5f;

    /// <summary>The corner radius of holes for which the lesson gives none, in canvas units.</summary>
    private const float DefaultCorner = 12;

    private readonly TutorialData _tutorial;
    private readonly TutorialPanel _panel;
    private readonly List<SceneObject> _hidden = [];
    private readonly Menu? _menu = Menus.activeMenu;
    private float _seconds;

    /// <summary>The time in seconds since the lesson became visible, or became visible again after another menu was closed.</summary>
    private float _secondsInView;

    /// <summary>The scrollable content that contains the lesson's UI element, or null if there is none.</summary>
    private readonly Rectangle? _row;
    private Vector2? _rowPlace;
    private ViewState _seen = Seen;
    private float _place;
    private float _untilSettled;

    private TutorialStep(TutorialData tutorial)
    {
        _tutorial = tutorial;
        _panel = TutorialPanel.Show();
        _panel.SetTutorialData(tutorial);
        _row = tutorial.pointAt == null ? null : LessonPointer.RowOf(LessonPointer.PartOf(tutorial.pointAt))?.Content;
        _rowPlace = _row?.AnchoredPosition;
        _place = Place;
    }

    public bool IsDismissed { get; private set; }

    private static MenuManager Menus => Main.GetInstance().menuManager;

    /// <summary>Everything that determines the positions of the farm and the UI on the screen.</summary>
    private static ViewState Seen => new(Drawing.Window, WideDisplay.RoomForBanner, FarmView.Seen);

    /// <summary>The horizontal position of the camera, or 0 if the lesson shows nothing on the farm.</summary>
    private float Place => LessonPreparation.IsOnFarm(_tutorial) ? Camera.Main.Object.Position.X : 0;

    private static Rect Canvas => Menus.Object.Get<Rectangle>()!.Area;

    public static TutorialStep Show(TutorialData tutorial)
    {
        var step = new TutorialStep(tutorial);
        step.Fill();
        step.HideOthers();
        step.WaitForDismissal();
        GameServices.PlayEffect("uiwindowopen");
        return step;
    }

    /// <summary>
    /// Hides the lesson while another menu is open, keeps it next to its targets, and offers a button to skip it after a while.
    /// </summary>
    public void Update()
    {
        var isVisible = Menus.activeMenu == _menu;
        _panel.Object.SetActive(isVisible);
        if (TutorialMilestones.StopsNobody(_tutorial) && (Touch.IsTouched || !isVisible))
        {
            // The player may change what the lesson shows, so its targets must be found again. NaN differs from every position.
            _place = float.NaN;
        }
        else if (isVisible)
        {
            Follow();
        }

        _secondsInView = isVisible ? _secondsInView + Time.UnscaledDeltaTime : 0;

        var wasButtonDue = _seconds >= Patience;
        _seconds += Time.UnscaledDeltaTime;
        var isButtonDue = _seconds >= Patience;
        if (isButtonDue && !wasButtonDue && _tutorial.dismissWhen != "button_click")
        {
            OfferButton("Skip");
        }
    }

    /// <summary>Shows the objects again that were hidden for the lesson.</summary>
    public void ShowOthers()
    {
        foreach (var hidden in _hidden)
        {
            hidden.SetActive(true);
        }
    }

    public void End()
    {
        MergeSystem.OnMerge -= Dismiss;
        HarvestSystem.OnHarvest -= Dismiss;
        HostInput.KeyPressed -= OnKeyPressed;
        _panel.Destroy();
    }

    private void Fill()
    {
        _panel.SetPopupText(_tutorial.popupText);
        Point();
        if (_tutorial.showArrow)
        {
            _panel.SetArrow(_tutorial.arrowPosition, _tutorial.arrowScale, Canvas);
        }
    }

    /// <summary>Highlights what the lesson explains, and places the speech bubble and the animated hand next to it.</summary>
    private void Point()
    {
        PlaceSpeech();
        CutHoles();
        if (_tutorial.isClear)
        {
            _panel.LiftVeil();
        }

        _panel.SetAnimationActive(_tutorial.showAnimation);
        if (_tutorial.showAnimation)
        {
            ShowFinger();
        }
    }

    private void PlaceSpeech()
    {
        if (Layout.IsWide)
        {
            PlaceSpeechAside();
            return;
        }

        _panel.SetPopupPosition(_tutorial.popupRect, Canvas);
        if (_tutorial is { dismissWhen: "button_click", buttonRect.Width: > 0 })
        {
            _panel.SetButtonSizeAndPosition(_tutorial.buttonRect, Canvas);
        }

        if (_tutorial.showCharacter)
        {
            _panel.SetCharacter(_tutorial.characterPosition, _tutorial.characterScale, Canvas);
        }
    }

    private void PlaceSpeechAside()
    {
        var place = SpeechPlace.Find(_tutorial);
        _panel.SetPopupPosition(place.Speech, Canvas);
        if (_tutorial.showCharacter)
        {
            var size = _tutorial.characterScale.Y;
            _panel.SetCharacter(place.Guide, new Vector2(place.LooksLeft ? -size : size, size), Canvas);
        }
    }

    private void CutHoles()
    {
        if (!_tutorial.showHighlight)
        {
            return;
        }

        var holes = _tutorial.highlightRects ?? [];
        var corners = _tutorial.highlightCorners ?? [];
        for (var i = 0; i < holes.Length; i++)
        {
            var corner = i < corners.Length ? corners[i] : DefaultCorner;
            _panel.SetHighlight(holes[i], Canvas, _tutorial.highlightTransparency, corner);
        }
    }

    /// <summary>Updates the targets after the window, the camera or the scroll position has changed and the layout is stable.</summary>
    private void Follow()
    {
        var hasViewChanged = _seen != Seen;
        if (hasViewChanged || _place != Place || _rowPlace != _row?.AnchoredPosition)
        {
            _tutorial.keepsView &= !hasViewChanged;
            _seen = Seen;
            _place = Place;
            _rowPlace = _row?.AnchoredPosition;
            _untilSettled = Settling;
            _panel.CloseHoles();
            return;
        }

        if (_untilSettled <= 0)
        {
            return;
        }

        _untilSettled -= Time.UnscaledDeltaTime;
        if (_untilSettled > 0)
        {
            return;
        }

        LessonPreparation.PointAgain(_tutorial);
        _place = Place;
        _rowPlace = _row?.AnchoredPosition;
        Point();
    }

    private void ShowFinger()
    {
        _panel.SetAnimationRotation(_tutorial.animationRotation);
        if (_tutorial.animation == LessonPointer.PointingFinger)
        {
            _panel.SetAnimationPosition(_tutorial.animationPosition, Canvas);
        }
        else if (_tutorial.animation == LessonPointer.DraggingFinger)
        {
            _panel.SetFingerAnimation(_tutorial.animationPosition, _tutorial.endAnimationPosition, Canvas);
        }
    }

    private void HideOthers()
    {
        foreach (var name in _tutorial.hideUI ?? [])
        {
            var shown = SceneObject.Find(name);
            if (shown != null)
            {
                shown.SetActive(false);
                _hidden.Add(shown);
            }
        }
    }

    private void WaitForDismissal()
    {
        switch (_tutorial.dismissWhen)
        {
            case "tap_anywhere":
                _panel.OnClickOther += DismissWhenSeen;
                _panel.OnFingerDown += DismissWhenSeen;
                HostInput.KeyPressed += OnKeyPressed;
                break;
            case "tap_highlight":
                _panel.OnClickHighlight += Dismiss;
                break;
            case "finger_down":
                _panel.OnFingerDown += Dismiss;
                break;
            case "button_click":
                OfferButton(_tutorial.buttonText);
                break;
            case "merge":
                MergeSystem.OnMerge += Dismiss;
                break;
            case "harvest":
                HarvestSystem.OnHarvest += Dismiss;
                break;
        }
    }

    private void OfferButton(string? text)
    {
        _panel.SetButtonText(text);
        _panel.SetButtonState(true);
        _panel.OnButtonClick += Dismiss;
    }

    /// <summary>Dismisses the lesson unless it has only just appeared while the player was tapping something else.</summary>
    private void DismissWhenSeen()
    {
        if (_secondsInView >= Glance || !TutorialMilestones.StopsNobody(_tutorial))
        {
            Dismiss();
        }
    }

    private void OnKeyPressed(Key key)
    {
        if (key == Key.Back && _secondsInView >= Glance)
        {
            Dismiss();
        }
    }

    private void Dismiss() => IsDismissed = true;

    private readonly record struct ViewState(Rect Window, float RoomForBanner, (float Size, float Height) Farm);
}
