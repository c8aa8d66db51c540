using Nexo;

namespace Kit;

/// <summary>The open list of a drop-down, beside its box. A touch anywhere else or Escape puts it away.</summary>
internal sealed class ChoiceList : Component, IPointerDown, IKeyHandler
{
    private const float Row = 96;
    private const float Gap = 8;
    private const float Frame = 26;
    private const float Sides = 16;
    private const float TextSides = 60;
    private const float Highest = 720;

    public static void Open(SceneObject box, IReadOnlyList<string> choices, int chosen, Action<int> choose)
    {
        var canvas = box.GetInParents<Canvas>()!;
        var rectangle = box.Get<Rectangle>()!;
        var place = rectangle.OnScreen(rectangle.Area);
        var (from, to, left) = (place.Y / canvas.ScaleFactor, place.Top / canvas.ScaleFactor, place.X / canvas.ScaleFactor);
        var (below, above) = (from - Gap, canvas.Size.Y - to - Gap);
        var height = MathF.Min(Highest, (choices.Count * Row) + (2 * Frame));
        var isBelow = below >= height || below > above;

        var list = new ChoiceList();
        var sheet = Ui.Box("choices", Styles.Card).Height(MathF.Min(height, isBelow ? below : above)).With<PopIn>().Children(
            Ui.Scroll("list").Fill(Sides, Frame - 8, Frame).Column().With<ScrollMark>().Children(
                [.. choices.Select((choice, number) => (SceneObject?)Choice(choice, number == chosen, () => list.Choose(number, choose)))]));
        var veil = Ui.Box("choice", Styles.Blocker).Fill().With<Modal>().With(list).Children(sheet).Wake(canvas.Object);
        var width = MathF.Max(place.Width / canvas.ScaleFactor, WidthFor(veil.GetAllInChildren<Label>()));
        left = MathF.Max(0, MathF.Min(left, canvas.Size.X - width));
        _ = isBelow ? sheet.Width(width).TopLeft(left, canvas.Size.Y - from + Gap) : sheet.Width(width).BottomLeft(left, to + Gap);
        Focus.Give(veil.GetAllInChildren<Button>()[Math.Clamp(chosen, 0, choices.Count - 1)]);
    }

    public bool OnKey(KeyPress press)
    {
        if (press.Key == Key.Back)
        {
            Object.Destroy();
        }

        return press.Key == Key.Back;
    }

    public void OnPointerDown(PointerEvent pointer)
    {
        if (pointer.Pressed == Object)
        {
            Object.Destroy();
        }
    }

    /// <summary>The least width at which each text can be read to its end, also with the check mark behind it.</summary>
    private static float WidthFor(List<Label> texts) =>
        texts.Max(static text => text.GapBefore(text.Text.Length) * text.SmallestSize / text.FontSize) + (2 * (Sides + TextSides)) + Gap;

    private static UiBuilder Choice(string text, bool isChosen, Action choose) =>
        Ui.Box(text, isChosen ? Styles.ChosenLine : Styles.Blocker).Wide().Height(Row).OnClick(choose).Children(
            Ui.Text(text, Styles.Body).Fill(sides: TextSides).With<Label>(static label => label.Alignment = TextAlignment.Left).Shrinks(),
            isChosen ? Ui.Image("ui/check").Size(52, 52).Right(12) : null);

    private void Choose(int number, Action<int> choose)
    {
        Object.Destroy();
        choose(number);
    }
}
