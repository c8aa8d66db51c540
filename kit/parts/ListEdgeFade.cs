using Nexo;

namespace Kit;

/// <summary>Fades out a list at the ends where it can be scrolled further.</summary>
public sealed class ListEdgeFade : Component
{
    private const float FadeHeight = 56;

    /// <summary>How far the faded areas extend beyond the edges of the list, in canvas units.</summary>
    private const float Overlap = 1;
    private static readonly Color PaperAbove = Color.Parse("#fff7e6");
    private static readonly Color PaperBelow = Color.Parse("#ffefd3");

    private ScrollView _list = null!;
    private Image _startFadeImage = null!;
    private Image _endFadeImage = null!;

    protected override void OnCreated()
    {
        _list = Object.Get<ScrollView>()!;
        if (_list.IsHorizontal)
        {
            Ui.Image("ui/shelf-left").FillHeight().Left(-Overlap).StoreIn(out _startFadeImage).AddToScene(Object);
            Ui.Image("ui/shelf-right").FillHeight().Right(-Overlap).StoreIn(out _endFadeImage).AddToScene(Object);
        }
        else
        {
            Ui.Image("ui/fade-above").FillWidth().Height(FadeHeight).Top(-Overlap).StoreIn(out _startFadeImage).AddToScene(Object);
            Ui.Image("ui/fade-below").FillWidth().Height(FadeHeight).Bottom(-Overlap).StoreIn(out _endFadeImage).AddToScene(Object);
        }

        _startFadeImage.KeepsAspectRatio = false;
        _endFadeImage.KeepsAspectRatio = false;
        UpdateFades();
    }

    protected override void OnLateUpdate() => UpdateFades();

    private void UpdateFades()
    {
        var content = _list.Content!;
        var view = Object.Get<UiTransform>()!;
        if (_list.IsHorizontal)
        {
            var totalHidden = content.Size.X - view.Size.X;
            SetFades(Color.White, Color.White, hiddenBefore: -content.AnchoredPosition.X, totalHidden);
        }
        else
        {
            var totalHidden = content.Size.Y - view.Size.Y;
            SetFades(PaperAbove, PaperBelow, hiddenBefore: content.AnchoredPosition.Y, totalHidden);
        }
    }

    /// <summary>Fades out the start and the end of the list. An end is not faded if nothing is hidden beyond it.</summary>
    /// <param name="hiddenBefore">The hidden length before the visible part.</param>
    /// <param name="totalHidden">The hidden length at both ends together.</param>
    private void SetFades(Color atStart, Color atEnd, float hiddenBefore, float totalHidden)
    {
        _startFadeImage.Color = atStart.WithAlpha(Math.Clamp(hiddenBefore / FadeHeight, 0, 1));
        _endFadeImage.Color = atEnd.WithAlpha(Math.Clamp((totalHidden - hiddenBefore) / FadeHeight, 0, 1));
    }
}
