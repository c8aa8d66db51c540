using Nexo;

namespace Kit;

/// <summary>The open list of a drop-down, which is shown above or below its box. A touch outside the list or Escape closes it.</summary>
internal sealed class ChoiceList : Component, IPointerDown, IKeyHandler
{
    private const float RowHeight = 96;
    private const float Gap = 8;
    private const float Frame = 26;
    private const float Sides = 16;
    private const float TextSides = 60;
    private const float MaxHeight = 720;

    /// <summary>Opens a list of choices next to a box.</summary>
    /// <param name="selectedIndex">The index of the current choice, or a negative number if there is none.</param>
    /// <param name="onSelected">Called with the index of the choice that the player selects.</param>
    public static void Open(SceneObject box, IReadOnlyList<string> choices, int selectedIndex, Action<int> onSelected)
    {
        // Converts the area of the box from screen units to canvas units.
        var canvas = box.GetInParents<Canvas>()!;
        var rectangle = box.Get<Rectangle>()!;
        var screenArea = rectangle.ToScreen(rectangle.Area);
        var boxBottom = screenArea.Y / canvas.ScaleFactor;
        var boxTop = screenArea.Top / canvas.ScaleFactor;
        var boxLeft = screenArea.X / canvas.ScaleFactor;
        var boxWidth = screenArea.Width / canvas.ScaleFactor;

        var height = MathF.Min(MaxHeight, (choices.Count * RowHeight) + (2 * Frame));
        var spaceBelow = boxBottom - Gap;
        var spaceAbove = canvas.Size.Y - boxTop - Gap;
        var opensBelow = spaceBelow >= height || spaceBelow > spaceAbove;

        var list = new ChoiceList();
        var entries = choices.Select((choice, index) =>
            (SceneObject?)CreateEntry(choice, index == selectedIndex, () => list.Select(index, onSelected)));
        var sheet = Ui.Box("choices", Styles.Card).Height(MathF.Min(height, opensBelow ? spaceBelow : spaceAbove)).With<PopIn>().Children(
            Ui.Scroll("list").Fill(Sides, Frame - 8, Frame).Column().With<ScrollIndicator>().Children([.. entries]));
        var blocker = Ui.Box("choice", Styles.Blocker).Fill().With<Modal>().With(list).Children(sheet).AddToScene(canvas.Object);

        var width = MathF.Max(boxWidth, GetWidth(blocker.GetAllInChildren<Label>()));
        var left = MathF.Max(0, MathF.Min(boxLeft, canvas.Size.X - width));
        sheet.Width(width);
        if (opensBelow)
        {
            sheet.TopLeft(left, canvas.Size.Y - boxBottom + Gap);
        }
        else
        {
            sheet.BottomLeft(left, boxTop + Gap);
        }

        var focusedIndex = Math.Clamp(selectedIndex, 0, choices.Count - 1);
        Focus.MoveTo(blocker.GetAllInChildren<Button>()[focusedIndex]);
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
    private static float GetWidth(List<Label> texts)
    {
        var textWidth = texts.Max(static text => text.GetCaretPosition(text.Text.Length) * text.MinFontSize / text.FontSize);
        return textWidth + (2 * (Sides + TextSides)) + Gap;
    }

    private static UiBuilder CreateEntry(string text, bool isChosen, Action onClick) =>
        Ui.Box(text, isChosen ? Styles.ChosenLine : Styles.Blocker).FillWidth().Height(RowHeight).OnClick(onClick).Children(
            Ui.Text(text, Styles.Body)
                .Fill(sides: TextSides)
                .With<Label>(static label => label.Alignment = TextAlignment.Left)
                .ShrinkToFit(),
            isChosen ? Ui.Image("ui/check").Size(52, 52).Right(12) : null);

    private void Select(int index, Action<int> onSelected)
    {
        Object.Destroy();
        onSelected(index);
    }
}
