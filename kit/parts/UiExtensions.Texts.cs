using System.Text.RegularExpressions;
using Nexo;

namespace Kit;

/// <content>Text, dialog buttons and progress indicators.</content>
public static partial class UiExtensions
{
    private static readonly string[] WaitingSprites = ["fruits/tomato", "fruits/carrot", "fruits/blueberry"];

    extension(Ui)
    {
        /// <summary>Creates text that scrolls if it is higher than the given height.</summary>
        /// <param name="onLinkClicked">
        /// Called with the ID of a clicked link, such as "terms" for <c>&lt;link="terms"&gt;our terms&lt;/link&gt;</c>.
        /// </param>
        public static UiBuilder ScrollableText(string text, float maxHeight, Action<string>? onLinkClicked = null)
        {
            var label = Ui.TextWithLinks(text, Styles.LongText, onLinkClicked).FillWidth().With<Label>(static label =>
            {
                label.Wraps = true;
                label.Alignment = TextAlignment.Left;
            });
            return Ui.Scroll("reading").FillWidth().Padding(new Insets(0, 12, 36, 0)).FitHeight(maxHeight).Column()
                .With<ListEdgeFade>()
                .With<ScrollIndicator>()
                .Children(label);
        }

        /// <summary>Creates text with highlighted links.</summary>
        /// <inheritdoc cref="ScrollableText"/>
        public static UiBuilder TextWithLinks(string text, TextStyle style, Action<string>? onLinkClicked)
        {
            var highlightedText = LinkTag().Replace(text, "$1<color=#c4500c><b>$2</b></color></link>");
            var element = Ui.Text(highlightedText, style).StoreIn(out Label label);
            if (onLinkClicked != null)
            {
                label.LinkClicked += onLinkClicked;
            }

            return element;
        }

        /// <summary>Creates a badge with a short text, for example to mark a simulated shop.</summary>
        public static UiBuilder Badge(string text) =>
            Ui.Box(text, Styles.GreenBadge with { Padding = new Insets(34, 14, 34, 18) }).Row().Children(
                Ui.Text(text, Styles.Tag).ShrinkToFit(730));

        /// <summary>Creates the buttons of a dialog. The recommended button must be the last one.</summary>
        /// <remarks>If there is not enough space for a row, the buttons are arranged in a column.</remarks>
        public static UiBuilder DialogButtons(params ReadOnlySpan<SceneObject?> buttons) =>
            Ui.Box("answers").FillWidth().With<DialogButtons>().Children(buttons);

        /// <summary>Creates the animation that is shown while the player waits for something of unknown duration.</summary>
        public static UiBuilder WaitingAnimation()
        {
            var fruits = WaitingSprites.Select(static fruit => (SceneObject?)Ui.Box(fruit).Size(84, 84).Children(
                Ui.Image(fruit).Size(84, 84).With<GraphicGroup>()));
            return Ui.Row(gap: 26).Padding(new Insets(0, 50, 0, 10)).With<HoppingAnimation>().Children([.. fruits]);
        }

        /// <summary>Creates a progress bar.</summary>
        /// <param name="filledPart">The filled part of the bar. Set its <see cref="Image.FillAmount"/> to the progress from 0 to 1.</param>
        public static UiBuilder ProgressBar(out Image filledPart) =>
            Ui.Box("progress", Styles.Bar).FillWidth().Height(48).Children(
                Ui.Box("done", Styles.GreenBar).Fill().StoreIn(out filledPart));
    }

    [GeneratedRegex("(<link=[^>]*>)(.*?)</link>", RegexOptions.Singleline)]
    private static partial Regex LinkTag();
}
