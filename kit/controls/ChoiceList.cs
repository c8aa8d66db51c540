using Nexo;

namespace Kit;

/// <summary>The open list of a drop-down, which is shown above or below its box. A touch outside the list or Escape closes it.</summary>
internal sealed class ChoiceList : Component, IPointerDown, IKeyHandler
{
    private const float RowHeight = 96;
    private const float Gap = 8;
    private const float FramePadding = 26;
    private const float ListPadding = 18;
    private const float SidePadding = 16;
    private const float TextSidePadding = 60;
    private const float MaxHeight = 720;

    /// <summary>Opens a list of choices above or below a box.</summary>
    /// <param name="selectedIndex">The index of the current choice, or a negative number if there is none.</param>
    /// <param name="onSelected">Called with the index of the choice that the player selects.</param>
    public static void Open(SceneObject box, IReadOnlyList<string> choices, int selectedIndex, Action<int> onSelected)
    {
        var canvas = box.GetInParents<Canvas>()!;
        var boxArea = GetAreaOnCanvas(box, canvas);
        var listHeight = MathF.Min(MaxHeight, (choices.Count * RowHeight) + (2 * FramePadding));
        var spaceBelow = boxArea.Y - Gap;
        var spaceAbove = canvas.Size.Y - boxArea.Top - Gap;
        var opensBelow = spaceBelow >= listHeight || spaceBelow > spaceAbove;
        var availableHeight = opensBelow ? spaceBelow : spaceAbove;

        var list = new ChoiceList();
        var entries = choices.Select((choice, index) =>
            (SceneObject?)CreateEntry(choice, index == selectedIndex, () => list.Select(index, onSelected)));
        var sheet = Ui.Box("choices", Styles.Card).Height(MathF.Min(listHeight, availableHeight)).With<PopIn>().Children(
            Ui.Scroll("list").Fill(SidePadding, ListPadding, FramePadding).Column().With<ScrollIndicator>().Children([.. entries]));
        var blocker = Ui.Box("choice", Styles.Blocker).Fill().With<Modal>().With(list).Children(sheet).AddToScene(canvas.Object);

        var listWidth = MathF.Max(boxArea.Width, GetReadableWidth(blocker.GetAllInChildren<Label>()));
        var leftEdge = MathF.Max(0, MathF.Min(boxArea.X, canvas.Size.X - listWidth));
        sheet.Width(listWidth);
        if (opensBelow)
        {
            sheet.TopLeft(leftEdge, canvas.Size.Y - boxArea.Y + Gap);
        }
        else
        {
            sheet.BottomLeft(leftEdge, boxArea.Top + Gap);
        }

        var focusedIndex = Math.Clamp(selectedIndex, 0, choices.Count - 1);
        Focus.MoveTo(blocker.GetAllInChildren<Button>()[focusedIndex]);
    }

    /// <summary>Returns the area of an element in the units of its canvas.</summary>
    private static Rect GetAreaOnCanvas(SceneObject element, Canvas canvas)
    {
        var transform = element.Get<UiTransform>()!;
        var screenArea = transform.ToScreen(transform.Area);
        var scale = canvas.ScaleFactor;
        return new Rect(screenArea.X / scale, screenArea.Y / scale, screenArea.Width / scale, screenArea.Height / scale);
    }

    public bool OnKey(KeyPress press)
    {
        if (press.Key != Key.Escape)
        {
            return false;
        }

        Object.Destroy();
        return true;
    }

    public void OnPointerDown(PointerEvent pointer)
    {
        if (pointer.PressedObject == Object)
        {
            Object.Destroy();
        }
    }

    /// <summary>Returns the minimum width at which every choice is fully readable, including the check mark.</summary>
    private static float GetReadableWidth(List<Label> texts)
    {
        var textWidth = texts.Max(static text => text.GetCaretPosition(text.Text.Length) * text.MinFontSize / text.FontSize);
        return textWidth + (2 * (SidePadding + TextSidePadding)) + Gap;
    }

    private static UiBuilder CreateEntry(string text, bool isSelected, Action onClick) =>
        Ui.Box(text, isSelected ? Styles.HighlightedRow : Styles.Blocker).FillWidth().Height(RowHeight).OnClick(onClick).Children(
            Ui.Text(text, Styles.Body)
                .Fill(sides: TextSidePadding)
                .With<Label>(static label => label.Alignment = TextAlignment.Left)
                .ShrinkToFit(),
            isSelected ? Ui.Image("ui/check").Size(52, 52).Right(12) : null);

    private void Select(int index, Action<int> onSelected)
    {
        Object.Destroy();
        onSelected(index);
    }
}
