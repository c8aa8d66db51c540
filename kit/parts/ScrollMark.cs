using Nexo;

namespace Kit;

/// <summary>Shows the scroll position at the side of a list.</summary>
public sealed class ScrollMark : Component
{
    private const float Shortest = 70;
    private ScrollView _list = null!;
    private Image _mark = null!;

    protected override void OnCreated()
    {
        _list = Object.Get<ScrollView>()!;
        Ui.Image("ui/scrollbar").Size(18, Shortest).TopRight().Out(out _mark).Wake(Object);
        _mark.KeepsAspect = false;
        Follow();
    }

    protected override void OnLateUpdate() => Follow();

    private void Follow()
    {
        var (view, content, mark) = (Object.Get<Rectangle>()!.Size.Y, _list.Content!, _mark.Rectangle);
        var length = content.Size.Y;
        var hidden = length - view;
        var height = MathF.Max(Shortest, view * view / MathF.Max(length, 1));
        var place = hidden > 1 ? Math.Clamp(content.AnchoredPosition.Y / hidden, 0, 1) : 0;
        mark.SizeDelta = mark.SizeDelta with { Y = height };
        mark.AnchoredPosition = mark.AnchoredPosition with { Y = -place * (view - height) };
        _mark.Color = Color.White.WithAlpha(hidden > 1 ? 1 : 0);
    }
}
