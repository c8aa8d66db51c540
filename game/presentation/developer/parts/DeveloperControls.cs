using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// UI elements of the developer console. They are small, and most update themselves when the value changes that they show.
/// </summary>
internal static class DeveloperControls
{
    private const float RowHeight = 84;

    /// <summary>The maximum number of characters that fit into a caption and into the control beside it.</summary>
    private const int MaxTextLength = 25;

    extension(Ui)
    {
        public static UiBuilder Heading(string text) => Ui.Text(text, Styles.Headline with { Size = 42 }).FillWidth().Height(74)
            .With<Label>(static label => (label.Alignment, label.VerticalAlignment) = (TextAlignment.Left, VerticalAlignment.Bottom)).ShrinkToFit();

        /// <summary>A text that is read again several times per second. Shown without formatting.</summary>
        public static UiBuilder LiveText(Func<string> read) =>
            Ui.Text("", Styles.Small).FillWidth().StoreIn(out Label label).With<Label>(ShowUnformatted).With(new PeriodicUpdate(() => label.Text = read()));

        /// <summary>A constant text of any length. Shown without formatting.</summary>
        public static UiBuilder PlainText(string text) => Ui.Text(text, Styles.Small).FillWidth().With<Label>(ShowUnformatted);

        /// <summary>A grid of buttons of equal size.</summary>
        public static UiBuilder Buttons(int columns, params ReadOnlySpan<(string Caption, Action Run)> actions)
        {
            var buttons = new SceneObject?[actions.Length];
            for (var i = 0; i < actions.Length; i++)
            {
                buttons[i] = Ui.Box(actions[i].Caption, Styles.Cream).OnClick(actions[i].Run).Children(
                    Ui.Text(actions[i].Caption, Styles.Body with { Size = 34 }).Fill(sides: 16, top: 8, bottom: 14).ShrinkToFit());
            }

            return Ui.Box("actions").FillWidth().Grid(columns, RowHeight, 10).Children(buttons);
        }

        /// <summary>An on/off switch.</summary>
        public static UiBuilder Setting(string caption, Func<bool> read, Action<bool> write)
        {
            var part = Ui.Switch(caption, out var toggle);
            toggle.IsOn = read();
            toggle.Changed += write;
            return part.With(new PeriodicUpdate(() => toggle.IsOn = read()));
        }

        /// <summary>A drop-down list with a caption. Only the developer changes its selection.</summary>
        public static UiBuilder Setting(string caption, IReadOnlyList<string> choices, int chosen, Action<int> write)
        {
            var part = Ui.DropDown("", choices, out var list);
            list.SelectedIndex = chosen;
            list.Changed += write;
            return AddCaption(caption, part, choices);
        }

        /// <summary>A drop-down list with a caption that also shows changes made elsewhere.</summary>
        public static UiBuilder Setting(string caption, IReadOnlyList<string> choices, Func<int> read, Action<int> write)
        {
            var part = Ui.DropDown("", choices, out var list);
            list.Changed += write;
            return AddCaption(caption, part.With(new PeriodicUpdate(() => list.SelectedIndex = read())), choices);
        }

        /// <summary>A single-line text field with a caption.</summary>
        /// <param name="write">Called with the whole text after each change.</param>
        public static UiBuilder Setting(string caption, string text, Action<string> write, string hint = "")
        {
            var part = Ui.Field(hint, out var field);
            field.Text = text;
            field.Changed += write;
            return AddCaption(caption, part);
        }
    }

    /// <summary>Places the control beside its caption, or below if the texts are too long.</summary>
    private static UiBuilder AddCaption(string caption, UiBuilder part, params IEnumerable<string> choices)
    {
        var text = Ui.Text(caption, Styles.Body with { Size = 34 }).With<Label>(AlignLeft).ShrinkToFit();
        return choices.Prepend(caption).Any(static line => line.Length > MaxTextLength)
            ? Ui.Box(caption).FillWidth().Column(gap: 6).Children(text.FillWidth(), part.FillWidth().Height(RowHeight))
            : Ui.Box(caption).FillWidth().Height(RowHeight).Row(gap: 20).Children(text.Width(390).Height(RowHeight), part.Height(RowHeight).Grow());
    }

    private static void AlignLeft(Label label) => label.Alignment = TextAlignment.Left;

    private static void ShowUnformatted(Label label) => (label.IsPlainText, label.Wraps, label.Alignment) = (true, true, TextAlignment.Left);
}
