using Nexo;

namespace Kit;

/// <summary>Makes a scroll view as high as its content, up to a maximum height.</summary>
public sealed class ScrollHeightFitter : Component
{
    public float MaxHeight { get; set; }

    protected override void OnEnabled() => UpdateHeight();

    protected override void OnLateUpdate() => UpdateHeight();

    private void UpdateHeight()
    {
        var view = Object.Get<UiTransform>()!;
        var contentHeight = Object.Get<ScrollView>()!.Content!.Size.Y;
        view.SizeDelta = view.SizeDelta with { Y = MathF.Min(contentHeight, MaxHeight) };
    }
}
