using System.Numerics;
using System.Text;
using Nexo;

namespace Kit;

/// <summary>A line that the player writes, with the keyboard or the input method of the own language.</summary>
public sealed class TextField : Component, ITextReceiver, IPointerDown, IPointerClick, IPointerDrag
{
    private const char Dot = '•';
    private const float DotGrowth = 1.7f;
    private const float DoubleClickSeconds = 0.4f;

    private readonly EditedText _edited = new();
    private readonly FieldView _view;
    private string _composed = "";
    private int _composedCaret;
    private bool _isWriting;
    private float _pressedAt = float.MinValue;

    internal TextField(FieldView view) => _view = view;

    /// <summary>Told the text each time the player has changed it.</summary>
    public event Action<string>? Changed;

    /// <summary>Told the text when the player confirms it with Enter. Without listeners, that gives the last answer of the dialog around it.</summary>
    public event Action<string>? Submitted;

    public string Text
    {
        get => _edited.Text;
        set
        {
            _edited.Set(value);
            Show();
        }
    }

    /// <summary>How many characters it takes; an emoji may count as several.</summary>
    public int Longest
    {
        get => _edited.Longest;
        set => _edited.Longest = value;
    }

    /// <summary>Says which characters it takes; all when there is no rule.</summary>
    public Func<Rune, bool>? Allows
    {
        get => _edited.Allows;
        set => _edited.Allows = value;
    }

    /// <summary>Shows dots and lets nothing be copied; for passwords.</summary>
    public bool IsSecret
    {
        get;
        set
        {
            field = value;
            _view.LetterSize = Styles.Body.Size * (value ? DotGrowth : 1);
            Show();
        }
    }

    /// <summary>Takes text. Otherwise it looks faded and can only be read.</summary>
    public bool IsInteractable
    {
        get;
        set
        {
            field = value;
            ShowState();
        }
    } = true;

    /// <summary>Shows that the text cannot be used as it is, until it is changed.</summary>
    public bool IsWrong
    {
        get;
        set
        {
            field = value;
            ShowState();
        }
    }

    Rect ITextReceiver.CaretArea => _view.CaretArea;

    int IFocusable.FocusStops => IsInteractable ? 1 : 0;

    Rect IFocusable.FocusArea(int stop) => Object.Get<Rectangle>()!.Area;

    bool IFocusable.OnKey(KeyPress press, int stop)
    {
        // While an input method composes, it has the keys.
        if (_composed.Length > 0)
        {
            return true;
        }

        if (press.Key == Key.Enter)
        {
            Guard.Raise(Submitted, Text);
            return Submitted != null;
        }

        var before = Text;
        var isUsed = Edit(press);
        Show();
        Tell(before);
        return isUsed;
    }

    void ITextReceiver.OnText(string text)
    {
        _composed = "";
        Write(text);
    }

    void ITextReceiver.OnComposition(string text, int caret)
    {
        (_composed, _composedCaret) = (text, Math.Clamp(caret, 0, text.Length));
        Write("");
    }

    /// <summary>The press that begins the writing selects all, so that it can be written anew. The next one places the caret, and two select a word.</summary>
    void IPointerDown.OnPointerDown(PointerEvent pointer)
    {
        if (Time.RealTime - _pressedAt < DoubleClickSeconds && !IsSecret)
        {
            _edited.SelectWord(PlaceAt(pointer.Position, pointer));
        }
        else if (_isWriting)
        {
            _edited.Place(PlaceAt(pointer.Position, pointer), selects: false);
        }

        _pressedAt = Time.RealTime;
        Show();
    }

    /// <summary>A click on the field is none on what lies below it.</summary>
    void IPointerClick.OnPointerClick(PointerEvent pointer)
    {
    }

    void IPointerDrag.OnDragReady(PointerEvent pointer)
    {
    }

    void IPointerDrag.OnDragBegin(PointerEvent pointer) => _edited.Place(PlaceAt(pointer.PressPosition, pointer), selects: false);

    void IPointerDrag.OnDrag(PointerEvent pointer)
    {
        _edited.Place(PlaceAt(pointer.Position, pointer), selects: true);
        Show();
    }

    void IPointerDrag.OnDragEnd(PointerEvent pointer)
    {
    }

    protected override void OnCreated()
    {
        Show();
        _view.Blink();
    }

    protected override void OnUpdate()
    {
        if (_isWriting != (Focus.Owner == this))
        {
            _isWriting = !_isWriting;
            BeginOrEnd();
        }

        if (_isWriting)
        {
            _view.Blink();
        }
    }

    protected override void OnDisabled()
    {
        _isWriting = false;
        BeginOrEnd();
    }

    private void BeginOrEnd()
    {
        if (_isWriting && IsWrong)
        {
            // A mistake is corrected, not written anew.
            _edited.Place(Text.Length, selects: false);
        }
        else if (_isWriting)
        {
            _edited.SelectAll();
        }
        else
        {
            // What was composed is kept: the player has seen it written.
            var composed = _composed;
            _composed = "";
            _edited.Place(_edited.Caret, selects: false);
            Write(composed);
        }

        ShowState();
        Show();
        _view.Blink();
    }

    /// <summary>Keys that lead out of the field are left to others.</summary>
    private bool Edit(KeyPress press)
    {
        switch (press.Key)
        {
            case Key.Left or Key.Right:
                _edited.Move(press.Key == Key.Left ? -1 : 1, press.ByWord && !IsSecret, press.WithShift);
                return true;
            case Key.Home or Key.End:
                _edited.Place(press.Key == Key.Home ? 0 : Text.Length, press.WithShift);
                return true;
            case Key.Backspace or Key.Delete:
                _edited.Remove(press.Key == Key.Backspace ? -1 : 1, press.ByWord && !IsSecret);
                return true;
            case Key.SelectAll:
                _edited.SelectAll();
                return true;
            case Key.Copy or Key.Cut when _edited.Selected.Length > 0 && !IsSecret:
                Clipboard.Text = _edited.Selected;
                if (press.Key == Key.Cut)
                {
                    _edited.Write("");
                }

                return true;
            case Key.Paste:
                _edited.Write(Clipboard.Text);
                return true;
            default:
                // The letter itself comes as text.
                return press.Key == Key.Space;
        }
    }

    private void Write(string text)
    {
        var before = Text;
        _edited.Write(text);
        Show();
        Tell(before);
    }

    private void Tell(string before)
    {
        if (Text != before)
        {
            IsWrong = false;
            Guard.Raise(Changed, Text);
        }
    }

    private int PlaceAt(Vector2 point, PointerEvent pointer) => _view.PlaceAt(point, pointer.Camera, _edited.Boundaries());

    private void Show()
    {
        var caret = _edited.Caret;
        var shown = Text.Insert(caret, _composed);
        _view.Show(IsSecret ? new string(Dot, shown.Length) : shown, caret + (_composed.Length > 0 ? _composedCaret : 0), _edited.Selection, (caret, caret + _composed.Length));
    }

    private void ShowState() => _view.ShowState(_isWriting, IsWrong, IsInteractable);
}
