using System.Numerics;
using Nexo;

namespace Kit;

/// <summary>Displays a text field with its caret, its selection and the text that an input method is composing.</summary>
internal sealed class FieldView
{
    private const float CaretWidth = 5;

    /// <summary>The space for the caret before the first character.</summary>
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
            var caret = _caret.Rectangle;
            var left = _window.Object.LocalPosition.X + _window.Area.X + caret.AnchoredPosition.X;
            return new Rect(left, caret.Area.Y, CaretWidth, caret.Size.Y);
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

    /// <summary>Displays a text.</summary>
    /// <param name="composed">The part that an input method is still composing.</param>
    public void Show(string text, int caret, (int Start, int End) selected, (int Start, int End) composed)
    {
        _text.Text = text;
        _hint.Color = _hint.Color.WithAlpha(text.Length == 0 ? 1 : 0);
        var caretPosition = _text.GapBefore(caret);

        // A text that is not being edited is displayed from its start.
        KeepInView(_hasCaret ? caretPosition : 0);
        _text.Rectangle.AnchoredPosition = _text.Rectangle.AnchoredPosition with { X = Indent - _hidden };
        Stretch(_selection, selected);
        Stretch(_underline, composed);
        Put(_caret, caretPosition - CaretWidth, CaretWidth);
        _movedAt = Time.RealTime;
    }

    public void ShowState(bool isWriting, bool isWrong, bool isInteractable)
    {
        _hasCaret = isWriting;
        _frame.Sprite = Ui.Picture(FrameFor(isWriting, isWrong).Sprite);
        _frame.Object.GetOrAdd<GraphicGroup>().Tint = isInteractable ? Color.White : Faded;
    }

    /// <summary>Updates the visibility of the caret. The caret is always visible just after it has moved.</summary>
    public void Blink()
    {
        var timeSinceMove = Time.RealTime - _movedAt;
        var isVisible = _hasCaret && timeSinceMove % (2 * BlinkSeconds) < BlinkSeconds;
        _caret.Color = _caret.Color.WithAlpha(isVisible ? 1 : 0);
    }

    /// <summary>Returns the caret position that is nearest to a screen position.</summary>
    public int PlaceAt(Vector2 point, Camera? camera, IEnumerable<int> caretPositions)
    {
        _text.Rectangle.TryGetLocalPoint(point, out var localPoint, camera);
        return caretPositions.MinBy(position => MathF.Abs(_text.GapBefore(position) - localPoint.X));
    }

    private static BoxStyle FrameFor(bool isWriting, bool isWrong)
    {
        if (isWrong)
        {
            return Styles.WrongField;
        }

        return isWriting ? Styles.LitField : Styles.Field;
    }

    private static UiBuilder Line(string name, Color color) => Ui.Box(name, new BoxStyle("") { Color = color }).Left().Width(0);

    /// <summary>Scrolls the text horizontally so that a position is visible.</summary>
    private void KeepInView(float position)
    {
        var visibleWidth = _window.Size.X - Indent;
        if (visibleWidth <= 0)
        {
            // The layout has not been computed yet.
            _hidden = 0;
            return;
        }

        var textWidth = _text.GapBefore(_text.Text.Length);
        _hidden = Math.Clamp(_hidden, position - visibleWidth, position);
        _hidden = Math.Clamp(_hidden, 0, MathF.Max(0, textWidth - visibleWidth));
    }

    /// <summary>Moves a line to a part of the text. The line is hidden if the part is empty.</summary>
    private void Stretch(Image line, (int Start, int End) part)
    {
        var start = _text.GapBefore(part.Start);
        var width = part.End > part.Start ? _text.GapBefore(part.End) - start : 0;
        Put(line, start, width);
    }

    private void Put(Image line, float start, float width)
    {
        var rectangle = line.Rectangle;
        rectangle.AnchoredPosition = rectangle.AnchoredPosition with { X = start + Indent - _hidden };
        rectangle.SizeDelta = rectangle.SizeDelta with { X = width };
    }
}
