/*
 * Lays out a single line of text in a clipped window and scrolls it sideways so that the caret
 * stays visible. Build creates the elements and must run before anything else here. ShowState
 * records whether there is a caret, and the next Show uses that to choose the scroll offset, then
 * places text, selection, underline and caret with it. Blink has to be called repeatedly, since it
 * only sets the caret's visibility for the current moment.
 */
using System.Numerics;
using Nexo;

namespace Kit;

/// <summary>Shows a line that is written: its letters, the caret, what is selected and what an input method composes.</summary>
internal sealed class FieldView
{
    private const float CaretWidth = 5;

    /// <summary>Room for the caret before the first letter.</summary>
    private const float Indent = 7;
    private const float BlinkSeconds = 0.5f;
    private static readonly Color Faded = Color.White.WithAlpha(0.55f);

    private Image _frame = null!;
    private Rectangle _window = null!;
    private Label _text = null!;
    private Label _hint = null!;
    private Image _selection = null!;
    private Image _underline = null!;
    private Image _caret = null!;
    /// <summary>
    /// The width of text scrolled out past the left edge. It is kept between calls, so the view
    /// moves only when the caret would leave it.
    /// </summary>
    private float _hidden;
    private float _movedAt;
    private bool _hasCaret;

    public float LetterSize
    {
        set => _text.FontSize = value;
    }

    public Rect CaretArea
    {
        get
        {
            var (window, caret) = (_window.Object, _caret.Rectangle);
            // The caret's offset already contains the scrolling, so adding the window's position
            // and left edge gives an X outside the window's own coordinates. It is current only
            // after Show.
            var middle = window.LocalPosition.X + _window.Area.X + caret.AnchoredPosition.X;
            return new Rect(middle, caret.Area.Y, CaretWidth, caret.Size.Y);
        }
    }

    public UiBuilder Build(string hint) =>
        Ui.Box("field", Styles.Field).Height(104).Out(out _frame).Children(
            Ui.Box("writing").Fill(sides: 24).With<Clip>().Out(out _window).Children(
                Line("selection", Styles.Selection).Height(60).Out(out _selection),
                Ui.Text(hint, Styles.Hint).Left(Indent).Out(out _hint),
                Ui.Text("", Styles.Body).Left().Out(out _text).With<Label>(label => label.IsPlain = true),
                Line("composed", Styles.Caret).Height(4).Shift(0, -27).Out(out _underline),
                Line("caret", Styles.Caret).Height(60).Out(out _caret)));

    /// <param name="composed">The part that an input method may still change.</param>
    public void Show(string text, int caret, (int Start, int End) selected, (int Start, int End) composed)
    {
        // Must be set before anything is measured, because GapBefore works on the label's current
        // text.
        _text.Text = text;
        _hint.Color = _hint.Color.WithAlpha(text.Length == 0 ? 1 : 0);
        var place = _text.GapBefore(caret);

        // Who only reads begins at the beginning.
        KeepInView(_hasCaret ? place : 0);
        _text.Rectangle.AnchoredPosition = _text.Rectangle.AnchoredPosition with { X = Indent - _hidden };
        Stretch(_selection, selected);
        Stretch(_underline, composed);
        Put(_caret, place - CaretWidth, CaretWidth);
        _movedAt = Time.RealTime;
    }

    public void ShowState(bool isWriting, bool isWrong, bool isInteractable)
    {
        _hasCaret = isWriting;
        var look = isWrong ? Styles.WrongField : isWriting ? Styles.LitField : Styles.Field;
        _frame.Sprite = Ui.Picture(look.Sprite);
        _frame.Object.GetOrAdd<GraphicGroup>().Tint = isInteractable ? Color.White : Faded;
    }

    /// <summary>A caret that has just moved is seen.</summary>
    public void Blink()
    {
        // Counts from the last Show: visible for 0.5 seconds, then hidden for 0.5. After 1.2
        // seconds the remainder is 0.2, so the caret is visible.
        var isSeen = _hasCaret && (Time.RealTime - _movedAt) % (2 * BlinkSeconds) < BlinkSeconds;
        _caret.Color = _caret.Color.WithAlpha(isSeen ? 1 : 0);
    }

    /// <summary>The gap between characters that lies nearest to a screen point.</summary>
    public int PlaceAt(Vector2 point, Camera? camera, IEnumerable<int> gaps)
    {
        _text.Rectangle.TryGetLocalPoint(point, out var local, camera);
        // Scrolling needs no correction, because the point is local to the label, which itself
        // moves. The gaps must not be empty, or MinBy throws.
        return gaps.MinBy(gap => MathF.Abs(_text.GapBefore(gap) - local.X));
    }

    private static UiBuilder Line(string name, Color color) => Ui.Box(name, new BoxStyle("") { Color = color }).Left().Width(0);

    private void KeepInView(float place)
    {
        var room = _window.Size.X - Indent;
        if (room <= 0)
        {
            // Its place has not been found yet.
            _hidden = 0;
            return;
        }

        var length = _text.GapBefore(_text.Text.Length);
        // With room 400, length 1000 and the caret at 600, an offset of 0 becomes 200, which puts
        // the caret at the right edge. The second clamp leaves no blank space at the end after
        // text is deleted.
        _hidden = Math.Clamp(_hidden, place - room, place);
        _hidden = Math.Clamp(_hidden, 0, MathF.Max(0, length - room));
    }

    private void Stretch(Image line, (int Start, int End) part)
    {
        var start = _text.GapBefore(part.Start);
        // An empty range gets width 0, which hides the line.
        Put(line, start, part.End > part.Start ? _text.GapBefore(part.End) - start : 0);
    }

    private void Put(Image line, float start, float width)
    {
        var rectangle = line.Rectangle;
        rectangle.AnchoredPosition = rectangle.AnchoredPosition with { X = start + Indent - _hidden };
        rectangle.SizeDelta = rectangle.SizeDelta with { X = width };
    }
}
