using Nexo;

namespace Kit;

/// <summary>What the player writes, switches and chooses.</summary>
public static partial class HouseParts
{
    private const float SwitchMargin = 18;
    private static readonly Color Brown = Color.Parse("#9c6238");

    extension(Ui)
    {
        /// <summary>A line that the player writes.</summary>
        /// <param name="hint">Says what belongs there while it is empty.</param>
        public static UiBuilder Field(string hint, out TextField field)
        {
            var view = new FieldView();
            field = new TextField(view);
            return view.Build(hint).With(field);
        }

        /// <summary>Something that is on or off, with its caption before the switch. All of it can be touched.</summary>
        public static UiBuilder Switch(string caption, out Toggle toggle)
        {
            var part = Ui.Box(caption).Wide(-SwitchMargin).Pad(new Insets(SwitchMargin, 6)).Row(gap: 30).With<Toggle>().Out(out toggle).Children(
                Ui.Text(caption, Styles.Body).Grow().With<Label>(static label => (label.Wraps, label.Alignment) = (true, TextAlignment.Left))
                    .ByWindow(static text => text.With<Label>(static label => label.HasEvenLines = Layout.IsWide)),
                Ui.Image("ui/switch-off").Size(128, 96).Children(
                    Ui.Image("ui/switch-on").Fill().Out(out Image lit),
                    Ui.Image("ui/switch-knob").Size(64, 68).Out(out Image knob)));
            toggle.Changed += static _ => Sounds.Play("uitap");
            return part.With(new SwitchKnob(toggle, lit, knob));
        }

        /// <summary>One of several choices.</summary>
        /// <param name="hint">Stands there until one is made.</param>
        public static UiBuilder DropDown(string hint, IReadOnlyList<string> choices, out DropDown list)
        {
            list = new DropDown(choices, hint);
            return Ui.Box("drop-down", Styles.Field).Height(104).With(list).OnClick(list.Open).Children(
                Ui.Text(hint, Styles.Hint).Fill(sides: 86).Shift(-55).With<Label>(static label => label.Alignment = TextAlignment.Left).Shrinks().Out(out list.Caption),
                Ui.Image("ui/down").Size(64, 64).Right(22).Tint(Brown));
        }
    }
}
