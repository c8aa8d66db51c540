using Nexo;

namespace Kit;

/// <summary>Makes a scroll view as high as its content, up to a maximum height.</summary>
public sealed class GrowingList : Component
{
    public float Highest { get; set; }

    protected override void OnEnabled() => Fit();

    protected override void OnLateUpdate() => Fit();

    private void Fit()
    {
        var view = Object.Get<Rectangle>()!;
        var contentHeight = Object.Get<ScrollView>()!.Content!.Size.Y;
        view.SizeDelta = view.SizeDelta with { Y = MathF.Min(contentHeight, Highest) };
    }
}
