using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// UI elements of the developer console. They are small, and most update themselves when the displayed value changes.
/// </summary>
internal static class DeveloperControls
{
    private const float RowHeight = 84;

    /// <summary>
    /// The maximum length of a caption and of each choice beside it. If one of them is longer, the control is placed below its caption.
    /// </summary>
    private const int MaxTextLength = 25;

    extension(Ui)
    {
        public static UiBuilder Heading(string text) => Ui.Text(text, Styles.Headline with { Size = 42 })
            .FillWidth()
            .Height(74)
            .With<Label>(static label =>
            {
                label.Wraps = true;
                label.Alignment = TextAlignment.Left;
                label.VerticalAlignment = VerticalAlignment.Bottom;
            })
            .ShrinkToFit();

        /// <summary>Builds a label whose text is refreshed several times per second. Markup in the text is not interpreted.</summary>
        public static UiBuilder LiveText(Func<string> getText) => Ui.PlainText("")
            .StoreIn(out Label label)
            .With(new PeriodicUpdate(() => label.Text = getText()));

        /// <summary>Builds a label for text of any length. Markup in the text is not interpreted.</summary>
        public static UiBuilder PlainText(string text) => Ui.Text(text, Styles.Small)
            .FillWidth()
            .With<Label>(static label =>
            {
                label.IsPlainText = true;
                label.Wraps = true;
                label.Alignment = TextAlignment.Left;
            });

        /// <summary>Builds a grid of buttons of equal size. A caption can have two lines.</summary>
        public static UiBuilder Buttons(int columnCount, params ReadOnlySpan<(string Caption, Action Run)> actions)
        {
            var buttons = new SceneObject?[actions.Length];
            for (var i = 0; i < actions.Length; i++)
            {
                var (caption, run) = actions[i];
                buttons[i] = Ui.Box(caption, Styles.Cream).OnClick(run).Children(
                    Ui.Text(caption, Styles.Body with { Size = 34 }).Fill(sides: 16, top: 4, bottom: 10)
                        .With<Label>(static label => label.Wraps = true)
                        .ShrinkToFit());
            }

            return Ui.Box("actions").FillWidth().Grid(columnCount, RowHeight, 10).Children(buttons);
        }

        /// <summary>Builds an on/off switch.</summary>
        public static UiBuilder Setting(string caption, Func<bool> getValue, Action<bool> setValue)
        {
            var row = Ui.Switch(caption, out var toggle);
            toggle.IsOn = getValue();
            toggle.Changed += setValue;
            return row.With(new PeriodicUpdate(() => toggle.IsOn = getValue()));
        }

        /// <summary>Builds a drop-down list with a caption. The list does not notice if other code changes the value.</summary>
        public static UiBuilder Setting(string caption, IReadOnlyList<string> choices, int selectedIndex, Action<int> setValue)
        {
            var control = Ui.DropDown("", choices, out var dropDown);
            dropDown.SelectedIndex = selectedIndex;
            dropDown.Changed += setValue;
            return AddCaption(caption, control, choices);
        }

        /// <summary>Builds a drop-down list with a caption. The list is updated if other code changes the value.</summary>
        public static UiBuilder Setting(string caption, IReadOnlyList<string> choices, Func<int> getValue, Action<int> setValue)
        {
            var control = Ui.DropDown("", choices, out var dropDown);
            dropDown.Changed += setValue;
            return AddCaption(caption, control.With(new PeriodicUpdate(() => dropDown.SelectedIndex = getValue())), choices);
        }

        /// <summary>Builds a single-line text field with a caption.</summary>
        /// <param name="setValue">Called with the whole text after each change.</param>
        public static UiBuilder Setting(string caption, string text, Action<string> setValue, string hint = "")
        {
            var control = Ui.Field(hint, out var field);
            field.Text = text;
            field.Changed += setValue;
            return AddCaption(caption, control, choices: []);
        }
    }

    /// <summary>Places the control beside its caption, or below if the caption or one of the choices is too long.</summary>
    private static UiBuilder AddCaption(string caption, UiBuilder control, IReadOnlyList<string> choices)
    {
        var label = Ui.Text(caption, Styles.Body with { Size = 34 })
            .With<Label>(static label => label.Alignment = TextAlignment.Left)
            .ShrinkToFit();
        var isTooLong = choices.Prepend(caption).Any(static text => text.Length > MaxTextLength);
        if (isTooLong)
        {
            return Ui.Box(caption).FillWidth().Column(gap: 6).Children(label.FillWidth(), control.FillWidth().Height(RowHeight));
        }

        return Ui.Box(caption).FillWidth().Height(RowHeight).Row(gap: 20).Children(
            label.Width(390).Height(RowHeight), control.Height(RowHeight).Grow());
    }
}
