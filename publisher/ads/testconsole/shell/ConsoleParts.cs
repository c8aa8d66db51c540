using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>The parts of which the sheets of the test console are made.</summary>
internal static class ConsoleParts
{
    private const float LineHeight = 92;
    private const float CaptionWidth = 300;

    extension(Ui)
    {
        /// <summary>A sheet over the whole room of the console. What is on it stands in a column from its top.</summary>
        public static UiBuilder Sheet(string name)
        {
            var content = Ui.Column(gap: 26).Fill(44, 48, 40).Align(Anchor.Top);
            return Ui.Box(name, Styles.Card).Fill().Hidden().Children(content).Into(content);
        }

        /// <summary>A sheet with more on it than fits its room.</summary>
        public static UiBuilder LongSheet(string name)
        {
            var content = Ui.Scroll("content").Fill(18, 22, 24).Column(gap: 16).Pad(new Insets(26, 22)).With<ListEdges>().With<ScrollMark>();
            return Ui.Box(name, Styles.Card).Fill().Hidden().Children(content).Into(content);
        }

        /// <summary>What a sheet is about.</summary>
        public static UiBuilder Heading(string text) => Ui.Text(text, Styles.Headline).Wide().Height(70).With<Label>(ToLeft).Shrinks();

        /// <summary>A line of text that changes while it is read.</summary>
        public static UiBuilder Fact(string text) => Ui.Text(text, Styles.Body with { Size = 36 }).Wide().With<Label>(ToLeft).With<Label>(static label => label.Wraps = true);

        /// <summary>A value that is read, with its caption before it.</summary>
        public static UiBuilder Shown(string caption, out Label value) => Ui.Box(caption).Wide().Row(gap: 18).Align(Anchor.TopLeft).Children(
            Ui.Text(caption, Styles.Body with { Size = 34 }).Width(CaptionWidth).With<Label>(ToLeft).Shrinks(),
            Ui.Text("", Styles.Body with { Size = 36, IsBold = true }).Grow().Out(out value).With<Label>(ToLeft).With<Label>(static label => label.Wraps = true));

        /// <summary>A button that takes the room it is given.</summary>
        public static UiBuilder Action(string caption, BoxStyle look, Action run, float letters = 40) => Ui.Box(caption, look).OnClick(run).Children(
            Ui.Text(caption, look.Text with { Size = letters }).Fill(sides: 12, top: 10, bottom: 18).Shrinks());

        /// <summary>A line to write, with its caption before it.</summary>
        public static UiBuilder Entry(string caption, out TextField field, float captionWidth = CaptionWidth) =>
            Ui.Box(caption).Wide().Height(LineHeight).Row(gap: 18).Children(
                Ui.Text(caption, Styles.Body with { Size = 34 }).Width(captionWidth).Height(LineHeight).With<Label>(ToLeft).Shrinks(),
                Ui.Field("", out field).Height(LineHeight).Grow());

        /// <summary>One of several choices, with its caption before it.</summary>
        public static UiBuilder Choice(string caption, IReadOnlyList<string> choices, out DropDown list) =>
            Ui.Box(caption).Wide().Height(LineHeight).Row(gap: 18).Children(
                Ui.Text(caption, Styles.Body).Width(CaptionWidth).Height(LineHeight).With<Label>(ToLeft).Shrinks(),
                Ui.DropDown("", choices, out list).Height(LineHeight).Grow());
    }

    /// <summary>One of several panels on a long sheet.</summary>
    public static UiBuilder Part(UiBuilder panel) => Ui.Box("part", Styles.Card with { Padding = new Insets(34, 44, 34, 34) }).Wide().Column().Children(panel);

    /// <summary>Leads from a view within a panel to what is named.</summary>
    public static UiBuilder BackTo(Action goBack, out Label name) =>
        Ui.Action("", Styles.Cream, goBack).Wide(20).Height(104).Top(18).Out(out name).Named("back");

    private static void ToLeft(Label label) => (label.IsPlain, label.Alignment) = (true, TextAlignment.Left);
}
