using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Builds the UI elements of the test console.</summary>
internal static class ConsoleParts
{
    private const float LineHeight = 92;
    private const float CaptionWidth = 300;

    extension(Ui)
    {
        /// <summary>Builds a page that fills the console, with its content in a column from the top.</summary>
        public static UiBuilder Page(string name)
        {
            var content = Ui.Column(gap: 26).Fill(sides: 44, top: 48, bottom: 40).AlignChildren(Anchor.Top);
            return Ui.Box(name, Styles.Card).Fill().Hidden().Children(content).WithChildContainer(content);
        }

        /// <summary>Builds a page with content that can be scrolled.</summary>
        public static UiBuilder ScrollingPage(string name)
        {
            var content = Ui.Scroll("content").Fill(sides: 18, top: 22, bottom: 24).Column(gap: 16).Padding(new Insets(26, 22))
                .With<ListEdgeFade>()
                .With<ScrollIndicator>();
            return Ui.Box(name, Styles.Card).Fill().Hidden().Children(content).WithChildContainer(content);
        }

        /// <summary>Builds the heading of a page.</summary>
        public static UiBuilder Heading(string text) =>
            Ui.Text(text, Styles.Headline).FillWidth().Height(70).With<Label>(AlignLeft).ShrinkToFit();

        /// <summary>Builds left-aligned text, which can have several lines.</summary>
        public static UiBuilder InfoText(string text) =>
            Ui.Text(text, Styles.Body with { Size = 36 }).FillWidth().With<Label>(AlignLeftAndWrap);

        /// <summary>Builds a read-only value with a caption.</summary>
        public static UiBuilder ValueRow(string caption, out Label value) =>
            Ui.Box(caption).FillWidth().Row(gap: 18).AlignChildren(Anchor.TopLeft).Children(
                Ui.Text(caption, Styles.Body with { Size = 34 }).Width(CaptionWidth).With<Label>(AlignLeft).ShrinkToFit(),
                Ui.Text("", Styles.Body with { Size = 36, IsBold = true }).Grow().StoreIn(out value).With<Label>(AlignLeftAndWrap));

        /// <summary>Builds a button that fills the available space.</summary>
        public static UiBuilder ActionButton(string caption, BoxStyle style, Action onClick, float fontSize = 40) =>
            Ui.Box(caption, style).OnClick(onClick).Children(
                Ui.Text(caption, style.Text with { Size = fontSize }).Fill(sides: 12, top: 10, bottom: 18).ShrinkToFit());

        /// <summary>Builds a text field with a caption.</summary>
        public static UiBuilder TextEntry(string caption, out TextField field, float captionWidth = CaptionWidth) =>
            Ui.Box(caption).FillWidth().Height(LineHeight).Row(gap: 18).Children(
                Ui.Text(caption, Styles.Body with { Size = 34 }).Width(captionWidth).Height(LineHeight).With<Label>(AlignLeft).ShrinkToFit(),
                Ui.Field("", out field).Height(LineHeight).Grow());

        /// <summary>Builds a drop-down list with a caption.</summary>
        public static UiBuilder ChoiceRow(string caption, IReadOnlyList<string> choices, out DropDown list) =>
            Ui.Box(caption).FillWidth().Height(LineHeight).Row(gap: 18).Children(
                Ui.Text(caption, Styles.Body).Width(CaptionWidth).Height(LineHeight).With<Label>(AlignLeft).ShrinkToFit(),
                Ui.DropDown("", choices, out list).Height(LineHeight).Grow());
    }

    /// <summary>Builds a card around a panel, for long pages with several panels.</summary>
    public static UiBuilder Card(UiBuilder panel) =>
        Ui.Box("part", Styles.Card with { Padding = new Insets(34, 44, 34, 34) }).FillWidth().Column().Children(panel);

    /// <summary>Builds a button that returns to the previous list. The button shows the name of the list.</summary>
    public static UiBuilder BackButton(Action goBack, out Label name) =>
        Ui.ActionButton("", Styles.Cream, goBack).FillWidth(20).Height(104).Top(18).StoreIn(out name).Named("back");

    private static void AlignLeft(Label label)
    {
        label.IsPlainText = true;
        label.Alignment = TextAlignment.Left;
    }

    private static void AlignLeftAndWrap(Label label)
    {
        AlignLeft(label);
        label.Wraps = true;
    }
}
