/*
 * Lays an image over both ends of the ScrollView on the same object and derives its opacity from
 * the scroll offset. OnCreated picks the sprites by the list's direction and must store both
 * images before the first Fade. OnLateUpdate repeats Fade, so scrolling or a changed content size
 * needs no notification.
 */
using Nexo;

namespace Kit;

/// <summary>Fades out a list at the ends where it can be scrolled further.</summary>
public sealed class ListEdges : Component
{
    private const float Depth = 56;
    private static readonly Color PaperAbove = Color.Parse("#fff7e6");
    private static readonly Color PaperBelow = Color.Parse("#ffefd3");

    private ScrollView _list = null!;
    private Image _start = null!;
    private Image _end = null!;

    protected override void OnCreated()
    {
        _list = Object.Get<ScrollView>()!;
        if (_list.IsHorizontal)
        {
            Ui.Image("ui/shelf-left").Tall().Left(-1).Out(out _start).Wake(Object);
            Ui.Image("ui/shelf-right").Tall().Right(-1).Out(out _end).Wake(Object);
        }
        else
        {
            Ui.Image("ui/fade-above").Wide().Height(Depth).Top(-1).Out(out _start).Wake(Object);
            Ui.Image("ui/fade-below").Wide().Height(Depth).Bottom(-1).Out(out _end).Wake(Object);
        }

        _start.KeepsAspect = false;
        _end.KeepsAspect = false;
        Fade();
    }

    protected override void OnLateUpdate() => Fade();

    private void Fade()
    {
        var content = _list.Content!;
        var view = Object.Get<Rectangle>()!;
        // Content moves towards negative X when scrolled sideways but towards positive Y when
        // scrolled down, so only the horizontal offset is negated.
        if (_list.IsHorizontal)
        {
            Show(Color.White, Color.White, -content.AnchoredPosition.X, content.Size.X - view.Size.X);
        }
        else
        {
            Show(PaperAbove, PaperBelow, content.AnchoredPosition.Y, content.Size.Y - view.Size.Y);
        }
    }

    /// <summary>Sets the opacity of both edges.</summary>
    /// <param name="before">The hidden length before the visible part.</param>
    /// <param name="hidden">The hidden length at both ends.</param>
    private void Show(Color atStart, Color atEnd, float before, float hidden)
    {
        // Opacity grows over the first Depth units: with 14 hidden before and 42 in total, the
        // start gets 14 / 56 = 0.25 and the end 28 / 56 = 0.5. Clamping turns negative lengths, as
        // when the content is shorter than the view, into 0.
        _start.Color = atStart.WithAlpha(Math.Clamp(before / Depth, 0, 1));
        _end.Color = atEnd.WithAlpha(Math.Clamp((hidden - before) / Depth, 0, 1));
    }
}
