using Nexo;

namespace Kit;

/// <content>Text fields, switches and drop-downs.</content>
public static partial class UiExtensions
{
    private const float SwitchMargin = 18;
    private static readonly Color Brown = Color.Parse("#9c6238");

    extension(Ui)
    {
        /// <summary>Creates a text field.</summary>
        /// <param name="hint">The placeholder text of the empty field.</param>
        public static UiBuilder Field(string hint, out TextField field)
        {
            var view = new TextFieldView();
            field = new TextField(view);
            return view.Build(hint).With(field);
        }

        /// <summary>Creates a switch with a caption. The player can touch the caption as well.</summary>
        public static UiBuilder Switch(string caption, out Toggle toggle)
        {
            var text = Ui.Text(caption, Styles.Body).Grow()
                .With<Label>(static label =>
                {
                    label.Wraps = true;
                    label.Alignment = TextAlignment.Left;
                })
                .AdaptToWindow(static element => element.With<Label>(static label => label.BalancesLines = Layout.IsWide));
            var switchImage = Ui.Image("ui/switch-off").Size(128, 96).Children(
                Ui.Image("ui/switch-on").Fill().StoreIn(out Image onImage),
                Ui.Image("ui/switch-knob").Size(64, 68).StoreIn(out Image knob));

            // The box is wider than its content, which enlarges the area that the player can touch.
            var element = Ui.Box(caption).FillWidth(-SwitchMargin).Padding(new Insets(SwitchMargin, 6)).Row(gap: 30)
                .With<Toggle>()
                .StoreIn(out toggle)
                .Children(text, switchImage);
            toggle.Changed += static _ => Sounds.Play("uitap");
            return element.With(new SwitchKnob(toggle, onImage, knob));
        }

        /// <summary>Creates a drop-down for selecting one of several choices.</summary>
        /// <param name="hint">The placeholder text while nothing is selected.</param>
        public static UiBuilder DropDown(string hint, IReadOnlyList<string> choices, out DropDown list)
        {
            list = new DropDown(choices, hint);
            var selectedText = Ui.Text(hint, Styles.Placeholder).Fill(sides: 86).Offset(-55)
                .With<Label>(static label => label.Alignment = TextAlignment.Left)
                .ShrinkToFit()
                .StoreIn(out list.Caption);
            return Ui.Box("drop-down", Styles.Field).Height(104).With(list).OnClick(list.Open).Children(
                selectedText,
                Ui.Image("ui/down").Size(64, 64).Right(22).Tint(Brown));
        }
    }
}
