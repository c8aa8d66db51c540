using Nexo;

namespace Kit;

/// <summary>Makes a scroll view as high as what is in it, up to a limit; from there on one scrolls.</summary>
public sealed class GrowingList : Component
{
    public float Highest { get; set; }

    protected override void OnEnabled() => Fit();

    protected override void OnLateUpdate() => Fit();

    private void Fit()
    {
        var view = Object.Get<Rectangle>()!;
        var content = Object.Get<ScrollView>()!.Content!.Size.Y;
        view.SizeDelta = view.SizeDelta with { Y = MathF.Min(content, Highest) };
    }
}
